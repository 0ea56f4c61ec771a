import { ChevronDown } from 'lucide-react';
import { type ComponentProps, type ReactNode, useId } from 'react';
import { cx } from './cx.ts';
import { controlLook, FieldNote } from './Field.tsx';

export type Option = string | { value: string; label: string; disabled?: boolean };

interface Props extends Omit<ComponentProps<'select'>, 'onChange' | 'value' | 'children'> {
  label: string;
  value: string;
  onChange: (value: string) => void;
  options: readonly Option[];
  /** Shown while nothing is chosen. */
  placeholder?: string;
  hint?: ReactNode;
  error?: string;
}

/** The device's own list: it is the best one on a phone and costs nothing. */
export function SelectField({
  label,
  value,
  onChange,
  options,
  placeholder,
  hint,
  error,
  className,
  ...select
}: Props) {
  const id = useId();
  const note = `${id}-note`;
  return (
    <div className={className}>
      <label htmlFor={select.id ?? id} className="mb-1.5 block font-medium text-dense text-soft">
        {label}
      </label>
      <span className="relative flex items-center">
        <select
          id={id}
          {...select}
          value={value}
          onChange={(event) => onChange(event.target.value)}
          aria-invalid={error ? true : undefined}
          aria-describedby={error || hint ? note : undefined}
          className={cx(
            controlLook,
            'appearance-none truncate pr-10',
            !value && placeholder !== undefined && 'text-faint!',
          )}
        >
          {placeholder !== undefined && <option value="">{placeholder}</option>}
          {optionsOf(options)}
        </select>
        <ChevronDown aria-hidden className="pointer-events-none absolute right-3 size-5 text-soft" />
      </span>
      <FieldNote id={note} hint={hint} error={error} />
    </div>
  );
}

export const optionsOf = (options: readonly Option[]) =>
  options.map((option) => {
    const one = typeof option === 'string' ? { value: option, label: option } : option;
    return (
      <option key={one.value} {...one}>
        {one.label}
      </option>
    );
  });
