/*
 * Asks for the code from the SMS, and shows how long it counts and when another can be had.
 * useCodeStep holds the digits and talks to the service, useNowClock supplies the time for both
 * countdowns, and the component joins them to the page. The way back leads to the password screen,
 * which shares the same flow.
 */
import { ArrowLeft } from 'lucide-react';
import type { FormEvent } from 'react';
import { CLASS } from '../../frame/classes.ts';
import { formatCountdown, useNowClock } from '../../kit/clock.ts';
import { DemoCodeHint } from '../../kit/DemoCodeHint.tsx';
import { OtpBoxes } from '../signed-out/OtpBoxes.tsx';
import { ProblemCard } from '../signed-out/ProblemCard.tsx';
import { AuthButton, AuthHeading, AuthLink, AuthNotice } from '../signed-out/pieces.tsx';
import { useCodeStep } from './useCodeStep.ts';
import type { Challenge, SignInFlow } from './useSignIn.ts';

interface Props {
  flow: SignInFlow;
  /**
   * Required, so the caller may draw this screen only while a code is awaited.
   */
  challenge: Challenge;
}

export function SignInCode({ flow, challenge }: Props) {
  // Checking and resending both run through this one call, so `busy` and `problem` stand for
  // either.
  const { busy, problem, setProblem } = flow.call;
  const { code, setCode, bad, resent, submit, resend } = useCodeStep(flow, challenge);
  // Runs as long as the screen is open, since the expiry and the resend time are both compared
  // with it.
  const now = useNowClock(true);
  // An empty box adds nothing to the text, so it is shorter than the list until each box is
  // filled. With 1 and 2 typed in four boxes it is '12', length 2 against 4, and the button stays
  // off.
  const typed = code.join('');

  function onSubmit(event: FormEvent) {
    // Without this the browser would send the form itself and load the page anew.
    event.preventDefault();
    void submit(typed);
  }

  // The boxes have the token as their key, so a challenge with another token mounts fresh ones.
  // Until resendAt a plain countdown stands where the resend button will be. Expiry changes the
  // words only: the boxes stay open, and the service decides whether the code counts.
  return (
    <>
      <button
        type="button"
        onClick={() => {
          flow.backToPassword();
          // The password screen shows the problem of the same call, so one about the code would
          // follow the person there.
          setProblem(null);
        }}
        className={`${CLASS.stepBack} reach flex w-fit items-center gap-1.5 text-dense text-soft hover:text-ink`}
      >
        <ArrowLeft aria-hidden className="size-4" />
        Change account
      </button>
      <AuthHeading title="Verify it's you">
        Enter the 4-digit code we sent by SMS to <span translate="no">{challenge.mobile}</span>.
      </AuthHeading>
      <DemoCodeHint />
      <ProblemCard problem={problem} />
      {!challenge.sent && (
        <AuthNotice kind="info">
          We could not confirm that the SMS was sent. Look in your email too, or tap Resend code in a few
          seconds. If it still does not arrive, contact support.
        </AuthNotice>
      )}
      {resent && <AuthNotice kind="ok">Only the newest code works now.</AuthNotice>}
      <form onSubmit={onSubmit} className="grid gap-4">
        <OtpBoxes
          key={challenge.token}
          value={code}
          onChange={setCode}
          onComplete={submit}
          disabled={busy}
          bad={bad}
        />
        <AuthButton type="submit" busy={busy} disabled={typed.length < code.length}>
          Verify &amp; sign in
        </AuthButton>
      </form>
      <p className="text-center text-dense text-soft tabular-nums">
        {now < challenge.expiresAt
          ? `Code expires in ${formatCountdown(challenge.expiresAt - now)}`
          : 'The code has expired.'}
        {' · '}
        {now < challenge.resendAt ? (
          `Resend in ${formatCountdown(challenge.resendAt - now)}`
        ) : (
          <button type="button" onClick={resend} className="reach font-semibold text-brand hover:underline">
            Resend code
          </button>
        )}
      </p>
      <p className="text-balance text-center text-faint text-sm">
        Never share this code with anyone. Kavro will never ask for it.
      </p>
      <details className="rounded-field bg-sunk px-3.5 text-dense">
        <summary className="flex min-h-11 items-center font-medium">Didn't get the code?</summary>
        <ul className="list-disc space-y-1.5 pb-3.5 pl-4 text-soft">
          <li>It can take up to a minute. Check the SMS inbox and the spam / blocked messages folder.</li>
          <li>The same code goes to your registered email address.</li>
          <li>Make sure your phone has network and the SIM registered with Kavro is in this phone.</li>
          <li>Tap "Resend code" after the timer ends.</li>
          <li>Has your number changed? Your distributor or support can enter the new one for you.</li>
          <li>
            Still nothing? <AuthLink to="/contact">Contact support</AuthLink> and tell them your username.
          </li>
        </ul>
      </details>
    </>
  );
}
