/*
 * Shows accounts in one searchable list and opens the management panel of the one that is chosen.
 * `useList` holds the filter values and rows, and `OfficeList` names the same filter keys in its
 * search and selects, so the two must agree. Narrowing to a team has no select: it appears as a
 * notice whose button clears `createby`, and a search clears it too.
 */
import { useAuth } from '../frame/session.tsx';
import { StatusPill } from '../kit/Badge.tsx';
import { useMedia } from '../kit/useMedia.ts';
import { Narrowed } from '../office/Narrowed.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { findAccount, loadAccounts, STEP, TYPE_CHOICES } from './users/accounts.ts';
import { nameOf } from './users/changes.ts';
import { UserManage } from './users/UserManage.tsx';
import { userColumns } from './users/userColumns.tsx';

/**
 * The values are filter values and the labels are only read by people. 'Rejected' is the one value
 * with a capital letter, so keep the spelling when editing.
 */
const STATES = [
  { value: 'approved', label: 'Approved' },
  { value: 'pending', label: 'Pending' },
  { value: 'Rejected', label: 'Rejected' },
  // By his leader, or the owner of his site.
  { value: 'blocked', label: 'Blocked' },
  { value: 'paywait', label: 'Payment wait' },
];

/**
 * These fill the key `only`, apart from `status`, so both can be set together, for example pending
 * accounts that are also 'psa'.
 */
const GROUPS = [
  { value: 'psa', label: 'UTI PSA ready' },
  { value: 'insurance', label: 'Insurance agents' },
  { value: 'nobalance', label: 'Zero balance' },
];

/** The accounts of every level, and all that can be done with one. */
export default function AdminUsers() {
  const list = useList({
    filters: { search_input: '', status: '', usertype: '', only: '', createby: '' },
    load: loadAccounts,
    limit: STEP,
    most: 1000,
    // Rows are told apart by username, while the panel below is keyed by `account.id`, so it
    // starts with fresh state when another account is opened.
    keyOf: ({ username }) => username,
    find: findAccount,
  });
  // An employee's answers carry no balance.
  const money = useAuth().user?.usertype !== 'staff';
  // True from a width of 1480 pixels; at 1479 the columns are built without it.
  const roomy = useMedia('(min-width: 1480px)');
  return (
    <OfficeList
      label="Users"
      of={list}
      search={{
        key: 'search_input',
        placeholder: 'Search name / mobile / username (all users, every level)',
        // Somebody who is looked for may stand in any team.
        also: { createby: '' },
      }}
      filters={[
        { kind: 'select', key: 'status', label: 'Status', any: 'All status', options: STATES },
        { kind: 'select', key: 'usertype', label: 'Type', any: 'All types', options: TYPE_CHOICES },
        { kind: 'select', key: 'only', label: 'Only', any: 'Everyone', options: GROUPS },
      ]}
      count={`${list.rows?.length} shown`}
      columns={userColumns(money, roomy)}
      empty="No user matches this filter."
      story={(account) => ({
        title: nameOf(account),
        note: `@${account.username}`,
        badge: <StatusPill s={account.status} />,
        body: <UserManage key={account.id} account={account} reload={list.reload} />,
      })}
    >
      {list.filter.createby && (
        <Narrowed onShowAll={() => list.change({ createby: '' })}>
          Showing the team of <b className="font-semibold">@{list.filter.createby}</b>
        </Narrowed>
      )}
    </OfficeList>
  );
}
