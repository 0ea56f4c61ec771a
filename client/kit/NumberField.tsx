import type { ComponentProps } from 'react';
import { latin_digits } from '../../contract/digits.ts';
import { TextField } from './TextField.tsx';

const DROPPED = { digits: /\D/g, decimal: /[^\d.]/g, signed: /[^\d.-]/g };

/**
 * A setting that is a number. What cannot be part of one is dropped while it is typed. The length
 * counts without that: a browser's own limit would cut the end of a number that is pasted in groups.
 */
export const NumberField = ({
  form = 'decimal',
  maxLength,
  onChange,
  ...field
}: Omit<ComponentProps<typeof TextField>, 'form'> & { form?: keyof typeof DROPPED }) => (
  <TextField
    inputMode={form === 'digits' ? 'numeric' : 'decimal'}
    autoComplete="off"
    {...field}
    onChange={(typed) => onChange(latin_digits(typed).replace(DROPPED[form], '').slice(0, maxLength))}
  />
);
