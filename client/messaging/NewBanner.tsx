/*
 * Collects an image, an optional title and a link for a home-page banner and uploads them as one
 * form body. The chosen file is previewed through BannerPicture, in a fixed banner shape. After a
 * successful upload the fields are emptied first, then onAdded is awaited, and last the success
 * text is returned.
 */
import { useState } from 'react';
import { LONGEST } from '../../contract/messages.ts';
import { uploadApi } from '../frame/api.ts';
import { Button } from '../kit/Button.tsx';
import { Card } from '../kit/Card.tsx';
import { FileField, usePreview } from '../kit/FileField.tsx';
import { ErrorBox, SuccessBox } from '../kit/MessageBox.tsx';
import { TextField } from '../kit/TextField.tsx';
import { useAction } from '../kit/useAction.ts';
import { LinkChoice } from './LinkChoice.tsx';
import { fitted, NO_LINK, type Targets } from './typing.ts';

/**
 * Pairs of address and label; the address is what the upload sends as the link.
 */
const bannerLinkChoices: Targets = [
  ['', 'No link'],
  ['/user/recharge?t=MOBILE', 'Mobile recharge'],
  ['/user/recharge?t=DTH', 'DTH recharge'],
  ['/user/wallet?tab=add', 'Add money'],
  ['/user/nsdl-pan', 'NSDL PAN'],
  ['/user/uti-pan', 'PAN 2.0'],
  ['/user/bills', 'Bill payments'],
  ['/user/refer', 'Refer & earn'],
];

/**
 * The box keeps the ratio 1000 to 320 and object-cover crops whatever does not fit: of a 1000 x
 * 500 picture, 320 rows are seen and 180 are cut away.
 */
export const BannerPicture = ({ src, alt }: { src: string; alt: string }) => (
  <img src={src} alt={alt} className="aspect-[1000/320] w-full rounded-field bg-sunk object-cover" />
);

export function NewBanner({ onAdded }: { onAdded: () => unknown }) {
  const [file, setFile] = useState<File | null>(null);
  const [title, setTitle] = useState('');
  const [link, setLink] = useState(NO_LINK);
  const preview = usePreview(file);
  const { err, ok, busy, run } = useAction();

  async function upload() {
    const form = new FormData();
    // The file cannot be null here, because the button that runs the upload is disabled until one
    // is chosen.
    form.set('image', file!);
    form.set('title', title);
    // Only the address travels; the typed flag matters to the form alone.
    form.set('link', link.to);
    await uploadApi('admin', 'banner_upload', form);
    // Not reached when the upload rejects, so the file and the words stay for another try.
    // Clearing the file also disables the button, which keeps a second click from adding the same
    // banner again, and it lets the success text show until the next file is picked.
    setFile(null);
    setTitle('');
    setLink(NO_LINK);
    // If onAdded rejects, the banner is already uploaded and the fields are empty; just the
    // success text is not returned.
    await onAdded();
    return 'Banner added.';
  }

  return (
    <Card
      title="Add a home-page banner"
      note="Shown as a sliding banner on every customer's Home screen. Best size: 1000 x 320 px (JPG / PNG, up to 3 MB). Up to 10 banners."
    >
      <div className="grid grid-cols-1 gap-4">
        <div className="grid grid-cols-1 items-start gap-4 wide:grid-cols-2">
          <div className="grid grid-cols-1 gap-3">
            <FileField label="Image" accept="image/jpeg,image/png" file={file} onChange={setFile} />
            {preview && <BannerPicture src={preview} alt="Preview" />}
          </div>
          <div className="grid grid-cols-1 gap-3">
            <TextField
              label="Title (optional)"
              value={title}
              onChange={(typed) => setTitle(fitted(typed, LONGEST.title))}
            />
            <LinkChoice
              targets={bannerLinkChoices}
              other={['Other link...', '/user/refer or https://...']}
              link={link}
              onChange={setLink}
            />
          </div>
        </div>
        <Button className="wide:justify-self-start" busy={busy} disabled={!file} onClick={() => run(upload)}>
          Upload banner
        </Button>
        <ErrorBox msg={err} />
        <SuccessBox msg={file ? '' : ok} />
      </div>
    </Card>
  );
}
