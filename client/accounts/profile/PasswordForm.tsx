/*
 * Changes the sign-in password after the new one has been typed twice. The three fields share one
 * state object, whose names match what the service expects except for the repeated password, which
 * stays in the browser. After a success the member's stored device token is cleared and the form
 * emptied.
 */
import { KeyRound } from 'lucide-react';
import { useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { deviceTokenStore } from '../../frame/device-tokens.ts';
import { useAuth } from '../../frame/session.tsx';
import { Button } from '../../kit/Button.tsx';
import { PasswordField } from '../../kit/PasswordField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ActionForm } from './ActionForm.tsx';
import type { Section } from './section.ts';

const EMPTY = { old_password: '', new_password: '', again: '' };

function PasswordForm() {
  const { user } = useAuth();
  const [form, setForm] = useState(EMPTY);
  const action = useAction();
  // Takes a field name and returns the change handler for that field; set('again') replaces that
  // one value and copies the other two.
  const set = (name: keyof typeof EMPTY) => (value: string) => setForm({ ...form, [name]: value });
  const save = async () => {
    const { again, ...passwords } = form;
    // Checked before the call, so a typing slip reaches neither the service nor the stored device
    // token.
    if (passwords.new_password !== again) throw new Error('The two new passwords are not the same.');
    await callApi('user', 'change_password', passwords);
    // The service has forgotten every trusted device.
    if (user) deviceTokenStore.clear(user);
    // A failed change never gets here, so the typed passwords remain for another attempt.
    setForm(EMPTY);
    return 'Password changed.';
  };
  // Shared by both new fields. The current password is merely required, so one shorter than eight
  // characters can still be entered.
  const fresh = { required: true, minLength: 8 };
  return (
    <ActionForm action={action} onSubmit={save}>
      <PasswordField
        label="Current password"
        autoComplete="current-password"
        required
        value={form.old_password}
        onChange={set('old_password')}
      />
      <PasswordField
        label="New password"
        hint="At least 8 characters"
        {...fresh}
        value={form.new_password}
        onChange={set('new_password')}
      />
      <PasswordField label="New password again" {...fresh} value={form.again} onChange={set('again')} />
      <Button type="submit" busy={action.busy}>
        Update password
      </Button>
    </ActionForm>
  );
}

export const password: Section = {
  icon: KeyRound,
  color: '#a64b06',
  title: 'Password',
  note: 'Change the password you sign in with',
  Panel: PasswordForm,
};
