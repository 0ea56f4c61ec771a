import { ownStore } from '../frame/storage.ts';

const KEY = 'kavro_paytoken';

/** Stands for the PIN on this device, after its owner has shown himself. The service knows one for each account. */
export const payTokenStore = {
  get: () => ownStore.get(KEY) ?? '',
  set: (token: string) => void ownStore.set(KEY, token),
  clear: () => ownStore.remove(KEY),
};
