import type { ReactNode } from 'react';
import { dateText } from '../kit/format.ts';
import { cellText, isBlank, isDateKey, movedSign, type RecordColumn, type Row } from '../kit/records.ts';
import { serviceLogoUrl, serviceName } from '../logos/names.ts';
import { isPrivate, type Receipt } from './receipt.ts';

/** What names the thing that was bought. */
const THINGS = 'operator label gateway brand campaign_name'.split(' ');
/** What heads a row that belongs to no service. */
const OTHERS = 'name owner_name vle_name mode bank template from_user'.split(' ');
const ID_KEYS =
  'order_id orderid txn_id txnid transaction_id request_id reference ref_id application_no ack_no receipt id'.split(
    ' ',
  );
/** Shown elsewhere on the receipt, or named in full at its end. */
const NO_ROW = new Set(['status', 'amount', 'opening_balance', 'closing_balance']);

const first = (row: Row, keys: string[]) => {
  const key = keys.find((one) => !isBlank(row[one]));
  return key ? String(row[key]) : '';
};

/** The receipt of one row of a list. A row may bring its own, ready made, as `__receipt`. */
export function receiptFromRow(row: Row, cols: RecordColumn[], route = location.hash): Receipt {
  if (row.__receipt) return row.__receipt;

  const rows = new Map<string, [string, string]>();
  const add = (label: string, key: string, words?: ReactNode) => {
    const value = row[key];
    if (isBlank(value) || typeof value === 'object' || rows.has(label.toLowerCase())) return;
    // A list leaves out this year, and a receipt is kept for longer.
    const text = isDateKey(key) ? dateText(value) : typeof words === 'string' ? words : cellText(key, value);
    rows.set(label.toLowerCase(), [label, text]);
  };
  for (const { k, h, r } of cols) {
    if (!h || NO_ROW.has(k)) continue;
    const words = r?.(row);
    // Where there is nothing to tell, a list draws a dash or leaves the field out.
    if (!r || (words && words !== '—')) add(h, k, words);
  }
  add('Opening balance', 'opening_balance');
  add('Closing balance', 'closing_balance');

  return {
    title: first(row, THINGS) || serviceName(row, route) || first(row, OTHERS) || 'Transaction',
    status: isBlank(row.status) ? '' : String(row.status),
    amount: cellText('amount', row.amount),
    sign: movedSign(row),
    rows: [...rows.values()],
    id: first(row, ID_KEYS),
    svc: serviceLogoUrl(row, route) ?? '',
  };
}

export interface ResultPage {
  title: string;
  status: string;
  /** Written as money already. */
  amount: string;
  rows: readonly (readonly [label: string, value: string | null | undefined])[];
}

/** The receipt of what a result page shows. */
export function receiptFromResult({ title, status, amount, rows }: ResultPage): Receipt {
  const filled = rows.flatMap(([label, value]): [string, string][] =>
    value && value !== 'undefined' ? [[label, value]] : [],
  );
  const labelled = (pattern: RegExp) =>
    filled.find(([label]) => pattern.test(label) && !isPrivate(label))?.[1];
  const operator_type = /^dth/i.test(title) ? 'DTH' : /google/i.test(title) ? 'GOOGLEPLAY' : '';
  const svc = serviceLogoUrl(
    { operator: labelled(/^(operator|biller)$/i), operator_type },
    /bill/i.test(title) ? 'bills' : '',
  );
  return {
    title,
    status,
    amount,
    sign: '',
    rows: filled,
    id: labelled(/order|transaction|txn/i),
    svc: svc ?? '',
  };
}
