import { useState } from 'react';
import { isMailAddress } from './mail-address.ts';
import { TextField } from './TextField.tsx';

interface Props {
  value: string;
  onChange: (typed: string) => void;
}

/** A customer's mail address. What it lacks is said once somebody has gone on: until then every one lacks something. */
export function EmailField({ value, onChange }: Props) {
  const [typing, setTyping] = useState(false);
  return (
    <TextField
      label="Email"
      type="email"
      value={value}
      onChange={onChange}
      onFocus={() => setTyping(true)}
      onBlur={() => setTyping(false)}
      error={
        value && !typing && !isMailAddress(value) ? 'An address looks like name@example.com.' : undefined
      }
    />
  );
}
