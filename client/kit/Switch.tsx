/*
 * Draws an on/off switch from a native checkbox, so the keyboard and forms treat it as one. The
 * knob is the input's `before` pseudo-element, moved by the checked state.
 */
import type { ReactNode } from 'react';

interface Props {
  label: ReactNode;
  hint?: ReactNode;
  checked: boolean;
  onChange: (checked: boolean) => void;
  disabled?: boolean;
}

/** Takes effect at once; what waits for a "Save" is a `Checkbox`. */
export function Switch({ label, hint, checked, onChange, disabled }: Props) {
  // The label wraps the input, so a press on the text or the hint switches it too. `checked` comes
  // from the parent: unless the parent takes up the change, the switch goes back.
  return (
    <label className="flex min-h-11 cursor-pointer items-center justify-between gap-4 has-disabled:cursor-not-allowed has-disabled:text-faint">
      <span>
        <span className="block font-medium">{label}</span>
        {hint && <span className="block text-faint text-sm">{hint}</span>}
      </span>
      <input
        type="checkbox"
        role="switch"
        aria-checked={checked}
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
        className="relative h-7 w-12 shrink-0 cursor-pointer appearance-none rounded-full bg-edge transition before:absolute before:top-1 before:left-1 before:size-5 before:rounded-full before:bg-card before:transition checked:bg-brand checked:before:translate-x-5 disabled:cursor-not-allowed disabled:opacity-50"
      />
    </label>
  );
}
