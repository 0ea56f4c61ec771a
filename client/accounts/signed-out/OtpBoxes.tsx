/*
 * Shows a one-time code as a row of single boxes and moves the focus along them. The digits belong
 * to the parent: typing, pasting and the phone's suggestion all end in `fill`, which reports the
 * new array and, once it is full, the whole code. When the parent passes blanks again, the focus
 * returns to the first box.
 */
import { type ClipboardEvent, type KeyboardEvent, useEffect, useRef } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import { CLASS } from '../../frame/classes.ts';
import { cx } from '../../kit/cx.ts';

interface Props {
  /** One text for each box. */
  value: readonly string[];
  /**
   * The boxes show only `value`, so the parent must keep this array and pass it back, or what was
   * typed vanishes.
   */
  onChange: (value: string[]) => void;
  /** Gets the whole code as soon as every box holds a digit. */
  onComplete?: (code: string) => void;
  disabled?: boolean;
  bad?: boolean;
}

/**
 * The length of the array decides how many boxes there are: here four.
 */
export const NO_CODE: readonly string[] = ['', '', '', ''];

export function OtpBoxes({ value, onChange, onComplete, disabled, bad }: Props) {
  const boxes = useRef<HTMLInputElement[]>([]);
  const empty = value.join('') === '';

  // A disabled box cannot take the focus: it comes back when the call that emptied them has ended.
  useEffect(() => {
    // Also runs on mount, so the first box is ready when the step appears.
    if (empty && !disabled) boxes.current[0]?.focus();
  }, [empty, disabled]);

  // Stays inside the row: with four boxes go(-1) ends at the first and go(4) at the last.
  const go = (at: number) => boxes.current[Math.max(0, Math.min(at, value.length - 1))]?.focus();

  function fill(next: string[]) {
    onChange(next);
    const code = next.join('');
    // An entry holds one digit at most, so equal lengths mean no gap: ['1', '', '3', '4'] joins to
    // 3 characters and does not count. The code goes along as an argument because a parent that
    // keeps it in state would still read the old one here.
    if (code.length === next.length) onComplete?.(code);
  }

  function spread(text: string) {
    const digits = digits_of(text).slice(0, value.length);
    if (!digits) return;
    // A short paste empties the rest: "12" gives ['1', '2', '', ''] and puts the focus on the
    // third box.
    fill(value.map((_, at) => digits[at] ?? ''));
    go(digits.length);
  }

  const changed = (at: number, digit: string) => value.map((old, place) => (place === at ? digit : old));

  function type(at: number, text: string) {
    const digits = digits_of(text);
    // The phone's own suggestion puts the whole code into the first box.
    if (digits.length >= value.length) return spread(digits);
    // A 7 typed behind a 4 arrives as "47", and the last digit wins. An emptied box arrives as ''
    // and keeps the focus.
    fill(changed(at, digits.slice(-1)));
    if (digits) go(at + 1);
  }

  function onKeyDown(at: number, event: KeyboardEvent) {
    if (event.key === 'ArrowLeft') go(at - 1);
    else if (event.key === 'ArrowRight') go(at + 1);
    else if (event.key === 'Backspace' && !value[at] && at > 0) {
      // This box is empty already, so Backspace takes the digit before it. In a filled box the
      // browser deletes, and `type` hears of it.
      onChange(changed(at - 1, ''));
      go(at - 1);
    } else return;
    // Reached only by the keys handled above; the others keep what the browser does with them.
    event.preventDefault();
  }

  function onPaste(event: ClipboardEvent) {
    // Otherwise the browser would put the text into this one box as well.
    event.preventDefault();
    spread(event.clipboardData.getData('text'));
  }

  return (
    <fieldset disabled={disabled} className={cx(CLASS.codeBoxes, bad && 'bad animate-shake', 'flex gap-3')}>
      <legend className="sr-only">One-time code</legend>
      {value.map((digit, at) => (
        <input
          key={at}
          ref={(box) => {
            if (box) boxes.current[at] = box;
          }}
          aria-label={`OTP digit ${at + 1}`}
          inputMode="numeric"
          pattern="[0-9]*"
          autoComplete={at === 0 ? 'one-time-code' : 'off'}
          value={digit}
          onChange={(event) => type(at, event.target.value)}
          onKeyDown={(event) => onKeyDown(at, event)}
          onPaste={onPaste}
          onFocus={(event) => event.target.select()}
          style={{ animationDelay: `${at * 60}ms` }}
          className={cx(
            'h-15 w-full min-w-0 animate-rise rounded-field border bg-card text-center font-semibold text-2xl tabular-nums transition',
            'focus:border-brand focus:outline-2 focus:outline-brand focus:-outline-offset-1 disabled:bg-sunk disabled:text-soft',
            bad ? 'border-bad' : 'border-edge',
          )}
        />
      ))}
    </fieldset>
  );
}
