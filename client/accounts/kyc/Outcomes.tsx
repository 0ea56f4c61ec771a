/*
 * Two pages of the KYC flow: one of fixed text for documents still being checked, and one for a
 * verified member that loads the profile and lists it with the numbers masked. The verified page
 * is drawn at once and fills its rows when the profile arrives. Whether the account is activated
 * comes from the session instead of that load, and it changes just the sentence under the title.
 */
import { Link } from 'react-router';
import type { Profile } from '../../../contract/profile.ts';
import { callApi } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { Card } from '../../kit/Card.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { formatDocDate } from '../../kit/loose-date.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { KycHead } from './KycHead.tsx';

export function Verified() {
  const activated = useAuth().user?.activated;
  const { data, loading } = useLoad(() => callApi<Profile>('user', 'profile', { _quiet: true }));
  const { owner_name, uid_no, pan_no, dob, gender } = data ?? {};
  // A 12-digit Aadhaar becomes eight dots and its last four digits; the PAN ABCDE1234F becomes
  // AB••••••4F. A missing or empty number stays falsy, so the card shows an ellipsis for it while
  // loading and a dash afterwards.
  const rows = [
    ['Name', owner_name],
    ['Aadhaar', uid_no?.slice(-4).padStart(uid_no.length, '•')],
    ['PAN', pan_no && `${pan_no.slice(0, 2)}••••••${pan_no.slice(-2)}`],
    ['Date of birth', formatDocDate(dob)],
    ['Gender', gender],
  ] as const;
  return (
    <>
      <KycHead
        title="KYC verified"
        text={`Your identity is verified. ${activated ? 'Every service is unlocked for you.' : 'Activate your account to pay for services.'}`}
        step={3}
      />
      <Card title="Verified details">
        <Facts rows={rows.map(([label, value]) => [label, value || (loading ? '…' : '—')])} />
      </Card>
      <p className="px-1 text-dense text-soft">
        Your certificate and ID card are ready in{' '}
        <Link to="/user/downloads" className="reach text-brand underline underline-offset-2">
          Downloads
        </Link>
        .
      </p>
    </>
  );
}

export const UnderReview = () => (
  <>
    <KycHead title="KYC under review" text="Your documents were received. We are checking them." step={2} />
    <Card title="What happens next">
      <ul className="grid list-disc gap-2 pl-5 text-soft">
        <li>Our team checks your Aadhaar, PAN and selfie. This usually takes one working day.</li>
        <li>You do not need to send anything again.</li>
        <li>This page turns green when you are approved. If something is wrong, you can submit again.</li>
      </ul>
    </Card>
  </>
);
