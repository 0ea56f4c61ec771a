/*
 * Offers the actions on one account as buttons and opens the dialog that belongs to each. Opening
 * a dialog asks for fresh data; a finished one closes, reports its text through the caller's `run`
 * and reloads. A change of status needs no dialog and runs directly. Edit, move and bank price are
 * offered for member types, and the status buttons for all but 'mainadmin'.
 */
import { useState } from 'react';
import { Button } from '../../kit/Button.tsx';
import type { useAction } from '../../kit/useAction.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { recountWaiting } from '../../shell/useWaitingCounts.ts';
import { AdjustWallet } from './AdjustWallet.tsx';
import { isMember, type ListedAccount } from './accounts.ts';
import { BankPrice } from './BankPrice.tsx';
import { EditUser } from './EditUser.tsx';
import { MoveUser } from './MoveUser.tsx';
import { ResetCredential } from './ResetCredential.tsx';

/**
 * These words are sent as they stand, 'Rejected' with its capital, which is why comparisons with
 * the account's status ignore case.
 */
const STATES = [
  { status: 'approved', label: 'Approve' },
  { status: 'pending', label: 'Set pending' },
  { status: 'Rejected', label: 'Reject' },
];

interface Props {
  account: ListedAccount;
  busy: boolean;
  run: ReturnType<typeof useAction>['run'];
  /** Asks how the account stands now. */
  refresh: () => void;
  /**
   * Called after a change has been made, whereas `refresh` is called before one, when a dialog
   * opens.
   */
  reload: () => void;
  /**
   * Receives a freshly reset password or PIN, which is kept apart from the messages of `run`.
   */
  onNewValue: (value: string) => void;
}

type Dialog = 'wallet' | 'edit' | 'move' | 'bank' | 'password' | 'pin';

/** What the administrator can do with an account. */
export function UserControls({ account, busy, run, refresh, reload, onNewValue }: Props) {
  const [open, setOpen] = useState<Dialog | null>(null);
  // Somebody else may have changed the account, and its shop sells all the time.
  const begin = (dialog: Dialog) => {
    // Nothing waits for the answer: the dialog opens at once with the data at hand and gets the
    // newer account as a prop when it arrives.
    refresh();
    setOpen(dialog);
  };
  const close = () => setOpen(null);
  const done = (told: string) => {
    close();
    // The dialog is gone by now, so its text is handed to the caller's action, which outlives it.
    run(() => told);
    reload();
  };
  const setStatus = (status: string) =>
    run(async () => {
      // The recount and the reload come after this call, so they see the new status; if it fails,
      // both are skipped.
      await callAdmin('user_status', { id: account.id, status, _quiet: true });
      recountWaiting();
      reload();
      return `Status: ${status}`;
    });
  const dialog = { account, onClose: close, onDone: done };
  // With 'Rejected' or 'rejected' the Reject button is left out and the other two stay. A status
  // outside the three, such as 'paywait', leaves all of them on offer.
  const now = account.status.toLowerCase();
  // The buttons that set a status put their own `kind` after this spread and so override 'plain'.
  const small = { kind: 'plain', size: 'small', disabled: busy } as const;

  return (
    <div className="grid grid-cols-2 gap-2">
      <Button {...small} className="col-span-2" onClick={() => begin('wallet')}>
        Wallet adjustment
      </Button>
      {isMember(account) && (
        <>
          <Button {...small} onClick={() => begin('edit')}>
            Edit
          </Button>
          <Button {...small} onClick={() => begin('move')}>
            Move
          </Button>
          <Button {...small} className="col-span-2" onClick={() => begin('bank')}>
            Bank account price
          </Button>
        </>
      )}
      <Button {...small} onClick={() => begin('password')}>
        Reset password
      </Button>
      <Button {...small} onClick={() => begin('pin')}>
        Reset pin
      </Button>
      {account.usertype !== 'mainadmin' && (
        <>
          <div className="col-span-2 flex gap-2 *:flex-1">
            {STATES.filter(({ status }) => status.toLowerCase() !== now).map(({ status, label }) => (
              <Button
                key={status}
                {...small}
                kind={status === 'approved' ? 'main' : 'danger'}
                onClick={() => setStatus(status)}
              >
                {label}
              </Button>
            ))}
          </div>
          <p className="col-span-2 text-faint text-sm">
            {now === 'approved'
              ? 'Either one signs the account out at once. Its money stays in the wallet.'
              : 'The account cannot sell until it is approved. Its money stays in the wallet.'}
          </p>
        </>
      )}

      {open === 'wallet' && <AdjustWallet {...dialog} />}
      {open === 'edit' && <EditUser {...dialog} />}
      {open === 'bank' && <BankPrice {...dialog} />}
      {open === 'move' && <MoveUser {...dialog} />}
      {(open === 'password' || open === 'pin') && (
        <ResetCredential
          {...dialog}
          what={open}
          onDone={(value) => {
            // An empty text closes the sheet and reloads without repeating the secret in a
            // message; the value then goes its own way.
            done('');
            onNewValue(value);
          }}
        />
      )}
    </div>
  );
}
