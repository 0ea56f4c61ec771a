/*
 * Describes the columns of the bank account history and gives a pending row its two actions.
 * Checking asks the server for the order's status and then has the caller refresh; resuming asks
 * for a fresh redirect and passes it up through onOpen, so this code opens no page itself.
 */
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { RowError } from '../../kit/MessageBox.tsx';
import type { RecordColumn, Row } from '../../kit/records.ts';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { BALANCE_COLUMNS } from '../../lists/DayHistory.tsx';

export const bankAccountColumns: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'name', h: 'Customer' },
  { k: 'account_type_name', h: 'Account type' },
  { k: 'phone', h: 'Mobile' },
  { k: 'order_id', h: 'Order' },
  { k: 'account_no', h: 'Account number' },
  { k: 'ifsc', h: 'IFSC' },
  { k: 'amount', h: 'Amount' },
  ...BALANCE_COLUMNS,
  { k: 'pancard', h: 'PAN' },
  { k: 'email', h: 'Email' },
  { k: 'bank_name', h: 'Bank' },
  { k: 'branch', h: 'Branch' },
  { k: 'cif', h: 'CIF' },
  { k: 'request_id', h: 'Request id' },
  { k: 'remark', h: 'Remark' },
  { k: 'status', h: 'Status' },
];

/** Opens the bank's page of an order. */
export type OnOpen = (orderId: string, address: string) => void;

/** For a customer who has left that page before he was through. */
export async function resume(order_id: string, onOpen: OnOpen) {
  // An answer without a redirect is no error here: onOpen is simply not called.
  const { redirect } = await callApi<{ redirect?: string }>('bankacc', 'resume', { order_id });
  if (redirect) onOpen(order_id, redirect);
}

interface Props {
  row: Row;
  onChecked: () => unknown;
  onOpen: OnOpen;
}

/** For a request that still waits for its customer. */
export function BankRowActions({ row: { order_id, status }, onChecked, onOpen }: Props) {
  // Stands above the early return because React needs the same hooks on each render, also once the
  // row stops being pending. Both buttons share this one busy flag and error.
  const { run, busy, err } = useAction();
  if (String(status).toLowerCase() !== 'pending') return null;

  async function check() {
    // The toast waits for both the answer and the refresh, so a failure in either skips it.
    await callApi('bankacc', 'order_status', { order_id });
    await onChecked();
    toast('Status checked.');
  }
  return (
    <>
      <Button kind="plain" size="small" disabled={busy} onClick={() => run(check)}>
        Check
      </Button>
      <Button
        kind="plain"
        size="small"
        disabled={busy}
        onClick={() => run(() => resume(String(order_id), onOpen))}
      >
        Resume
      </Button>
      <RowError msg={err} />
    </>
  );
}
