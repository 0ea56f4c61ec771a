/*
 * Shows a file in a sheet and offers it in a new tab. A picture is drawn straight from its data,
 * while the PDF frame and the link use a blob address made from it, since browsers refuse to open
 * a data: address as a page of its own.
 */
import { useEffect, useState } from 'react';
import { buttonLook } from '../../kit/Button.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { blobOf, typeOf } from './data-address.ts';

export type Viewed = { title: string; file: string };

/** A picture or PDF, given as a `data:` address. */
export function FileViewer({ title, file, onClose }: Viewed & { onClose: () => void }) {
  const [address, setAddress] = useState<string>();
  // The browser keeps a blob until its address is revoked, so the clean-up does that when the file
  // changes or the viewer closes. Until the effect has run, address is undefined.
  useEffect(() => {
    const made = URL.createObjectURL(blobOf(file));
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [file]);
  return (
    <Sheet
      broad
      title={title}
      onClose={onClose}
      footer={
        <a
          href={address}
          target="_blank"
          rel="noreferrer"
          className={buttonLook({ kind: 'plain', full: true })}
        >
          Open in a new tab
        </a>
      }
    >
      {typeOf(file) !== 'application/pdf' ? (
        <img src={file} alt={title} className="mx-auto max-h-[65dvh] rounded-field" />
      ) : navigator.pdfViewerEnabled ? (
        <iframe title={title} src={address} className="h-[65dvh] w-full rounded-field" />
      ) : (
        <p className="py-8 text-center text-soft">This PDF cannot be previewed here.</p>
      )}
    </Sheet>
  );
}
