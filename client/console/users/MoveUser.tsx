/*
 * Puts an account under another parent, who is named by username. The typed name is cleaned on its
 * way into state, shown in the question, and sent with the PIN by `move`; the answer's text goes
 * to `onDone`.
 */
import { useState } from 'react';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { type ChangeProps, nameOf } from './changes.ts';

export function MoveUser({ account, onClose, onDone }: ChangeProps) {
  const [parent, setParent] = useState('');
  const { id, username, createby } = account;
  const move = async (t_pin: string) =>
    onDone(await callAdmin<string>('user_move', { id, parent, t_pin, _quiet: true }));
  return (
    <PinSheet
      title="Move under another parent"
      question={`Move @${username} under @${parent || '…'}?`}
      effect={`From the next order on, the commissions above ${nameOf(account)} go to the new parent and those above him. The team below moves along, and no money moves now.`}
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
    </PinSheet>
  );
}
