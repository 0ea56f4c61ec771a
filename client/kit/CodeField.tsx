import type { ComponentProps } from 'react';
import { digits_of } from '../../contract/digits.ts';
import { CLASS } from '../frame/classes.ts';
import { cx } from './cx.ts';
import { Field } from './Field.tsx';

interface Props extends Omit<ComponentProps<'input'>, 'onChange' | 'value'> {
  label: string;
  value: string;
  onChange: (digits: string) => void;
  length?: number;
  /** For a PIN: shows dots. */
  secret?: boolean;
  hint?: string;
  error?: string;
}

/** One field drawn as boxes, so that pasting, the phone's own code suggestion and a screen reader just work. */
export function CodeField({
  label,
  value,
  onChange,
  length = 6,
  secret,
  hint,
  error,
  className,
  disabled,
  ...input
}: Props) {
  const take = (text: string) => disabled || onChange(digits_of(text, length));
  return (
    <Field {...{ label, hint, error, className }}>
      {(ties) => (
        <span className={cx(CLASS.codeBoxes, 'group relative block max-w-sm')}>
          <input
            inputMode="numeric"
            autoComplete="one-time-code"
            type={secret ? 'password' : 'text'}
            {...input}
            {...ties}
            value={value}
            maxLength={length}
            // Really disabling it would close the phone's keyboard, which a wrong code needs again.
            aria-disabled={disabled}
            onChange={(event) => take(event.target.value)}
            // A whole code that was wrong is typed anew; a part of one goes on.
            onFocus={({ target }) => target.value.length === length && target.select()}
            // The code is pasted whole, often with words around it.
            onPaste={(event) => {
              event.preventDefault();
              take(event.clipboardData.getData('text'));
            }}
            className="peer absolute inset-0 z-1 w-full cursor-text opacity-0"
          />
          <span
            aria-hidden
            className="grid auto-cols-fr grid-flow-col gap-2 *:transition peer-focus:*:data-next:border-brand peer-focus:*:data-next:ring-1 peer-focus:*:data-next:ring-brand"
          >
            {Array.from({ length }, (_, at) => (
              <span
                key={at}
                data-next={at === Math.min(value.length, length - 1) || undefined}
                className={cx(
                  'grid h-14 place-items-center rounded-field border bg-card font-semibold text-2xl tabular-nums',
                  error ? 'border-bad' : 'border-edge',
                  disabled && 'border-line bg-sunk text-soft',
                )}
              >
                {secret && value[at] ? <span className="size-3 rounded-full bg-current" /> : value[at]}
              </span>
            ))}
          </span>
        </span>
      )}
    </Field>
  );
}
