/*
 * Changes the email address, with the account password sent along as confirmation, then reloads
 * the profile.
 */
import { useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { PasswordField } from '../../kit/PasswordField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ActionForm } from './ActionForm.tsx';
import type { Shown } from './profile.ts';

export function EmailForm({ profile, reload }: Shown) {
  // The profile gives just the starting text, with null becoming an empty field. A later reload
  // does not overwrite what stands in the field.
  const [email_id, setEmail] = useState(profile.email_id ?? '');
  const [password, setPassword] = useState('');
  const action = useAction();
  async function save() {
    await callApi('user', 'update_profile', { email_id, password });
    // Reached only when the save succeeded. After a refusal both fields keep their text, so the
    // member can correct one and send again.
    setPassword('');
    await reload();
    return 'Email address saved.';
  }
  return (
    <ActionForm action={action} onSubmit={save}>
      <TextField
        label="Email address"
        type="email"
        required
        maxLength={254}
        value={email_id}
        onChange={setEmail}
        hint="Codes to sign in come here too. Whoever reads them can open your account."
      />
      <PasswordField
        label="Account password (to confirm it is you)"
        required
        value={password}
        onChange={setPassword}
      />
      <Button type="submit" busy={action.busy}>
        Save address
      </Button>
    </ActionForm>
  );
}
