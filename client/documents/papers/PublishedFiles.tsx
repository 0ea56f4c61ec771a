/*
 * Lists published files with a download button for each. A press turns the link into an address on
 * the page's own origin, fetches it as a blob and saves it under a cleaned name. A link to another
 * host, or a fetch that fails, is passed to leaveForPaymentPage as it was given.
 */
import { Download, FileText } from 'lucide-react';
import { leaveForPaymentPage } from '../../frame/payment-page.ts';
import { saveResultMessage, saveToDocuments } from '../../frame/share.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { dotted } from '../../kit/dotted.ts';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { IconTile } from '../../kit/Icon.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ownAddress } from '../own-address.ts';
import { savedName } from './file-name.ts';

export interface PublishedFile {
  id: number;
  file_name: string;
  file_link: string;
  sys_type: string;
  remark: string;
}

/**
 * A refusal such as 404 gives undefined here, because fetch rejects only when no answer comes. The
 * caller turns a rejection into undefined as well, so both end in the same fallback.
 */
async function fetched(address: string): Promise<Blob | undefined> {
  const answer = await fetch(address);
  return answer.ok ? answer.blob() : undefined;
}

/** Saves a file of our own; any other, and one that does not come, is left to the browser. */
async function download(url: string, name: string) {
  const own = ownAddress(url);
  // The catch also covers a body that breaks off halfway, since the promise of the blob is part of
  // what fetched returns.
  const file = own && (await fetched(own).catch(() => undefined));
  if (!file) return leaveForPaymentPage(url, 'Opening the file');
  // A file exists only when own does, so own is a string here. Its path supplies the ending: the
  // title "Rates" at /media/rates.pdf is saved as Rates.pdf.
  return saveResultMessage(await saveToDocuments(file, savedName(name, own)));
}

function FileDownloadButton({ url, name }: { url: string; name: string }) {
  const { run, busy, err, ok } = useAction();
  return (
    <>
      <Button
        kind="plain"
        size="small"
        icon={Download}
        disabled={!url}
        busy={busy}
        onClick={() => run(() => download(url, name))}
      >
        Download
      </Button>
      <p
        role="status"
        className={`wrap-anywhere basis-full text-right text-sm ${err ? 'text-bad' : 'text-ok'}`}
      >
        {err || ok}
      </p>
    </>
  );
}

export function PublishedFiles({ files }: { files: PublishedFile[] }) {
  if (!files.length) return <EmptyState title="No forms or files have been added yet." />;
  return (
    <Card className="py-1">
      <ul className="divide-y divide-line">
        {files.map(({ id, file_name, file_link, sys_type, remark }) => (
          <li key={id} className="flex flex-wrap items-center gap-x-3 py-3">
            <span className="max-wide:hidden">
              <IconTile icon={FileText} size={40} />
            </span>
            <div className="min-w-0 flex-1">
              <p className="font-medium">{file_name || 'File'}</p>
              <p className="text-faint text-sm">{dotted(sys_type, remark)}</p>
            </div>
            <FileDownloadButton url={file_link} name={file_name || 'file'} />
          </li>
        ))}
      </ul>
    </Card>
  );
}
