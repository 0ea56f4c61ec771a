import { Navigate, useLocation } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { endReason, tokenStore } from '../frame/token.ts';
import { page } from '../kit/page.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { memberFrame } from './memberFrame.ts';

const MemberFrame = page(memberFrame);

/** How the address ends to which the service leads from a payment. */
const RETURNED = /[?&]returned=1$/;

/** The door of the member area. */
export function UserShell() {
  const { user, loading } = useAuth();
  const { pathname, search } = useLocation();
  const returned = RETURNED.test(search);
  const from = pathname + search.replace(RETURNED, '');
  if (loading) return <LoadingBlock />;
  if (!user) {
    const hadSession = tokenStore.get() !== null || endReason.waits();
    return <Navigate to="/login" replace state={{ from, returned: returned && !hadSession }} />;
  }
  // Whoever signs out on this page later was never in the app.
  if (returned) return <Navigate to={from} replace />;
  if (user.usertype === 'staff') return <Navigate to="/admin" replace />;
  return <MemberFrame user={user} />;
}
