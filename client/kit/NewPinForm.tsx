import { type ReactNode, useState } from 'react';
import { EASY_PIN, is_easy_pin } from '../../contract/easy-guesses.ts';
import { callApi } from '../frame/api.ts';
import { Button } from './Button.tsx';
import { CodeField } from './CodeField.tsx';
import { Outcome } from './Outcome.tsx';
import { PasswordField } from './PasswordField.tsx';
import { useAction } from './useAction.ts';

interface Props {
  /** The button, by its full name. */
  action: string;
  /** A text that it gives is shown as the success. */
  onChosen: (pin: string) => unknown;
  children?: ReactNode;
}

/** A new transaction PIN, for whoever knows the password. */
export function NewPinForm({ action, onChosen, children }: Props) {
  const [password, setPassword] = useState('');
  const [pin, setPin] = useState('');
  const { err, ok, busy, run } = useAction();
  const choose = async () => {
    if (is_easy_pin(pin)) throw new Error(EASY_PIN);
    await callApi('user', 'change_pin', { password, new_pin: pin, _quiet: true });
    setPassword('');
    setPin('');
    return onChosen(pin);
  };
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        // It may stand in a sheet above the form that asked for the PIN.
        event.stopPropagation();
        void run(choose);
      }}
      className="grid max-w-md grid-cols-1 gap-4 text-left"
    >
      {children}
      <PasswordField
        label="Account password (to confirm it is you)"
        required
        value={password}
        onChange={setPassword}
      />
      <CodeField label="New 4 digit PIN" secret length={4} value={pin} onChange={setPin} />
      <Outcome err={err} ok={ok} />
      <Button type="submit" busy={busy} disabled={pin.length !== 4}>
        {action}
      </Button>
    </form>
  );
}
