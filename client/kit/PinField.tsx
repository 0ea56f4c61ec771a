import { TextField } from './TextField.tsx';

/** The administrator's own PIN, typed for every decision anew. */
export const PinField = ({ value, onChange }: { value: string; onChange: (pin: string) => void }) => (
  <TextField
    label="Your transaction PIN"
    type="password"
    inputMode="numeric"
    autoComplete="off"
    maxLength={4}
    value={value}
    onChange={(typed) => onChange(typed.replace(/\D/g, '').slice(0, 4))}
  />
);
