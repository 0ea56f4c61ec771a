import { dateText, formatMoney } from '../kit/format.ts';
import type { RecordColumn } from '../kit/records.ts';
import { BALANCE_COLUMNS, DayHistory } from '../lists/DayHistory.tsx';

const COLUMNS: RecordColumn[] = [
  { k: 'date_time', h: 'Date', r: (row) => dateText(row.date_time) },
  { k: 'mode', h: 'Mode' },
  { k: 'type', h: 'Type' },
  { k: 'amount', h: 'Amount', r: ({ amount }) => formatMoney(amount) },
  ...BALANCE_COLUMNS,
  {
    k: 'remark',
    h: 'Remark',
    r: ({ remark }) => remark && <span className="wrap-anywhere block wide:text-sm">{remark}</span>,
  },
  { k: 'status', h: 'Status' },
];

export const WalletLedgerTab = () => (
  <DayHistory
    module="wallet"
    action="history"
    cols={COLUMNS}
    cards={false}
    empty="Nothing moved on these days."
  />
);
