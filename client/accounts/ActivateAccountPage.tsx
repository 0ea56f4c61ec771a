/*
 * Takes the ID and password from the SMS, orders the activation fee with them and starts the
 * payment. useActivation holds the order, the notice and whether the account is active;
 * useAuthCall runs the requests and supplies the busy flag and the problem shown. The order must
 * come first, because both the payment and the status check refer to it. Once the account is
 * active, the form gives way to a button that leads to sign-in.
 */
import { BadgeCheck, UserRound } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { Button } from '../kit/Button.tsx';
import { useActivation } from './activation/useActivation.ts';
import { type Arrival, HOME } from './sign-in/sign-in-target.ts';
import { AuthField } from './signed-out/AuthField.tsx';
import { AuthLayout } from './signed-out/AuthLayout.tsx';
import { PasswordInput } from './signed-out/PasswordInput.tsx';
import { ProblemCard } from './signed-out/ProblemCard.tsx';
import {
  AuthButton,
  AuthHeading,
  AuthNotice,
  AuthPane,
  BackLink,
  SecureNote,
  SuccessTick,
} from './signed-out/pieces.tsx';
import { useAuthCall } from './signed-out/useAuthCall.ts';

/** The activation fee for somebody who is not signed in. */
export default function ActivateAccountScreen() {
  const navigate = useNavigate();
  // Null when the page was opened directly. The cast checks nothing at run time, hence the
  // optional chaining where the username is read.
  const arrival = useLocation().state as Arrival | null;
  const [username, setUsername] = useState(arrival?.username ?? '');
  const [password, setPassword] = useState('');
  // The form and the status button both go through this one runner, so its busy flag and its
  // problem speak for either of them.
  const call = useAuthCall();
  const fee = useActivation({
    inProgress: "Payment received. Activation is in progress; tap 'I have paid - check status' in a moment.",
  });

  function onSubmit(event: FormEvent) {
    event.preventDefault();
    void call.run(async () => {
      const order = await fee.order({ username: username.trim(), password });
      // Reached only after the order was made: if that throws, the password stays in the field for
      // another try. Emptying it also disables the submit button, so a second order needs it typed
      // again, while the status button does without it.
      setPassword('');
      // People close the window after paying in their UPI app, too.
      if (!(await fee.pay(order))) await fee.check(order.order_id);
    });
  }

  // Tested before the form, so that a payment and a later status check both end here.
  if (fee.activated)
    return (
      <AuthLayout>
        <AuthPane key="done">
          <SuccessTick />
          <AuthHeading title="Account activated">
            Your account is ready. Sign in with the ID and password sent by SMS.
          </AuthHeading>
          <AuthButton
            onClick={() => navigate('/login', { state: { from: HOME, username } satisfies Arrival })}
          >
            Sign in
          </AuthButton>
        </AuthPane>
      </AuthLayout>
    );
  return (
    <AuthLayout>
      <AuthPane key="form">
        <BackLink to="/login">Back to sign in</BackLink>
        <AuthHeading title="Activate your account">
          Enter the ID and password you received by SMS, then pay the one-time activation fee.
        </AuthHeading>
        <ProblemCard problem={call.problem} state={{ username }} />
        {fee.notice && <AuthNotice kind="info">{fee.notice}</AuthNotice>}
        <form onSubmit={onSubmit} className="grid gap-4">
          <AuthField
            label="User ID"
            icon={UserRound}
            value={username}
            onChange={setUsername}
            autoComplete="username"
            autoCapitalize="none"
            required
          />
          <PasswordInput
            label="Password (from SMS)"
            value={password}
            onChange={setPassword}
            autoComplete="current-password"
          />
          <AuthButton
            type="submit"
            icon={BadgeCheck}
            busy={call.busy}
            disabled={!username.trim() || !password}
          >
            Pay activation fee (Razorpay)
          </AuthButton>
        </form>
        {fee.orderId && (
          <Button kind="plain" disabled={call.busy} onClick={() => call.run(() => fee.check())}>
            I have paid – check status
          </Button>
        )}
        <SecureNote />
      </AuthPane>
    </AuthLayout>
  );
}
