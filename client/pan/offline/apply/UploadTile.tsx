/*
 * Shows one upload as a tile that takes a file from the chooser or from a drop. Both ways lead to
 * take, which prepares the file and hands the resulting data address to the caller; the caller
 * passes it back as file, and that decides the look of the tile. Only the busy mark and the open
 * preview are kept here. A failed preparation ends with an empty file and a message.
 */
import { Eye, FileText, ImagePlus, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { cx } from '../../../kit/cx.ts';
import { IconButton } from '../../../kit/IconButton.tsx';
import { messageOf } from '../../../kit/loads.ts';
import { Spinner } from '../../../kit/Spinner.tsx';
import { sizeOf } from '../data-address.ts';
import { FileViewer } from '../FileViewer.tsx';
import { PICTURE_TYPES, prepareDocuments, shrinkPicture } from '../picShrink.ts';
import { placeOf } from './checklist.ts';

/**
 * The name is used for the input and for the element id from placeOf, so it must match the names
 * in the checklist for goToField to find the tile. It differs from kept only for the documents.
 */
export const TILES = [
  { name: 'photo', kept: 'photo', label: 'Photo', hint: 'JPG or PNG, face clearly visible' },
  {
    name: 'signature',
    kept: 'signature',
    label: 'Signature',
    hint: 'Sign on white paper, take a clear picture',
  },
  {
    name: 'documents_pdf',
    kept: 'documents',
    label: 'Documents',
    hint: 'Aadhaar, birth proof, guardian papers merged in ONE PDF, up to 8 MB',
  },
] as const;

interface Props {
  tile: (typeof TILES)[number];
  /** Prepared, as a `data:` address. */
  file: string;
  /** The held application has one already. */
  stored: boolean;
  /**
   * Colours the border only while file is empty, because a present file is tested first.
   */
  missing: boolean;
  /**
   * Gets the prepared address, or an empty string after a removal or a failure.
   */
  onChange: (file: string) => void;
  onFail: (message: string) => void;
  /**
   * Called with true before the preparation and with false after it, whether it worked or not.
   */
  onBusy: (busy: boolean) => void;
}

export function UploadTile({
  tile: { name, label, hint },
  file,
  stored,
  missing,
  onChange,
  onFail,
  onBusy,
}: Props) {
  const [busy, setBusy] = useState(false);
  const [viewing, setViewing] = useState(false);
  const isPdf = name === 'documents_pdf';
  const Icon = isPdf ? FileText : ImagePlus;

  async function take(chosen: File | undefined) {
    // A cancelled chooser gives undefined. A further file is ignored while one is being prepared,
    // so that two results do not compete for the tile.
    if (!chosen || busy) return;
    setBusy(true);
    onBusy(true);
    try {
      onChange(await (isPdf ? prepareDocuments : shrinkPicture)(chosen));
    } catch (failure) {
      // Drops the earlier file too, so the tile does not show an old upload as if it were the one
      // just chosen.
      onChange('');
      onFail(messageOf(failure));
    }
    // Reached after success and failure alike, since the catch above does not throw again.
    setBusy(false);
    onBusy(false);
  }

  // The floor of 1 keeps tiny files from showing 0 KB. 40,000 Base64 characters count as 30,000
  // bytes, shown as 29 KB. With no file the text is still built but not shown.
  const ready = `${isPdf ? 'PDF' : 'Picture'} ready, ${Math.max(1, Math.round(sizeOf(file) / 1024))} KB`;
  return (
    <div
      id={placeOf(name)}
      aria-busy={busy}
      className={cx(
        'flex items-center rounded-field border pr-1 transition has-[input:focus-visible]:outline-2 has-[input:focus-visible]:outline-brand',
        file
          ? 'border-brand'
          : missing
            ? 'border-bad border-dashed bg-bad-tint'
            : 'border-edge border-dashed',
      )}
    >
      <label
        className="relative flex min-h-20 min-w-0 flex-1 cursor-pointer items-center gap-3 p-2.5"
        onDragOver={(event) => event.preventDefault()}
        onDrop={(event) => {
          // Without this the browser would open the dropped file in place of the page.
          event.preventDefault();
          void take(event.dataTransfer.files[0]);
        }}
      >
        <span className="grid size-12 shrink-0 place-items-center overflow-hidden rounded-small bg-sunk text-soft">
          {busy ? (
            <Spinner />
          ) : file && !isPdf ? (
            <img src={file} alt="" className="size-full object-cover" />
          ) : (
            <Icon aria-hidden className="size-6" />
          )}
        </span>
        <span className="min-w-0 flex-1" aria-live="polite">
          <span className="block font-medium">
            {label}
            {file ? ' added' : stored && ' (already uploaded)'}
          </span>
          <span className="block text-sm text-soft">
            {busy ? 'Preparing…' : file ? ready : stored ? 'Tap to replace it, or keep the old one' : hint}
          </span>
        </span>
        {!file && <span className="font-semibold text-brand text-dense">Choose</span>}
        <input
          type="file"
          name={name}
          accept={isPdf ? 'application/pdf' : PICTURE_TYPES.join()}
          aria-invalid={missing || undefined}
          className="sr-only"
          onChange={({ target }) => {
            void take(target.files?.[0]);
            // Emptied so that choosing the same file again still raises a change event.
            target.value = '';
          }}
        />
      </label>
      {file && (
        <>
          <IconButton icon={Eye} label={`Preview ${label}`} onClick={() => setViewing(true)} />
          <IconButton icon={Trash2} label={`Remove ${label}`} onClick={() => onChange('')} />
        </>
      )}
      {viewing && <FileViewer title={`${label} preview`} file={file} onClose={() => setViewing(false)} />}
    </div>
  );
}
