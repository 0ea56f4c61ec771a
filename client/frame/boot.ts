import { CLASS } from './classes.ts';
import { inNativeShell, isInstalledApp } from './native.ts';

declare global {
  /** When the page's body was reached, on the page's own clock. */
  var __b0: number | undefined;
}

const LAUNCH_AT_MOST = 9_000;
const LAUNCH_OF_APP = 2_300;
const FADE = 650;

let launched = false;
let tellLaunched = () => {};

/** Settles when the launch screen gives way to the app. */
export const launchOver = new Promise<void>((resolve) => {
  tellLaunched = resolve;
});

/** Lets the launch screen fade. The installed app shows it long enough to be seen. */
export function removeLaunchScreen() {
  if (launched) return;
  launched = true;
  tellLaunched();
  const screen = document.getElementById('boot');
  if (!screen) return;
  const leave = () => {
    screen.classList.add('out');
    setTimeout(() => screen.remove(), FADE);
  };
  const shown = performance.now() - (globalThis.__b0 ?? 0);
  if (isInstalledApp() && shown < LAUNCH_OF_APP) setTimeout(leave, LAUNCH_OF_APP - shown);
  else leave();
}

setTimeout(removeLaunchScreen, LAUNCH_AT_MOST);

/** The app page itself sends these on to the shop that they stand for. */
const SHORT_LINK = /^\/s\/[0-9a-f]{6,8}\/?$/i;

/** The address with the route in its hash, or null when nothing needs to move. */
export const hashAddress = ({ pathname, search, hash }: Pick<Location, 'pathname' | 'search' | 'hash'>) =>
  pathname === '/' || hash || SHORT_LINK.test(pathname) ? null : `/#${pathname}${search}`;

/** Somebody typed a route without "#". True when the page is about to load anew. */
export function moveRouteIntoHash(): boolean {
  const address = hashAddress(location);
  if (address) location.replace(address);
  return address !== null;
}

export function adaptToInstalledApp() {
  if (!isInstalledApp()) return;
  document.documentElement.classList.add(CLASS.installedApp);
  document
    .querySelector('meta[name=viewport]')
    ?.setAttribute(
      'content',
      'width=device-width, initial-scale=1, maximum-scale=1, minimum-scale=1, user-scalable=no, viewport-fit=cover',
    );
  for (const gesture of ['gesturestart', 'gesturechange', 'gestureend']) {
    document.addEventListener(gesture, (event) => event.preventDefault(), { passive: false });
  }
}

export function registerWorker() {
  if (inNativeShell || !('serviceWorker' in navigator)) return;
  const register = () => void navigator.serviceWorker.register('/sw.js').catch(() => {});
  if (document.readyState === 'complete') register();
  else window.addEventListener('load', register, { once: true });
}
