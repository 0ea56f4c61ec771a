import { localStore } from '../frame/storage.ts';

const KEY = 'kavro_paytoken';

/** Stands for the PIN on this device, after its owner has shown himself. The service knows one for each account. */
export const payTokenStore = {
  get: () => localStore.get(KEY) ?? '',
  set: (token: string) => void localStore.set(KEY, token),
  clear: () => localStore.remove(KEY),
};
