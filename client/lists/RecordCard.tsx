/*
 * Draws one record as a card. rolesOf shares out the columns between the head and the rest, and
 * detailsOf turns the rest into pairs of label and value, among which commissionOf puts what was
 * earned or charged. The first pairs stand open; the others go to RowControls, which shows them
 * folded in the foot, below the line from balancesOf. No state is kept here: the card follows from
 * its props.
 */
import { ArrowRight } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { formatMoney } from '../kit/format.ts';
import { IconTile } from '../kit/Icon.tsx';
import { isBlank, isMoneyKey, ledgerSide, type RecordColumn, type Row, statusTone } from '../kit/records.ts';
import { rolesOf } from '../kit/roles.ts';
import { asWritten } from '../kit/words.ts';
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
  /**
   * The logo sits on a corner of the icon, so a look without an icon shows no logo either.
   */
  look?: Look;
  actions?: (row: Row) => ReactNode;
  /** Its place on the page: cards appear one after another. */
  place: number;
}

/**
 * commissionOf and balancesOf show these fields, so a column for them would say the same twice. A
 * margin that commissionOf leaves out, as after a failure, is not listed as a detail either.
 */
const ELSEWHERE = ['margin', 'opening_balance', 'closing_balance'];

export function RecordCard({ cols, row, look, actions, place }: Props) {
  const roles = rolesOf(cols, row);
  // A type column is dropped only for a row with a ledger side; other rows still list it.
  const details = detailsOf(
    roles,
    row,
    (column) =>
      column === roles.title ||
      column === roles.sub ||
      ELSEWHERE.includes(column.k) ||
      (column.k === 'type' && ledgerSide(row) !== null),
  );

  // What was paid and earned stands together, and before the numbers.
  const [commission, isMoney] = [commissionOf(row), ({ key }: Detail) => isMoneyKey(key)];
  const listed = [...details.filter(isMoney), ...commission, ...details.filter((one) => !isMoney(one))];
  // The commission takes none of the four places. With two money details, a commission and four
  // others, seven are listed and five stand open: both money details, the commission and two
  // others.
  const most = 4 + commission.length;

  // The delay grows by 40 ms a card and stops at the ninth: place 3 waits 120 ms, place 8 and
  // those after it 320 ms.
  return (
    <article
      className={`${tintOf(row)} flex animate-rise flex-col gap-1 rounded-card px-3 py-2 shadow-card`}
      style={{ '--accent': look?.color, animationDelay: `${Math.min(place, 8) * 40}ms` } as CSSProperties}
    >
      <header className="flex items-start gap-2.5">
        {look?.icon && (
          <span className="relative">
            <IconTile icon={look.icon} color={look.color} size={38} />
            <span className="absolute -right-1.5 -bottom-1.5 overflow-hidden rounded-small *:block *:size-5! empty:hidden">
              {look.logo?.(row)}
            </span>
          </span>
        )}
        {/* An amount that a long name leaves no room for floats to the line below, beside number and date. */}
        <div className="min-w-0 flex-1">
          <h3 className="mr-2 inline font-semibold leading-tight">
            {roles.title && content(roles.title, row)}
          </h3>
          <span className="inline-block align-middle">
            <RowStatus roles={roles} row={row} />
          </span>
          <span className="float-right ml-1 text-lg leading-6">
            <SignedAmount roles={roles} row={row} />
          </span>
          <Under roles={roles} row={row} />
        </div>
      </header>

      <Details pairs of={listed.slice(0, most)} />
      {balancesOf(row)}
      <RowControls
        cols={cols}
        row={row}
        actions={actions}
        more={
          listed.length > most && (
            <details className="ml-auto open:w-full">
              <summary className="reach w-fit font-medium text-brand text-sm">More details</summary>
              <Details pairs of={listed.slice(most)} />
            </details>
          )
        }
      />
    </article>
  );
}

type Detail = ReturnType<typeof detailsOf>[number];

/** Each in a line; with `pairs`, two short ones share it. */
export const Details = ({ of, pairs }: { of: Detail[]; pairs?: boolean }) =>
  of.length > 0 && (
    <dl className={pairs ? 'flex flex-wrap gap-x-4 text-sm leading-[1.4]' : 'grid gap-1.5 text-dense'}>
      {of.map(({ key, label, value }) => (
        <div key={key} className="flex max-w-full grow justify-between gap-x-2">
          <dt className="shrink-0 text-soft">{label}</dt>
          <dd
            translate={asWritten(value)}
            className="wrap-anywhere min-w-0 text-right font-medium tabular-nums"
          >
            {value}
          </dd>
        </div>
      ))}
    </dl>
  );

/**
 * Gives a list of one or none, so that the caller can spread it and count it without asking
 * whether there is a commission.
 */
function commissionOf(row: Row): Detail[] {
  // Text that is no number becomes NaN, which the check below drops just like zero.
  const margin = isBlank(row.margin) ? 0 : Number(row.margin);
  const tone = statusTone(statusOf(row));
  if (!margin || (tone !== 'ok' && tone !== 'wait')) return [];
  // The sign counts before the tone: -5 is a service charge even while the order waits, whereas 12
  // is then a commission on success.
  const label = margin < 0 ? 'Service charge' : tone === 'ok' ? 'Your commission' : 'Commission on success';
  // The minus is taken off, since label and colour already tell the direction.
  const value = (
    <b className={`figures font-semibold ${margin < 0 ? 'text-bad' : 'text-ok'}`}>
      {formatMoney(Math.abs(margin))}
    </b>
  );
  return [{ key: 'margin', label, value }];
}

/**
 * One known balance is enough for the line, with a dash in place of the other.
 */
function balancesOf({ opening_balance: opening, closing_balance: closing }: Row) {
  if (isBlank(opening) && isBlank(closing)) return null;
  const amount = (value: unknown) => (isBlank(value) ? '—' : formatMoney(value));
  return (
    <p translate="no" className="flex flex-wrap items-center gap-x-1.5 text-faint text-sm">
      <span className="figures">Opening {amount(opening)}</span>
      <ArrowRight aria-label="then" className="size-3.5" />
      <span className="figures">Closing {amount(closing)}</span>
    </p>
  );
}
