import { inNativeShell, nativePlugin } from '../frame/native.ts';

type Click = { notification: { additionalData?: { path?: unknown } } };

/** The phone app's push service. */
type OneSignal = {
  login(externalId: string): unknown;
  Notifications: {
    requestPermission(fallBackToSettings: boolean): unknown;
    addEventListener(event: 'click', listener: (click: Click) => void): unknown;
    removeEventListener?(event: 'click', listener: (click: Click) => void): unknown;
  };
};

/** Lets this phone receive the member's push messages; `open` gets the path of a tapped one. Gives back its end. */
export function receivePushes(userId: number, open: (path: string) => void): () => void {
  if (!inNativeShell) return () => {};
  const tapped = ({ notification }: Click) => {
    const path = notification.additionalData?.path;
    if (typeof path === 'string' && path) open(path);
  };
  let end = () => {};
  const hook = async () => {
    const push = nativePlugin<OneSignal>('OneSignal');
    push.Notifications.addEventListener('click', tapped);
    end = () => void push.Notifications.removeEventListener?.('click', tapped);
    await push.login(String(userId));
    await push.Notifications.requestPermission(true);
  };
  // Without pushes the inbox still tells everything.
  hook().catch(() => {});
  return () => end();
}
