import { useEffect, useState } from 'react';
import { fetchApiImage } from '../../frame/api.ts';
import { Spinner } from '../../kit/Spinner.tsx';
import { kycPictureLabels } from './labels.ts';

/** One private picture; a tap opens it whole. */
export function KycPicture({ id, kind }: { id: number; kind: string }) {
  // Empty when it could not be had.
  const [address, setAddress] = useState<string | null>(null);
  useEffect(() => {
    let shown = true;
    const fetched = fetchApiImage('admin', 'kyc_image', { id, kind }).catch(() => '');
    void fetched.then((made) => shown && setAddress(made));
    return () => {
      shown = false;
      setAddress(null);
      void fetched.then((made) => URL.revokeObjectURL(made));
    };
  }, [id, kind]);

  const label = kycPictureLabels[kind] ?? kind;
  return (
    <figure className="text-dense text-soft">
      <div className="grid h-[120px] place-items-center overflow-hidden rounded-field bg-sunk">
        {address === null && <Spinner dark />}
        {address === '' && 'not available'}
        {address && (
          <a href={address} target="_blank" rel="noreferrer" className="-outline-offset-2">
            <img src={address} alt={label} className="h-[120px] object-contain" />
          </a>
        )}
      </div>
      <figcaption className="mt-1">{label}</figcaption>
    </figure>
  );
}
