import { useRef, useState } from 'react';
import { useLocation } from 'react-router';
import type { SessionUser } from '../../../contract/account.ts';
import { callApi, failedWith } from '../../frame/api.ts';
import { isInstalledApp } from '../../frame/native.ts';
import { useAuth } from '../../frame/session.tsx';
import { deviceTokenStore, endReason, tokenStore } from '../../frame/token.ts';
import { useNowClock } from '../../kit/clock.ts';
import { authProblem } from '../signed-out/auth-problem.ts';
import { NO_CODE } from '../signed-out/OtpBoxes.tsx';
import { useAuthCall } from '../signed-out/useAuthCall.ts';
import { awaitedCode, type Challenge } from './awaited-code.ts';
import { type Arrival, markVisited, worksInOffice } from './sign-in-target.ts';
import { useSignInPause } from './useSignInPause.ts';

interface SignedIn {
  app_token: string;
  user: SessionUser;
  device_token: string | null;
}

interface CodeSent {
  otp_token: string;
  mobile: string;
  sms_sent: boolean;
}

const startCode = (token: string, mobile: string): Challenge => ({
  token,
  mobile,
  expiresAt: Date.now() + 300_000,
  resendAt: Date.now() + 30_000,
});

const attemptsLeft = (left: number) =>
  `${left} ${left === 1 ? 'attempt' : 'attempts'} left. After that, sign-in pauses for 1 minute to protect your account.`;

/** Ends a session that was made for somebody who may not use this page. */
async function giveBack(token: string) {
  tokenStore.set(token);
  await callApi('auth', 'logout').catch(() => {});
  tokenStore.clear();
}

/** Password, then a code unless the device is trusted. */
export function useSignIn(admin: boolean) {
  const { signIn } = useAuth();
  const call = useAuthCall();
  const arrival = useLocation().state as Arrival | null;
  const [awaited] = useState(() => awaitedCode.get(admin));
  const [username, setUsername] = useState(awaited?.username ?? arrival?.username ?? '');
  const [password, setPassword] = useState('');
  const [trust, setTrust] = useState(
    () => awaited?.trust ?? (isInstalledApp() || deviceTokenStore.get() !== ''),
  );
  const [honeypot, setHoneypot] = useState('');
  const [challenge, setChallenge] = useState(awaited?.challenge ?? null);
  const [code, setCode] = useState(NO_CODE);
  const [notice, setNotice] = useState<{ kind: 'ok' | 'info'; text: string } | null>(null);
  const [bad, setBad] = useState(false);
  const [shaking, setShaking] = useState(false);
  const pause = useSignInPause();
  const [signOutReason] = useState(endReason.take);
  const now = useNowClock(challenge !== null);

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
    awaitedCode.clear();
    if (device_token) deviceTokenStore.set(device_token);
    signIn(app_token, user, remember && user.usertype !== 'staff');
    // Only later, since the next page depends on whether this is a first visit.
    setTimeout(() => markVisited(user), 1_500);
  }

  function waitForCode(token: string, mobile: string) {
    const next = startCode(token, mobile);
    setCode(NO_CODE);
    setChallenge(next);
    awaitedCode.set({ challenge: next, username, trust, admin });
  }

  function backToPassword() {
    awaitedCode.clear();
    setChallenge(null);
    setCode(NO_CODE);
    setNotice(null);
  }

  function explainRefusal(failure: unknown) {
    const wrong = failedWith(failure, 'BAD_LOGIN');
    if (wrong) {
      setBad(true);
      setShaking(true);
      setTimeout(() => setShaking(false), 500);
    }
    const left = pause.countFailure();
    // The page says itself that the sign-in is paused.
    if (left === 0) return null;
    const problem = authProblem(failure, () => newest.current());
    return wrong && left <= 3 ? { ...problem, note: attemptsLeft(left) } : problem;
  }

  function submitCredentials() {
    if (honeypot || pause.isOn()) return;
    setNotice(null);
    return call.run(async () => {
      const answer = await callApi<SignedIn | CodeSent>('auth', 'login', {
        username: username.trim(),
        password,
        device_token: deviceTokenStore.get(),
      });
      setPassword('');
      pause.forgetFailures();
      if ('app_token' in answer) return finish(answer, true);
      waitForCode(answer.otp_token, answer.mobile);
      if (!answer.sms_sent) {
        setNotice({
          kind: 'info',
          text: 'We could not confirm that the SMS was sent. Wait a few seconds and tap Resend code. If it still does not arrive, contact support.',
        });
      }
    }, explainRefusal);
  }
  // "Try again" sends what stands in the fields by then.
  const newest = useRef(submitCredentials);
  newest.current = submitCredentials;

  function submitLoginOtp(otp: string) {
    setNotice(null);
    setBad(false);
    return call.run(
      async () => {
        const answer = await callApi<SignedIn>('auth', 'verify_otp', {
          otp_token: challenge?.token,
          otp,
          trust_device: trust ? '1' : '0',
          device_token: deviceTokenStore.get(),
        });
        await finish(answer, trust);
      },
      (failure) => {
        if (failedWith(failure, 'OTP_EXPIRED', 'RATE_LIMIT')) {
          backToPassword();
        } else {
          setCode(NO_CODE);
          setBad(true);
          setTimeout(() => setBad(false), 600);
        }
        return authProblem(failure);
      },
    );
  }

  function resend() {
    if (!challenge || Date.now() < challenge.resendAt) return;
    setNotice(null);
    return call.run(
      async () => {
        const sent = await callApi<CodeSent>('auth', 'resend_otp', { otp_token: challenge.token });
        waitForCode(sent.otp_token, challenge.mobile);
        setNotice({ kind: 'ok', text: 'A new code has been sent to your mobile.' });
      },
      (failure) => {
        if (failedWith(failure, 'OTP_EXPIRED')) backToPassword();
        return authProblem(failure);
      },
    );
  }

  return {
    admin,
    busy: call.busy,
    problem: call.problem,
    notice,
    signOutReason,
    now,
    bad,
    shaking,
    username,
    password,
    typeUsername: (text: string) => {
      setUsername(text);
      setBad(false);
    },
    typePassword: (text: string) => {
      setPassword(text);
      setBad(false);
    },
    trust,
    setTrust,
    honeypot,
    setHoneypot,
    pausedFor: pause.left,
    submitCredentials,
    challenge,
    code,
    setCode,
    submitLoginOtp,
    resend,
    changeAccount: () => {
      backToPassword();
      call.setProblem(null);
    },
  };
}

export type SignInFlow = ReturnType<typeof useSignIn>;
