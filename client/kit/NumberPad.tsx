/*
 * Lays out a keypad in three columns and reports presses through callbacks. It keeps no typed
 * value, so the caller has to append, delete and limit the length.
 */
import { Delete, type LucideIcon } from 'lucide-react';
import { CLASS } from '../frame/classes.ts';
import { cx } from './cx.ts';

interface Props {
  onDigit: (digit: string) => void;
  /**
   * Also called when nothing is typed, since the pad does not know the length.
   */
  onDelete: () => void;
  /** The key beside the zero. */
  extra?: { icon: LucideIcon; label: string; onPress: () => void };
  /**
   * Turns off all the keys, the extra one included.
   */
  disabled?: boolean;
}

/** A little lower on the lowest screens, so that the zero stays in reach. */
const key = cx(
  CLASS.button,
  'grid h-[clamp(44px,8.6dvh,56px)] place-items-center rounded-field bg-sunk text-2xl font-medium transition hover:bg-line active:bg-brand-tint disabled:text-faint',
);

export function NumberPad({ onDigit, onDelete, extra, disabled }: Props) {
  // Without an extra key an empty span fills its cell. Otherwise the zero would slide into the
  // left column and Delete into the middle one.
  return (
    <div className="mx-auto grid w-full max-w-100 select-none grid-cols-3 gap-1.5">
      {['1', '2', '3', '4', '5', '6', '7', '8', '9'].map((digit) => (
        <button key={digit} type="button" disabled={disabled} onClick={() => onDigit(digit)} className={key}>
          {digit}
        </button>
      ))}
      {extra ? (
        <button
          type="button"
          aria-label={extra.label}
          disabled={disabled}
          onClick={extra.onPress}
          className={`${key} text-brand`}
        >
          <extra.icon aria-hidden className="size-7" />
        </button>
      ) : (
        <span />
      )}
      <button type="button" disabled={disabled} onClick={() => onDigit('0')} className={key}>
        0
      </button>
      <button type="button" aria-label="Delete" disabled={disabled} onClick={onDelete} className={key}>
        <Delete aria-hidden className="size-6" />
      </button>
    </div>
  );
}
