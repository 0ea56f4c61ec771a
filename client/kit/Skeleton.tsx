/*
 * Draws grey shapes in place of content that is still loading. A single shape is hidden from
 * screen readers; the rows announce themselves as one "Loading" status instead.
 */
import { cx } from './cx.ts';

/** Stands where something will be; give it the size of that thing, so that nothing jumps. */
export const Skeleton = ({ className = 'h-4' }: { className?: string }) => (
  <span aria-hidden className={cx('block animate-glow rounded-small bg-sunk', className)} />
);

/**
 * The index can be the key, since the rows are alike and keep no state.
 */
export function SkeletonRows({ rows = 5 }: { rows?: number }) {
  return (
    <div role="status" aria-label="Loading" className="grid gap-2">
      {Array.from({ length: rows }, (_, row) => (
        <div key={row} className="flex items-center gap-3 rounded-card bg-card p-4 shadow-card">
          <Skeleton className="size-10 rounded-full" />
          <span className="grid flex-1 gap-2">
            <Skeleton className="h-4 w-2/5" />
            <Skeleton className="h-3 w-3/5" />
          </span>
          <Skeleton className="h-5 w-16" />
        </div>
      ))}
    </div>
  );
}
