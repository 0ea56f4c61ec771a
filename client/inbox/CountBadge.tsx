import { cx } from '../kit/cx.ts';

interface Props {
  count: number;
  /** Higher counts read "9+" or "99+". */
  upTo?: number;
  className?: string;
}

/** How many wait; nothing while none do. */
export const CountBadge = ({ count, upTo = Infinity, className }: Props) =>
  count > 0 && (
    <span
      className={cx(
        'grid h-5 min-w-5 shrink-0 place-items-center rounded-full px-1.5 font-bold text-xs tabular-nums',
        className,
      )}
    >
      {count > upTo ? `${upTo}+` : count}
    </span>
  );
