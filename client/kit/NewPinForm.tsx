import { type ReactNode, useState } from 'react';
import { EASY_PIN, is_easy_pin } from '../../contract/easy-guesses.ts';
import { callApi, failedWith } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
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

const EMPTY = { password: '', new_pin: '', otp_token: '', otp: '' };

/**
 * A new transaction PIN. It takes the password, and then a code on the owner's phone: whoever merely sits at the open
 * screen must not choose it.
 */
export function NewPinForm({ action, onChosen, children }: Props) {
  const [form, setForm] = useState(EMPTY);
  const [sentTo, setSentTo] = useState('');
  const set = (name: keyof typeof EMPTY) => (value: string) => setForm({ ...form, [name]: value });
  const { user } = useAuth();
  const { err, ok, busy, run } = useAction();
  const save = async (otp_token = form.otp_token) => {
    if (is_easy_pin(form.new_pin, user ?? {})) throw new Error(EASY_PIN);
    try {
      await callApi('user', 'change_pin', { ...form, otp_token, _quiet: true });
    } catch (failure) {
      if (failedWith(failure, 'CODE_REQUIRED')) {
        setSentTo(failure.message);
        return setForm({ ...form, ...(failure.data as { otp_token: string }), otp: '' });
      }
      // The next try sends another one.
      if (failedWith(failure, 'OTP_EXPIRED')) setForm({ ...form, otp_token: '', otp: '' });
      else if (failedWith(failure, 'BAD_OTP')) setForm({ ...form, otp: '' });
      throw failure;
    }
    setForm(EMPTY);
    return onChosen(form.new_pin);
  };
  const isComplete = form.new_pin.length === 4 && (!form.otp_token || form.otp.length === 4);
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        // It may stand in a sheet above the form that asked for the PIN.
        event.stopPropagation();
        void run(() => save());
      }}
      className="grid max-w-md grid-cols-1 gap-4 text-left"
    >
      {children}
      {form.otp_token ? (
        <>
          <p className="text-soft">{sentTo}</p>
          <DemoCodeHint />
          <CodeField
            key={form.otp_token}
            label="Code"
            autoFocus
            length={4}
            value={form.otp}
            onChange={set('otp')}
          />
        </>
      ) : (
        <>
          <OwnPasswordField
            label="Account password (to confirm it is you)"
            required
            value={form.password}
            onChange={set('password')}
          />
          <CodeField
            label="New 4 digit PIN"
            secret
            length={4}
            value={form.new_pin}
            onChange={set('new_pin')}
          />
        </>
      )}
      <Outcome err={err} ok={ok} />
      <Button type="submit" busy={busy} disabled={!isComplete}>
        {action}
      </Button>
      {form.otp_token && (
        <Button kind="plain" disabled={busy} onClick={() => run(() => save(''))}>
          Send another code
        </Button>
      )}
    </form>
  );
}
