import type { SessionUser } from '../../contract/account.ts';
import { localStore, parsed } from './storage.ts';

const DEVICES = 'kavro_device_tokens';

type Owner = Pick<SessionUser, 'username' | 'mobile_no'>;

const kept = () => (parsed(localStore.get(DEVICES)) ?? {}) as Record<string, string | undefined>;
const spelled = (name: string) => name.trim().toUpperCase();

function keep({ username, mobile_no }: Owner, token?: string) {
  const own = { [spelled(username)]: token, [mobile_no]: token };
  localStore.set(DEVICES, JSON.stringify({ ...kept(), ...own }));
}

/** Proves at sign-in that this device is trusted. People share a computer, so each has a token, under both his names. */
export const deviceTokenStore = {
  get: (name: string) => kept()[spelled(name)] ?? '',
  set: keep,
  clear: (owner: Owner) => keep(owner),
};
