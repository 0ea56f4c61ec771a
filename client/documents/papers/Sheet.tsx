/*
 * Shows one paper as a picture with buttons to save and share it. The canvas from make becomes a
 * PNG blob, and that one blob feeds the preview, the download and the share, so all three give the
 * same picture. Until there is a preview, the frame holds a spinner or the error.
 */
import { Download, Share2 } from 'lucide-react';
import { useEffect, useState } from 'react';
import { saveResultMessage, saveToDocuments, sharePicture } from '../../frame/share.ts';
import { Button } from '../../kit/Button.tsx';
import { IconButton } from '../../kit/IconButton.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { canvasToPng } from '../../kit/png.ts';
import { Spinner } from '../../kit/Spinner.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';

interface Props {
  title: string;
  /** The name that it is saved under. */
  file: string;
  make: () => Promise<HTMLCanvasElement>;
  /** A certificate, and no card. */
  wide?: boolean;
}

const pngOf = (canvas: HTMLCanvasElement) =>
  canvasToPng(canvas).catch((failure: Error) => {
    // The browser refuses to export a canvas on which a picture of another origin was drawn
    // without permission, and names that failure SecurityError. It is reworded for the person;
    // every other failure passes on unchanged.
    throw failure.name === 'SecurityError'
      ? new Error('The photo could not be used in the picture.')
      : failure;
  });

/**
 * Lends the blob an object address for the image. The cleanup revokes it when the blob changes or
 * the sheet goes away, since such an address otherwise keeps its blob in memory as long as the
 * document lives. The address is empty until the effect has run.
 */
function usePreview(png: Blob | null) {
  const [address, setAddress] = useState('');
  useEffect(() => {
    if (!png) return;
    const made = URL.createObjectURL(png);
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [png]);
  return address;
}

/** One paper: drawn once, shown, saved and shared. */
export function Sheet({ title, file, make, wide }: Props) {
  const { data: png, error } = useLoad(() => make().then(pngOf));
  const preview = usePreview(png);
  const { run, busy, err, ok } = useAction();
  // The "!" holds because both buttons are disabled while there is no blob; a new caller of
  // download or share needs the same guard.
  const download = async () => saveResultMessage(await saveToDocuments(png!, file));
  // When sharePicture gives a falsy result the picture is saved instead, and the message of that
  // save is returned. A share that worked returns an empty message.
  const share = async () => ((await sharePicture(png!, file, { title, text: title })) ? '' : download());
  return (
    <figure className="grid grid-cols-1 content-start gap-2.5">
      <div
        className={`grid place-items-center overflow-hidden bg-sunk ring-1 ring-line ${wide ? 'aspect-1754/1240 rounded-small' : 'aspect-1011/638 rounded-[3.8%/6%]'}`}
      >
        {preview ? (
          <img src={preview} alt={title} className="w-full" />
        ) : error ? (
          <p role="alert" className="p-4 text-center text-bad">
            {error}
          </p>
        ) : (
          <Spinner dark />
        )}
      </div>
      <div className="flex flex-wrap items-center gap-1">
        <span className="min-w-min flex-1 font-medium text-dense">{title}</span>
        <IconButton
          icon={Share2}
          label={`Share ${title}`}
          disabled={!png || busy}
          onClick={() => run(share)}
        />
        <Button
          kind={wide ? 'main' : 'plain'}
          icon={Download}
          disabled={!png}
          busy={busy}
          onClick={() => run(download)}
        >
          Download
        </Button>
      </div>
      <Outcome err={err} ok={ok} />
    </figure>
  );
}
