/*
 * Offers the deeds for one application and shows their results in a sheet. `Track` and `Receipt`
 * fetch first and then open the sheet with the answer; `Documents` leaves for the provider's page,
 * as does the button that `Tracked` shows for an objection. The three row buttons share one
 * `useAction`, so all are disabled while one of them works. Closing the sheet reloads the list, as
 * the answer may have changed the row.
 */
import { type ReactNode, useState } from 'react';
import type { Pan2Receipt, Pan2Tracked } from '../../../contract/uti.ts';
import { callApi } from '../../frame/api.ts';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { fromBase64 } from '../../kit/base64.ts';
import { Facts } from '../../kit/Facts.tsx';
import { ErrorBox, RowError, WarningBox } from '../../kit/MessageBox.tsx';
import type { Row } from '../../kit/records.ts';
import { Sheet } from '../../kit/Sheet.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useUtiPages } from './useUtiPages.ts';

function Tracked({ id, found }: { id: number; found: Pan2Tracked }) {
  // A `useAction` apart from that of the row, so that a failure to open the upload page is told
  // inside the sheet and not behind it.
  const { run, busy, err } = useAction();
  const toUti = useUtiPages();
  return (
    <div className="grid grid-cols-1 gap-3">
      <Facts
        rows={[
          ['Application no.', found.application_no || '—'],
          ['Applicant', found.applicant_name || '—'],
          ['Status', found.application_status || '—'],
        ]}
      />
      {found.objection && (
        <>
          <WarningBox>
            <b className="block font-semibold">Objection raised</b>
            {found.objection_reason || 'The department asked for a correction.'}
          </WarningBox>
          <ErrorBox msg={err} />
          <Button busy={busy} onClick={() => run(() => toUti('objection_upload', id))}>
            Correct details & upload documents
          </Button>
        </>
      )}
    </div>
  );
}

/**
 * Text that is not valid base64 yields an empty string, which the caller treats like a receipt
 * that is not there. Wrong UTF-8 does not end in the `catch`: `TextDecoder` puts replacement
 * characters in its place by default.
 */
function decoded(base64: string): string {
  try {
    return new TextDecoder().decode(fromBase64(base64));
  } catch {
    return '';
  }
}

/**
 * The error is shown when both forms are lacking. If the page cannot be read but a PDF exists, a
 * sentence and the download link remain. Without a `ref_id` the file is called
 * 'pan-receipt-application.pdf'.
 */
function Acknowledgement({ of: { pan_receipt_html, pan_from_pdf, ref_id } }: { of: Pan2Receipt }) {
  const html = decoded(pan_receipt_html ?? '');
  if (!html && !pan_from_pdf) return <ErrorBox msg="The receipt is not available yet." />;
  return (
    <div className="grid grid-cols-1 gap-3">
      {html ? (
        // The provider's page: it may show itself and do nothing else.
        <iframe
          title="Receipt"
          sandbox=""
          srcDoc={html}
          className="h-[50dvh] w-full rounded-field border border-line bg-white"
        />
      ) : (
        <p className="text-soft">The receipt can be downloaded as a PDF.</p>
      )}
      {pan_from_pdf && (
        <a
          href={pan_from_pdf}
          download={`pan-receipt-${ref_id || 'application'}.pdf`}
          target="_blank"
          rel="noreferrer"
          className={buttonLook()}
        >
          Download PDF
        </a>
      )}
    </div>
  );
}

/** What a shop can do with a PAN 2.0 application once the provider has confirmed it. */
export function ApplicationActions({ row: { id, status }, reload }: { row: Row; reload: () => unknown }) {
  // The hooks stand before the early returns because React needs the same hooks in every render,
  // and a reload can turn a pending row into a confirmed one.
  const { run, busy, err } = useAction();
  const toUti = useUtiPages();
  const [sheet, show] = useState<{ title: string; children: ReactNode }>();
  if (/^pending$/i.test(status)) return <span className="text-faint text-sm">Processing…</span>;
  if (/^failed$/i.test(status)) return null;

  // The keys are the labels of the buttons, and their order here is the order on the screen.
  const deeds = {
    async Track() {
      const found = await callApi<Pan2Tracked>('utipan', 'track', { id });
      show({ title: 'Application status', children: <Tracked id={id} found={found} /> });
    },
    async Receipt() {
      const receipt = await callApi<Pan2Receipt>('utipan', 'receipt', { id });
      show({ title: 'Acknowledgement receipt', children: <Acknowledgement of={receipt} /> });
    },
    Documents: () => toUti('upload_docs', id),
  };

  // Only now: an objection may take the row, and this sheet with it, out of a filtered list.
  function close() {
    show(undefined);
    reload();
  }
  return (
    <>
      {Object.entries(deeds).map(([name, deed]) => (
        <Button key={name} kind="plain" size="small" disabled={busy} onClick={() => run(deed)}>
          {name}
        </Button>
      ))}
      <RowError msg={err} />
      {sheet && <Sheet {...sheet} onClose={close} />}
    </>
  );
}
