import { callApi } from '../frame/api.ts';

type Contact = Partial<Record<'name' | 'email' | 'mobile1' | 'mobile2' | 'timings', string>>;

const load = async (params: object): Promise<Contact> =>
  (await callApi<Contact | null>('support', 'contact', { ...params, _quiet: true }).catch(() => null)) ?? {};

/** How to reach the site's office. No page fails for want of it. */
export const loadContact = () => load({});

/** Whom the member himself asks for help: not the site's office where that is he. */
export const loadHelp = () => load({ for_me: '1' });
