/*
 * Sets the columns and their order for the history of offline PAN applications. Type, amount and
 * status are drawn by a function, the others have none here, and the shared balance columns go in
 * just before the status.
 */
import { StatusPill } from '../../kit/Badge.tsx';
import { formatMoney } from '../../kit/format.ts';
import type { RecordColumn } from '../../kit/records.ts';
import { BALANCE_COLUMNS } from '../../lists/DayHistory.tsx';
import { kindWords } from './words.ts';

export const paamPanColumns: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'name', h: 'Applicant' },
  { k: 'kind', h: 'Type', r: ({ kind }) => kindWords(kind) },
  { k: 'mobile', h: 'Mobile' },
  { k: 'order_id', h: 'Order' },
  { k: 'amount', h: 'Amount', r: ({ amount }) => formatMoney(amount) },
  { k: 'ack_no', h: 'Acknowledgement' },
  { k: 'pan_number', h: 'PAN' },
  { k: 'remark', h: 'Remark' },
  ...BALANCE_COLUMNS,
  { k: 'status', h: 'Status', r: ({ status }) => <StatusPill s={status} /> },
];
