/*
 * Draws the card at the top of the profile with photo, names, badges and contact lines. A chosen
 * picture travels from the hidden file input in PhotoControl through onChoose to upload, which
 * fits it to a size limit, posts it and then renews the data. Two sources feed the card: photo,
 * username, user type and plan come from the session user, the rest from the profile prop.
 */
import { Camera, ShieldCheck } from 'lucide-react';
import { type ReactNode, useId } from 'react';
import { Link } from 'react-router';
import { uploadApi } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { Badge } from '../../kit/Badge.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { personName } from '../../kit/people.ts';
import { statusTone } from '../../kit/records.ts';
import { Spinner } from '../../kit/Spinner.tsx';
import { fittedPhoto } from '../../kit/smaller-picture.ts';
import { useAction } from '../../kit/useAction.ts';
import { inWords } from '../../kit/words.ts';
import type { Shown } from './section.ts';

/** Newest phones take photos of 20 MB, of which a small square is kept. */
const MOST_BYTES = 1024 * 1024;

export function ProfileHeader({ profile, reload }: Shown) {
  const { user, refresh } = useAuth();
  const photo = useAction();
  // An undefined file, as when the picker yields no choice, ends here without a request.
  const upload = (file: File | undefined) =>
    file &&
    photo.run(async () => {
      const form = new FormData();
      // The form carries what fittedPhoto returns for a limit of 1024 × 1024 = 1,048,576 bytes,
      // not the file as it was chosen.
      form.set('photo', await fittedPhoto(file, MOST_BYTES));
      await uploadApi('user', 'upload_photo', form);
      // The picture on the card is the session user's, so without refresh the old one would stay;
      // reload renews the profile prop. Both run side by side, and the success text waits for the
      // two of them.
      await Promise.all([refresh(), reload()]);
      return 'Photo updated.';
    });
  // An empty or null status counts as Pending, and the badge takes both its text and its tone from
  // this one value.
  const kyc = profile.kyc_status || 'Pending';
  return (
    <section className="grid grid-cols-1 gap-3 rounded-card bg-card p-4 shadow-card wide:p-5">
      <div className="flex items-center gap-4 @3xl:grid @3xl:justify-items-center @3xl:text-center">
        <PhotoControl
          url={user?.photo_url}
          name={profile.owner_name}
          busy={photo.busy}
          onChoose={(file) => void upload(file)}
        />
        <div translate="no" className="min-w-0">
          <h2 className="font-semibold text-xl">{personName(profile.owner_name)}</h2>
          <p className="text-soft">{profile.shop_name}</p>
        </div>
      </div>
      <div className="flex flex-wrap items-center gap-2 @3xl:justify-center">
        <Badge>@{user?.username}</Badge>
        {user && <Badge>{inWords(user.usertype)}</Badge>}
        {user?.plan_name && (
          <Link to="/user/plan" className="reach rounded-full">
            <Badge tone="brand">{user.plan_name} · rates ›</Badge>
            <span className="sr-only">See plan rates</span>
          </Link>
        )}
        <Badge tone={statusTone(kyc)}>
          <ShieldCheck aria-hidden className="size-3.5" /> KYC {kyc}
        </Badge>
      </div>
      <p translate="no" className="wrap-anywhere grid text-dense text-soft @3xl:justify-items-center">
        <span className="tabular-nums">{profile.mobile_no}</span>
        <span>{profile.email_id}</span>
      </p>
      <ErrorBox msg={photo.err} />
      <SuccessBox msg={photo.ok} />
    </section>
  );
}

interface PhotoProps {
  url: string | undefined;
  name: string;
  busy: boolean;
  onChoose: (file: File | undefined) => void;
}

/**
 * The label is the click target for the whole circle. The input is hidden only from sight, so the
 * keyboard still reaches it, and the label draws the focus ring on its behalf. While busy the
 * input is disabled, so a second picture cannot be chosen during an upload.
 */
function PhotoControl({ url, name, busy, onChoose }: PhotoProps) {
  const id = useId();
  return (
    <label
      htmlFor={id}
      className="relative block size-20 shrink-0 cursor-pointer rounded-full has-focus-visible:outline-2 has-focus-visible:outline-brand has-focus-visible:outline-offset-2 @3xl:size-28"
    >
      <span className="grid size-full place-items-center overflow-hidden rounded-full bg-brand font-semibold text-3xl text-on-brand">
        {url ? <img src={url} alt="" className="size-full object-cover" /> : <Initial>{name}</Initial>}
      </span>
      <span className="absolute -right-0.5 -bottom-0.5 grid size-8 place-items-center rounded-full bg-card text-ink shadow-card ring-1 ring-line">
        {busy ? <Spinner dark className="size-4" /> : <Camera aria-hidden className="size-4" />}
      </span>
      <input
        id={id}
        type="file"
        aria-label="Change photo"
        accept="image/png,image/jpeg"
        disabled={busy}
        onChange={(event) => {
          // Must come before the reset below, because clearing the value also empties the files
          // list. The File already handed over stays usable.
          onChoose(event.target.files?.[0]);
          // Choosing the same file again must count as a choice.
          event.target.value = '';
        }}
        className="sr-only"
      />
    </label>
  );
}

/**
 * Reduces a name to one capital: "ravi" gives R, while an empty, null or undefined name gives U.
 * It is hidden from screen readers, which get the input's own label instead.
 */
const Initial = ({ children }: { children: ReactNode }) => (
  <span aria-hidden>{(String(children ?? '') || 'U').charAt(0).toUpperCase()}</span>
);
