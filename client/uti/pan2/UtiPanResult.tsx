/*
 * Shows the outcome of a paid PAN application and, unless the result is held, leads on to the
 * document upload. The upload button hands `upload` to `run`, and the same hook gives the busy
 * state and the error text shown beside it.
 */
import { Upload } from 'lucide-react';
import type { Pan2Submitted } from '../../../contract/uti.ts';
import { failedWith } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import type { Paid } from '../../paying/purchase.ts';
import { ResultCard } from '../../paying/ResultCard.tsx';
import { NOT_READY } from '../leave.ts';
import { useUtiPages } from './useUtiPages.ts';

export function UtiPanResult({
  result,
  name,
  onNew,
}: {
  result: Paid<Pan2Submitted>;
  name: string;
  onNew: () => void;
}) {
  const { run, busy, err } = useAction();
  const toUti = useUtiPages();
  const { id, order_id, ref_id, txn_id, dob, amount } = result.order;
  /** An application is not found until the provider has confirmed it. */
  const upload = () =>
    toUti('upload_docs', id, 'Opening the document upload page').catch((failure) => {
      // Only NOT_FOUND gets the softer wording. Other failures are thrown on as they came, because
      // a failure swallowed here would look like success to `run`.
      throw failedWith(failure, 'NOT_FOUND') ? new Error(NOT_READY) : failure;
    });
  // While the result is held there is no upload section, and "New application" is the full button.
  // Otherwise it turns plain, so that the upload stands out as the next step.
  return (
    <ResultCard
      result={result}
      words={{ success: ['Application submitted'], pending: ['Application is being processed'] }}
      about={name}
      facts={[
        ['Order', order_id],
        ['Reference', ref_id],
        ['Transaction', txn_id],
        ['Date of birth', dob],
        ['Paid', amount && formatMoney(amount)],
      ]}
      next={{ label: 'New application', onClick: onNew, plain: !result.held }}
    >
      {!result.held && (
        <>
          <WarningBox>
            Last step: upload the documents on the secure page. The PAN is processed only after that.
          </WarningBox>
          <ErrorBox msg={err} />
          <Button size="large" icon={Upload} busy={busy} onClick={() => run(upload)}>
            Upload documents now
          </Button>
        </>
      )}
    </ResultCard>
  );
}
