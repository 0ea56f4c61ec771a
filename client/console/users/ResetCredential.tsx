/*
 * Resets the password or the transaction PIN of an account after the administrator's own PIN is
 * given. `what` picks the wording and is sent along to tell the server which of the two to
 * replace.
 */
import { PinSheet } from '../../kit/PinSheet.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { type ChangeProps, nameOf } from './changes.ts';

type Credential = 'password' | 'pin';

const EFFECTS = {
  password: 'The old password ends at once, and so does every session and trusted device.',
  pin: 'The old transaction PIN ends at once, and so does payment by fingerprint.',
};

/** Hands over the new value, which nobody can read again. */
export function ResetCredential({ account, what, onClose, onDone }: ChangeProps & { what: Credential }) {
  const reset = async (t_pin: string) => {
    const fields = { id: account.id, what, t_pin, _quiet: true };
    // Unlike in the other dialogs, `onDone` receives the secret itself and not a message, so the
    // caller must not treat it as ordinary told text.
    onDone((await callAdmin<{ new_value: string }>('user_reset', fields)).new_value);
  };
  return (
    <PinSheet
      title={`Reset ${what}`}
      question={`Reset ${what} of ${account.username}?`}
      effect={`${EFFECTS[what]} The new one is shown to you once and sent to ${nameOf(account)}.`}
      action={`Reset ${what}`}
      danger
      onConfirm={reset}
      onClose={onClose}
    />
  );
}
