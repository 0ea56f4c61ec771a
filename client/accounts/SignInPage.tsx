/*
 * Sends a signed-in user onward and shows others the password form, then the code form once there
 * is a challenge.
 */
import { Navigate, useLocation } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { SignInCode } from './sign-in/SignInCode.tsx';
import { SignInPassword } from './sign-in/SignInPassword.tsx';
import { type Arrival, afterLoginTarget, HOME, worksInOffice } from './sign-in/sign-in-target.ts';
import { useSignIn } from './sign-in/useSignIn.ts';
import { AuthLayout } from './signed-out/AuthLayout.tsx';
import { AuthPane, SecureNote } from './signed-out/pieces.tsx';

/** For members, and with `admin` for the people of the office. Somebody who is signed in already goes on to where he was going. */
export default function SignInScreen({ admin = false }: { admin?: boolean }) {
  const { user, loading } = useAuth();
  const { from } = (useLocation().state ?? {}) as Arrival;
  // Must come before the test for a user, or the form would show while the session is still being
  // loaded.
  if (loading) return <LoadingBlock />;
  if (user) {
    // A member at the office's door goes to HOME, whatever page he came from.
    return <Navigate replace to={admin && !worksInOffice(user) ? HOME : afterLoginTarget(user, from)} />;
  }
  // The key gives the office and the members separate Steps, so switching between them drops a
  // half-finished sign-in.
  return (
    <AuthLayout admin={admin}>
      <Steps key={String(admin)} admin={admin} />
    </AuthLayout>
  );
}

function Steps({ admin }: { admin: boolean }) {
  const flow = useSignIn(admin);
  const { challenge } = flow;
  return (
    <AuthPane key={challenge ? 'code' : 'password'}>
      {challenge ? <SignInCode flow={flow} challenge={challenge} /> : <SignInPassword flow={flow} />}
      <SecureNote />
    </AuthPane>
  );
}
