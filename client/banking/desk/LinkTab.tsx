/*
 * Links an outlet id that already exists to a user, or removes the one he has, and lists the users
 * with an id below. Both actions send the same call with other fields, need the PIN and reload the
 * parent's list before they report success. Removing goes through a confirmation first, while
 * linking is sent at once. The name typed at the top decides whose id is changed; the list is only
 * for reading.
 */
import { useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import { NumberField } from '../../kit/NumberField.tsx';
import type { Row } from '../../kit/records.ts';
import { TextField } from '../../kit/TextField.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { SaveBar } from '../../office/SaveBar.tsx';
import { usePinSave } from '../../office/usePinSave.ts';

export function LinkTab({ outlets, reload }: { outlets: readonly Row[]; reload: () => Promise<unknown> }) {
  // Stored trimmed, so a name of only spaces stays empty and keeps both buttons disabled.
  const [username, setUsername] = useState('');
  const [outlet_id, setOutlet] = useState('');
  // Sent as '1' or '0' with the id. Unticked is therefore sent as an explicit "not done", not left
  // out.
  const [approved, setApproved] = useState(false);
  const [removing, setRemoving] = useState(false);
  const form = usePinSave();
  // What both buttons need: a PIN, a username and no save under way. Saving also needs an outlet
  // id, which removing does not.
  const named = form.hasPin && username !== '' && !form.busy;
  // `fields` decides what the call does: an id with its KYC mark links, `clear` removes. The
  // message `told` is returned only after the reload has succeeded, so "Saved." comes when the
  // list below is already new. The fields keep their text, so the same user can be corrected
  // straight away.
  const set = (fields: object, told: string) =>
    form.save('upiatm_outlet_set', { username, ...fields }, () => reload().then(() => told));
  return (
    <div className="grid grid-cols-1 gap-3">
      <Card
        title="Link an existing Pay2New id to a user"
        note="For a user who already has a Pay2New outlet. No fee is taken and nothing is sent to Pay2New."
        className="max-w-3xl"
      >
        <div className="grid grid-cols-1 gap-3 wide:grid-cols-2">
          <TextField
            label="Username (e.g. KAV2001)"
            autoComplete="off"
            value={username}
            onChange={(typed) => setUsername(typed.trim())}
          />
          <NumberField
            label="Pay2New id (outlet id)"
            form="digits"
            maxLength={20}
            value={outlet_id}
            onChange={setOutlet}
          />
          <div className="col-span-full">
            <Checkbox
              label="Fingerprint KYC is already done for this id (skip the KYC step)"
              checked={approved}
              onChange={setApproved}
            />
          </div>
          <SaveBar of={form}>
            <Button
              disabled={!named || !outlet_id}
              onClick={() => set({ outlet_id, kyc_ok: approved ? '1' : '0' }, 'Saved.')}
            >
              Save id
            </Button>
            <Button kind="danger" disabled={!named} onClick={() => setRemoving(true)}>
              Remove id
            </Button>
          </SaveBar>
        </div>
      </Card>
      <h2 className="font-semibold">All users with an id ({outlets.length})</h2>
      <OfficeList
        label="Users with an id"
        rows={outlets}
        count={false}
        empty="No user yet."
        columns={[
          { head: 'User', key: 'username', phone: 'head' },
          { head: 'Pay2New id', key: 'outlet_id', phone: 'under' },
          { head: 'Registration', key: 'status', phone: 'end' },
          { head: 'KYC', cell: ({ kyc_ok }) => (kyc_ok ? 'Done' : 'Not yet') },
          { head: 'Updated', key: 'updated_at' },
        ]}
      />
      {removing && (
        <ConfirmDialog
          title={`Remove the Pay2New id of ${username}?`}
          action="Remove id"
          danger
          onConfirm={() => {
            // The dialog closes before the call starts, which leaves the form and its outcome in
            // view while the save runs and rules out a second confirmation.
            setRemoving(false);
            return set({ clear: '1' }, 'Removed.');
          }}
          onClose={() => setRemoving(false)}
        >
          The shop has to activate again, and pays the fee again. Withdrawals that are open are still
          credited.
        </ConfirmDialog>
      )}
    </div>
  );
}
