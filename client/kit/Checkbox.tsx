/*
 * Draws a labelled checkbox that holds no state of its own: the parent passes `checked` and must
 * store what `onChange` reports, or the box stays as it was. The real input takes clicks, keys and
 * focus.
 */
import { Check } from 'lucide-react';
import type { ReactNode } from 'react';

interface Props {
  label: ReactNode;
  checked: boolean;
  /**
   * Gets the state after the click, so the caller stores it as it comes and need not invert
   * `checked`.
   */
  onChange: (checked: boolean) => void;
  disabled?: boolean;
}

export function Checkbox({ label, checked, onChange, disabled }: Props) {
  return (
    <label className="flex min-h-11 cursor-pointer items-center gap-3 has-disabled:cursor-not-allowed has-disabled:text-faint">
      <span className="relative grid size-6 shrink-0 place-items-center">
        <input
          type="checkbox"
          checked={checked}
          disabled={disabled}
          onChange={(event) => onChange(event.target.checked)}
          className="peer size-6 cursor-pointer appearance-none rounded-small border border-edge bg-card transition checked:border-brand checked:bg-brand disabled:cursor-not-allowed disabled:opacity-50"
        />
        <Check
          aria-hidden
          strokeWidth={3}
          className="pointer-events-none absolute hidden size-4 text-on-brand peer-checked:block"
        />
      </span>
      <span>{label}</span>
    </label>
  );
}
