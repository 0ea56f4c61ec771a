/*
 * Sets the columns of the Find PAN history: k names the row's field, h its heading, with the
 * shared balance columns after the amount.
 */
import type { RecordColumn } from '../../kit/records.ts';
import { BALANCE_COLUMNS } from '../../lists/DayHistory.tsx';

export const findPanColumns: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'name', h: 'Name' },
  { k: 'pan', h: 'PAN' },
  { k: 'uid', h: 'Aadhaar' },
  { k: 'dob', h: 'Date of birth' },
  { k: 'order_id', h: 'Order' },
  { k: 'amount', h: 'Amount' },
  ...BALANCE_COLUMNS,
  { k: 'remark', h: 'Remark' },
  { k: 'status', h: 'Status' },
];
