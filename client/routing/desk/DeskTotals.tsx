/*
 * Shows the count and sums of the orders found as one line of label and amount pairs, with a
 * reload button beside it. It computes no sums itself but takes them from the loaded list.
 */
import { RotateCw } from 'lucide-react';
import { formatMoney } from '../../kit/format.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import type { DeskList } from './useDesk.ts';

/** What the filter finds, added up. */
export function DeskTotals({ of, reload }: { of: DeskList; reload: () => void }) {
  const { total_txns, total_amount, sum } = of;
  // The first label carries the count, so it stays even without an amount; the others drop out
  // when theirs is undefined. An amount of 0 is still shown. One order gives '1 order', none gives
  // '0 orders'.
  const figures = [
    [`${total_txns.toLocaleString('en-IN')} ${total_txns === 1 ? 'order' : 'orders'}`, total_amount],
    ['Success', sum.success],
    ['Pending', sum.pending],
    ['Failed', sum.failed],
    ['Commission (profit)', sum.profit],
  ] as const;
  return (
    <div className="flex items-center justify-between gap-3">
      <dl className="scroll-quiet flex min-w-0 gap-x-6 overflow-x-auto whitespace-nowrap text-dense">
        {figures.map(
          ([label, amount], at) =>
            (amount !== undefined || at === 0) && (
              <div key={at} className="wide:flex wide:items-baseline wide:gap-2">
                <dt className="text-faint">{label}</dt>
                {amount !== undefined && <dd className="figures font-semibold">{formatMoney(amount)}</dd>}
              </div>
            ),
        )}
      </dl>
      <IconButton icon={RotateCw} label="Reload" onClick={reload} className="-my-2 text-soft" />
    </div>
  );
}
