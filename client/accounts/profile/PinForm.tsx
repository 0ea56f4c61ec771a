import { useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { Button } from '../../kit/Button.tsx';
import { CodeField } from '../../kit/CodeField.tsx';
import { PasswordField } from '../../kit/PasswordField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { payTokenStore } from '../../paying/pay-token.ts';
import { ActionForm } from './ActionForm.tsx';

export function PinForm() {
  const { refresh } = useAuth();
  const [password, setPassword] = useState('');
  const [pin, setPin] = useState('');
  const action = useAction();
  const save = async () => {
    await callApi('user', 'change_pin', { password, new_pin: pin });
    payTokenStore.clear();
    setPassword('');
    setPin('');
    await refresh();
    return 'PIN changed. Fingerprint payment must be switched on again.';
  };
  return (
    <ActionForm action={action} onSubmit={save}>
      <PasswordField
        label="Account password (to confirm it is you)"
        required
        value={password}
        onChange={setPassword}
      />
      <CodeField label="New 4 digit PIN" secret length={4} value={pin} onChange={setPin} />
      <Button type="submit" busy={action.busy} disabled={pin.length !== 4}>
        Update PIN
      </Button>
    </ActionForm>
  );
}
