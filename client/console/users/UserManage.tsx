/*
 * Draws the opened account: balance, links to its orders and wallet, the controls, messages and
 * the full profile. The row from the list is shown at once and gives way to the account in the
 * 'user_get' answer when that arrives. One action is shared with the controls, so their results
 * and errors appear here, below the buttons. A reset password or PIN is kept in a state of its own
 * and shown in a box that can copy it.
 */
import { Copy } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { copyText } from '../../frame/copy.ts';
import { useAuth } from '../../frame/session.tsx';
import { daysAgo } from '../../kit/dates.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { isAwaited } from '../../kit/loads.ts';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { toast } from '../../kit/toast.ts';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { inWords } from '../../kit/words.ts';
import { mayOpen } from '../../shell/adminNav.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import type { ListedAccount, Profile } from './accounts.ts';
import { UserControls } from './UserControls.tsx';
import { UserProfileBlock } from './UserProfileBlock.tsx';
import { ParentLink } from './userColumns.tsx';

/** Where the account's orders and money stand. */
const listsOf = (user: string): [label: string, page: string, filter: Record<string, string>][] => [
  ['Recharges', '/admin/recharges', { user }],
  ['Wallet', '/admin/ledger', { user, view: 'transactions', from: daysAgo(29) }],
];

/** One account: where it stands, what can be done with it, and all that is known of it. */
export function UserManage({ account: listed, reload }: { account: ListedAccount; reload: () => void }) {
  const { user } = useAuth();
  // Decides whether the controls are drawn at all; employees see the rest of the page without
  // them.
  const admin = user?.usertype !== 'staff';
  // The id is the dependency, so switching to another account loads that one's profile.
  const profile = useLoad(() => callAdmin<Profile>('user_get', { id: listed.id, _quiet: true }), [listed.id]);
  // The controls and dialogs work with this same value, so after a refresh they compare and send
  // against the newer data.
  const account = profile.data?.account ?? listed;
  // Lives here and not in the reset dialog, because that dialog is unmounted as soon as the value
  // has come.
  const [newValue, setNewValue] = useState('');
  // A single `busy` for all the controls means that one running action disables the other buttons
  // too.
  const { err, ok, busy, run } = useAction();

  return (
    <div className="grid grid-cols-1 gap-4">
      <p className="flex flex-wrap items-baseline justify-between gap-x-3 text-dense text-soft">
        {account.balance !== undefined && (
          <span>
            Balance <MoneyText value={account.balance} className="text-ink text-lg" />
          </span>
        )}
        <span className="flex gap-3 empty:hidden">
          {listsOf(account.username).map(
            ([label, page, filter]) =>
              user &&
              mayOpen(user, page) && (
                <Link
                  key={page}
                  to={`${page}?${new URLSearchParams(filter)}`}
                  className="reach text-brand hover:underline"
                >
                  {label}
                </Link>
              ),
          )}
        </span>
        <span>
          {inWords(account.usertype)}
          {account.createby && (
            <>
              {' '}
              under <ParentLink username={account.createby} />
            </>
          )}
        </span>
      </p>
      {admin && (
        <UserControls
          account={account}
          busy={busy}
          run={run}
          onNewValue={setNewValue}
          refresh={profile.reload}
          reload={() => {
            // The list row and the profile come from separate calls; reloading just one would
            // leave the other showing the state before the change.
            reload();
            profile.reload();
          }}
        />
      )}
      <div className="grid gap-2 empty:hidden">
        <ErrorBox msg={err} />
        <SuccessBox msg={ok} />
        {newValue && <NewValue value={newValue} />}
      </div>
      {isAwaited(profile) && (
        <p role="status" className="text-dense text-faint">
          Loading full profile...
        </p>
      )}
      <ErrorBox msg={profile.error} />
      <UserProfileBlock account={account} profile={profile.data} />
    </div>
  );
}

/**
 * The value can be marked whole with one click, which leaves a way to take it along when copying
 * fails.
 */
const NewValue = ({ value }: { value: string }) => (
  <div role="status" className="flex items-center gap-2 rounded-field bg-ok-tint py-1.5 pr-1 pl-3.5 text-ok">
    <p className="min-w-0 flex-1 text-dense">
      New value (shown once): <b className="block select-all font-mono text-ink text-xl">{value}</b>
    </p>
    <IconButton
      icon={Copy}
      label="Copy"
      onClick={async () => toast((await copyText(value)) ? 'Copied.' : 'Could not copy.')}
    />
  </div>
);
