import { parsed, tabStorage } from '../../frame/storage.ts';

/** A code that was asked for, and until when it counts. */
export interface Challenge {
  token: string;
  mobile: string;
  expiresAt: number;
  resendAt: number;
}

/** What it takes to go on where the person left off. */
interface Awaited {
  challenge: Challenge;
  username: string;
  trust: boolean;
  /** On the office's page. */
  admin: boolean;
}

const KEY = 'kavro_login_code';

/** A small phone drops the page while its owner reads the message in another app; the code still counts then. */
export const awaitedCode = {
  get(admin: boolean): Awaited | null {
    const kept = parsed(tabStorage.get(KEY)) as Awaited | null;
    return kept?.admin === admin && kept.challenge.expiresAt > Date.now() ? kept : null;
  },
  set: (awaited: Awaited) => void tabStorage.set(KEY, JSON.stringify(awaited)),
  clear: () => tabStorage.remove(KEY),
};
