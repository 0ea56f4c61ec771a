import { useCallback, useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { ACCOUNT_CODE_SECONDS } from '../../contract/codes.ts';
import { useAuth } from '../frame/session.tsx';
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
  const [awaited] = useState(resetCode.get);
  const [token, setToken] = useState(awaited?.token ?? '');
  const arrival = useLocation().state as Arrival | null;
  const [username, setUsername] = useState(awaited?.username ?? arrival?.username ?? '');
  const [changed, setChanged] = useState(false);
  const { user, signOut } = useAuth();

  function waitForCode(sent: string) {
    resetCode.set({ token: sent, username });
    setToken(sent);
  }
  function stopWaiting() {
    resetCode.clear();
    setToken('');
  }
  function finish() {
    resetCode.clear();
    // His session has ended with the old password.
    if (user?.username === username) signOut();
    setChanged(true);
  }
  return (
    <AuthLayout>
      <AuthPane key={changed ? 'changed' : token}>
        <BackLink to="/login">Back to sign in</BackLink>
        {changed ? (
          <Changed username={username} />
        ) : token ? (
          <NewPassword token={token} username={username} onChanged={finish} onNewCode={stopWaiting} />
        ) : (
          <AskForCode username={username} onUsername={setUsername} onSent={waitForCode} />
        )}
        <SecureNote />
      </AuthPane>
    </AuthLayout>
  );
}

function Changed({ username }: { username: string }) {
  const navigate = useNavigate();
  const signIn = useCallback(
    () => navigate('/login', { state: { username } satisfies Arrival }),
    [navigate, username],
  );
  useEffect(() => {
    const timer = setTimeout(signIn, 3_000);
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
