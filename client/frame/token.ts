import { clearCallCaches } from './caches.ts';
import { expectBackBy } from './idle.ts';
import { localStore, parsed, tabStorage } from './storage.ts';
import { forgetUnfinished } from './unfinished.ts';

const TOKEN = 'kavro_token';
const RESUME = 'kavro_resume';
const EXPIRED = 'kavro_expired';
const RESUME_WITHIN = 45 * 60_000;

const recorded = () => parsed(localStore.get(RESUME)) as { t?: unknown; at?: unknown } | null;

/** A gateway may bring the person back into a tab without its storage: the record signs him in there, once. */
function resumed(): string | null {
  const record = recorded();
  localStore.remove(RESUME);
  const left = Number(record?.at ?? 0);
  if (typeof record?.t !== 'string' || !record.t || !(Date.now() - left < RESUME_WITHIN)) return null;
  return tabStorage.set(TOKEN, record.t) ? record.t : null;
}

/** Where the browser keeps nothing, whoever signs in stays so until the page is left. */
let unkept: string | null = null;

/** The session token: in this tab alone, or on the device when the person trusts it. */
export const tokenStore = {
  get(): string | null {
    return tabStorage.get(TOKEN) || localStore.get(TOKEN) || unkept || resumed();
  },
  set(token: string, remember = false) {
    tabStorage.remove(TOKEN);
    localStore.remove(TOKEN);
    unkept = (remember ? localStore : tabStorage).set(TOKEN, token) ? null : token;
    // Whoever signs in now need not be the person whose screens this page remembers.
    clearCallCaches();
  },
  clear() {
    unkept = null;
    tabStorage.remove(TOKEN);
    localStore.remove(TOKEN);
    localStore.remove(RESUME);
    forgetUnfinished();
    clearCallCaches();
  },
};

/** Another tab signed somebody in on this device: from now on this tab would act in his name. */
export function watchNewOwner(changed: () => void): () => void {
  const listen = ({ key, newValue }: StorageEvent) => {
    if (key === TOKEN && newValue && !tabStorage.get(TOKEN)) changed();
  };
  window.addEventListener('storage', listen);
  return () => window.removeEventListener('storage', listen);
}

export const isTokenRemembered = () => Boolean(localStore.get(TOKEN));

/** Before the page is left for a gateway. A remembered token finds its way back without a record. */
export function keepForReturn() {
  const token = tabStorage.get(TOKEN);
  if (!token) return;
  localStore.set(RESUME, JSON.stringify({ t: token, at: Date.now() }));
  expectBackBy(Date.now() + RESUME_WITHIN);
}

/**
 * Back from the gateway in the tab that left, which has kept its token: the record would sign in whoever opens the next
 * tab.
 */
export function forgetReturn() {
  const token = tabStorage.get(TOKEN);
  if (token && recorded()?.t === token) localStore.remove(RESUME);
}

/** Why the person has to sign in again. The sign-in screen says it once. */
export const endReason = {
  set: (reason: 'session' | 'idle') => void tabStorage.set(EXPIRED, reason),
  waits: () => tabStorage.get(EXPIRED) !== null,
  take(): string | null {
    const reason = tabStorage.get(EXPIRED);
    tabStorage.remove(EXPIRED);
    return reason;
  },
};
