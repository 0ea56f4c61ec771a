import type { ReactNode } from 'react';
import { LockedContext } from '../../frame/locked.ts';
import { useAuth } from '../../frame/session.tsx';
import { LockView } from './LockView.tsx';
import { useAppLock } from './useAppLock.ts';

/** Around the whole app: while it is locked, nothing of the member is on the screen. */
export function LockScreen({ children }: { children: ReactNode }) {
  const { user, signOut } = useAuth();
  const { locked, keepsPage, verifying, failed, unlock } = useAppLock();
  return (
    <>
      {/* Some pages go on out of sight: that of an open payment alone tells the service how the payment ended. */}
      {(!locked || keepsPage) && (
        <div inert={locked} className={locked ? 'invisible contents' : 'contents'}>
          <LockedContext value={locked}>{children}</LockedContext>
        </div>
      )}
      {locked && user && (
        <LockView user={user} verifying={verifying} failed={failed} unlock={unlock} signOut={signOut} />
      )}
    </>
  );
}
