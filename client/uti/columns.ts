// What a member's lists of this room show.

import { formatMoney } from '../kit/format.ts';
import type { RecordColumn, Row } from '../kit/records.ts';
import { BALANCE_COLUMNS } from '../lists/DayHistory.tsx';

const PAID: RecordColumn[] = [...BALANCE_COLUMNS, { k: 'status', h: 'Status' }];

export const pan2Columns: RecordColumn[] = [
  { k: 'created_at', h: 'Date' },
  { k: 'name', h: 'Applicant' },
  { k: 'mode', h: 'Card' },
  { k: 'application_no', h: 'Reference', r: (row) => row.application_no || '—' },
  { k: 'amount', h: 'Amount' },
  ...PAID,
];

/** The card in words also on the customer's receipt, which shows what the row holds. */
export const withCardWords = (rows: Row[]): Row[] =>
  rows.map((row) => ({ ...row, mode: row.mode === 'E' ? 'e-PAN' : 'Physical' }));

/** The wallet's movements that are a service's only orders: a customer's receipt tells a price, and no debit. */
export const asPrices = (rows: Row[]): Row[] => rows.map(({ type, ...row }) => row);

const debitColumns = (amount: string): RecordColumn[] => [
  { k: 'date_time', h: 'Date' },
  { k: 'order_id', h: 'Order' },
  { k: 'amount', h: amount },
  { k: 'remark', h: 'Details' },
  ...PAID,
];

export const chargeColumns = debitColumns('Amount');
export const policyColumns = debitColumns('Premium');

export const tokenColumns: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'vle_name', h: 'PSA' },
  { k: 'vle_id', h: 'PSA ID' },
  { k: 'type', h: 'Type', r: (row) => String(row.type ?? '').toUpperCase() },
  { k: 'qty', h: 'Tokens' },
  { k: 'rate', h: 'Rate', r: (row) => formatMoney(row.rate) },
  { k: 'order_id', h: 'Order' },
  { k: 'amount', h: 'Amount' },
  { k: 'remark', h: 'Remark' },
  ...PAID,
];
