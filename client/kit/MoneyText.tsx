import { cx } from './cx.ts';
import { formatMoney } from './format.ts';

const SIZES = { text: '', large: 'text-2xl', hero: 'text-4xl wide:text-5xl tracking-tight' };

interface Props {
  value: unknown;
  /** Money that came in or went out: with its sign and colour. */
  side?: 'credit' | 'debit';
  /** `hero` is for the one amount that matters on a screen. */
  size?: keyof typeof SIZES;
  className?: string;
}

export function MoneyText({ value, side, size = 'text', className }: Props) {
  return (
    <span
      translate="no"
      className={cx(
        'figures font-semibold',
        SIZES[size],
        side === 'credit' && 'text-ok',
        side === 'debit' && 'text-bad',
        className,
      )}
    >
      {side && (side === 'credit' ? '+' : '−')}
      {formatMoney(value)}
    </span>
  );
}
