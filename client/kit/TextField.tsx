/*
 * Ties a single-line input to the label, hint and error of `Field`, with room for a prefix and a
 * control inside its frame. The parent holds the text.
 */
import type { ComponentProps, ReactNode } from 'react';
import { cx } from './cx.ts';
import { controlLook, Field } from './Field.tsx';

/**
 * The DOM's own `prefix` attribute is a string; it is left out so that any node can stand there.
 */
interface Props extends Omit<ComponentProps<'input'>, 'onChange' | 'value' | 'prefix'> {
  label: ReactNode;
  value: string;
  onChange: (value: string) => void;
  hint?: ReactNode;
  error?: string;
  /** Stands before what is typed, like "+91". */
  prefix?: ReactNode;
  /** A control at the end of the field. */
  end?: ReactNode;
}

export function TextField({ label, value, onChange, hint, error, prefix, end, className, ...input }: Props) {
  // The prefix lets presses through to the input beneath it, while `end` takes them, being a
  // control.
  return (
    <Field {...{ label, hint, error, className }}>
      {(ties) => (
        <span className="relative flex items-center">
          {prefix && (
            <span className="pointer-events-none absolute left-3.5 text-lg text-soft">{prefix}</span>
          )}
          <input
            {...input}
            {...ties}
            value={value}
            onChange={(event) => onChange(event.target.value)}
            // In rem: the prefix grows with the person's letters.
            className={cx(controlLook, Boolean(prefix) && 'pl-[3.25rem]', Boolean(end) && 'pr-13')}
          />
          {end && <span className="absolute right-0.5">{end}</span>}
        </span>
      )}
    </Field>
  );
}
