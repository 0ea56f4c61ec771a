import { type ComponentProps, type ReactNode, useId } from 'react';
import { cx } from './cx.ts';
import { controlLook, FieldNote } from './Field.tsx';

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
  const id = useId();
  const note = `${id}-note`;
  return (
    <div className={className}>
      <label htmlFor={input.id ?? id} className="mb-1.5 block font-medium text-dense text-soft">
        {label}
      </label>
      <span className="relative flex items-center">
        {prefix && <span className="pointer-events-none absolute left-3.5 text-lg text-soft">{prefix}</span>}
        <input
          id={id}
          {...input}
          value={value}
          onChange={(event) => onChange(event.target.value)}
          aria-invalid={error ? true : undefined}
          aria-describedby={error || hint ? note : undefined}
          // In rem: the prefix grows with the person's letters.
          className={cx(controlLook, Boolean(prefix) && 'pl-[3.25rem]', Boolean(end) && 'pr-13')}
        />
        {end && <span className="absolute right-0.5">{end}</span>}
      </span>
      <FieldNote id={note} hint={hint} error={error} />
    </div>
  );
}
