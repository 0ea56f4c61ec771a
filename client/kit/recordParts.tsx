/*
 * Lays out a row of any list as a card and draws the card's parts. `rolesOf` comes first: for one
 * row it sorts the columns that have a header into status, date, amount, title and the line below.
 * Its result then goes, together with that same row, to the helpers and components for the head,
 * the details and the status. Columns without a header take no role and come back as controls in
 * the foot.
 */
import type { LucideIcon } from 'lucide-react';
import { Fragment, type ReactNode } from 'react';
import { RowShareButton } from '../receipt/RowShareButton.tsx';
import { Badge, StatusPill } from './Badge.tsx';
import { dateText } from './format.ts';
import {
  cellText,
  isBlank,
  isDateKey,
  ledgerSide,
  type RecordColumn,
  type Row,
  statusTone,
} from './records.ts';

/** What a list adds to its rows. */
export interface Look {
  icon?: LucideIcon;
  color?: string;
  /** A picture for the row, such as its operator's. */
  logo?: (row: Row) => ReactNode;
}

export const SideBadge = ({ row }: { row: Row }) => (
  <Badge tone={ledgerSide(row) === 'credit' ? 'ok' : 'bad'}>{String(row.type)}</Badge>
);

/** The content of one field, wherever fields stand by themselves. */
export function content(column: RecordColumn, row: Row): ReactNode {
  // A column's own renderer goes first, even for a blank value; the badge and the formatting by
  // key are for columns without one.
  if (column.r) return column.r(row);
  if (column.k === 'type' && ledgerSide(row)) return <SideBadge row={row} />;
  return cellText(column.k, row[column.k]);
}

/**
 * A zero is not nothing: 0 still counts as content.
 */
export const isNothing = (node: ReactNode) =>
  node === null || node === undefined || node === false || node === '';

/**
 * The order is the priority. "number" stands last, so a row with an operator is titled by it and
 * keeps its number for the line below.
 */
const TITLES = [
  'label',
  'operator',
  'gateway',
  'name',
  'owner_name',
  'vle_name',
  'mode',
  'username',
  'user',
  'complaint_type',
  'bank',
  'template',
  'from_user',
  'order_id',
  'number',
];
const SUBS = ['number', 'account_no', 'mobile_no', 'mobile'];

/** Which column of a list plays which part on a card. It differs by row, since blank values are passed over. */
export function rolesOf(columns: RecordColumn[], row: Row) {
  const data = columns.filter((column) => column.h);
  const status = data.find(({ k }) => k === 'status' || k === 'state');
  // The status column is passed over, so that one column never fills both roles.
  const date = data.find(({ k }) => k !== status?.k && isDateKey(k));
  // The exact key "amount" wins wherever it stands; only without it does the first key that begins
  // with amount, total or income count.
  const amount =
    data.find(({ k }) => k === 'amount') ?? data.find(({ k }) => /^(amount|total|income)/i.test(k));
  const rest = data.filter((column) => column !== status && column !== date && column !== amount);

  // Searches `rest` only, so status, date and amount cannot become the title or the line below it.
  const filled = (key: string) => rest.find(({ k }) => k === key && !isBlank(row[k]));
  const first = (keys: string[]) => keys.map(filled).find(Boolean);
  const title = first(TITLES) ?? rest.find(({ k }) => !isBlank(row[k]));
  // The title's key is left out, or a row titled by its number would show the number twice.
  const sub = first(SUBS.filter((key) => key !== title?.k));
  return { status, date, amount, rest, title, sub };
}

export type Roles = ReturnType<typeof rolesOf>;

/** A renderer may add a second figure after " · "; the head of a card has room for the first one. */
export function amountOf(roles: Roles, row: Row) {
  if (!roles.amount) return { amount: '' as ReactNode, split: false };
  const whole = content(roles.amount, row);
  const split = typeof whole === 'string' && whole.includes(' · ');
  // "₹500.00 · ₹5.00 fee" gives "₹500.00" here; `detailsOf` shows the whole text.
  return { amount: split ? whole.slice(0, whole.indexOf(' · ')) : whole, split };
}

export function detailsOf(roles: Roles, row: Row, without: (column: RecordColumn) => boolean) {
  const columns = roles.rest.filter((column) => !without(column));
  // The head shows only the first figure, so the full amount leads the details. `filter` has made
  // a new array, so `roles.rest` is not changed.
  if (roles.amount && amountOf(roles, row).split) columns.unshift(roles.amount);
  // A column with a renderer passes even when its value is blank, as it may draw from other
  // fields; it drops out below if it draws nothing.
  return columns
    .filter(({ k, r }) => r || !isBlank(row[k]))
    .map((column) => ({ key: column.k, label: column.h, value: content(column, row) }))
    .filter(({ value }) => !isNothing(value));
}

export const whenOf = (roles: Roles, row: Row) =>
  roles.date && !isBlank(row[roles.date.k]) ? dateText(row[roles.date.k]) : '';

/** Number and date under a title; each keeps together when the line breaks. */
export function Under({ roles, row }: { roles: Roles; row: Row }) {
  const parts = [roles.sub && String(row[roles.sub.k]), whenOf(roles, row)].filter(Boolean);
  return parts.map((part, at) => (
    <Fragment key={at}>
      {at > 0 && ' · '}
      <span className="inline-block">{part}</span>
    </Fragment>
  ));
}

export const statusOf = (row: Row) => row.status ?? row.state;

const TINTS = { ok: 'tint-ok', wait: 'tint-wait', bad: 'tint-bad', none: 'tint-none' };
export const tintOf = (row: Row) => TINTS[statusTone(statusOf(row))];

export function RowStatus({ roles, row }: { roles: Roles; row: Row }) {
  const { status } = roles;
  // A blank status draws nothing, even if the column has a renderer.
  if (!status || isBlank(row[status.k])) return null;
  return status.r ? status.r(row) : <StatusPill s={row[status.k]} />;
}

const SIGNS = { credit: '+', debit: '−' };

export function SignedAmount({ roles, row }: { roles: Roles; row: Row }) {
  const { amount } = amountOf(roles, row);
  if (isNothing(amount)) return null;
  const side = ledgerSide(row);
  return (
    <span
      className={`figures font-semibold ${side === 'credit' ? 'text-ok' : side === 'debit' ? 'text-bad' : ''}`}
    >
      {side && SIGNS[side]}
      {amount}
    </span>
  );
}

interface ControlsProps {
  cols: RecordColumn[];
  row: Row;
  actions?: (row: Row) => ReactNode;
}

/**
 * An amount of 0 is not blank, so it is enough for a receipt.
 */
export const hasReceipt = (row: Row) => !isBlank(row.amount) || !isBlank(row.status);

/** What one can do with a row, at the foot of its card. */
export function RowControls({ cols, row, actions }: ControlsProps) {
  // These are the columns that `rolesOf` leaves out for want of a header.
  const controls = [
    ...cols.filter(({ h }) => !h).map((column) => content(column, row)),
    actions?.(row),
  ].filter((node) => !isNothing(node));
  if (!controls.length && !hasReceipt(row)) return null;
  return (
    <footer className="mt-auto flex flex-wrap items-center gap-2 border-line border-t pt-3">
      {controls.map((node, at) => (
        <Fragment key={at}>{node}</Fragment>
      ))}
      {hasReceipt(row) && <RowShareButton row={row} cols={cols} />}
    </footer>
  );
}
