import { useEffect, useState, useSyncExternalStore } from 'react';
import { callApi } from './api.ts';
import { forgetWithSession, sessionNumber } from './caches.ts';
import { PRODUCT } from './product.ts';
import { newReaders } from './readers.ts';
import { useAuth } from './session.tsx';
import { parsed, tabStorage } from './storage.ts';
import { tokenStore } from './token.ts';

const BRAND = 'kavro_brand';
const APP_INFO = 'kavro_app_info';
const APP_INFO_FRESH = 300_000;

/** Whose site this is. Every key is absent until the service has answered once in this tab. */
export type Brand = {
  /** True on the site of a partner who sells under his own name. */
  wl?: boolean;
  name?: string;
  title?: string;
  /** Whether members are shown a notice. */
  noted?: boolean;
  /** The partner's logo as a data address, or empty. */
  logo?: string;
};

/** How to reach the operator of the site, and where to pay money in. */
export type AppInfo = {
  web_name: string;
  site_name: string;
  web_logo: string;
  site_url: string;
  web_note: string;
  web_email: string;
  web_mob1: string;
  web_mob2: string;
  address1: string;
  address2: string;
  address3: string;
  timings: string;
  accounts: { bank_name: string; ac_name: string; ac_no: string; bank_ifsc: string }[];
  banners: unknown[];
};

const isRecord = (value: unknown): value is object =>
  value !== null && typeof value === 'object' && !Array.isArray(value);

const keptBrand = parsed(tabStorage.get(BRAND));
let brand: Brand = isRecord(keptBrand) ? keptBrand : {};
const readers = newReaders();

/** What the browser shows on the tab: the page before the site, for the tabs are narrow. */
const tab = { page: '', site: '' };

function nameTab(change: Partial<typeof tab>) {
  tab.site ||= document.title;
  Object.assign(tab, change);
  document.title = [tab.page, tab.site].filter(Boolean).join(' - ');
}

/** Names the page on the browser's tab while it is open; an empty name leaves the site's alone. */
export function usePageName(name = '') {
  useEffect(() => {
    if (!name) return;
    nameTab({ page: name });
    return () => nameTab({ page: '' });
  }, [name]);
}

function setBrand(next: Brand) {
  brand = next;
  tabStorage.set(BRAND, JSON.stringify(next));
  const title = next.title || next.name;
  if (next.wl === true && title) nameTab({ site: title });
  readers.tell();
}

export async function loadBrand() {
  try {
    const answer = await callApi('user', 'public_info', { _quiet: true });
    if (isRecord(answer)) setBrand(answer);
  } catch {
    // The site goes on with what it knew.
  }
}

export const useBrand = (): Brand => useSyncExternalStore(readers.watch, () => brand);

/** A partner's own name on his site, else ours. */
export function useSiteName(): string {
  const { wl, name } = useBrand();
  return (wl && name) || PRODUCT;
}

// The bank accounts are not the same for everybody.
forgetWithSession(() => tabStorage.remove(APP_INFO));

function keptAppInfo(): AppInfo | null {
  const kept = parsed(tabStorage.get(APP_INFO)) as { t?: number; v?: AppInfo } | null;
  return kept?.v && Date.now() - Number(kept.t) < APP_INFO_FRESH ? kept.v : null;
}

/** How to reach the operator; null until it is known, and for visitors and employees. */
export function useAppInfo(): AppInfo | null {
  const [info, setInfo] = useState(keptAppInfo);
  const { user } = useAuth();
  const missing = info === null && user?.usertype !== 'staff';
  useEffect(() => {
    if (!missing || !tokenStore.get()) return;
    let gone = false;
    const session = sessionNumber();
    callApi<AppInfo>('user', 'app_info', { _quiet: true }).then(
      (answer) => {
        if (gone || session !== sessionNumber() || !isRecord(answer)) return;
        tabStorage.set(APP_INFO, JSON.stringify({ t: Date.now(), v: answer }));
        setInfo(answer);
      },
      () => {},
    );
    return () => {
      gone = true;
    };
  }, [missing]);
  return info;
}
