import { useState } from 'react';
import { useLocation } from 'react-router';
import type { SessionUser } from '../../../contract/account.ts';
import { ACCOUNT_CODE_SECONDS } from '../../../contract/codes.ts';
import { callApi } from '../../frame/api.ts';
import { deviceTokenStore } from '../../frame/device-tokens.ts';
import { isInstalledApp } from '../../frame/native.ts';
import { useAuth } from '../../frame/session.tsx';
import { tokenStore } from '../../frame/token.ts';
import { awaitedCode } from '../../kit/awaited-code.ts';
import { useAuthCall } from '../signed-out/useAuthCall.ts';
import { type Arrival, markVisited, worksInOffice } from './sign-in-target.ts';

export interface SignedIn {
  app_token: string;
  user: SessionUser;
  /** Nothing where the device is not trusted. */
  device_token: string | null;
}

export interface CodeSent {
  otp_token: string;
  mobile: string;
  sms_sent: boolean;
}

/** A code that was sent, and until when it counts. */
export interface Challenge {
  token: string;
  mobile: string;
  /** The gateway took the text. */
  sent: boolean;
  expiresAt: number;
  resendAt: number;
}

const signInCode = awaitedCode<{ challenge: Challenge; username: string; trust: boolean; admin: boolean }>(
  'kavro_login_code',
  ACCOUNT_CODE_SECONDS,
);

const startCode = ({ otp_token, mobile, sms_sent }: CodeSent): Challenge => ({
  token: otp_token,
  mobile,
  sent: sms_sent,
  expiresAt: Date.now() + ACCOUNT_CODE_SECONDS * 1_000,
  resendAt: Date.now() + 30_000,
});

/** Ends a session that was made for somebody who may not use this page. */
async function giveBack(token: string) {
  tokenStore.set(token);
  await callApi('auth', 'logout').catch(() => {});
  tokenStore.clear();
}

/** Password, then a code unless the device is trusted: which of the two is asked for, and what both know. */
export function useSignIn(admin: boolean) {
  const { signIn } = useAuth();
  const call = useAuthCall();
  const arrival = useLocation().state as Arrival | null;
  const [awaited] = useState(() => {
    const kept = signInCode.get();
    // The office's page has a code of its own.
    return kept?.admin === admin ? kept : null;
  });
  const [username, setUsername] = useState(awaited?.username ?? arrival?.username ?? '');
  const [chosenTrust, setTrust] = useState(awaited?.trust);
  const trust = chosenTrust ?? (isInstalledApp() || deviceTokenStore.get(username) !== '');
  const [challenge, setChallenge] = useState(awaited?.challenge ?? null);

  function waitForCode(sent: CodeSent) {
    const next = startCode(sent);
    setChallenge(next);
    signInCode.set({ challenge: next, username, trust, admin });
  }

  function backToPassword() {
    signInCode.clear();
    setChallenge(null);
  }

  async function finish({ app_token, user, device_token }: SignedIn, remember: boolean) {
    if (admin && !worksInOffice(user)) {
      await giveBack(app_token);
      backToPassword();
      setUsername('');
      call.setProblem({
        title: 'Not an administrator',
        text: 'This account does not have admin access. Please use the normal sign-in page.',
        actions: [{ label: 'Go to sign in', to: '/login' }],
      });
      return;
    }
    signInCode.clear();
    if (device_token) deviceTokenStore.set(user, device_token);
    signIn(app_token, user, remember && user.usertype !== 'staff');
    // Only later, since the next page depends on whether this is a first visit.
    setTimeout(() => markVisited(user), 1_500);
  }

  return {
    admin,
    call,
    username,
    setUsername,
    trust,
    setTrust,
    challenge,
    waitForCode,
    backToPassword,
    finish,
  };
}

export type SignInFlow = ReturnType<typeof useSignIn>;
