import type { ReactNode } from 'react';
import { maybe_paise, NOTHING, plus, rupees } from '../../contract/money.ts';
import { formatMoney } from './format.ts';
import { formatDocDate } from './loose-date.ts';

/** A row as the service answered it. */
// biome-ignore lint/suspicious/noExplicitAny: every module answers rows of its own
export type Row = Record<string, any>;

export interface RecordColumn {
  /** The key of the row. */
  k: string;
  /** The header; an empty one marks a column that holds only controls. */
  h: string;
  r?: (row: Row) => ReactNode;
}

export type Tone = 'ok' | 'wait' | 'bad' | 'none';

export const isBlank = (value: unknown) =>
  value === undefined || value === null || value === '' || value === '-' || value === 'null';

// Only where a word begins: a `corporate_id` holds no rate.
const MONEY =
  /(?:^|_)(?:amount|balance|debit|credit|margin|rate|price|total|fee|charge|paid|cashback|commission|income)/i;
const DATE = /date|time|since|created/i;

export const isMoneyKey = (key: string) => MONEY.test(key);
export const isDateKey = (key: string) => DATE.test(key);

export function statusTone(status: unknown): Tone {
  const word = String(status ?? '').toLowerCase();
  if (/^(success|approved|completed|answered|active|yes)/.test(word)) return 'ok';
  if (/^(pending|process|submitted|paywait|open|objection|on hold)/.test(word)) return 'wait';
  return /^(fail|rejected|inactive|blocked|cancel)|^no$/.test(word) ? 'bad' : 'none';
}

/** "credit" or "debit" for the rows of a ledger. */
export function ledgerSide(row: Row): 'credit' | 'debit' | null {
  const type = String(row.type ?? '').toLowerCase();
  return type === 'credit' || type === 'debit' ? type : null;
}

/** The same for money that has moved: a top-up that waits or failed has brought nothing. */
export const movedSide = (row: Row) =>
  !row.sale_page && ledgerSide(row) === 'credit' && ['wait', 'bad'].includes(statusTone(row.status))
    ? null
    : ledgerSide(row);

const SIGNS = { credit: '+', debit: '−' };

export function movedSign(row: Row): string {
  const side = movedSide(row);
  return side ? SIGNS[side] : '';
}

/** A value as its key asks for it: money as money, everything else as it is. */
export function cellText(key: string, value: unknown): string {
  if (isBlank(value)) return '';
  // Of one list, some rows have it from our form and others from a company's.
  if (key === 'dob') return formatDocDate(value) || String(value);
  const number = typeof value === 'string' && !value.trim() ? Number.NaN : Number(value);
  return isMoneyKey(key) && Number.isFinite(number) ? formatMoney(value) : String(value);
}

/** The rows' amounts together; what is no amount counts as nothing. */
export const sumOfAmounts = (rows: readonly Row[]) =>
  rupees(plus(...rows.map(({ amount }) => maybe_paise(amount) ?? NOTHING)));
