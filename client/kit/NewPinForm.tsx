import { type ReactNode, useState } from 'react';
import { EASY_PIN, is_easy_pin } from '../../contract/easy-guesses.ts';
import { deviceTokenStore } from '../frame/device-tokens.ts';
import { useAuth } from '../frame/session.tsx';
import { PIN_STEP } from '../frame/unfinished.ts';
import { Button } from './Button.tsx';
import { CodeField } from './CodeField.tsx';
import { Outcome } from './Outcome.tsx';
import { PasswordField } from './PasswordField.tsx';
import { SentCodeField } from './SentCodeField.tsx';
import { useAction } from './useAction.ts';
import { MaybeDone, useCodeCall } from './useCodeCall.ts';

interface Props {
  /** The button, by its full name. */
  action: string;
  /** A text that it gives is shown as the success. */
  onChosen: (pin: string) => unknown;
  /** The PIN is used at once. Where nobody knows whether it was saved, that shows it. */
  used?: boolean;
  children?: ReactNode;
}

const EMPTY = { password: '', new_pin: '' };

/**
 * A new transaction PIN. It takes the password, and then a code on the owner's phone: whoever merely sits at the open
 * screen must not choose it.
 */
export function NewPinForm({ action, onChosen, used, children }: Props) {
  const [form, setForm] = useState(EMPTY);
  const code = useCodeCall('change_pin', PIN_STEP);
  const { sent } = code;
  const set = (name: keyof typeof EMPTY) => (value: string) => setForm({ ...form, [name]: value });
  const { user } = useAuth();
  const { err, ok, busy, run } = useAction();
  const choose = async (otp_token?: string) => {
    if (is_easy_pin(form.new_pin)) throw new Error(EASY_PIN);
    const device_token = deviceTokenStore.get(user?.username ?? '');
    const saved = await code.call({ ...form, device_token }, otp_token).catch((failure) => {
      if (used && failure instanceof MaybeDone) return true;
      throw failure;
    });
    if (!saved) return;
    setForm(EMPTY);
    return onChosen(form.new_pin);
  };
  // Whoever comes back from his messages to a page that began anew has the code, and types the PIN once more.
  const isBack = sent && !form.password;
  const isComplete = form.new_pin.length === 4 && code.ready;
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
        <SentCodeField of={code} />
      ) : (
        <PasswordField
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
        <Button kind="plain" disabled={busy} onClick={() => (isBack ? code.forget() : run(() => choose('')))}>
          Send another code
        </Button>
      )}
    </form>
  );
}
