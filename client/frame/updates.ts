import { anyOf, BACKDROPS, CLASS } from './classes.ts';
import { hideGoOverlay, isCallRunning, showGoOverlay } from './overlays.ts';
import { pause, timeLimit } from './pause.ts';
import { isPaymentOpen } from './paying.ts';
import { newReaders } from './readers.ts';
import { localStore, ownStore, tabStorage } from './storage.ts';

declare const __BUILD_ID__: string;

const RELOADED = 'kv_hard_reload';
const POSTPONED = 'kv_upd_later';
/** The recharge screen keeps this while it waits for a recharge that is paid at a gateway. */
export const AWAITED_RECHARGE = 'kv_rch_intent';

const TEN_MINUTES = 600_000;
const RELOAD_AGAIN_AFTER = 30_000;
const VERSION_WITHIN = 8_000;

/** Names the running build. */
export const buildId = () => __BUILD_ID__;

const askVersion = () =>
  fetch(`/version.json?t=${Date.now()}`, { cache: 'no-store', signal: timeLimit(VERSION_WITHIN) });

const siteAnswers = () =>
  askVersion().then(
    ({ ok }) => ok,
    () => false,
  );

/** The build that the site has now; null when it does not say. */
async function readDeployedBuildId(): Promise<string | null> {
  try {
    const answer = await askVersion();
    const { id } = await answer.json();
    return answer.ok && typeof id === 'string' ? id : null;
  } catch {
    return null;
  }
}

/** Null when the site does not say. */
export async function isNewerVersion(): Promise<boolean | null> {
  const deployed = await readDeployedBuildId();
  return deployed === null ? null : deployed !== buildId();
}

/** True when a reload is under way or the person looks at the problem page already. */
let seenTo = false;

async function forgetFiles() {
  const workers = (await navigator.serviceWorker?.getRegistrations()) ?? [];
  const caches = await window.caches?.keys();
  await Promise.allSettled([
    ...workers.map((worker) => worker.unregister()),
    ...(caches ?? []).map((name) => window.caches.delete(name)),
  ]);
}

/**
 * Loads the newest build, past everything that the browser keeps. While the site does not answer, the worker stays,
 * for it has the page that waits for the connection; without a worker the app is better than the browser's error.
 * False when the page stays for that reason.
 */
export async function hardReload(): Promise<boolean> {
  seenTo = true;
  tabStorage.set(RELOADED, String(Date.now()));
  if (await siteAnswers()) await forgetFiles().catch(() => {});
  else if (!navigator.serviceWorker?.controller) {
    seenTo = false;
    hideGoOverlay();
    return false;
  }
  const address = new URL(location.href);
  address.searchParams.set('r', String(Date.now()));
  // The same entry of the history: what was typed is kept under it.
  history.replaceState(history.state, '', address);
  location.reload();
  return true;
}

/** What a person sees and gets when he asks for the newest version himself. */
export function updateNow() {
  showGoOverlay('Updating the app', 'Loading the newest version, one moment');
  return hardReload();
}

/** Without tab storage the address alone remembers the last reload. */
export const reloadedLately = (kept: string | null, search: string, now: number) =>
  [kept, new URLSearchParams(search).get('r')].some(
    (mark) => mark !== null && Math.abs(now - Number(mark)) < RELOAD_AGAIN_AFTER,
  );

/** False right after a reload: what it did not mend, another will not either. */
const canAutoReload = () => !reloadedLately(tabStorage.get(RELOADED), location.search, Date.now());

/** Whether a file of the app could not be loaded: the browsers say it in their own words. */
export function isPageLoadError(failure: unknown): boolean {
  const words = (failure as { message?: unknown } | null | undefined)?.message || failure;
  return /dynamically imported module|importing a module script failed|loading (css )?chunk|error loading dynamically|unable to preload/i.test(
    String(words),
  );
}

/** The page in view could not be drawn. When its files were missing, a reload may bring it back, once. */
export function onLostPage(failure: unknown) {
  seenTo = true;
  if (isPageLoadError(failure) && canAutoReload() && !isPaymentOpen()) void hardReload();
}

let available = false;
const readers = newReaders();

export const isUpdateAvailable = () => available;

export const watchUpdate = readers.watch;

function setUpdateAvailable(next: boolean) {
  if (next === available) return;
  available = next;
  readers.tell();
}

const postponedAt = () => Number(localStore.get(POSTPONED)) || 0;

/** Who put an update off before this page was loaded has had his choice. */
export const startedPostponed = postponedAt() > 0;

export const postponeUpdate = () => void localStore.set(POSTPONED, String(Date.now()));

export const isPostponementOver = () => postponedAt() > 0 && Date.now() - postponedAt() >= TEN_MINUTES;

/** Whoever comes back from his messages has the code in his head. */
const TYPES_CODE = `.${CLASS.codeBoxes} :focus`;

const IN_THE_WAY = `${anyOf(CLASS.go, CLASS.busy, CLASS.ownGo, CLASS.paymentWatch)}, ${BACKDROPS}, [role=dialog], [role=alertdialog], ${TYPES_CODE}`;

const isSomethingOpen = () => isCallRunning() || document.querySelector(IN_THE_WAY) !== null;

/** True when the update sheet would interrupt nothing. */
export const isSafeUpdateMoment = () =>
  !document.activeElement?.matches('input, textarea, select') &&
  !isSomethingOpen() &&
  ownStore.get(AWAITED_RECHARGE) === null;

const over = async (isGoingOn: () => boolean) => {
  while (isGoingOn()) await pause(1_000);
};

async function checkVersion() {
  const newer = await isNewerVersion();
  // Whoever loads the page anew while it asks gets no answer, and has still put the update off.
  if (newer === null) return;
  if (!newer) return localStore.remove(POSTPONED);
  // The sheet takes the keyboard: it must not come between somebody and his PIN, or cover a payment.
  await over(isSomethingOpen);
  setUpdateAvailable(true);
}

/** A file of the app is gone from the site, most likely since a newer build took its place. */
async function answerLoadFailure() {
  // Without an answer it is the connection, and a reload would only take the page away.
  if (!(await siteAnswers()) || seenTo) return;
  // Whoever is typing or paying keeps his page, and decides himself.
  if (isSafeUpdateMoment() && canAutoReload()) return hardReload();
  await over(isSomethingOpen);
  if (!seenTo) setUpdateAvailable(true);
}

let answering = false;

/** Pages that are fetched together also fail together. */
async function onLoadFailure() {
  if (answering) return;
  answering = true;
  await answerLoadFailure();
  answering = false;
}

export function updateWatcher() {
  window.addEventListener('vite:preloadError', (event) => {
    event.preventDefault();
    void onLoadFailure();
  });
  window.addEventListener('unhandledrejection', (event) => {
    if (!isPageLoadError(event.reason)) return;
    event.preventDefault();
    void onLoadFailure();
  });
  setTimeout(checkVersion, 4_000);
  setInterval(checkVersion, TEN_MINUTES);
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') void checkVersion();
  });
}
