import { cx } from '../../kit/cx.ts';
import { formatMoney } from '../../kit/format.ts';

/** An amount, or a bar in its place while it is not known; the line keeps its height. */
export const Figure = ({ value, className }: { value: unknown; className: string }) =>
  value === undefined || value === null || value === '' ? (
    <span aria-hidden className={cx('inline-block h-[0.75em] animate-glow rounded-small', className)} />
  ) : (
    <span translate="no">{formatMoney(value)}</span>
  );
