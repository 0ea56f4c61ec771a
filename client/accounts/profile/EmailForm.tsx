import { useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { EMAIL_STEP } from '../../frame/unfinished.ts';
import { Button } from '../../kit/Button.tsx';
import { PasswordField } from '../../kit/PasswordField.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { SentCodeField } from '../../kit/SentCodeField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { MaybeDone, useCodeCall } from '../../kit/useCodeCall.ts';
import { ActionForm } from './ActionForm.tsx';
import type { Shown } from './profile.ts';

const EMPTY = { password: '', t_pin: '' };

/** A mail address opens the account only once its owner has read a code there, so a new one is confirmed at once. */
export function EmailForm({ profile: { mobile_no, email_id, email_proved }, reload }: Shown) {
  const [email, setEmail] = useState(email_id ?? '');
  const [form, setForm] = useState(EMPTY);
  const code = useCodeCall('confirm_email', EMAIL_STEP);
  const action = useAction();
  const isNew = email.trim().toLowerCase() !== email_id?.toLowerCase();
  const isDone = email_proved && !isNew;

  async function confirm() {
    if (!code.sent && isNew) {
      await callApi('user', 'update_profile', { mobile_no, email_id: email, ...form });
      await reload();
    }
    const done = await code.call(form).catch(async (failure) => {
      if (failure instanceof MaybeDone) await reload();
      throw failure;
    });
    if (!done) return '';
    setForm(EMPTY);
    await reload();
    return 'Email address confirmed.';
  }

  return (
    <ActionForm action={action} onSubmit={confirm}>
      {code.sent ? (
        <>
          <SentCodeField of={code} />
          <Button type="submit" busy={action.busy} disabled={!code.ready}>
            Confirm address
          </Button>
          <Button kind="plain" disabled={action.busy} onClick={code.forget}>
            Change address or send again
          </Button>
        </>
      ) : (
        <>
          <TextField
            label="Email address"
            type="email"
            required
            maxLength={254}
            value={email}
            onChange={setEmail}
            hint={
              isDone
                ? 'Confirmed. Codes to sign in come here too. After a year we ask you to confirm it again.'
                : 'Once it is confirmed, codes to sign in come here too. Whoever reads them can open your account, so the mailbox must be yours alone.'
            }
          />
          {!isDone && (
            <>
              <PasswordField
                label="Account password (to confirm it is you)"
                required
                value={form.password}
                onChange={(password) => setForm({ ...form, password })}
              />
              <PinField
                value={form.t_pin}
                onChange={(t_pin) => setForm({ ...form, t_pin })}
                failure={action.err}
              />
              <Button type="submit" busy={action.busy} disabled={form.t_pin.length < 4}>
                Send a code there
              </Button>
            </>
          )}
        </>
      )}
    </ActionForm>
  );
}
