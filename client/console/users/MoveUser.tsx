import { useState } from 'react';
import { useAuth } from '../../frame/session.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { type ChangeProps, callFirst, nameOf, serversStop } from './changes.ts';

export function MoveUser({ account, onClose, onDone }: ChangeProps) {
  const [parent, setParent] = useState('');
  const { id, username, createby } = account;
  const { user } = useAuth();
  // The office has set up nobody's shop.
  const leaves = createby && createby !== user?.username;
  const leads = ['distributor', 'supdistributor'].includes(account.usertype);
  const hasTeam = !['retailer', 'apipartner'].includes(account.usertype);
  const [team, setTeam] = useState(false);
  const move = async (t_pin: string) =>
    onDone(
      await callAdmin<string>('user_move', { id, parent, t_pin, ...(team && { team: 1 }), _quiet: true }),
    );
  return (
    <PinSheet
      title="Move under another parent"
      question={`Move @${username} under @${parent || '…'}?`}
      effect={
        <>
          <p>
            From the next order on, the commissions go to the new parent and those above him. No money moves
            now.{hasTeam && ' The team below moves along.'} If his site is another one, {nameOf(account)}
            {hasTeam && ' and the team'} must sign in there.
          </p>
          <p className="mt-2">
            <b className="font-semibold text-ink">{callFirst(account)}:</b> the new parent can write another
            number into the account.
          </p>
          {leaves && (
            <p className="mt-2">
              <b className="font-semibold text-ink">
                @{createby} may know {nameOf(account)}’s password and PIN.
              </b>{' '}
              So every device is signed out.{serversStop(account)} Make sure that mobile and e-mail are{' '}
              {nameOf(account)}’s own, then use “Reset password” and “Reset pin” on this page.
            </p>
          )}
        </>
      }
      action="Move"
      ready={parent !== ''}
      onConfirm={move}
      onClose={onClose}
    >
      <p className="text-soft">
        Now under <b className="font-semibold text-ink">@{createby || '-'}</b>. Enter the username of the new
        distributor / super distributor (or admin).
      </p>
      <TextField
        label="New parent username"
        value={parent}
        onChange={(typed) => setParent(typed.replace(/[\s@]/g, ''))}
        autoComplete="off"
        autoCapitalize="characters"
        spellCheck={false}
      />
      {leaves && leads && (
        <Checkbox
          label={`Sign out the team too: @${createby} has set up its shops`}
          checked={team}
          onChange={setTeam}
        />
      )}
    </PinSheet>
  );
}
