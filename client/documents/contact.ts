import { callApi } from '../frame/api.ts';

type Contact = Partial<Record<'name' | 'email' | 'mobile1' | 'mobile2' | 'timings', string>>;

/** How to reach the site's office. No page fails for want of it. */
export const loadContact = async (): Promise<Contact> =>
  (await callApi<Contact | null>('support', 'contact', { _quiet: true }).catch(() => null)) ?? {};
