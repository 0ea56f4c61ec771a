/*
 * Lists wallet movements through the shared day history, which gets a fixed set of columns, the
 * module and action to ask, and saleLink for its actions.
 */
import { listDate } from '../kit/dates.ts';
import { formatMoney } from '../kit/format.ts';
import type { RecordColumn } from '../kit/records.ts';
import { BALANCE_COLUMNS, DayHistory, MODE, MOVED, withModes } from '../lists/DayHistory.tsx';
import { saleLink } from './saleLink.tsx';

/**
 * Built once at module level, so the same array is passed on every render.
 */
const COLUMNS: RecordColumn[] = [
  { k: 'date_time', h: 'Date', r: (row) => listDate(row.date_time) },
  MODE,
  { k: 'type', h: 'Type' },
  { k: 'amount', h: 'Amount', r: ({ amount }) => formatMoney(amount) },
  ...BALANCE_COLUMNS,
  { k: 'remark', h: 'Remark' },
  MOVED,
];

export const WalletLedgerTab = () => (
  <DayHistory
    module="wallet"
    action="history"
    cols={COLUMNS}
    cards={false}
    shown={withModes}
    actions={saleLink}
    empty="Nothing moved on these days."
  />
);
