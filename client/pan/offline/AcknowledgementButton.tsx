/*
 * Fetches the acknowledgement of one order at a press and saves or shares it as a PDF. What save
 * throws ends in run, and the error stands beside the button.
 */
import { Download } from 'lucide-react';
import { callApi } from '../../frame/api.ts';
import { saveOrShareBlob } from '../../frame/share.ts';
import { Button } from '../../kit/Button.tsx';
import { RowError } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { blobOf } from './data-address.ts';

async function save(order_id: string) {
  const { ack_no, pdf } = await callApi<{ ack_no: string; pdf: string }>('paampan', 'ack', { order_id });
  // The call can succeed without a file, so an empty pdf is made an error here, before a blob is
  // built from it.
  if (!pdf) throw new Error('The acknowledgement file is not available yet.');
  // Without an ack_no the order names the file: order 12 gives PAN-ack-12.pdf.
  await saveOrShareBlob(blobOf(pdf), `PAN-ack-${ack_no || order_id}.pdf`);
}

/** The slip that the customer of an accepted application takes with him. */
export function AcknowledgementButton({ order_id }: { order_id: string }) {
  const { run, busy, err } = useAction();
  return (
    <>
      <Button kind="plain" size="small" icon={Download} busy={busy} onClick={() => run(() => save(order_id))}>
        Acknowledgement
      </Button>
      <RowError msg={err} />
    </>
  );
}
