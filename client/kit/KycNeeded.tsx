import { ShieldCheck } from 'lucide-react';
import { Link } from 'react-router';
import { buttonLook } from './Button.tsx';
import { EmptyState } from './EmptyState.tsx';

/** In place of what the service refuses until the identity check is done. */
export const KycNeeded = (words: { title: string; text: string }) => (
  <EmptyState
    {...words}
    icon={ShieldCheck}
    action={
      <Link to="/user/kyc" className={buttonLook()}>
        Complete your KYC
      </Link>
    }
  />
);
