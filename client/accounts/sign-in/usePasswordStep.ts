import { useRef, useState } from 'react';
import type { RightPassword } from '../../../contract/refusals.ts';
import { callApi, failedWith, notRefused } from '../../frame/api.ts';
import { deviceTokenStore } from '../../frame/device-tokens.ts';
import { authProblem, ownSiteProblem } from '../signed-out/auth-problem.ts';
import type { CodeSent, SignedIn, SignInFlow } from './useSignIn.ts';
import { useSignInPause } from './useSignInPause.ts';

const attemptsLeft = (left: number) =>
  `${left} ${left === 1 ? 'attempt' : 'attempts'} left. After that, sign-in pauses for 1 minute to protect your account.`;

/** The first half of the sign-in: who it is, by his password. */
export function usePasswordStep({ call, username, waitForCode, finish }: SignInFlow) {
  const [password, setPassword] = useState('');
  const [honeypot, setHoneypot] = useState('');
  const [bad, setBad] = useState(false);
  const [shaking, setShaking] = useState(false);
  const pause = useSignInPause();

  function explainRefusal(failure: unknown) {
    const wrong = failedWith(failure, 'BAD_LOGIN');
    if (wrong && failure.data) return ownSiteProblem(failure.message, failure.data as RightPassword);
    if (wrong) {
      setBad(true);
      setShaking(true);
      setTimeout(() => setShaking(false), 500);
    }
    const problem = authProblem(failure, () => newest.current());
    // A weak line is no attempt.
    if (notRefused(failure)) return problem;
    const left = pause.countFailure();
    // The page says itself that the sign-in is paused.
    if (left === 0) return null;
    return wrong && left <= 3 ? { ...problem, note: attemptsLeft(left) } : problem;
  }

  function submit() {
    if (honeypot || pause.isOn()) return;
    return call.run(async () => {
      const answer = await callApi<SignedIn | CodeSent>('auth', 'login', {
        username: username.trim(),
        password,
        device_token: deviceTokenStore.get(username),
      });
      setPassword('');
      pause.forgetFailures();
      if ('app_token' in answer) return finish(answer, true);
      waitForCode(answer);
    }, explainRefusal);
  }
  // "Try again" sends what stands in the fields by then.
  const newest = useRef(submit);
  newest.current = submit;

  return {
    password,
    setPassword,
    honeypot,
    setHoneypot,
    /** The last name or password was wrong. */
    bad,
    setBad,
    shaking,
    pausedFor: pause.left,
    submit,
  };
}
