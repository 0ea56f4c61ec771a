/*
 * Lets somebody choose one file and shows it in the same card: an image as a preview, another file
 * as an icon, each with its name. The file is held by the caller, while the browser's input is
 * emptied after every choice. The preview's address is made and released by `usePreview`.
 */
import { FileText, ImagePlus } from 'lucide-react';
import { type ReactNode, useEffect, useId, useState } from 'react';
import { cx } from './cx.ts';
import { FieldNote } from './Field.tsx';

interface Props {
  label: string;
  file: File | null;
  onChange: (file: File | null) => void;
  accept?: string;
  /** Opens the phone's camera: `user` for a face, `environment` for a paper. */
  capture?: 'user' | 'environment';
  /** Stands in the place of the file's name until one is chosen. */
  prompt?: string;
  hint?: ReactNode;
  error?: string;
  disabled?: boolean;
}

/** A picture or paper to send, shown as soon as it is chosen. */
export function FileField({
  label,
  file,
  onChange,
  accept = 'image/*',
  prompt = 'Tap to choose',
  hint,
  error,
  ...input
}: Props) {
  // Ties the card to the hidden input, so that a tap anywhere on it opens the file chooser, and
  // names the note below.
  const id = useId();
  const preview = usePreview(file);
  return (
    <div>
      <label
        htmlFor={id}
        className={cx(
          'flex min-h-22 cursor-pointer items-center gap-4 rounded-card border border-dashed bg-card p-3 transition hover:border-brand has-disabled:cursor-not-allowed has-disabled:bg-sunk has-focus-visible:outline-2 has-focus-visible:outline-brand',
          error ? 'border-bad' : 'border-edge',
        )}
      >
        <span className="grid size-16 shrink-0 place-items-center overflow-hidden rounded-field bg-sunk text-soft">
          {preview ? (
            <img src={preview} alt="" className="size-full object-cover" />
          ) : file || !accept.includes('image') ? (
            <FileText aria-hidden className="size-6" />
          ) : (
            <ImagePlus aria-hidden className="size-6" />
          )}
        </span>
        <span className="min-w-0 flex-1">
          <span className="block font-medium">{label}</span>
          <span className={cx('block text-dense text-soft', file && 'truncate')}>{file?.name ?? prompt}</span>
        </span>
        {file && <span className="font-medium text-brand text-dense">Change</span>}
        <input
          id={id}
          type="file"
          accept={accept}
          {...input}
          onChange={(event) => {
            // Must come before the input is emptied, as that clears its list of files too. Only
            // the first file counts, and an empty list gives null.
            onChange(event.target.files?.[0] ?? null);
            // Choosing the same file again must count as a choice.
            event.target.value = '';
          }}
          aria-invalid={error ? true : undefined}
          aria-describedby={error || hint ? `${id}-note` : undefined}
          className="sr-only"
        />
      </label>
      <FieldNote id={`${id}-note`} hint={hint} error={error} />
    </div>
  );
}

/**
 * Gives an address for an `img`, or the empty text while there is none: on the first draw, without
 * a file, and for a file that is not an image. It depends on the very File object, so pass the
 * same one between draws.
 */
export function usePreview(file: File | null) {
  const [address, setAddress] = useState('');
  useEffect(() => {
    if (!file?.type.startsWith('image/')) return;
    const made = URL.createObjectURL(file);
    setAddress(made);
    // Runs before the next file's effect and when the field goes away. The browser keeps the
    // file's data reachable until the address is revoked, so leaving this out would hold on to
    // every picture chosen.
    return () => {
      setAddress('');
      URL.revokeObjectURL(made);
    };
  }, [file]);
  return address;
}
