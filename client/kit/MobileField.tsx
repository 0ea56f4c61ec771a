/*
 * Passes what is typed, with the value before it, through typedMobile before the caller gets it.
 * The error is worked out from the value at each render.
 */
import { typedMobile } from './mobile-number.ts';
import { TextField } from './TextField.tsx';

interface Props {
  label?: string;
  value: string;
  required?: boolean;
  disabled?: boolean;
  hint?: string;
  onChange: (digits: string) => void;
}

/**
 * The first digit is judged before the length: 51234567890 is told about its 5, not its eleven
 * digits. A short 987 gets no error.
 */
function errorOf(value: string) {
  if (/^[0-5]/.test(value)) return 'A mobile number begins with 6, 7, 8 or 9.';
  return value.length > 10 ? 'A mobile number has 10 digits.' : undefined;
}

/** A customer's mobile number: ten digits, which the browser does not remember. */
export const MobileField = ({ label = 'Mobile number', value, onChange, ...field }: Props) => (
  <TextField
    label={label}
    inputMode="numeric"
    autoComplete="off"
    {...field}
    value={value}
    onChange={(typed) => onChange(typedMobile(typed, value))}
    error={errorOf(value)}
  />
);
