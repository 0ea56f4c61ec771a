import { X } from 'lucide-react';
import { type ReactNode, useId } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import { cx } from '../../kit/cx.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { NumberPad } from '../../kit/NumberPad.tsx';
import { useMedia } from '../../kit/useMedia.ts';

interface Props {
  label: string;
  /** At the right of the label, where it moves nothing. */
  status?: ReactNode;
  prefix: string;
  placeholder: string;
  value: string;
  onChange: (digits: string) => void;
  maxLength: number;
  /** Finds the number in a text that comes in one piece; nothing where there is none. */
  readWhole?: (text: string) => string;
  /** More controls inside the field. */
  end?: ReactNode;
  /** The phone's keyboard goes away with the last digit. */
  autoClose?: boolean;
}

/** The number that everything starts with: large, and ready for typing as the page opens. */
export function NumberField({
  label,
  status,
  prefix,
  placeholder,
  value,
  onChange,
  maxLength,
  readWhole,
  end,
  autoClose,
}: Props) {
  const id = useId();
  // On a phone our own pad is open already; focus would bring the phone's keyboard over it.
  const hasMouse = useMedia('(pointer: fine)');
  return (
    <div>
      <div className="mb-1.5 flex min-h-5 items-center justify-between gap-3 text-dense text-soft">
        <label htmlFor={id} className="min-w-0 truncate font-medium">
          {label}
        </label>
        {status}
      </div>
      <span className="flex min-h-16 items-center rounded-card border border-edge bg-card pr-1 pl-4 shadow-card transition focus-within:border-brand focus-within:outline-2 focus-within:outline-brand focus-within:-outline-offset-1 pointer-coarse:border-brand">
        <span className="font-medium text-soft">{prefix}</span>
        <input
          id={id}
          // biome-ignore lint/a11y/noAutofocus: the number is what the page was opened for
          autoFocus={hasMouse}
          inputMode="numeric"
          autoComplete="off"
          value={value}
          maxLength={maxLength}
          placeholder={placeholder}
          data-autoclose={autoClose || undefined}
          onChange={(event) => onChange(digits_of(event.target.value, maxLength))}
          // Pasted, or put in whole by the phone's keyboard: cut off at the tenth digit it would be another's number.
          onBeforeInput={(event) => {
            const number = event.data.length > 1 && readWhole?.(event.data);
            if (!number) return;
            event.preventDefault();
            onChange(number);
          }}
          className={cx(
            'figures min-h-14 w-full min-w-0 flex-1 bg-transparent pl-2 font-semibold tracking-tight outline-none placeholder-shown:font-normal placeholder-shown:text-lg',
            // All ten digits, however large the phone writes.
            maxLength > 10 ? 'text-[min(1.5rem,6.7vw)]' : 'text-[min(1.875rem,8vw)]',
          )}
        />
        {value && (
          <IconButton icon={X} label="Clear" onClick={() => onChange('')} className="size-10 text-soft" />
        )}
        {end}
      </span>
    </div>
  );
}

/** Gives way to the phone's keyboard when the person prefers that one. */
export const DigitPad = ({ value, onChange, maxLength }: Pick<Props, 'value' | 'onChange' | 'maxLength'>) => (
  // biome-ignore lint/a11y/useSemanticElements: it groups keys, not fields
  <div
    role="group"
    aria-label="Number pad"
    className="hidden rounded-card bg-card p-2 shadow-card pointer-coarse:block [.kb-open_&]:hidden"
  >
    <NumberPad
      onDigit={(digit) => onChange(digits_of(value + digit, maxLength))}
      onDelete={() => onChange(value.slice(0, -1))}
    />
  </div>
);
