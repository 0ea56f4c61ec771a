import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatMoney } from './format.ts';
import type { Row } from './records.ts';

const present = (value: unknown) => value !== undefined && value !== null && value !== '';

/** Where the balance stood before the oldest of these rows and after the newest, which comes first. */
export function BalanceStrip({ rows, note }: { rows: Row[]; note?: ReactNode }) {
  const closing = rows.find((row) => present(row.closing_balance));
  const opening = rows.findLast((row) => present(row.opening_balance));
  if (!opening || !closing) return null;
  return (
    // biome-ignore lint/a11y/useSemanticElements: nothing here is filled in
    <div
      role="group"
      aria-label="Opening and closing balance"
      className="flex flex-wrap items-center gap-x-4 gap-y-1 rounded-card bg-card px-4 py-3 shadow-card"
    >
      <Side label="Opening balance" value={opening.opening_balance} />
      <ArrowRight aria-hidden className="size-5 text-faint" />
      <Side label="Closing balance" value={closing.closing_balance} />
      {note && <em className="basis-full text-faint text-sm">{note}</em>}
    </div>
  );
}

const Side = ({ label, value }: { label: string; value: unknown }) => (
  <span>
    <span className="block text-faint text-sm">{label}</span>
    <b className="figures font-semibold text-lg">{formatMoney(value)}</b>
  </span>
);
