/*
 * Lets the office view, download and repair the files of one application. Each deed fetches its
 * file anew through fetchFile, and the buttons run through the shared deeds object, which disables
 * them while it is busy. A file to look at goes into viewed, which opens the one viewer that the
 * picture cards use too.
 */
import { Download, Eye, type LucideIcon, Wrench } from 'lucide-react';
import { useState } from 'react';
import type { DeskApplication } from '../../../../contract/pan-offline.ts';
import { usePermission } from '../../../frame/session.tsx';
import { saveOrShareBlob } from '../../../frame/share.ts';
import { Button } from '../../../kit/Button.tsx';
import type { Deeds } from '../../../office/useDeeds.tsx';
import { blobOf } from '../data-address.ts';
import { FileViewer, type Viewed } from '../FileViewer.tsx';
import { preparePdf } from '../picShrink.ts';
import { callAbout, type DeskFile, fetchFile } from './calls.ts';
import { PictureCard } from './PictureCard.tsx';

/**
 * Serves as viewer titles and, in this order, as the download buttons. The Record type demands a
 * name for each DeskFile.
 */
const NAMES: Record<DeskFile, string> = {
  ack: 'Acknowledgement',
  photo: 'Photo',
  signature: 'Signature',
  documents: 'Documents PDF',
};

export function FilesPanel({ row, deeds }: { row: DeskApplication; deeds: Deeds }) {
  // Decides on the PDF repair here and is passed to the picture cards for their upload button.
  const mayReplace = usePermission()('nsdl_docedit');
  const [viewed, setViewed] = useState<Viewed | null>(null);

  const view = async (which: DeskFile) =>
    setViewed({ title: NAMES[which], file: (await fetchFile(row, which)).file });
  async function save(which: DeskFile) {
    const { file, name } = await fetchFile(row, which);
    // The fetched data address becomes a Blob whose type blobOf reads from the address, falling
    // back to PDF.
    await saveOrShareBlob(blobOf(file), name);
  }
  async function fixPdf() {
    const { file } = await fetchFile(row, 'documents');
    const documents_pdf = await preparePdf(file);
    // An unchanged result means that nothing was rewritten. Throwing here, before the upload,
    // keeps the same file from being sent back and reported as repaired.
    if (documents_pdf === file)
      throw new Error(
        'The PDF could not be rewritten here (it may be protected). Ask the customer to upload it again.',
      );
    await callAbout('paam_doc_put', row, { documents_pdf });
    return 'The documents PDF was saved again in the plain style. Press Process now.';
  }
  // The label is also the React key, so labels within one row must differ.
  const button = (label: string, icon: LucideIcon, deed: () => unknown) => (
    <Button
      key={label}
      kind="plain"
      size="small"
      icon={icon}
      disabled={deeds.busy}
      onClick={() => deeds.act(deed)}
    >
      {label}
    </Button>
  );

  return (
    <div className="mt-4 grid grid-cols-1 items-start gap-x-8 gap-y-3 border-line border-t pt-4 side:grid-cols-[minmax(0,2fr)_minmax(0,3fr)]">
      <div className="grid grid-cols-2 items-start gap-3">
        {(['photo', 'signature'] as const).map((which) => (
          <PictureCard
            key={which}
            row={row}
            which={which}
            name={NAMES[which]}
            deeds={deeds}
            mayReplace={mayReplace}
            onView={setViewed}
          />
        ))}
      </div>
      <div className="grid gap-2 *:flex *:flex-wrap *:gap-2">
        <div>
          {button('View documents', Eye, () => view('documents'))}
          {button('View acknowledgement', Eye, () => view('ack'))}
          {mayReplace && button('Fix PDF format', Wrench, fixPdf)}
        </div>
        <div>
          {Object.entries(NAMES).map(([which, name]) =>
            button(name, Download, () => save(which as DeskFile)),
          )}
        </div>
      </div>
      {viewed && <FileViewer {...viewed} onClose={() => setViewed(null)} />}
    </div>
  );
}
