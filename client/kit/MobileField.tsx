import { typedMobile } from './mobile-number.ts';
import { TextField } from './TextField.tsx';

interface Props {
  label?: string;
  value: string;
  required?: boolean;
  hint?: string;
  onChange: (digits: string) => void;
}

/** A customer's mobile number: ten digits, which the browser does not remember. */
export const MobileField = ({ label = 'Mobile number', value, required, hint, onChange }: Props) => (
  <TextField
    label={label}
    inputMode="numeric"
    autoComplete="off"
    required={required}
    hint={hint}
    value={value}
    onChange={(typed) => onChange(typedMobile(typed, value))}
    error={/^[0-5]/.test(value) ? 'A mobile number begins with 6, 7, 8 or 9.' : undefined}
  />
);
