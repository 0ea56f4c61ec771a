import { inNativeShell, nativePlugin } from '../frame/native.ts';

type Click = { notification: { additionalData?: { path?: unknown } } };

/** The phone app's push service. */
type OneSignal = {
  login(externalId: string): unknown;
  Notifications: {
    requestPermission(fallBackToSettings: boolean): unknown;
    addEventListener(event: 'click', listener: (click: Click) => void): unknown;
  };
};

let listening = false;
let tapped = '';
/** Where a tapped message leads is kept until somebody can follow it: while the app is locked nobody can. */
const keep = (path: string) => {
  tapped = path;
};
let open = keep;

function onTap({ notification }: Click) {
  const path = notification.additionalData?.path;
  if (typeof path === 'string' && path) open(path);
}

/** Lets this phone receive the member's push messages; `lead` gets the path of a tapped one. Gives back its end. */
export function receivePushes(userId: number, lead: (path: string) => void): () => void {
  if (!inNativeShell) return () => {};
  open = lead;
  if (tapped) lead(tapped);
  tapped = '';
  const hook = async () => {
    const push = nativePlugin<OneSignal>('OneSignal');
    if (!listening) push.Notifications.addEventListener('click', onTap);
    listening = true;
    await push.login(String(userId));
    await push.Notifications.requestPermission(true);
  };
  // Without pushes the inbox still tells everything.
  hook().catch(() => {});
  return () => {
    open = keep;
  };
}
