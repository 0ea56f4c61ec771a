import { WifiOff } from 'lucide-react';
import { useOnlineStatus } from './online.ts';
import { useAuth } from './session.tsx';

/** Says that the connection is gone, without taking away what the person is at. Signed-out screens say it themselves. */
export function NetworkNotice() {
  const online = useOnlineStatus();
  const { user } = useAuth();
  if (online || !user) return null;
  return (
    // Over a sheet it stands at the top: below is the button that the person came for.
    <div className="pointer-events-none fixed inset-x-3 side:bottom-6 bottom-[calc(92px+env(safe-area-inset-bottom))] z-toast flex justify-center [body:has(.modal)_&]:top-[calc(12px+env(safe-area-inset-top))] [body:has(.modal)_&]:bottom-auto">
      <p
        role="status"
        className="flex animate-rise items-center gap-2.5 rounded-field bg-wait-tint px-4 py-2.5 font-medium text-dense text-wait shadow-lift"
      >
        <WifiOff aria-hidden className="size-4.5 shrink-0" />
        No internet. Waiting for the connection…
      </p>
    </div>
  );
}
