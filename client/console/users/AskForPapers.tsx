/*
 * Takes back an account's KYC and names the owner whose papers are to count next. The PIN sheet
 * collects the PIN and the text field the name; confirming hands the PIN to `ask`, which sends
 * both under 'kyc_renew' and passes the answer's text to `onDone`. The `ready` flag stays false
 * while the name is empty or blank.
 */
import { useState } from 'react';
import { call_first } from '../../../contract/account.ts';
import { PinSheet } from '../../kit/PinSheet.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import type { ListedAccount } from './accounts.ts';
import { type ChangeProps, serversStop } from './changes.ts';

/**
 * Three fields and a phone number are enough here, so a caller needs no whole ListedAccount. The
 * phone may be null, which the type of a list row does not allow.
 */
type Asked = Pick<ListedAccount, 'id' | 'username' | 'usertype'> & { mobile_no: string | null };

/** Takes back a KYC that somebody else has done with his own papers. */
export function AskForPapers({
  account,
  onClose,
  onDone,
}: Omit<ChangeProps, 'account'> & { account: Asked }) {
  const { id, username, usertype, mobile_no } = account;
  const [owner_name, setName] = useState('');
  // When the call fails, `onDone` is not reached and the rejection goes back to the PinSheet that
  // awaits the confirmation.
  const ask = async (t_pin: string) =>
    onDone(await callAdmin<string>('kyc_renew', { id, owner_name, t_pin, _quiet: true }));
  return (
    <PinSheet
      title="Ask for new papers"
      question={`Take back the KYC of @${username}?`}
      effect={
        <>
          <p>
            <b className="font-semibold text-ink">
              Until it is done again, this account can neither sell nor add, send or withdraw money
              {usertype === 'apipartner' && ', and the API refuses its orders'}.
            </b>{' '}
            Orders under way go on, and the money stays in the wallet.
          </p>
          <p className="mt-2">
            The present papers are deleted, every device is signed out, and a text tells the owner.
            {serversStop(account)} The next papers count only with this owner’s name. {call_first(mobile_no)},
            and make sure that nobody else has that phone.
          </p>
        </>
      }
      action="Ask for new papers"
      danger
      ready={owner_name.trim() !== ''}
      onConfirm={ask}
      onClose={onClose}
    >
      <TextField
        label="Name of the owner"
        hint="As it is on his own Aadhaar. It replaces the name that the account has now."
        maxLength={60}
        value={owner_name}
        onChange={setName}
        autoComplete="off"
      />
    </PinSheet>
  );
}
