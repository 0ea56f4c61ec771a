import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react';
import type { SessionUser } from '../../contract/account.ts';
import { callApi, setSessionEndHandler } from './api.ts';
import { askUser, userKnownAhead } from './ask-user.ts';
import { removeLaunchScreen } from './boot.ts';
import { CLASS } from './classes.ts';
import { watchIdle } from './idle.ts';
import { pagesDrawn } from './modules.ts';
import { pause } from './pause.ts';
import { can, mayCopy, restoreUser } from './session-rules.ts';
import { keepFor } from './storage.ts';
import { endReason, forgetReturn, isTokenRemembered, tokenStore, watchNewOwner } from './token.ts';

export type Session = {
  user: SessionUser | null;
  /** True while the first restore runs. */
  loading: boolean;
  signIn: (token: string, user: SessionUser, remember?: boolean) => void;
  signOut: () => void;
  /** Asks the service anew who is signed in, after a change of what he is or may do. */
  refresh: () => Promise<void>;
};

const SessionContext = createContext<Session | null>(null);

export function AuthProvider({ children }: { children: ReactNode }) {
  const [user, setUser] = useState(userKnownAhead);
  const [loading, setLoading] = useState(() => !user && tokenStore.get() !== null);
  // While this is drawn: the screens below begin with what is kept for him.
  keepFor(user?.username);

  const signIn = useCallback((token: string, signedIn: SessionUser, remember = false) => {
    tokenStore.set(token, remember);
    setUser(signedIn);
    // A restore that still waits for the service has nothing to say any more.
    setLoading(false);
  }, []);

  const signOut = useCallback(() => {
    // The call has taken the token with it. Nobody waits for the answer: on a dead line the button would seem dead too.
    if (tokenStore.get()) callApi('auth', 'logout').catch(() => {});
    tokenStore.clear();
    setUser(null);
  }, []);

  const refresh = useCallback(async () => {
    const found = await restoreUser({ token: tokenStore.get, ask: askUser, wait: pause });
    if (found === 'refused') setUser(null);
    else if (typeof found === 'object') setUser(found);
    setLoading(false);
  }, []);

  useEffect(() => {
    setSessionEndHandler(() => setUser(null));
    void refresh();
  }, [refresh]);

  useEffect(() => {
    forgetReturn();
    // The browser may also show the page as it was left.
    window.addEventListener('pageshow', forgetReturn);
    return () => window.removeEventListener('pageshow', forgetReturn);
  }, []);

  useLayoutEffect(() => {
    if (!loading) void pagesDrawn().then(removeLaunchScreen);
  }, [loading]);

  useEffect(() => {
    if (!user || isTokenRemembered()) return;
    return watchIdle(() => {
      endReason.set('idle');
      signOut();
    });
  }, [user, signOut]);

  useEffect(() => (user ? watchNewOwner(() => location.reload()) : undefined), [user]);

  useEffect(() => {
    const apply = () =>
      document.documentElement.classList.toggle(CLASS.allowCopy, mayCopy(user, location.hash.slice(1)));
    apply();
    window.addEventListener('kavro:page', apply);
    return () => window.removeEventListener('kavro:page', apply);
  }, [user]);

  const session = useMemo(
    () => ({ user, loading, signIn, signOut, refresh }),
    [user, loading, signIn, signOut, refresh],
  );
  return <SessionContext value={session}>{children}</SessionContext>;
}

export function useAuth(): Session {
  const session = useContext(SessionContext);
  if (!session) throw new Error('useAuth needs an AuthProvider above it');
  return session;
}

/** A test whether the signed-in person has a staff permission. */
export function usePermission() {
  const { user } = useAuth();
  return useCallback((permission: string) => can(user, permission), [user]);
}
