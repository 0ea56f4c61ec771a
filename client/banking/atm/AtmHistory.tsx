import type { RecordColumn } from '../../kit/records.ts';
import { DayHistory } from '../../lists/DayHistory.tsx';

export const atmColumns: RecordColumn[] = [
  { k: 'created_at', h: 'Date' },
  { k: 'request_id', h: 'Request' },
  { k: 'customer_mobile', h: 'Customer' },
  { k: 'amount', h: 'Amount' },
  { k: 'commission', h: 'Commission' },
  { k: 'status', h: 'Status' },
];

export const AtmHistory = () => (
  <section aria-label="My withdrawals">
    <h2 className="mt-2 mb-1 font-semibold text-lg">My withdrawals</h2>
    <DayHistory module="upiatm" action="history" cols={atmColumns} empty="No withdrawals in this period." />
  </section>
);
