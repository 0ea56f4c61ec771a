import type { SessionUser } from '../../contract/account.ts';
import { is_mobile } from '../../contract/numbers.ts';
import { search_text } from '../../contract/text.ts';
import { clearCallCaches } from './caches.ts';
import { expectBackBy } from './idle.ts';
import { localStore, parsed, tabStorage } from './storage.ts';
import { rightTime } from './time.ts';

const TOKEN = 'kavro_token';
const RESUME = 'kavro_resume';
const DEVICES = 'kavro_devices';
/** Where there was one token for whoever signed in, and whether its trust was taken. */
const ONLY_DEVICE = 'kavro_device';
const ONLY_DISTRUSTED = 'kavro_device_removed';
/** As many as a distributor may have shops whom he helps on his own computer. */
const MOST_DEVICE_TOKENS = 50;
const EXPIRED = 'kavro_expired';
/** A PAN application under way, with a customer's Aadhaar number and photo. It must not outlive the session. */
export const PAN_DRAFT = 'kavro_paam_draft';
/** The step of a KYC whose code is awaited. It belongs to the account that asked. */
export const KYC_STEP = 'kavro_kyc_code';
/** The codes that are awaited for a new PIN and for a mail address. They belong to whoever is signed in. */
export const PIN_STEP = 'kavro_pin_code';
export const EMAIL_STEP = 'kavro_email_code';
/** Those that are awaited from the phone of somebody whose number goes into a new account, or into one of the team. */
export const NEW_MEMBER_STEP = 'kavro_member_code';
export const NUMBER_STEP = 'kavro_number_code';
const STEPS = [PAN_DRAFT, KYC_STEP, PIN_STEP, EMAIL_STEP, NEW_MEMBER_STEP, NUMBER_STEP];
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
    for (const step of STEPS) tabStorage.remove(step);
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
  expectBackBy(rightTime() + RESUME_WITHIN);
}

/**
 * Back from the gateway in the tab that left, which has kept its token: the record would sign in whoever opens the next
 * tab.
 */
export function forgetReturn() {
  const token = tabStorage.get(TOKEN);
  if (token && recorded()?.t === token) localStore.remove(RESUME);
}

/**
 * With the names by which its owner signs in. One from before browsers told people apart has none: it may be anybody's.
 */
type DeviceToken = { token: string; names: string[]; trusted: boolean };

/** What else lies in the storage must not keep people from the sign-in. */
const isDeviceToken = (kept: Partial<DeviceToken> | null): kept is DeviceToken =>
  typeof kept?.token === 'string' &&
  Array.isArray(kept.names) &&
  kept.names.every((name) => typeof name === 'string');

/** The last to sign in comes first. */
function deviceTokens(): DeviceToken[] {
  const kept = parsed(localStore.get(DEVICES));
  const tokens = Array.isArray(kept) ? kept.filter(isDeviceToken) : [];
  const token = localStore.get(ONLY_DEVICE);
  return token ? [...tokens, { token, names: [], trusted: !localStore.get(ONLY_DISTRUSTED) }] : tokens;
}

function keepDeviceTokens(tokens: DeviceToken[]) {
  if (!localStore.set(DEVICES, JSON.stringify(tokens.slice(0, MOST_DEVICE_TOKENS)))) return;
  localStore.remove(ONLY_DEVICE);
  localStore.remove(ONLY_DISTRUSTED);
}

const spelled = (name: string) => search_text(name).toLowerCase();

const tokenOf = (name: string, tokens = deviceTokens()) =>
  tokens.find(({ names }) => names.includes(spelled(name))) ?? tokens.find(({ names }) => names.length === 0);

const namesOf = ({ username, mobile_no }: Pick<SessionUser, 'username' | 'mobile_no'>) =>
  [username, mobile_no].map(spelled);

/**
 * Proves at sign-in that this device is trusted. People share a computer, so each account has a token of its own, which
 * is found by the username or mobile number that somebody types.
 */
export const deviceTokenStore = {
  /** A number that nobody had here may be the new one of who was here last. To anybody else his token means nothing. */
  get: (name: string) =>
    (tokenOf(name) ?? (is_mobile(spelled(name)) ? deviceTokens()[0] : undefined))?.token ?? '',
  set(owner: Pick<SessionUser, 'username' | 'mobile_no'>, token: string) {
    const names = namesOf(owner);
    const others = deviceTokens().filter((one) => one.token !== token && one.names[0] !== names[0]);
    keepDeviceTokens([{ token, names, trusted: true }, ...others]);
  },
  /** Of whoever signed in last: it is his session that the app opens with. */
  latest: () => deviceTokens()[0]?.token ?? '',
  /** The device goes on with another token, unless another tab has got a newer one meanwhile. */
  renew(shown: string, next: string) {
    const tokens = deviceTokens();
    const own = tokens.find(({ token }) => token === shown);
    if (!own || shown === next) return;
    own.token = next;
    keepDeviceTokens(tokens);
  },
  /** Whoever is signed in may have a new number. */
  rename(owner: Pick<SessionUser, 'username' | 'mobile_no'>) {
    const names = namesOf(owner);
    const tokens = deviceTokens();
    const own = tokens.find((one) => one.names[0] === names[0]);
    if (!own || own.names[1] === names[1]) return;
    own.names = names;
    keepDeviceTokens(tokens);
  },
  /** The service still knows the device by its token, and lets no stranger shut it out. */
  distrust(name: string) {
    const tokens = deviceTokens();
    const own = tokenOf(name, tokens);
    if (own) own.trusted = false;
    keepDeviceTokens(tokens);
  },
  isTrusted: (name: string) => tokenOf(name)?.trusted === true,
};

/** Why the person has to sign in again. The sign-in screen says it once. */
export const endReason = {
  set: (reason: 'session' | 'idle') => void tabStorage.set(EXPIRED, reason),
  take(): string | null {
    const reason = tabStorage.get(EXPIRED);
    tabStorage.remove(EXPIRED);
    return reason;
  },
};
