import type { LucideIcon } from 'lucide-react';
import { Fragment, type ReactNode } from 'react';
import { Badge, StatusPill } from '../kit/Badge.tsx';
import { GroupedNumber } from '../kit/GroupedNumber.tsx';
import { LongText } from '../kit/LongText.tsx';
import {
  isBlank,
  ledgerSide,
  movedSide,
  movedSign,
  type RecordColumn,
  type Row,
  statusTone,
} from '../kit/records.ts';
import { amountOf, plainContent, type Roles, whenOf } from '../kit/roles.ts';
import { RowShareButton } from '../receipt/RowShareButton.tsx';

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
  if (column.r) return column.r(row);
  if (column.k === 'type' && ledgerSide(row)) return <SideBadge row={row} />;
  return plainContent(column, row);
}

/** A remark of some sentences must not push everything else out of sight. */
export const folded = (node: ReactNode) =>
  typeof node === 'string' && node.length > 40 ? <LongText>{node}</LongText> : node;

const isNothing = (node: ReactNode) => node === null || node === undefined || node === false || node === '';

/** What a card lists below its head. */
export function detailsOf(roles: Roles, row: Row, without: (column: RecordColumn) => boolean) {
  const columns = roles.rest.filter((column) => !without(column));
  if (roles.amount && amountOf(roles, row).split) columns.unshift(roles.amount);
  return columns
    .filter(({ k, r }) => r || !isBlank(row[k]))
    .map((column) => ({ key: column.k, label: column.h, value: folded(content(column, row)) }))
    .filter(({ value }) => !isNothing(value));
}

/** Number and date under a title. */
export function Under({ roles, row }: { roles: Roles; row: Row }) {
  const parts = [roles.sub ? String(row[roles.sub.k]) : '', whenOf(roles, row) ?? ''].filter(Boolean);
  return (
    <span className="dotted min-w-min whitespace-nowrap text-faint text-sm tabular-nums">
      {parts.map((part) => (
        <GroupedNumber key={part} number={part} />
      ))}
    </span>
  );
}

export const statusOf = (row: Row) => row.status ?? row.state;

const TINTS = { ok: 'tint-ok', wait: 'tint-wait', bad: 'tint-bad', none: 'tint-none' };
export const tintOf = (row: Row) => TINTS[statusTone(statusOf(row))];

export function RowStatus({ roles, row }: { roles: Roles; row: Row }) {
  const { status } = roles;
  if (!status || isBlank(row[status.k])) return null;
  return status.r ? status.r(row) : <StatusPill s={row[status.k]} />;
}

export function SignedAmount({ roles, row }: { roles: Roles; row: Row }) {
  const { amount } = amountOf(roles, row);
  if (isNothing(amount)) return null;
  const side = movedSide(row);
  return (
    <span
      translate="no"
      className={`figures font-semibold ${side === 'credit' ? 'text-ok' : side === 'debit' ? 'text-bad' : ''}`}
    >
      {movedSign(row)}
      {amount}
    </span>
  );
}

interface ControlsProps {
  cols: RecordColumn[];
  row: Row;
  actions?: (row: Row) => ReactNode;
  /** What a tap opens below them. */
  more?: ReactNode;
}

/**
 * What a movement of the wallet paid for has its receipt in its own history: here stands what the shop paid. And whoever
 * shares a gift card or a link to a store means that.
 */
export const hasReceipt = (row: Row) => !row.sale_page && (!isBlank(row.amount) || !isBlank(row.status));

/** What one can do with a row, at the foot of its card. */
export function RowControls({ cols, row, actions, more }: ControlsProps) {
  const controls = [
    ...cols.filter(({ h }) => !h).map((column) => content(column, row)),
    actions?.(row),
  ].filter((node) => !isNothing(node));
  if (!controls.length && !hasReceipt(row) && !more) return null;
  return (
    <footer className="mt-auto flex flex-wrap items-center gap-2">
      {controls.map((node, at) => (
        <Fragment key={at}>{node}</Fragment>
      ))}
      {hasReceipt(row) && <RowShareButton row={row} cols={cols} />}
      {more}
    </footer>
  );
}
