import type { SessionUser } from '../../../contract/account.ts';
import { localStore } from '../../frame/storage.ts';

type Person = Pick<SessionUser, 'user_id' | 'username' | 'usertype'>;

/** What another page tells the sign-in: where the person was going, who he is, and whether he comes from a payment. */
export type Arrival = { from?: string; username?: string; returned?: boolean };

export const HOME = '/user';
const OFFICE = '/admin';

export const worksInOffice = ({ usertype }: Pick<Person, 'usertype'>) =>
  usertype === 'mainadmin' || usertype === 'staff';

const visitedKey = ({ username, user_id }: Person) => `kv_seen_${username || user_id}`;

/** A device that cannot remember anything treats everybody as known. */
function hasVisited(person: Person): boolean {
  try {
    return localStorage.getItem(visitedKey(person)) !== null;
  } catch {
    return true;
  }
}

export const markVisited = (person: Person) => void localStore.set(visitedKey(person), '1');

/** A route of this app, whatever the address asked for. */
const safeReturnPath = (path: string | undefined) => (path && /^\/(?!\/)/.test(path) ? path : HOME);

/** The page that asked for the sign-in; the home page on somebody's first visit here. */
export function afterLoginTarget(person: Person, from?: string): string {
  if (worksInOffice(person)) return OFFICE;
  return hasVisited(person) ? safeReturnPath(from) : HOME;
}
