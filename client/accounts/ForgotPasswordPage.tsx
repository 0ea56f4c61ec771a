import { UserRound } from 'lucide-react';
import { type FormEvent, useCallback, useEffect, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { callApi, failedWith } from '../frame/api.ts';
import type { Arrival } from './sign-in/sign-in-target.ts';
import { AuthField } from './signed-out/AuthField.tsx';
import { AuthLayout } from './signed-out/AuthLayout.tsx';
import { authProblem } from './signed-out/auth-problem.ts';
import { DemoCodeHint } from './signed-out/DemoCodeHint.tsx';
import { NO_CODE, OtpBoxes } from './signed-out/OtpBoxes.tsx';
import { PasswordInput } from './signed-out/PasswordInput.tsx';
import { PasswordStrength } from './signed-out/PasswordStrength.tsx';
import { ProblemCard } from './signed-out/ProblemCard.tsx';
import {
  AuthButton,
  AuthHeading,
  AuthPane,
  BackLink,
  HoneypotField,
  SecureNote,
  SuccessTick,
} from './signed-out/pieces.tsx';
import { useAuthCall } from './signed-out/useAuthCall.ts';
import { useFirstFocus } from './signed-out/useFirstFocus.ts';

/** A code to the registered mobile, then a new password. */
export default function ForgotPasswordScreen() {
  const [token, setToken] = useState('');
  const arrival = useLocation().state as Arrival | null;
  const [username, setUsername] = useState(arrival?.username ?? '');
  const [changed, setChanged] = useState(false);
  return (
    <AuthLayout>
      <AuthPane key={changed ? 'changed' : token}>
        <BackLink to="/login">Back to sign in</BackLink>
        {changed ? (
          <Changed username={username} />
        ) : token ? (
          <NewPassword token={token} onChanged={() => setChanged(true)} onNewCode={() => setToken('')} />
        ) : (
          <AskForCode username={username} onUsername={setUsername} onSent={setToken} />
        )}
        <SecureNote />
      </AuthPane>
    </AuthLayout>
  );
}

interface AskProps {
  username: string;
  onUsername: (username: string) => void;
  onSent: (token: string) => void;
}

function AskForCode({ username, onUsername, onSent }: AskProps) {
  const call = useAuthCall();
  const [honeypot, setHoneypot] = useState('');
  const first = useFirstFocus();

  function onSubmit(event: FormEvent) {
    event.preventDefault();
    if (honeypot) return;
    void call.run(async () => {
      const sent = await callApi<{ otp_token: string }>('auth', 'forgot_request', {
        username: username.trim(),
      });
      onSent(sent.otp_token);
    });
  }

  return (
    <>
      <AuthHeading title="Forgot password?">
        Enter your username or mobile number and we will send you a code.
      </AuthHeading>
      <ProblemCard problem={call.problem} />
      <form onSubmit={onSubmit} className="grid gap-4">
        <HoneypotField value={honeypot} onChange={setHoneypot} />
        <AuthField
          ref={first}
          label="Username or mobile number"
          icon={UserRound}
          value={username}
          onChange={onUsername}
          required
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
        />
        <AuthButton type="submit" busy={call.busy} disabled={!username.trim()}>
          Send code
        </AuthButton>
      </form>
    </>
  );
}

const LEAST = 8;

interface NewPasswordProps {
  token: string;
  onChanged: () => void;
  /** Back to where codes are asked for. */
  onNewCode: () => void;
}

function NewPassword({ token, onChanged, onNewCode }: NewPasswordProps) {
  const call = useAuthCall();
  const [code, setCode] = useState(NO_CODE);
  const [password, setPassword] = useState('');
  const [again, setAgain] = useState('');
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
        if (failedWith(failure, 'BAD_OTP')) setCode(NO_CODE);
        const problem = authProblem(failure);
        if (!failedWith(failure, 'OTP_EXPIRED', 'RATE_LIMIT')) return problem;
        // The usual words send people to the sign-in, which brings no code for this.
        const actions = [{ label: 'Ask for a new code', run: onNewCode }];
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
    </>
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
