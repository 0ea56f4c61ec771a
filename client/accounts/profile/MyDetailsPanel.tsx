/*
 * Shows the member's KYC photo and registered details, and asks for the birth date when it is
 * still missing. The details come with the profile from the parent, while the photo is loaded
 * separately, so the text does not wait for the picture. The birth date form appears only when KYC
 * is completed and the profile has no date; saving reloads the profile, and a date in it then
 * makes the form disappear.
 */
import { UserRound } from 'lucide-react';
import { Link } from 'react-router';
import { callApi } from '../../frame/api.ts';
import { Facts } from '../../kit/Facts.tsx';
import { Spinner } from '../../kit/Spinner.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { BirthDateForm } from './BirthDateForm.tsx';
import type { Section, Shown } from './section.ts';

const TITLE = 'Aadhaar photo';

function MyDetailsPanel({ profile: { details, kyc_status, dob }, reload }: Shown) {
  // The circle shows the photo if there is one, a spinner while loading, and otherwise "No photo",
  // so a profile without a picture is no error.
  const { data, loading } = useLoad(
    () => callApi<{ photo?: string }>('user', 'aadhaar_photo', { _quiet: true }),
    [],
    'aadhaar_photo',
  );
  return (
    <>
      <div className="flex items-center gap-4">
        <span className="grid size-20 shrink-0 place-items-center overflow-hidden rounded-full bg-sunk text-faint text-xs">
          {data?.photo ? (
            <img src={data.photo} alt={TITLE} className="size-full object-cover" />
          ) : loading ? (
            <Spinner dark />
          ) : (
            'No photo'
          )}
        </span>
        <p>
          <b className="block font-medium">{TITLE}</b>
          <span className="text-soft text-sm">From your KYC. It cannot be changed here.</span>
        </p>
      </div>
      {details.length ? (
        <Facts rows={details.map(({ label, value }) => [label, value || '—'])} />
      ) : (
        <p className="text-soft">Nothing to show yet.</p>
      )}
      <p className="text-dense text-soft">
        A new mobile number? Codes go to the old one until your distributor or{' '}
        <Link to="/user/support" className="reach text-brand underline underline-offset-2">
          support
        </Link>{' '}
        has entered it.
      </p>
      {kyc_status === 'Completed' && !dob && <BirthDateForm onSaved={reload} />}
    </>
  );
}

export const myDetails: Section = {
  icon: UserRound,
  color: '#4338ca',
  title: 'My details',
  note: 'Name, address and document numbers',
  Panel: MyDetailsPanel,
};
