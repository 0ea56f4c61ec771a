import { useMemo } from 'react';
import { useAuth } from '../frame/session.tsx';
import { StatusPill } from '../kit/Badge.tsx';
import { DataTable } from '../kit/DataTable.tsx';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { useMedia } from '../kit/useMedia.ts';
import { useRowKeys } from '../kit/useRowKeys.ts';
import { WithoutFilters } from '../kit/WithoutFilters.tsx';
import { useStoryBeside, WithStory } from '../kit/WithStory.tsx';
import { MOST, NO_FILTER } from './users/accounts.ts';
import { UserFilters } from './users/UserFilters.tsx';
import { UserManage } from './users/UserManage.tsx';
import { useAccounts } from './users/useAccounts.ts';
import { userColumns } from './users/userColumns.tsx';

/** The accounts of every level, and all that can be done with one. */
export default function AdminUsers() {
  const [filter, change] = useAddress(NO_FILTER);
  const { list, opened, reload } = useAccounts(filter);
  // An employee's answers carry no balance.
  const money = useAuth().user?.usertype !== 'staff';
  const roomy = useMedia('(min-width: 1480px)');
  const beside = useStoryBeside();
  const besideProfile = beside && opened !== null;
  const columns = useMemo(() => userColumns({ money, besideProfile, roomy }), [money, besideProfile, roomy]);
  const rows = list.data ?? [];
  const open = (username: string) => change({ open: username }, { aside: true });
  useRowKeys(
    rows.map(({ username }) => username),
    filter.open,
    open,
  );

  return (
    <WithStory
      onClose={() => open('')}
      story={
        opened && {
          title: opened.owner_name || opened.username,
          note: `@${opened.username}`,
          badge: <StatusPill s={opened.status} />,
          body: <UserManage key={opened.id} account={opened} reload={reload} />,
        }
      }
    >
      <div className="grid grid-cols-1 gap-3">
        <UserFilters filter={filter} change={change} reload={reload} />
        {filter.createby && (
          <p className="text-dense">
            Showing the team of <b className="font-semibold">@{filter.createby}</b> ·{' '}
            <button
              type="button"
              onClick={() => change({ createby: '', open: '' })}
              className="reach font-medium text-brand hover:underline"
            >
              show all
            </button>
          </p>
        )}
        <ErrorBox msg={list.error} />
        {list.data && (
          <p className="text-dense text-soft tabular-nums">
            {rows.length} shown{rows.length === MOST && ', the newest. A search finds the others.'}
          </p>
        )}
        <div className={list.loading && list.data ? 'opacity-60 transition' : 'transition'}>
          <DataTable
            label="Users"
            columns={columns}
            rows={list.data ?? (list.error ? [] : null)}
            keyOf={({ username }) => username}
            onOpen={({ username }) => open(username === filter.open ? '' : username)}
            opened={filter.open}
            empty="No user matches this filter."
          />
        </div>
        {filter.search_input && list.data?.length === 0 && (
          <WithoutFilters filter={filter} change={change} keys={['status', 'usertype', 'only']} />
        )}
      </div>
    </WithStory>
  );
}
