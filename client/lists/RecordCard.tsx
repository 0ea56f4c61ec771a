import { ArrowRight } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { formatMoney } from '../kit/format.ts';
import { IconTile } from '../kit/Icon.tsx';
import { isBlank, ledgerSide, type RecordColumn, type Row, statusTone } from '../kit/records.ts';
import { rolesOf } from '../kit/roles.ts';
import {
  content,
  detailsOf,
  type Look,
  RowControls,
  RowStatus,
  SignedAmount,
  statusOf,
  tintOf,
  Under,
} from './recordParts.tsx';

interface Props {
  cols: RecordColumn[];
  row: Row;
  look?: Look;
  actions?: (row: Row) => ReactNode;
  /** Its place on the page: cards appear one after another. */
  place: number;
}

const ELSEWHERE = ['margin', 'opening_balance', 'closing_balance'];

export function RecordCard({ cols, row, look, actions, place }: Props) {
  const roles = rolesOf(cols, row);
  const details = detailsOf(
    roles,
    row,
    (column) =>
      column === roles.title ||
      column === roles.sub ||
      ELSEWHERE.includes(column.k) ||
      (column.k === 'type' && ledgerSide(row) !== null),
  );

  return (
    <article
      className={`${tintOf(row)} flex animate-rise flex-col gap-3 rounded-card p-4 shadow-card`}
      style={{ '--accent': look?.color, animationDelay: `${Math.min(place, 8) * 40}ms` } as CSSProperties}
    >
      <header className="flex items-start gap-3">
        {look?.icon && (
          <span className="relative">
            <IconTile icon={look.icon} color={look.color} size={44} />
            <span className="absolute -right-1.5 -bottom-1.5 overflow-hidden rounded-small *:block *:size-6! empty:hidden">
              {look.logo?.(row)}
            </span>
          </span>
        )}
        <div className="flex min-w-0 flex-1 flex-wrap items-start gap-x-3 gap-y-1">
          <div className="min-w-0 flex-1 basis-28">
            <h3 className="font-semibold">{roles.title && content(roles.title, row)}</h3>
            <Under roles={roles} row={row} />
          </div>
          <div className="ml-auto grid justify-items-end gap-1 text-lg">
            <SignedAmount roles={roles} row={row} />
            <RowStatus roles={roles} row={row} />
          </div>
        </div>
      </header>

      <Commission row={row} />
      <Details of={details.slice(0, 4)} />
      {details.length > 4 && (
        <details className="group">
          <summary className="reach w-fit font-medium text-brand text-dense">More details</summary>
          <div className="mt-2">
            <Details of={details.slice(4)} />
          </div>
        </details>
      )}
      <RowControls cols={cols} row={row} actions={actions} lead={balancesOf(row)} />
    </article>
  );
}

export function Details({ of }: { of: ReturnType<typeof detailsOf> }) {
  if (!of.length) return null;
  return (
    <dl className="grid gap-1.5 text-dense">
      {of.map(({ key, label, value }) => (
        <div key={key} className="flex justify-between gap-4">
          <dt className="max-w-1/2 shrink-0 text-soft">{label}</dt>
          <dd className="wrap-anywhere min-w-0 text-right font-medium tabular-nums">{value}</dd>
        </div>
      ))}
    </dl>
  );
}

function Commission({ row }: { row: Row }) {
  const margin = isBlank(row.margin) ? 0 : Number(row.margin);
  const tone = statusTone(statusOf(row));
  if (!margin || (tone !== 'ok' && tone !== 'wait')) return null;
  const label = margin < 0 ? 'Service charge' : tone === 'ok' ? 'Your commission' : 'Commission on success';
  return (
    <p className="flex justify-between gap-4 text-dense">
      <span className="text-soft">{label}</span>
      <b className={`figures font-semibold ${margin < 0 ? 'text-bad' : 'text-ok'}`}>
        {formatMoney(Math.abs(margin))}
      </b>
    </p>
  );
}

function balancesOf({ opening_balance: opening, closing_balance: closing }: Row) {
  if (isBlank(opening) && isBlank(closing)) return null;
  const amount = (value: unknown) => (isBlank(value) ? '—' : formatMoney(value));
  return (
    <p className="flex flex-1 basis-36 flex-wrap items-center gap-x-2 text-faint text-sm">
      <span className="figures">Opening {amount(opening)}</span>
      <ArrowRight aria-label="then" className="size-3.5" />
      <span className="figures">Closing {amount(closing)}</span>
    </p>
  );
}
