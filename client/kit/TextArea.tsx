/*
 * Ties a text area to the label, hint and error of `Field` and reports its text as a plain string.
 * A caller may override the three rows, but not what `Field` passes in `ties`, which is spread
 * later.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cx } from './cx.ts';
import { controlLook, Field } from './Field.tsx';

interface Props extends Omit<ComponentProps<'textarea'>, 'onChange' | 'value'> {
  label: string;
  value: string;
  onChange: (value: string) => void;
  hint?: ReactNode;
  error?: string;
}

export function TextArea({ label, value, onChange, hint, error, className, ...area }: Props) {
  return (
    <Field {...{ label, hint, error, className }}>
      {(ties) => (
        <textarea
          rows={3}
          {...area}
          {...ties}
          value={value}
          onChange={(event) => onChange(event.target.value)}
          className={cx(controlLook, 'field-sizing-content block min-h-24 resize-y py-3')}
        />
      )}
    </Field>
  );
}
