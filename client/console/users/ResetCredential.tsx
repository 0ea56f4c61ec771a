import { renewSession } from '../../frame/api.ts';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { type ChangeProps, nameOf, serversStop } from './changes.ts';

type Credential = 'password' | 'pin';

const EFFECTS = {
  password: 'The old password ends at once, and so does every session and trusted device.',
  pin: 'The old transaction PIN ends at once, and so does payment by fingerprint.',
};

/** Hands over the new value, which nobody can read again. */
export function ResetCredential({ account, what, onClose, onDone }: ChangeProps & { what: Credential }) {
  const reset = async (t_pin: string) => {
    const fields = { id: account.id, what, t_pin, _quiet: true };
    const reset = () => callAdmin<{ new_value: string; app_token?: string }>('user_reset', fields);
    // The administrator may have reset his own.
    onDone((await renewSession(reset)).new_value);
  };
  return (
    <PinSheet
      title={`Reset ${what}`}
      question={`Reset ${what} of ${account.username}?`}
      effect={
        <>
          <p>
            {EFFECTS[what]}
            {serversStop(account)} The new one is shown to you once and sent to {nameOf(account)}
            {account.mobile_no && ` on ${account.mobile_no}`}.
          </p>
          <p className="mt-2">
            Read it out to nobody who calls: the owner has it on his phone.
            {what === 'pin' &&
              ' If somebody else knew the old one, reset the password too, which signs him out.'}
          </p>
        </>
      }
      action={`Reset ${what}`}
      danger
      onConfirm={reset}
      onClose={onClose}
    />
  );
}
