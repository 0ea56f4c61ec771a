/*
 * Draws a turning ring that takes the colour of the text around it; the ring is hidden from screen
 * readers, so `LoadingBlock` adds the word "Loading" for them.
 */
import { cx } from './cx.ts';

/** White for filled buttons, `dark` for light backgrounds. */
export function Spinner({ dark = false, className }: { dark?: boolean; className?: string }) {
  return (
    <span
      aria-hidden
      className={cx(
        'inline-block size-5 shrink-0 animate-spin rounded-full border-2 border-current border-t-transparent',
        dark && 'text-brand',
        className,
      )}
    />
  );
}

export function LoadingBlock() {
  return (
    <div role="status" className="grid min-h-40 place-items-center">
      <Spinner dark className="size-8" />
      <span className="sr-only">Loading</span>
    </div>
  );
}
