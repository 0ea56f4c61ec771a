import { Navigate, useLocation } from 'react-router';
import { useAuth } from '../frame/session.tsx';
import { page } from '../kit/page.tsx';
import { LoadingBlock } from '../kit/Spinner.tsx';
import { memberFrame } from './memberFrame.ts';

const MemberFrame = page(memberFrame);

/** The door of the member area. */
export function UserShell() {
  const { user, loading } = useAuth();
  const { pathname, search } = useLocation();
  if (loading) return <LoadingBlock />;
  if (!user) return <Navigate to="/login" replace state={{ from: pathname + search }} />;
  if (user.usertype === 'staff') return <Navigate to="/admin" replace />;
  return <MemberFrame user={user} />;
}
