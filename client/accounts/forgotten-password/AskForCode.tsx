/*
 * First step of resetting a forgotten password: takes a username or mobile number, has a code sent
 * and hands the token from the answer to the parent. The typed name belongs to the parent, so it
 * is still there when the member comes back to this step. Requests run through useAuthCall, whose
 * busy flag and problem feed the button and the card above the form.
 */
import { UserRound } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { latin_digits } from '../../../contract/digits.ts';
import { callApi } from '../../frame/api.ts';
import { AuthField } from '../signed-out/AuthField.tsx';
import { ProblemCard } from '../signed-out/ProblemCard.tsx';
import { AuthButton, AuthHeading, HoneypotField } from '../signed-out/pieces.tsx';
import { useAuthCall } from '../signed-out/useAuthCall.ts';
import { useFirstFocus } from '../signed-out/useFirstFocus.ts';

interface Props {
  username: string;
  onUsername: (username: string) => void;
  onSent: (token: string) => void;
  /** Where one was sent before that may still come. */
  onHasCode?: (() => void) | undefined;
}

export function AskForCode({ username, onUsername, onSent, onHasCode }: Props) {
  const call = useAuthCall();
  const [honeypot, setHoneypot] = useState('');
  const first = useFirstFocus();

  function onSubmit(event: FormEvent) {
    event.preventDefault();
    // A filled honeypot ends the submit silently: no request goes out and no problem is shown.
    if (honeypot) return;
    void call.run(async () => {
      // The name is trimmed only for the request, so the field keeps what was typed. The button
      // applies the same trim and stays off for blanks alone.
      const sent = await callApi<{ otp_token: string }>('auth', 'forgot_request', {
        username: username.trim(),
      });
      // A failed request skips this line, so the parent moves on only with a token in hand.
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
          onChange={(text) => onUsername(latin_digits(text))}
          required
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
        />
        <AuthButton type="submit" busy={call.busy} disabled={!username.trim()}>
          Send code
        </AuthButton>
        {onHasCode && (
          <button
            type="button"
            onClick={onHasCode}
            className="reach mx-auto font-semibold text-brand text-dense hover:underline"
          >
            I have a code
          </button>
        )}
      </form>
    </>
  );
}
