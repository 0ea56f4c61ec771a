/*
 * Leads from asking for a code, through the new password, to a notice that goes on to sign-in.
 * Which of the three shows follows from `changed`, `token` and `asksAgain`. The awaited code is
 * kept in `resetCode` as well as in state, so the two must be set and cleared together.
 */
import { useCallback, useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { ACCOUNT_CODE_SECONDS } from '../../contract/codes.ts';
import { awaitedCode } from '../kit/awaited-code.ts';
import { AskForCode } from './forgotten-password/AskForCode.tsx';
import { NewPassword } from './forgotten-password/NewPassword.tsx';
import type { Arrival } from './sign-in/sign-in-target.ts';
import { AuthLayout } from './signed-out/AuthLayout.tsx';
import {
  AuthButton,
  AuthHeading,
  AuthPane,
  BackLink,
  SecureNote,
  SuccessTick,
} from './signed-out/pieces.tsx';

const resetCode = awaitedCode<{ token: string; username: string }>('kavro_reset_code', ACCOUNT_CODE_SECONDS);

/** A code to the registered mobile, then a new password. */
export default function ForgotPasswordScreen() {
  // Passed as a function, so it is read at the first render only. A code still awaited opens the
  // page at the new password, and its username goes before the one brought along by navigation.
  const [awaited] = useState(resetCode.get);
  const [token, setToken] = useState(awaited?.token ?? '');
  const [asked, setAsked] = useState(0);
  const [asksAgain, setAsksAgain] = useState(false);
  const arrival = useLocation().state as Arrival | null;
  const [username, setUsername] = useState(awaited?.username ?? arrival?.username ?? '');
  const [changed, setChanged] = useState(false);

  function waitForCode(sent: string) {
    resetCode.set({ token: sent, username });
    setToken(sent);
    // The first code sent makes this 1, the second 2, and from then on `resent` is true.
    setAsked(asked + 1);
    setAsksAgain(false);
  }
  // A code that is over is dropped for good. Otherwise the token stays, and AskForCode gets
  // `onHasCode` as the way back to it.
  function askAgain(isOver: boolean) {
    setAsksAgain(true);
    if (!isOver) return;
    resetCode.clear();
    setToken('');
  }
  function finish() {
    resetCode.clear();
    setChanged(true);
  }
  // The pane's key is the token while a password is being set, so a new code mounts a fresh form.
  return (
    <AuthLayout>
      <AuthPane key={changed ? 'changed' : asksAgain ? '' : token}>
        <BackLink to="/login">Back to sign in</BackLink>
        {changed ? (
          <Changed username={username} />
        ) : token && !asksAgain ? (
          <NewPassword token={token} resent={asked > 1} onChanged={finish} onNewCode={askAgain} />
        ) : (
          <AskForCode
            username={username}
            onUsername={setUsername}
            onSent={waitForCode}
            onHasCode={token ? () => setAsksAgain(false) : undefined}
          />
        )}
        <SecureNote />
      </AuthPane>
    </AuthLayout>
  );
}

function Changed({ username }: { username: string }) {
  const navigate = useNavigate();
  // Kept stable because the effect below depends on it: a new function at each render would start
  // the three seconds again.
  const signIn = useCallback(
    () => navigate('/login', { state: { username } satisfies Arrival }),
    [navigate, username],
  );
  useEffect(() => {
    const timer = setTimeout(signIn, 3_000);
    // Pressing the button sooner leaves the page, and this keeps the timer from navigating a
    // second time.
    return () => clearTimeout(timer);
  }, [signIn]);
  return (
    <>
      <SuccessTick />
      <AuthHeading title="Password changed">
        You can now sign in with your new password. Taking you there…
      </AuthHeading>
      <AuthButton onClick={signIn}>Sign in</AuthButton>
    </>
  );
}
