import { useEffect, useRef } from 'react';
import { digits_of } from '../../contract/digits.ts';
import { TextField } from './TextField.tsx';

interface Props {
  label?: string;
  placeholder?: string;
  value: string;
  onChange: (pin: string) => void;
  /** What the form was told last. */
  failure: string;
}

/** The administrator's own PIN, typed for every decision anew. After a wrong one the next digit begins another. */
export function PinField({ label = 'Your transaction PIN', placeholder, value, onChange, failure }: Props) {
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => {
    if (failure.startsWith('Wrong')) field.current?.select();
  }, [failure]);
  return (
    <TextField
      ref={field}
      label={label}
      placeholder={placeholder}
      type="password"
      inputMode="numeric"
      autoComplete="off"
      maxLength={4}
      value={value}
      onChange={(typed) => onChange(digits_of(typed, 4))}
    />
  );
}
