import { CloudOff, TriangleAlert } from 'lucide-react';
import { useSyncExternalStore } from 'react';
import { Button } from './Button.tsx';
import { EmptyState } from './EmptyState.tsx';

function watchConnection(changed: () => void) {
  window.addEventListener('online', changed);
  window.addEventListener('offline', changed);
  return () => {
    window.removeEventListener('online', changed);
    window.removeEventListener('offline', changed);
  };
}

/** In place of what could not be loaded. A failed payment is told by its own screen, with what happened to the money. */
export function ErrorState({ msg, onRetry }: { msg: string; onRetry?: () => void }) {
  const online = useSyncExternalStore(watchConnection, () => navigator.onLine);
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
