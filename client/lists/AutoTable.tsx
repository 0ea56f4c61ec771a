/*
 * Takes the columns from the first row alone and hands them to the list with all rows; each cell
 * is then drawn by its key, as a pill, a badge or text.
 */
import type { ReactNode } from 'react';
import { StatusPill } from '../kit/Badge.tsx';
import { cellText, isBlank, ledgerSide, type RecordColumn, type Row } from '../kit/records.ts';
import { RecordList } from './RecordList.tsx';
import { SideBadge } from './recordParts.tsx';

const INTERNAL = ['id', 'user_id', 'web_url', 'is_prime', 'is_dispute', 'time'];

interface Props {
  rows: Row[];
  extra?: (row: Row) => ReactNode;
  empty?: string;
}

/** A list whose columns are the keys of its rows. */
export function AutoTable({ rows, extra, empty }: Props) {
  // `typeof null` is "object", so a key that is null in the first row gets no column either.
  // "opening_balance" is headed "opening balance".
  const cols = Object.entries(rows[0] ?? {})
    .filter(([key, value]) => !INTERNAL.includes(key) && typeof value !== 'object')
    .map(([k]): RecordColumn => ({ k, h: k.replaceAll('_', ' '), r: (row) => shownValue(k, row) }));
  return <RecordList cols={cols} rows={rows} actions={extra} empty={empty} />;
}

function shownValue(key: string, row: Row) {
  const value = row[key];
  if (key === 'status' || key === 'state') return isBlank(value) ? null : <StatusPill s={value} />;
  // A type without a ledger side falls through to text.
  if (key === 'type' && ledgerSide(row)) return <SideBadge row={row} />;
  return cellText(key, value);
}
