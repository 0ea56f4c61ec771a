import { type ReactNode, useState } from 'react';
import { ACCOUNT_CODE_SECONDS } from '../../contract/codes.ts';
import { EASY_PIN, is_easy_pin } from '../../contract/easy-guesses.ts';
import { callApi, failedWith } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { PIN_STEP } from '../frame/token.ts';
import { awaitedCode } from './awaited-code.ts';
import { Button } from './Button.tsx';
import { CodeField } from './CodeField.tsx';
import { DemoCodeHint } from './DemoCodeHint.tsx';
import { Outcome } from './Outcome.tsx';
import { OwnPasswordField } from './OwnPasswordField.tsx';
import { useAction } from './useAction.ts';

interface Props {
  /** The button, by its full name. */
  action: string;
  /** A text that it gives is shown as the success. */
  onChosen: (pin: string) => unknown;
  children?: ReactNode;
}

const EMPTY = { password: '', new_pin: '', otp: '' };

const pinCode = awaitedCode<{ otp_token: string; words: string }>(PIN_STEP, ACCOUNT_CODE_SECONDS);

/**
 * A new transaction PIN. It takes the password, and then a code on the owner's phone: whoever merely sits at the open
 * screen must not choose it.
 */
export function NewPinForm({ action, onChosen, children }: Props) {
  const [form, setForm] = useState(EMPTY);
  const [sent, setSent] = useState(pinCode.get);
  const set = (name: keyof typeof EMPTY) => (value: string) => setForm({ ...form, [name]: value });
  const { user } = useAuth();
  const { err, ok, busy, run } = useAction();
  const waitFor = (code: typeof sent) => {
    if (code) pinCode.set(code);
    else pinCode.clear();
    setSent(code);
    set('otp')('');
  };
  const choose = async (otp_token = sent?.otp_token ?? '') => {
    if (is_easy_pin(form.new_pin, user ?? {})) throw new Error(EASY_PIN);
    try {
      await callApi('user', 'change_pin', { ...form, otp_token, _quiet: true });
    } catch (failure) {
      if (failedWith(failure, 'CODE_REQUIRED'))
        return waitFor({ ...(failure.data as { otp_token: string }), words: failure.message });
      // The next try sends another one.
      if (failedWith(failure, 'OTP_EXPIRED')) waitFor(null);
      else if (failedWith(failure, 'BAD_OTP')) set('otp')('');
      throw failure;
    }
    waitFor(null);
    setForm(EMPTY);
    return onChosen(form.new_pin);
  };
  // Whoever comes back from his messages to a page that began anew has the code, and types the PIN once more.
  const isBack = sent && !form.password;
  const isComplete = form.new_pin.length === 4 && (!sent || form.otp.length === 4);
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        // It may stand in a sheet above the form that asked for the PIN.
        event.stopPropagation();
        void run(() => choose());
      }}
      className="grid max-w-md grid-cols-1 gap-4 text-left"
    >
      {children}
      {sent ? (
        <>
          <p className="text-soft">{sent.words}</p>
          <DemoCodeHint />
          <CodeField
            key={sent.otp_token}
            label="Code"
            autoFocus
            length={4}
            value={form.otp}
            onChange={set('otp')}
          />
        </>
      ) : (
        <OwnPasswordField
          label="Account password (to confirm it is you)"
          required
          value={form.password}
          onChange={set('password')}
        />
      )}
      {(!sent || isBack) && (
        <CodeField label="New 4 digit PIN" secret length={4} value={form.new_pin} onChange={set('new_pin')} />
      )}
      <Outcome err={err} ok={ok} />
      <Button type="submit" busy={busy} disabled={!isComplete}>
        {action}
      </Button>
      {sent && (
        <Button kind="plain" disabled={busy} onClick={() => (isBack ? waitFor(null) : run(() => choose('')))}>
          Send another code
        </Button>
      )}
    </form>
  );
}
