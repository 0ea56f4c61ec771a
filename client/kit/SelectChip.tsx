/*
 * Draws a filter as a chip with a native select laid invisibly over it: a tap opens the device's
 * list, while the text beneath is hidden from screen readers, which get the select and its label.
 * It holds no state; a pick goes out through `onChange` and shows once it returns as `value`. The
 * empty string filters nothing.
 */
import { ChevronDown } from 'lucide-react';
import { chipLook } from './Chips.tsx';
import type { Option } from './SelectField.tsx';
import { optionsOf } from './SelectField.tsx';

interface Props {
  /** What it filters by, for a screen reader. */
  label: string;
  value: string;
  onChange: (value: string) => void;
  /** The choice that filters nothing: "Any status". */
  any: string;
  options: readonly Option[];
}

export function SelectChip({ label, value, onChange, any, options }: Props) {
  return (
    <span
      className={`${chipLook(value !== '')} relative pr-9 wide:pr-9 has-focus-visible:outline-2 has-focus-visible:outline-brand`}
    >
      <span aria-hidden>{nameOf(options, value) ?? any}</span>
      <ChevronDown aria-hidden className="absolute right-3 size-4" />
      <select
        aria-label={label}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        className="absolute inset-x-0 -inset-y-1 z-1 w-full cursor-pointer appearance-none bg-card text-ink opacity-0"
      >
        <option value="">{any}</option>
        {optionsOf(options)}
      </select>
    </span>
  );
}

function nameOf(options: readonly Option[], value: string) {
  // A value that no option has gives undefined, and the chip then shows `any`.
  const chosen = options.find((option) => (typeof option === 'string' ? option : option.value) === value);
  return typeof chosen === 'object' ? chosen.label : chosen;
}
