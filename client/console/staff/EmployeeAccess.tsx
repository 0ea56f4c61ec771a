/*
 * Offers two actions on an employee's access: blocking or unblocking him, and giving him a new
 * password and PIN. Each button opens its own PIN sheet, and the request goes out only when that
 * is confirmed. The status change carries along the terms passed in by the dialog, while the reset
 * sends nothing but the id and the PIN. After either one, onDone is awaited, and only the reset
 * hands it sign-in details.
 */
import { useState } from 'react';
import type { Employee, SignInDetails } from '../../../contract/staff.ts';
import { Button } from '../../kit/Button.tsx';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';

interface Props {
  employee: Employee;
  /** What was changed in the dialog: it is saved with his status. */
  terms: object;
  /**
   * Locks both buttons while the surrounding dialog is saving, so that two changes do not overlap.
   */
  busy: boolean;
  /** Another number or address is typed, and not saved: a new password would go to the old one. */
  moves: boolean;
  onDone: (details?: SignInDetails) => Promise<void>;
}

const BLOCK = {
  action: 'Block and sign out',
  verb: 'Block',
  status: 'blocked',
  effect: 'He is signed out at once and cannot sign in.',
};
const UNBLOCK = { action: 'Unblock', verb: 'Unblock', status: 'approved', effect: 'He can sign in again.' };
const RESET = 'New password and PIN';

/** Whether and how the employee gets in. */
export function EmployeeAccess({ employee, terms, busy, moves, onDone }: Props) {
  // One state for both sheets, so they can never be open together.
  const [open, setOpen] = useState<'status' | 'reset' | null>(null);
  const { id, owner_name } = employee;
  // Only "blocked" leads to unblocking; with any other status the button blocks. The two constants
  // are compared by identity further down to choose the red style.
  const turn = employee.status === 'blocked' ? UNBLOCK : BLOCK;
  return (
    <div className="flex flex-wrap gap-2">
      <Button
        size="small"
        kind={turn === BLOCK ? 'danger' : 'plain'}
        disabled={busy}
        onClick={() => setOpen('status')}
      >
        {turn.action}
      </Button>
      <Button size="small" kind="plain" disabled={busy || moves} onClick={() => setOpen('reset')}>
        {RESET}
      </Button>
      {open === 'status' && (
        <PinSheet
          title={turn.action}
          question={`${turn.verb} ${owner_name}?`}
          effect={`${turn.effect} What you have changed in the dialog is saved too.`}
          action={turn.action}
          danger={turn === BLOCK}
          onConfirm={async (t_pin) => {
            // The status stands after the spread terms, so it wins should they ever hold a status
            // of their own.
            await callAdmin('staff_update', { id, ...terms, status: turn.status, t_pin, _quiet: true });
            await onDone();
          }}
          onClose={() => setOpen(null)}
        />
      )}
      {open === 'reset' && (
        <PinSheet
          title={RESET}
          question={`Give ${owner_name} a new password and PIN?`}
          effect={`The old ones and his session end at once. The new ones are shown to you once${employee.mobile_no ? ` and sent to ${employee.mobile_no}` : ''}. Changes in the dialog are not saved.`}
          action={RESET}
          danger
          onConfirm={async (t_pin) =>
            onDone(await callAdmin<SignInDetails>('staff_reset', { id, t_pin, _quiet: true }))
          }
          onClose={() => setOpen(null)}
        />
      )}
    </div>
  );
}
