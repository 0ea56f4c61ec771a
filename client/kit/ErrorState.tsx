import { CloudOff, TriangleAlert } from 'lucide-react';
import { useOnlineStatus } from '../frame/online.ts';
import { Button } from './Button.tsx';
import { EmptyState } from './EmptyState.tsx';

/** In place of what could not be loaded. A failed payment is told by its own screen, with what happened to the money. */
export function ErrorState({ msg, onRetry }: { msg: string; onRetry?: () => void }) {
  const online = useOnlineStatus();
  return (
    <div role="alert">
      <EmptyState
        icon={online ? TriangleAlert : CloudOff}
        title={online ? 'This could not be loaded' : 'You are offline'}
        text={online ? msg : 'Connect to the internet and try again.'}
        action={
          onRetry && (
            <Button kind="plain" onClick={onRetry}>
              Try again
            </Button>
          )
        }
      />
    </div>
  );
}
