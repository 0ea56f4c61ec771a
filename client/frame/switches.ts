import { useSyncExternalStore } from 'react';
import type { ServiceKey, ServiceSwitches } from '../../contract/services.ts';
import { callApi } from './api.ts';
import { newReaders } from './readers.ts';

// Which services the operator has switched on. A key that is missing counts as on.

/** As the member knows them from the menu. */
export const serviceNames: Record<ServiceKey, string> = {
  mobile: 'Mobile recharge',
  dth: 'DTH recharge',
  googleplay: 'Google Play',
  bills: 'Bill payment',
  findpan: 'Find PAN',
  tokens: 'UTI Tokens',
  insurance: 'Insurance',
  nsdl: 'NSDL PAN',
  utipan: 'PAN 2.0',
  epan: 'e-PAN',
  upi_qr: 'My shop QR',
  bankacc: 'Bank account opening',
  utiagent: 'UTI E-Wallet PAN',
  upiatm: 'UPI ATM',
  panapi: 'NSDL Offline',
  giftcards: 'Gift Cards',
};

const KEY_OF_PAGE: Partial<Record<string, ServiceKey>> = {
  bills: 'bills',
  'mk-bills': 'bills',
  'uti-pan': 'utipan',
  'pan-apply': 'panapi',
  'nsdl-pan': 'nsdl',
  'bank-account': 'bankacc',
  'find-pan': 'findpan',
  epan: 'epan',
  tokens: 'tokens',
  'upi-qr': 'upi_qr',
  insurance: 'insurance',
  giftcards: 'giftcards',
  'upi-atm': 'upiatm',
  'uti-agent': 'utiagent',
};

/** The recharge page stays open whatever is off: it hides single tabs. */
const KEY_OF_RECHARGE: Partial<Record<string, ServiceKey>> = {
  MOBILE: 'mobile',
  DTH: 'dth',
  GOOGLEPLAY: 'googleplay',
};

/** The histories that go with their service. The others stay open. */
const KEY_OF_HISTORY: Partial<Record<string, ServiceKey>> = {
  bankacc: 'bankacc',
  utiagent: 'utiagent',
  upiatm: 'upiatm',
  utipan: 'utipan',
  paampan: 'panapi',
  giftcards: 'giftcards',
};

/** The switch that governs a member's route, given with its query. */
export function serviceKeyOfRoute(route: string): ServiceKey | undefined {
  const { pathname, searchParams } = new URL(route, 'app:/');
  const [, area, page = ''] = pathname.split('/');
  if (area !== 'user') return undefined;
  if (page === 'recharge') return KEY_OF_RECHARGE[searchParams.get('t') ?? ''];
  if (page === 'reports') return KEY_OF_HISTORY[searchParams.get('tab') ?? ''];
  return Object.hasOwn(KEY_OF_PAGE, page) ? KEY_OF_PAGE[page] : undefined;
}

let switches: Partial<ServiceSwitches> = {};
const readers = newReaders();

export const currentServiceSwitches = () => switches;

export function setServiceSwitches(map: Partial<ServiceSwitches> | null | undefined) {
  switches = map ?? {};
  readers.tell();
}

export const useServiceSwitches = () => useSyncExternalStore(readers.watch, currentServiceSwitches);

/** Until the map is known every screen shows; the service refuses by itself what is off. */
export async function loadServiceSwitches() {
  try {
    setServiceSwitches(await callApi<ServiceSwitches>('user', 'services', { _quiet: true }));
  } catch {}
}
