// The QR that a customer is about to pay. A page that reloads must not take it from him.

import type { AtmQr } from '../../../contract/banking.ts';
import { forgetWithSession } from '../../frame/caches.ts';
import { parsed, tabStorage } from '../../frame/storage.ts';

export type ShownQr = AtmQr & { shownAt: number };

/** Some banks take minutes, and their customer waits at the counter. */
export const WATCHED_SECONDS = 900;

const KEPT = 'kavro_atm_qr';

export const secondsShown = ({ shownAt }: ShownQr) => Math.round((Date.now() - shownAt) / 1000);

export function keptQr(): ShownQr | undefined {
  const qr = parsed(tabStorage.get(KEPT)) as ShownQr | null;
  return qr && secondsShown(qr) < WATCHED_SECONDS ? qr : undefined;
}

export function keepQr(made: AtmQr): ShownQr {
  const qr = { ...made, shownAt: Date.now() };
  tabStorage.set(KEPT, JSON.stringify(qr));
  return qr;
}

export const forgetQr = () => tabStorage.remove(KEPT);
forgetWithSession(forgetQr);
