/*
 * Holds the columns of the NSDL history and the buttons that go with one of its rows. Tracking
 * asks by the acknowledgement number and shows the answer in a sheet; resuming asks by the row's
 * id for an address and passes it to onOpen. Both run through one useAction, so they share one
 * busy mark and one error line.
 */
import { useState } from 'react';
import { APPLICATION_TYPES, type ApplicationType } from '../../../contract/pan.ts';
import { callApi } from '../../frame/api.ts';
import { openPaymentPage } from '../../frame/payment-page.ts';
import { Button } from '../../kit/Button.tsx';
import { JsonDetails } from '../../kit/JsonDetails.tsx';
import { RowError } from '../../kit/MessageBox.tsx';
import type { RecordColumn, Row } from '../../kit/records.ts';
import { Sheet } from '../../kit/Sheet.tsx';
import { useAction } from '../../kit/useAction.ts';
import { BALANCE_COLUMNS } from '../../lists/DayHistory.tsx';

export const nsdlHistoryColumns: RecordColumn[] = [
  { k: 'date_time', h: 'Date' },
  { k: 'name', h: 'Applicant' },
  {
    k: 'application_type',
    h: 'Applied for',
    // The text in the row wins; otherwise the type is looked up in APPLICATION_TYPES, and a type
    // that is not there gives an empty cell.
    r: (row) => row.application_type || (APPLICATION_TYPES[row.type as ApplicationType] ?? ''),
  },
  { k: 'application_mode', h: 'Mode' },
  { k: 'order_id', h: 'Order' },
  { k: 'ack_no', h: 'Acknowledgement' },
  // Among the first, for it says why an application failed.
  { k: 'remark', h: 'Remark' },
  { k: 'mobile', h: 'Mobile' },
  { k: 'amount', h: 'Amount' },
  ...BALANCE_COLUMNS,
  { k: 'dob', h: 'Date of birth' },
  { k: 'gender', h: 'Gender' },
  { k: 'email', h: 'Email' },
  { k: 'ref_id', h: 'Protean reference' },
  { k: 'status', h: 'Status' },
];

interface Props {
  row: Row;
  /** Opens a Protean page. */
  onOpen?: (address: string) => void;
}

/** Tracks an application that has its acknowledgement, and resumes one that waits. */
export function NsdlRowActions({ row, onOpen = openPaymentPage }: Props) {
  const { run, busy, err } = useAction();
  // Undefined means that no sheet is open, so even an answer of null opens one.
  const [tracked, setTracked] = useState<unknown>();
  const pending = String(row.status).toLowerCase() === 'pending';
  // A row that is neither pending nor acknowledged gets no buttons, and a pending one with its
  // acknowledgement gets both. This return must stay below the hooks, which React needs in the
  // same order at each render.
  if (!pending && !row.ack_no) return null;

  const track = async () => setTracked(await callApi('pan', 'nsdl_track', { ack_no: row.ack_no }));
  async function resume() {
    const { redirect } = await callApi<{ redirect?: string }>('pan', 'nsdl_resume', { id: row.id });
    if (redirect) onOpen(redirect);
  }
  return (
    <>
      {row.ack_no && (
        <Button kind="plain" size="small" busy={busy} onClick={() => run(track)}>
          Track
        </Button>
      )}
      {pending && (
        <Button kind="plain" size="small" busy={busy} onClick={() => run(resume)}>
          Resume
        </Button>
      )}
      <RowError msg={err} />
      {tracked !== undefined && (
        <Sheet title="Status" onClose={() => setTracked(undefined)}>
          <JsonDetails data={tracked} />
        </Sheet>
      )}
    </>
  );
}
