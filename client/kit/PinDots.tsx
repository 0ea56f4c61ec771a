/*
 * Draws a row of dots and tells a screen reader how many digits are typed, never which. The shake
 * number is the row's key, so a new one makes React build the row again and the animation
 * restarts.
 */
import { cx } from './cx.ts';

/** How much of a PIN is typed. A new `shake` number shakes the row. */
export function PinDots({
  filled,
  length = 4,
  bad,
  shake = 0,
}: {
  /**
   * With 2 of 4, the dots at 0 and 1 are solid.
   */
  filled: number;
  length?: number;
  bad?: boolean;
  shake?: number;
}) {
  return (
    <div
      key={shake}
      role="img"
      aria-label={`${filled} of ${length} digits entered`}
      className={cx('flex justify-center gap-4 py-2', shake > 0 && 'animate-shake')}
    >
      {Array.from({ length }, (_, at) => (
        <span
          key={at}
          className={cx(
            'size-4 rounded-full border-2 transition',
            bad ? 'border-bad' : at < filled ? 'border-brand' : 'border-edge',
            at < filled && (bad ? 'bg-bad' : 'bg-brand'),
            at < filled && 'forced-colors:bg-[Highlight]',
          )}
        />
      ))}
    </div>
  );
}
