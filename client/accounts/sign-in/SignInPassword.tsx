/*
 * Asks for the username and password, of members and administrators alike, and tells the person
 * why he is here or why he has to wait. The username, the trust choice and the running call belong
 * to the flow, which the code screen uses too; the password, the pause and the marks for a wrong
 * entry come from usePasswordStep. Submitting the form hands over to that step, and a problem
 * comes back through the flow's call.
 */
import { ShieldCheck, UserRound } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { useLocation } from 'react-router';
import { latin_digits } from '../../../contract/digits.ts';
import { useSiteName } from '../../frame/brand.ts';
import { isInstalledApp } from '../../frame/native.ts';
import { endReason } from '../../frame/token.ts';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { formatCountdown } from '../../kit/clock.ts';
import { cx } from '../../kit/cx.ts';
import { AuthField } from '../signed-out/AuthField.tsx';
import { PasswordInput } from '../signed-out/PasswordInput.tsx';
import { ProblemCard } from '../signed-out/ProblemCard.tsx';
import {
  AuthButton,
  AuthHeading,
  AuthLink,
  AuthNotice,
  BackLink,
  HoneypotField,
} from '../signed-out/pieces.tsx';
import { useFirstFocus } from '../signed-out/useFirstFocus.ts';
import type { Arrival } from './sign-in-target.ts';
import { usePasswordStep } from './usePasswordStep.ts';
import type { SignInFlow } from './useSignIn.ts';

export function SignInPassword({ flow }: { flow: SignInFlow }) {
  // `admin` changes the words and takes away the links to activation and registration; the fields
  // stay the same.
  const { admin, username, setUsername } = flow;
  const { busy, problem } = flow.call;
  const step = usePasswordStep(flow);
  // `pausedFor` is a time left in milliseconds, as formatCountdown takes it. Above 0 it shows the
  // notice and turns the button off.
  const { password, pausedFor, bad } = step;
  // `take` is passed and not called, so React runs it for the first render and keeps the reason
  // for later ones. A call in the body would ask again on each render.
  const [signOutReason] = useState(endReason.take);
  // The router's state is null when no page handed any over, hence the empty object.
  const { returned } = (useLocation().state ?? {}) as Arrival;
  const site = useSiteName();
  const first = useFirstFocus();
  // Fixed at the first render. It decides which field gets the focus ref: the password when the
  // name is already there, the username otherwise. If it followed the typing, the first letter of
  // a name would move the ref to the password field.
  const [known] = useState(username !== '');
  // Goes along with the problem card and the link for a forgotten password, so the name typed so
  // far is not lost on the way.
  const who: Arrival = { username };

  function onSubmit(event: FormEvent) {
    // Keeps the browser from loading the page anew, which would lose the typed password.
    event.preventDefault();
    void step.submit();
  }

  // The notice about an ended session gives way to a problem. The one about returning to the app
  // is left out inside the app itself. The button ignores spaces around the username but not in
  // the password, where they may belong to it.
  return (
    <>
      <span className="[.app-mode_&]:hidden">
        <BackLink to="/">Back to home</BackLink>
      </span>
      {admin && (
        <span className="flex w-fit items-center gap-1.5 rounded-full bg-brand-tint px-3 py-1 font-semibold text-brand text-sm">
          <ShieldCheck aria-hidden className="size-4" />
          Administrator
        </span>
      )}
      <AuthHeading title={admin ? 'Admin sign in' : 'Welcome back'}>
        {admin ? 'Authorised administrators only.' : 'Sign in to continue to your dashboard.'}
      </AuthHeading>
      {signOutReason && !problem && (
        <AuthNotice kind="info">
          {signOutReason === 'idle'
            ? 'You were signed out after a period of inactivity to keep your account safe.'
            : 'Your session has ended. Please sign in again.'}
        </AuthNotice>
      )}
      {returned && !isInstalledApp() && (
        <AuthNotice kind="info">
          {`Were you in the ${site} app? Close this page: the app is still open and shows how it went.`}
        </AuthNotice>
      )}
      <ProblemCard problem={problem} state={who} />
      {pausedFor > 0 && (
        <AuthNotice kind="info">
          {`Sign-in is paused for your security. Try again in ${formatCountdown(pausedFor)}.`}
        </AuthNotice>
      )}
      <form onSubmit={onSubmit} className={cx('grid gap-4', step.shaking && 'animate-shake')}>
        <HoneypotField value={step.honeypot} onChange={step.setHoneypot} />
        <AuthField
          ref={known ? undefined : first}
          label="Username or mobile number"
          icon={UserRound}
          value={username}
          onChange={(text) => {
            setUsername(latin_digits(text));
            // Typing in either field clears the mark on both, as `bad` does not say which of the
            // two was wrong.
            step.setBad(false);
          }}
          bad={bad}
          required
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
        />
        <PasswordInput
          ref={known ? first : undefined}
          label="Password"
          value={password}
          onChange={(text) => {
            // Kept exactly as typed, unlike the username: a changed character would make it
            // another password.
            step.setPassword(text);
            step.setBad(false);
          }}
          bad={bad}
          autoComplete="current-password"
        />
        <Checkbox
          label={
            <>
              <span className="block font-medium">Trust this device</span>
              <span className="block text-faint text-sm">
                Stay signed in, and skip the OTP when you log in again from this phone on the same network.
                Not for shared or public devices.
              </span>
            </>
          }
          checked={flow.trust}
          onChange={flow.setTrust}
        />
        <AuthButton type="submit" busy={busy} disabled={!username.trim() || !password || pausedFor > 0}>
          Continue
        </AuthButton>
      </form>
      <p className="flex justify-center gap-6 text-dense">
        <AuthLink to="/forgot" state={who}>
          Forgot password?
        </AuthLink>
        {!admin && <AuthLink to="/activate">Activate account</AuthLink>}
      </p>
      {!admin && (
        <p className="text-center text-dense text-soft">
          New to {site}? <AuthLink to="/register">Create an account</AuthLink>
        </p>
      )}
    </>
  );
}
