import type { SessionUser } from '../../contract/account.ts';

// What the session provider decides, without React and without a page.

type Failure = { http?: number };

type Service = {
  token: () => string | null;
  ask: () => Promise<SessionUser>;
  wait: (ms: number) => Promise<unknown>;
};

/**
 * Who the stored token belongs to: the user, "refused" when the service does not accept him, "unreachable" after four
 * tries without an answer to go by, or "changed" when somebody signed in or out meanwhile.
 */
export async function restoreUser({ token, ask, wait }: Service) {
  const asked = token();
  if (!asked) return 'refused';
  for (let tries = 1; ; tries += 1) {
    try {
      const user = await ask();
      return token() === asked ? user : 'changed';
    } catch (failure) {
      const { http } = failure as Failure;
      if (http === 401 || http === 403 || !token()) return 'refused';
      if (tries === 4) return 'unreachable';
    }
    await wait(1_200 * tries);
    if (token() !== asked) return 'changed';
  }
}

/** Staff may do what their list says; everybody else is judged by the service alone. */
export const can = (user: SessionUser | null, permission: string): boolean =>
  user?.usertype !== 'staff' || (user.perms ?? []).includes(permission);

/** Customers' data is not copied off the screen, except by those whose work it is. */
export function mayCopy(user: SessionUser | null, route: string): boolean {
  if (user?.usertype === 'mainadmin') return true;
  return user?.usertype === 'staff' && can(user, 'nsdl_desk') && route.startsWith('/admin/pan-apps');
}
