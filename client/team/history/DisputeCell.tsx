/*
 * Shows one cell of a transaction list: a badge if a dispute was raised, a button if one can be,
 * and otherwise nothing. Raising goes through a confirmation, and the list is then reloaded so
 * that the row brings its new state.
 */
import { useState } from 'react';
import { callApiEnvelope, failedWith } from '../../frame/api.ts';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import type { Row, Tone } from '../../kit/records.ts';
import { toast } from '../../kit/toast.ts';

const RAISED: Partial<Record<string, [Tone, string]>> = {
  yes: ['wait', 'Dispute under review'],
  rejected: ['bad', 'Dispute rejected'],
  success: ['ok', 'Dispute accepted · refunded'],
};

/** The way to complain about a recharge or bill, and then what became of the complaint. */
export function DisputeCell({ row, reload }: { row: Row; reload: () => unknown }) {
  const [asking, setAsking] = useState(false);
  // Missing values become an empty text and numbers become words, so 0 is compared as "0" and
  // "YES" as "yes".
  const dispute = String(row.is_dispute ?? '').toLowerCase();
  const [tone, words] = RAISED[dispute] ?? [];
  if (words) return <Badge tone={tone}>{words}</Badge>;
  // A button needs a successful transaction and no dispute yet. A dispute value that is neither
  // known above nor listed here shows nothing.
  if (String(row.status).toLowerCase() !== 'success' || !['', 'no', '0'].includes(dispute)) return null;

  async function raise() {
    const { message } = await callApiEnvelope('recharge', 'dispute', { id: row.id, _quiet: true }).catch(
      (failure) => {
        // It may have been raised before, and the answer lost: then the list tells how it stands.
        if (failedWith(failure, 'NOT_ELIGIBLE')) reload();
        // Thrown on so that the dialog learns of the failure, and the success message below is not
        // reached.
        throw failure;
      },
    );
    toast(message || 'Dispute raised.');
    reload();
  }
  return (
    <>
      <Button kind="plain" size="small" onClick={() => setAsking(true)}>
        Dispute
      </Button>
      {asking && (
        <ConfirmDialog
          title="Dispute"
          action="Raise dispute"
          onConfirm={raise}
          onClose={() => setAsking(false)}
        >
          Raise a dispute for this transaction? Do this only if the recharge / payment did not reach the
          customer.
        </ConfirmDialog>
      )}
    </>
  );
}
