import { counted } from '../kit/format.ts';

interface Props {
  orders_30d: number;
  success_30d: number;
  failed_30d: number;
  /** What the whole bar stands for. */
  most: number;
  pending_now?: number;
}

/** How much something was used in a month, and how well it went. */
export const Usage = ({ orders_30d, success_30d, failed_30d, most, pending_now = 0 }: Props) => (
  <div className="min-w-0 text-sm tabular-nums">
    <p>{counted(orders_30d, 'order')} / 30 days</p>
    <span aria-hidden className="my-1 block h-1 rounded-full bg-sunk">
      <span
        className="block h-full rounded-full bg-brand"
        style={{ width: `${Math.round((100 * orders_30d) / Math.max(1, most))}%` }}
      />
    </span>
    {orders_30d > 0 && (
      <p className="text-faint">
        {Math.round((100 * success_30d) / orders_30d)}% success
        {pending_now > 0 && ` · ${pending_now.toLocaleString('en-IN')} pending`}
        {failed_30d > 0 && ` · ${failed_30d.toLocaleString('en-IN')} failed`}
      </p>
    )}
  </div>
);
