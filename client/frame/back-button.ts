import { BACKDROPS, CLASS } from './classes.ts';
import { inNativeShell, nativePlugin } from './native.ts';

const EXIT_WITHIN = 2_000;

let askedAt = Number.NEGATIVE_INFINITY;

/** A pill that needs nothing of the app around it. */
function askForSecondPress() {
  const pill = document.createElement('div');
  pill.setAttribute('role', 'status');
  pill.textContent = 'Press back again to exit';
  pill.style.cssText =
    'position:fixed;left:50%;bottom:90px;transform:translateX(-50%);z-index:2147483647;padding:10px 18px;' +
    'border-radius:999px;background:rgb(11 31 29/.88);color:#fff;font-size:14px;white-space:nowrap;pointer-events:none';
  document.body.append(pill);
  setTimeout(() => pill.remove(), 1_800);
}

// Of dialogs over dialogs only the last answers a tap on its backdrop.
const lastBackdrop = () => [...document.querySelectorAll<HTMLElement>(BACKDROPS)].at(-1);

/** Closes what is open, or leads to the step before on the same page. Gives back whether there was one. */
export function closeNearer() {
  const nearer = lastBackdrop() ?? document.querySelector<HTMLElement>(`.${CLASS.stepBack}`);
  nearer?.click();
  return Boolean(nearer);
}

/**
 * For the browser's own button. A way back that the page itself began must not be cancelled: the browser then takes the
 * earlier entry for the open one, and every later way back leads nowhere.
 */
function stayOnPage(event: NavigateEvent) {
  const { navigationType, cancelable, destination } = event;
  const here = navigation.currentEntry?.index ?? 0;
  if (navigationType !== 'traverse' || !cancelable || destination.index >= here) return;
  if (closeNearer()) event.preventDefault();
}

/** After a way back that was cancelled `history.back()` would lead nowhere. */
export const pageBack = () => void (globalThis.navigation ?? history).back();

function goBack() {
  if (closeNearer()) return;
  // The history's length also counts the pages ahead.
  const canGoBack = globalThis.navigation?.canGoBack ?? history.length > 1;
  if (canGoBack && location.hash.replace(/^#?\/?/, '') !== '') return pageBack();
  const now = performance.now();
  if (now - askedAt < EXIT_WITHIN) return void nativePlugin('App').exitApp();
  askedAt = now;
  askForSecondPress();
}

/** The phone's back button closes what is open, goes back, and leaves the app on a second press. */
export function backButtonHandler() {
  // Older browsers go back a whole page.
  globalThis.navigation?.addEventListener('navigate', stayOnPage);
  if (!inNativeShell) return;
  try {
    nativePlugin('App').addListener('backButton', goBack);
  } catch {
    // An older phone app keeps its own way back.
  }
}
