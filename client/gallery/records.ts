/*
 * Supplies fixed rows and column lists for showing record tables without a server. The order rows
 * are generated by cycling through short arrays, with one row overlaid by extra long values, while
 * the two wallet movements are written out by hand. The column lists choose which row fields get a
 * heading, so a row may hold fields that no column names.
 */
import type { RecordColumn, Row } from '../kit/records.ts';

const SHOPS = ['Corner Shop', 'Mobile Point', 'Ganesh Stores', 'Bhavani Telecom'];
const OPERATORS = ['Jio', 'Airtel', 'Tata Play', 'Vi', 'BSNL'];
const STATES = ['success', 'pending', 'success', 'failed', 'success'];
const AMOUNTS = [299, 859, 450, 199, 1299, 107];

/** Long enough to push anything off a phone's screen. */
const LONG: Row = {
  // Only this year goes without saying.
  date_time: '2025-12-31 15:56:05',
  operator: 'West Bengal State Electricity Distribution Company Limited',
  owner_name: 'Shree Ganesh Mobile Recharge and Bill Payment Point',
  order_id: 'BR00091827364554637281900000ABCDEFGHIJ0009182736455463',
  amount: '12500000.00',
  status: 'Pending approval',
};

/**
 * Minutes fall from 59 at the first row to 15 at the last, so rows run newest first except the
 * overlaid one. Shops, operators and amounts cycle by 4, 5 and 6, a combination that repeats only
 * after 60 rows, more than the 45 here. Operator and status both cycle by 5 and so stay paired:
 * row 1 gives 'Airtel' and 'pending'. LONG is spread last to win over the generated fields of row
 * 3; for other rows the spread of false adds nothing.
 */
export const orders: Row[] = Array.from({ length: 45 }, (_, at) => ({
  id: at + 1,
  date_time: `2026-01-05 15:${String(59 - at).padStart(2, '0')}:05`,
  owner_name: SHOPS[at % 4],
  username: `RT${5820417 + at}`,
  operator: OPERATORS[at % 5],
  number: String(9876543210 - at * 7919),
  amount: `${AMOUNTS[at % 6]}.00`,
  margin: at % 5 ? '7.47' : '-3.00',
  status: STATES[at % 5],
  order_id: `26010515${5900 - at}A1B2`,
  opening_balance: '12480.50',
  closing_balance: '12188.97',
  ...(at === 3 && LONG),
}));

export const orderColumns: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'operator', h: 'Operator' },
  { k: 'number', h: 'Number' },
  { k: 'amount', h: 'Amount' },
  { k: 'order_id', h: 'Order ID' },
  { k: 'status', h: 'Status' },
];

/**
 * Newest first, with balances that chain: 7480.50 + 5000.00 = 12480.50, which opens the later
 * debit, and 12480.50 − 291.53 = 12188.97. Change one figure and the others must follow.
 */
export const movements: Row[] = [
  {
    id: 1,
    date_time: '2026-01-05 15:04:05',
    label: 'Mobile recharge',
    type: 'debit',
    amount: '291.53',
    opening_balance: '12480.50',
    closing_balance: '12188.97',
  },
  {
    id: 2,
    date_time: '2026-01-05 11:20:00',
    label: 'Money added by UPI',
    type: 'credit',
    amount: '5000.00',
    opening_balance: '7480.50',
    closing_balance: '12480.50',
  },
];

export const movementColumns: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'label', h: 'Movement' },
  { k: 'type', h: 'Type' },
  { k: 'amount', h: 'Amount' },
];
