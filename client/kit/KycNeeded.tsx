import { ShieldCheck } from 'lucide-react';
import { Link } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { buttonLook } from './Button.tsx';
import { EmptyState } from './EmptyState.tsx';

/** In place of what the service refuses until the identity check is done. */
export function KycNeeded(words: { title: string; text: string }) {
  // Who has sent his papers has nothing left to do.
  const sent = useAuth().user?.kyc_status === 'Submitted';
  return (
    <EmptyState
      {...words}
      icon={ShieldCheck}
      action={
        <Link to="/user/kyc" className={buttonLook()}>
          {sent ? 'See how your KYC stands' : 'Complete your KYC'}
        </Link>
      }
    />
  );
}
