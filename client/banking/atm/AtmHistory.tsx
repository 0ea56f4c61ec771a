/*
 * Lists the shop's withdrawals by period and lets a pending one be checked by hand. DayHistory
 * hands each row and its reload function to CheckWithdrawal, which asks the server and then
 * reloads the list, so a new status comes from the list and not from the answer to the check.
 */
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { formatMoney } from '../../kit/format.ts';
import { RowError } from '../../kit/MessageBox.tsx';
import type { RecordColumn, Row } from '../../kit/records.ts';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { DayHistory } from '../../lists/DayHistory.tsx';

export const atmColumns: RecordColumn[] = [
  { k: 'created_at', h: 'Date' },
  { k: 'request_id', h: 'Request' },
  { k: 'customer_mobile', h: 'Customer' },
  { k: 'amount', h: 'Amount' },
  // Nothing is known of it before the customer has paid.
  { k: 'commission', h: 'Commission', r: (row) => row.status !== 'Pending' && formatMoney(row.commission) },
  { k: 'status', h: 'Status' },
];

/** Asks how a withdrawal stands that nobody has confirmed: its customer waits for the cash. */
export function CheckWithdrawal({ row: { id, status }, reload }: { row: Row; reload: () => unknown }) {
  const { run, busy, err } = useAction();
  // The match is exact, capital letter included. The hook above has to run before this return,
  // since a reload can turn a pending row into a finished one.
  if (status !== 'Pending') return null;
  async function check() {
    // Reloading comes after the answer, so that the list is read once the check is through.
    await callApi('upiatm', 'qr_status', { id });
    await reload();
    toast('Status checked.');
  }
  return (
    <>
      <Button kind="plain" size="small" busy={busy} onClick={() => run(check)}>
        Check
      </Button>
      <RowError msg={err} />
    </>
  );
}

export const AtmHistory = () => (
  <section aria-label="My withdrawals">
    <h2 className="mt-2 mb-1 font-semibold text-lg">My withdrawals</h2>
    <DayHistory
      module="upiatm"
      action="history"
      cols={atmColumns}
      empty="No withdrawals in this period."
      actions={(row, reload) => <CheckWithdrawal row={row} reload={reload} />}
    />
  </section>
);
