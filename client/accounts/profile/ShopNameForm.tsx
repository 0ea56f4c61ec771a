/*
 * Lets a member rename the shop. The typed name lives in local state until save posts it, then
 * session and profile are fetched again, and the new name comes back in through the profile prop.
 */
import { Store } from 'lucide-react';
import { useState } from 'react';
import { callApi } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { Button } from '../../kit/Button.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { ActionForm } from './ActionForm.tsx';
import type { Section, Shown } from './section.ts';

function ShopNameForm({ profile: { shop_name: current }, reload }: Shown) {
  const [edited, setEdited] = useState({ from: current, name: current });
  // Follows a changed prop during render: when shop_name turns from "A" to "B", the typed text is
  // replaced by "B". Storing the prop in from makes the next render find them equal, which ends
  // the loop.
  if (edited.from !== current) setEdited({ from: current, name: current });
  const { refresh } = useAuth();
  const action = useAction();
  const save = async () => {
    await callApi('user', 'update_shop', { shop_name: edited.name });
    // Printed receipts and the shop's QR take the name from the session.
    await Promise.all([refresh(), reload()]);
    return 'Shop name updated.';
  };
  return (
    <ActionForm action={action} onSubmit={save}>
      <TextField
        label="Shop name"
        required
        minLength={3}
        maxLength={80}
        value={edited.name}
        onChange={(name) => setEdited({ ...edited, name })}
      />
      <Button type="submit" busy={action.busy} disabled={edited.name.trim() === current.trim()}>
        Save shop name
      </Button>
    </ActionForm>
  );
}

export const shopName: Section = {
  icon: Store,
  color: '#0f766e',
  title: 'Shop name',
  note: 'The name shown on your receipts and reports',
  Panel: ShopNameForm,
};
