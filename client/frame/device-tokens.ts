import type { SessionUser } from '../../contract/account.ts';
import { is_mobile } from '../../contract/numbers.ts';
import { search_text } from '../../contract/text.ts';
import { localStore, parsed } from './storage.ts';

const DEVICES = 'kavro_devices';
/** Where there was one token for whoever signed in, and whether its trust was taken. */
const ONLY_DEVICE = 'kavro_device';
const ONLY_DISTRUSTED = 'kavro_device_removed';
/** As many as a distributor may have shops whom he helps on his own computer. */
const MOST_DEVICE_TOKENS = 50;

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
