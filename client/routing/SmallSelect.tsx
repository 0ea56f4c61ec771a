/*
 * Draws a native select with its own arrow, small enough for a table line. The value is held by
 * the parent: a choice is reported through `onChange` as a string, and the display follows once
 * `value` changes. The arrow lets clicks through to the select beneath it.
 */
import { ChevronDown } from 'lucide-react';
import { cx } from '../kit/cx.ts';
import type { Option } from '../kit/SelectField.tsx';

interface Props {
  label: string;
  value: string;
  onChange: (value: string) => void;
  options: readonly Option[];
  disabled?: boolean;
  /** Something is missing here. */
  warn?: boolean;
  /** The label is in the head of the column, so only a screen reader needs it. */
  bare?: string;
}

/** A choice within the line of a dense list. */
export const SmallSelect = ({ label, value, onChange, options, disabled, warn, bare }: Props) => (
  <label className="grid min-w-0 content-start gap-1 text-dense">
    <span className={cx('text-faint text-xs', bare)}>{label}</span>
    <span className="relative flex items-center">
      <select
        value={value}
        disabled={disabled}
        onChange={(event) => onChange(event.target.value)}
        className={cx(
          'reach min-h-9 w-full appearance-none truncate rounded-small border bg-card pr-6 pl-2 transition focus:outline-2 focus:outline-brand disabled:text-soft',
          warn ? 'border-wait bg-wait-tint text-wait' : 'border-line hover:border-edge',
        )}
      >
        {options.map((option) => {
          // A plain string stands for both value and label, so 'Auto' becomes { value: 'Auto',
          // label: 'Auto' }. The value is also the React key, so no two options may share one.
          const one = typeof option === 'string' ? { value: option, label: option } : option;
          return (
            <option key={one.value} value={one.value} disabled={one.disabled}>
              {one.label}
            </option>
          );
        })}
      </select>
      <ChevronDown aria-hidden className="pointer-events-none absolute right-1.5 size-4 text-soft" />
    </span>
  </label>
);
