import type { SessionUser } from '../../contract/account.ts';
import { callApi } from './api.ts';
import { tokenStore } from './token.ts';

async function ask(): Promise<SessionUser> {
  const answer = await callApi<SessionUser & { user?: SessionUser }>('auth', 'session');
  return answer.user ?? answer;
}

let ahead: { token: string; answer: Promise<SessionUser>; user?: SessionUser } | undefined;

/** Asks while the app is still on its way. Settles when the answer is there, whatever it is. */
export async function askUserAhead() {
  const token = tokenStore.get();
  if (!token) return;
  const asked: typeof ahead = { token, answer: ask() };
  ahead = asked;
  // Whoever takes the answer hears of a failure.
  await asked.answer.then(
    (user) => {
      asked.user = user;
    },
    () => {},
  );
}

/** Who is signed in, when that is known already. */
export const userKnownAhead = (): SessionUser | null =>
  ahead && ahead.token === tokenStore.get() ? (ahead.user ?? null) : null;

/** Who is signed in. What was asked ahead serves once, and for the same token only. */
export function askUser(): Promise<SessionUser> {
  const asked = ahead;
  ahead = undefined;
  return asked && asked.token === tokenStore.get() ? asked.answer : ask();
}
