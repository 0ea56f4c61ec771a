/*
 * Checks the typed code with the service, and asks for another one when it is wanted. Both actions
 * run through the flow's call with two functions, one for the work and one that turns a failure
 * into the problem to show. A right code ends in `finish`, a new one in `waitForCode`, and some
 * failures lead back to the password.
 */
import { useState } from 'react';
import { REFUSALS } from '../../../contract/refusals.ts';
import { callApi, failedWith, notRefused } from '../../frame/api.ts';
import { deviceTokenStore } from '../../frame/device-tokens.ts';
import { authProblem, olderCodeProblem } from '../signed-out/auth-problem.ts';
import { NO_CODE } from '../signed-out/OtpBoxes.tsx';
import type { Challenge, CodeSent, SignedIn, SignInFlow } from './useSignIn.ts';

/** It was typed too late, or wrong too often. */
const isDead = (failure: unknown) =>
  failedWith(failure, 'OTP_EXPIRED') ||
  (failedWith(failure, 'RATE_LIMIT') && failure.message === REFUSALS.too_many_codes);

/** The second half of the sign-in: the code that the phone got. */
export function useCodeStep(flow: SignInFlow, challenge: Challenge) {
  const { call, username, trust, waitForCode, backToPassword, finish } = flow;
  const [code, setCode] = useState(NO_CODE);
  const [bad, setBad] = useState(false);
  const [resent, setResent] = useState(false);

  function submit(otp: string) {
    setBad(false);
    return call.run(
      async () => {
        const answer = await callApi<SignedIn>('auth', 'verify_otp', {
          otp_token: challenge.token,
          otp,
          trust_device: trust ? '1' : '0',
          device_token: deviceTokenStore.get(username),
        });
        await finish(answer, trust);
      },
      (failure) => {
        // Must come before the plain RATE_LIMIT below, because isDead covers one kind of it. The
        // other way round, a code used up by wrong tries would send the person back to his
        // password.
        if (isDead(failure)) {
          setCode(NO_CODE);
          // The action runs `send` and not `resend`, so a dead code is replaced without waiting
          // for resendAt.
          return {
            title: 'This code no longer works',
            text: 'We can send you another one. You need not type your password again.',
            actions: [{ label: 'Send a new code', run: send }],
          };
        }
        if (failedWith(failure, 'RATE_LIMIT')) {
          backToPassword();
        } else if (!notRefused(failure)) {
          // Only a refusal clears the digits; after a failure of another kind they stay for the
          // next try.
          setCode(NO_CODE);
          setBad(true);
          setTimeout(() => setBad(false), 600);
        }
        // After a resend the digits may be those of the older message, which gets a problem of its
        // own.
        return resent && failedWith(failure, 'BAD_OTP') ? olderCodeProblem : authProblem(failure);
      },
    );
  }

  function send() {
    return call.run(
      async () => {
        const sent = await callApi<CodeSent>('auth', 'resend_otp', { otp_token: challenge.token });
        setCode(NO_CODE);
        setResent(true);
        waitForCode(sent);
      },
      (failure) => {
        // The token no longer counts, so no code can be had with it and the password is needed
        // again.
        if (failedWith(failure, 'OTP_EXPIRED')) backToPassword();
        return authProblem(failure);
      },
    );
  }

  // The last one may still be on its way.
  const resend = () => Date.now() >= challenge.resendAt && send();

  return { code, setCode, bad, resent, submit, resend };
}
