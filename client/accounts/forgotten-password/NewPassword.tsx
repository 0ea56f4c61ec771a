/*
 * Second step of a password reset: the code and the new password go to the service in one call,
 * with the token of the request that the code belongs to. The button stays off until the code is
 * full and both passwords agree. Failures are sorted in the submit handler: a wrong code empties
 * the boxes, an expired code or too many tries leads back to asking, and the rest get the usual
 * words.
 */
import { type FormEvent, useState } from 'react';
import { callApi, failedWith } from '../../frame/api.ts';
import { DemoCodeHint } from '../../kit/DemoCodeHint.tsx';
import { authProblem, olderCodeProblem } from '../signed-out/auth-problem.ts';
import { NO_CODE, OtpBoxes } from '../signed-out/OtpBoxes.tsx';
import { PasswordInput } from '../signed-out/PasswordInput.tsx';
import { PasswordStrength } from '../signed-out/PasswordStrength.tsx';
import { ProblemCard } from '../signed-out/ProblemCard.tsx';
import { AuthButton, AuthHeading, AuthLink } from '../signed-out/pieces.tsx';
import { useAuthCall } from '../signed-out/useAuthCall.ts';

/**
 * The help text under the password field and the check on the button must name the same number, so
 * change them together.
 */
const LEAST = 8;

interface Props {
  token: string;
  /** It was not the first one. */
  resent: boolean;
  onChanged: () => void;
  /** Back to where codes are asked for. This one is over, or may still come. */
  onNewCode: (isOver: boolean) => void;
}

export function NewPassword({ token, resent, onChanged, onNewCode }: Props) {
  const call = useAuthCall();
  const [code, setCode] = useState(NO_CODE);
  const [password, setPassword] = useState('');
  const [again, setAgain] = useState('');
  // An empty box is an empty string in the array, so a code of 4, 7, blank, 1 is not complete. The
  // passwords are compared exactly, with case and blanks counted.
  const complete = !code.includes('') && password.length >= LEAST && password === again;

  function onSubmit(event: FormEvent) {
    event.preventDefault();
    void call.run(
      async () => {
        await callApi('auth', 'forgot_verify', {
          otp_token: token,
          otp: code.join(''),
          new_password: password,
        });
        onChanged();
      },
      (failure) => {
        // Only the boxes are emptied. Both passwords stay, so the member has just the code to type
        // again.
        if (failedWith(failure, 'BAD_OTP')) {
          setCode(NO_CODE);
          // After a resend there are two codes about, and the older one is easily typed by
          // mistake. For a first code the usual words follow below.
          if (resent) return olderCodeProblem;
        }
        const problem = authProblem(failure);
        if (!failedWith(failure, 'OTP_EXPIRED', 'RATE_LIMIT')) return problem;
        // The usual words send people to the sign-in, which brings no code for this.
        const actions = problem.actions ?? [{ label: 'Ask for a new code', run: () => onNewCode(true) }];
        return { ...problem, text: failure.message, actions };
      },
    );
  }

  return (
    <>
      <AuthHeading title="Set a new password">Enter the 4-digit code and choose a new password.</AuthHeading>
      <DemoCodeHint />
      <ProblemCard problem={call.problem} />
      <form onSubmit={onSubmit} className="grid gap-4">
        <OtpBoxes value={code} onChange={setCode} disabled={call.busy} />
        <PasswordInput
          label="New password"
          value={password}
          onChange={setPassword}
          autoComplete="new-password"
          help="At least 8 characters. Mix letters, numbers and symbols."
        />
        <PasswordStrength value={password} />
        <PasswordInput
          label="Confirm new password"
          value={again}
          onChange={setAgain}
          autoComplete="new-password"
          error={again && again !== password ? 'Passwords do not match' : ''}
        />
        <AuthButton type="submit" busy={call.busy} disabled={!complete}>
          Change password
        </AuthButton>
      </form>
      <p className="text-center text-dense text-soft">
        No code came? It goes to your registered email address too. Or{' '}
        <button
          type="button"
          onClick={() => onNewCode(false)}
          className="reach font-semibold text-brand hover:underline"
        >
          check the name and ask again
        </button>
        . A new mobile number? <AuthLink to="/contact">Contact support</AuthLink>
      </p>
    </>
  );
}
