import { digits_of } from '../../../contract/digits.ts';
import { localStore } from '../../frame/storage.ts';

const KEY = 'kavro_refer_id';

/** The referral id that an invitation's address brings; empty without one. */
export const inviterIn = (query: URLSearchParams) => digits_of(query.get('refer_id') ?? '', 20);

/** A phone has its owner install the app before he can register, and that starts without the invitation's address. */
export const rememberedInviter = {
  get: () => digits_of(localStore.get(KEY) ?? '', 20),
  set: (id: string) => void localStore.set(KEY, id),
  clear: () => localStore.remove(KEY),
};
