import type { ReactNode } from 'react';
import { cx } from './cx.ts';
import { Field } from './Field.tsx';
import { typedDecimal } from './typed-decimal.ts';

interface Props {
  label: string;
  /** The digits alone, and a point where `paise` allows one. */
  value: string;
  onChange: (value: string) => void;
  paise?: boolean;
  maxLength?: number;
  placeholder?: string;
  hint?: ReactNode;
  error?: string;
  /** The button that goes on with the amount. */
  end?: ReactNode;
  /** Hides the label from the eye where the screen already says what the amount is for. */
  bare?: boolean;
  disabled?: boolean;
  autoFocus?: boolean;
}

export function AmountField({
  label,
  value,
  onChange,
  paise = false,
  maxLength = 6,
  placeholder = '0',
  hint,
  error,
  end,
  bare,
  disabled,
  autoFocus,
}: Props) {
  return (
    <Field {...{ label, bare, hint, error }}>
      {(ties) => (
        <span
          className={cx(
            'flex min-h-16 items-center gap-2 rounded-card border bg-card py-1.5 pr-1.5 pl-4 shadow-card transition focus-within:border-brand focus-within:outline-2 focus-within:-outline-offset-1 focus-within:outline-brand',
            error ? 'border-bad' : 'border-edge',
            disabled && 'border-line bg-sunk text-soft',
          )}
        >
          <span aria-hidden className="font-semibold text-2xl text-soft">
            ₹
          </span>
          <input
            {...ties}
            value={value}
            onChange={(event) => onChange(typedAmount(event.target.value, paise).slice(0, maxLength))}
            inputMode={paise ? 'decimal' : 'numeric'}
            placeholder={placeholder}
            disabled={disabled}
            // biome-ignore lint/a11y/noAutofocus: only where the amount is what the screen was opened for
            autoFocus={autoFocus}
            className="figures min-h-13 min-w-0 flex-1 bg-transparent font-semibold text-3xl outline-none placeholder-shown:font-medium placeholder-shown:text-xl"
          />
          {end}
        </span>
      )}
    </Field>
  );
}

/** What of a typed or pasted text is an amount: "₹1,250.509" is "1250.50" with paise and "1250" without. */
export function typedAmount(text: string, paise: boolean): string {
  const [whole = '', ...rest] = typedDecimal(text).split('.');
  return paise && rest.length ? `${whole}.${rest.join('').slice(0, 2)}` : whole;
}
