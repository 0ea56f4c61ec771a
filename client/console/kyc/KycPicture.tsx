/*
 * Loads one picture as an object URL and tells its parent when the matter is settled. A fetch ends
 * in an address, a final fault or a fault that can be tried again. `onSeen` follows the first once
 * the image has loaded, and the second at once; a fault that can be retried does not call it, so
 * the parent keeps waiting.
 */
import { useEffect, useState } from 'react';
import type { KycPictureKey } from '../../../contract/kyc.ts';
import { failedWith, fetchApiImage } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { messageOf } from '../../kit/loads.ts';
import { Spinner } from '../../kit/Spinner.tsx';
import { kycPictureLabels } from './labels.ts';

interface Props {
  id: number;
  kind: KycPictureKey;
  /** The picture is shown, or there is none to show. */
  onSeen: () => void;
}

/** One private picture; a tap opens it whole. */
export function KycPicture({ id, kind, onSeen }: Props) {
  const [address, setAddress] = useState('');
  // `final` means another try would not help: the text stands without a button.
  const [fault, setFault] = useState<{ text: string; final: boolean } | null>(null);
  // Counting up is what makes the effect run again for the same picture.
  const [tries, setTries] = useState(0);

  // Serves a missing picture and one the browser cannot draw. Clearing the address takes the
  // broken image away.
  function nothingToShow(text: string) {
    setAddress('');
    setFault({ text, final: true });
    onSeen();
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: each try loads it anew
  useEffect(() => {
    // Belongs to this run alone, so a late answer for an earlier picture or try changes nothing.
    let shown = true;
    const fetched = fetchApiImage('admin', 'kyc_image', { id, kind });
    fetched.then(
      (made) => shown && setAddress(made),
      (failure) => {
        if (!shown) return;
        if (failedWith(failure, 'NOT_FOUND')) nothingToShow('not available');
        else setFault({ text: messageOf(failure), final: false });
      },
    );
    // The URL is released even if the fetch ends after the cleanup, else its picture would stay in
    // memory. The empty handler keeps a failed fetch from being reported as unhandled here.
    return () => {
      shown = false;
      setAddress('');
      setFault(null);
      fetched.then(URL.revokeObjectURL, () => {});
    };
  }, [id, kind, tries]);

  const label = kycPictureLabels[kind];
  return (
    <figure className="text-dense text-soft">
      <div className="grid min-h-[120px] place-items-center overflow-hidden rounded-field bg-sunk">
        {!address && !fault && <Spinner dark />}
        {fault?.final && fault.text}
        {fault && !fault.final && (
          <div role="alert" className="grid justify-items-center gap-1 p-2.5 text-center text-sm">
            {fault.text}
            <Button kind="plain" size="small" onClick={() => setTries(tries + 1)}>
              Try again
            </Button>
          </div>
        )}
        {address && (
          <a href={address} target="_blank" rel="noreferrer" className="-outline-offset-2">
            <img
              src={address}
              alt={label}
              className="h-[120px] object-contain"
              onLoad={onSeen}
              onError={() => nothingToShow('damaged')}
            />
          </a>
        )}
      </div>
      <figcaption className="mt-1">{label}</figcaption>
    </figure>
  );
}
