/*
 * Wraps a native select in the label, hint and error of `Field`, and turns a list of options into
 * elements. The caller owns the value: a change is passed up as plain text and shows when it comes
 * back. `optionsOf` is shared with the filter chip, so both accept the same two forms of option.
 */
import { ChevronDown } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { cx } from './cx.ts';
import { controlLook, Field } from './Field.tsx';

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
  // `ties` stands after the caller's attributes, so what `Field` sets wins. The placeholder is an
  // option with the value '', which can be picked again to take a choice back.
  return (
    <Field {...{ label, hint, error, className }}>
      {(ties) => (
        <span className="relative flex items-center">
          <select
            {...select}
            {...ties}
            value={value}
            onChange={(event) => onChange(event.target.value)}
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
      )}
    </Field>
  );
}

/**
 * The values serve as keys, so they must differ within a list.
 */
export const optionsOf = (options: readonly Option[]) =>
  options.map((option) => {
    const one = typeof option === 'string' ? { value: option, label: option } : option;
    return (
      <option key={one.value} {...one}>
        {one.label}
      </option>
    );
  });
