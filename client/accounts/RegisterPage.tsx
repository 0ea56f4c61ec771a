/*
 * Walks a newcomer through three steps and ends with a notice of the new account. useRegistration
 * holds the step, the form, the problem and the username; this screen only picks what to draw from
 * them. Since that state lives above the steps, it outlasts the change from one to the next.
 */
import { AboutStep } from './registration/AboutStep.tsx';
import { IdentityStep } from './registration/IdentityStep.tsx';
import { MobileStep } from './registration/MobileStep.tsx';
import { Registered } from './registration/Registered.tsx';
import { StepBar } from './registration/StepBar.tsx';
import { useRegistration } from './registration/useRegistration.ts';
import type { Arrival } from './sign-in/sign-in-target.ts';
import { AuthLayout } from './signed-out/AuthLayout.tsx';
import { ProblemCard } from './signed-out/ProblemCard.tsx';
import { AuthHeading, AuthLink, AuthPane, BackLink, SecureNote } from './signed-out/pieces.tsx';

const STEPS = [MobileStep, AboutStep, IdentityStep];

export default function RegisterScreen() {
  const flow = useRegistration();
  const { step, username } = flow;
  // Steps count from 1, the array from 0: step 2 takes index 1, AboutStep. A number outside 1 to 3
  // finds nothing and falls back to the first step.
  const Step = STEPS[step - 1] ?? MobileStep;

  // A username means that the account exists, so this goes before any step.
  if (username) {
    return (
      <AuthLayout>
        <AuthPane>
          <Registered username={username} mobile={flow.form.mobile_no} />
          <SecureNote />
        </AuthPane>
      </AuthLayout>
    );
  }
  return (
    <AuthLayout wide>
      <div className="grid gap-4">
        <BackLink to="/login">Back to sign in</BackLink>
        <AuthHeading title="Create your account">
          Takes about two minutes. No password to remember, we SMS it to you.
        </AuthHeading>
        <StepBar step={step} />
        <ProblemCard problem={flow.problem} state={{ username: flow.form.mobile_no } satisfies Arrival} />
        <AuthPane key={step}>
          <Step flow={flow} />
        </AuthPane>
        <p className="text-center text-dense text-soft">
          Already registered? <AuthLink to="/login">Sign in</AuthLink>
        </p>
        <SecureNote />
      </div>
    </AuthLayout>
  );
}
