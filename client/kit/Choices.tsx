/*
 * Asks a question with a few radio buttons, each drawn as a whole card that can be tapped. The
 * chosen value lives with the caller: a click reports the option's value, and the card is marked
 * once that value comes back as `value`.
 */
import { type ReactNode, useId } from 'react';

interface Props<T extends string> {
  /** The question. */
  label: string;
  /**
   * With the empty text no radio is checked, unless an option has that very value.
   */
  value: T | '';
  onChange: (value: T) => void;
  options: readonly {
    value: T;
    label: ReactNode;
    note?: ReactNode;
    icon?: ReactNode;
    /** At the right, such as a balance. */
    end?: ReactNode;
    disabled?: boolean;
  }[];
  /** Short options stand side by side. */
  columns?: 2 | 3 | 4;
}

/**
 * Whole class names, because Tailwind finds them by scanning the source and would miss one put
 * together from a number. 1 applies where `columns` is not given. 3 is a wrapping row, so how many
 * stand side by side depends on the room.
 */
const COLUMNS = {
  1: 'grid grid-cols-1',
  2: 'grid grid-cols-pair',
  3: 'flex flex-wrap *:flex-1',
  4: 'grid grid-cols-2 wide:grid-cols-4',
};

/** One of a few, all in view. */
export function Choices<T extends string>({ label, value, onChange, options, columns }: Props<T>) {
  // Radios with the same name form one group; a fresh name for each question keeps two of them on
  // a page from clearing each other.
  const name = useId();
  return (
    <fieldset>
      <legend className="mb-1.5 font-medium text-dense text-soft">{label}</legend>
      <div className={`gap-2 ${COLUMNS[columns ?? 1]}`}>
        {options.map((option) => (
          <label
            key={option.value}
            className="flex min-h-13 cursor-pointer items-center gap-3 rounded-field border border-line bg-card px-3.5 py-2 transition hover:border-edge has-checked:border-brand has-checked:bg-brand-tint has-disabled:cursor-not-allowed has-disabled:bg-sunk has-focus-visible:outline-2 has-disabled:text-faint has-focus-visible:outline-brand has-focus-visible:outline-offset-2"
          >
            <input
              type="radio"
              name={name}
              checked={option.value === value}
              disabled={option.disabled}
              onChange={() => onChange(option.value)}
              className={
                columns
                  ? 'sr-only'
                  : 'size-5 shrink-0 appearance-none rounded-full border border-edge bg-card outline-none transition checked:border-6 checked:border-brand'
              }
            />
            {option.icon}
            <span className={`min-w-0 flex-1 ${columns ? 'text-center' : ''}`}>
              <span className="block font-medium">{option.label}</span>
              {option.note && <span className="block text-faint text-sm">{option.note}</span>}
            </span>
            {option.end && <span className="figures shrink-0 font-semibold text-dense">{option.end}</span>}
          </label>
        ))}
      </div>
    </fieldset>
  );
}
