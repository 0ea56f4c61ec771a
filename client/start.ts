import { askUserAhead } from './frame/ask-user.ts';
import { hashAddress, launchOver } from './frame/boot.ts';
import { fetchScreen } from './frame/modules.ts';
import { isInstalledApp } from './frame/native.ts';
import { tokenStore } from './frame/token.ts';
import { filesAt } from './pages.ts';

// A small file of its own that runs while the app is still on its way. What the first page waits for is asked for here,
// so that on a slow connection it all arrives together.

/** The page fetches the app's styles without waiting for them, so that the launch screen is there at once. */
const styled = new Promise<unknown>((resolve) => {
  const styles = document.querySelector<HTMLLinkElement>('link[as=style]');
  if (!styles) return resolve(null);
  styles.onload = styles.onerror = resolve;
  styles.rel = 'stylesheet';
});

function firstPath() {
  const path = location.hash.slice(1).split(/[?#]/)[0] || '/';
  const wanted = path === '/' && isInstalledApp() ? '/user' : path;
  return wanted.startsWith('/user') && !tokenStore.get() ? '/login' : wanted;
}

/** What cannot be had is asked for again, and missed, by the app itself. */
const firstPage = () =>
  Promise.allSettled([styled, askUserAhead(), ...filesAt(firstPath()).map(fetchScreen)]);

/** The first page can be drawn whole, or the launch screen has gone without it. */
export const ready = hashAddress(location) ? styled : Promise.race([firstPage(), launchOver]);
