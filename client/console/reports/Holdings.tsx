// The two reports about this moment: they have no days.

import { formatCount, formatMoney } from '../../kit/format.ts';
import type { Row } from '../../kit/records.ts';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { count, mainCount, USER_TYPE } from './columns.tsx';

/** An answer with figures beside its list, whose rows are told apart by `key`. */
const useReport = (action: string, list: string, key: string) =>
  useList({
    // Keeps the whole answer as `figures` next to the rows cut out of it, so totals and table come
    // from the same request and cannot drift apart.
    async load() {
      const figures = await callAdmin<Row>(action, { _quiet: true });
      // A missing or null list becomes an empty one. The cast checks nothing: `list` must name a
      // field that holds rows.
      return { figures, rows: (figures[list] ?? []) as Row[] };
    },
    // The value under `key` must differ from row to row, as it is the row's identity.
    keyOf: (row) => row[key],
  });

/**
 * One row per user type, told apart by `usertype`; the three totals are read from the same answer.
 */
export function Accounts() {
  const list = useReport('rep_users', 'types', 'usertype');
  // Until the answer is there, the empty object lets these three be undefined instead of failing.
  const { new_month, psa_ready, insurance_agents } = list.data?.figures ?? {};
  return (
    <OfficeList
      label="Users"
      of={list}
      count={false}
      totals={[
        ['New this month', formatCount(new_month)],
        ['PSA ready', formatCount(psa_ready)],
        ['Insurance agents', formatCount(insurance_agents)],
      ]}
      columns={[
        { ...USER_TYPE, phone: 'head' },
        mainCount('Users', 'users', 'user'),
        count('Approved', 'approved'),
        count('Pending', 'pending'),
        count('KYC done', 'kyc_done'),
        count('KYC waiting', 'kyc_waiting'),
        { head: 'Wallet balance', key: 'balance', phone: 'end' },
      ]}
    />
  );
}

/**
 * Sets the balance held now, from `now`, above the saved ones from `history`. Saved rows are told
 * apart by their `date_time`.
 */
export function WalletTotal() {
  const list = useReport('rep_lastday', 'history', 'date_time');
  return (
    <OfficeList
      label="Wallet balance"
      of={list}
      count={false}
      totals={[['Held in wallets now (retailer, distributor, super)', formatMoney(list.data?.figures.now)]]}
      empty="No daily balance saved yet."
      columns={[
        { head: 'Saved on', key: 'date_time', phone: 'head' },
        { head: 'Balance', key: 'balance', phone: 'end' },
      ]}
    >
      <p className="text-dense text-soft">
        One figure is saved every day by the cron job (<code>cron.php?job=balance</code>, also part of{' '}
        <code>job=all</code>).
      </p>
    </OfficeList>
  );
}
