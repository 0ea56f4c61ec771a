import { useState } from 'react';
import { TextField } from './TextField.tsx';

interface Props {
  label: string;
  /** YYYY-MM-DD */
  value: string;
  onChange: (date: string) => void;
  min?: string;
  max?: string;
  hint?: string;
  error?: string;
  className?: string;
}

/** Tells only whole dates within its limits: while a year is typed, the browser reports the years 2, 20 and 202. */
export function DateField({ value, onChange, min = '1900-01-01', max = '9999-12-31', ...rest }: Props) {
  const [typing, setTyping] = useState<string | null>(null);
  return (
    <TextField
      {...rest}
      type="date"
      min={min}
      max={max}
      value={typing ?? value}
      onChange={(date) => {
        const whole = date >= min && date <= max;
        setTyping(whole ? null : date);
        if (whole) onChange(date);
      }}
      onBlur={() => setTyping(null)}
    />
  );
}
