import { useState } from 'react';
import { useLoad } from '../../kit/useLoad.ts';
import { type Filter, type ListedAccount, loadAccounts } from './accounts.ts';

/** The accounts that the filter finds, and the one whose profile is open. */
export function useAccounts({ open, ...filter }: Filter) {
  const list = useLoad(() => loadAccounts(filter), [JSON.stringify(filter)]);
  const is = ({ username }: ListedAccount) => username === open;
  const listed = list.data?.find(is);

  // It may have left the list, approved out of those that wait, or never have stood in it.
  const apart = open !== '' && list.data !== null && !listed;
  const alone = useLoad(
    async () => (apart ? ((await loadAccounts({ search_input: open })).find(is) ?? null) : null),
    [apart, open],
  );
  const found = listed ?? (alone.data && is(alone.data) ? alone.data : undefined);
  const [last, setLast] = useState(found);
  if (found && found !== last) setLast(found);

  const reload = () => {
    list.reload();
    if (apart) alone.reload();
  };
  return { list, opened: found ?? (last && is(last) ? last : null), reload };
}
