/*
 * Lists withdrawals with a search and without the commission column. The button that asks again
 * how one stands is offered only to those with the `check_status` permission.
 */
import { usePermission } from '../../frame/session.tsx';
import type { Row } from '../../kit/records.ts';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { CheckWithdrawal } from './CheckWithdrawal.tsx';
import { VIEWS } from './columns.tsx';

/**
 * Filtering makes a new array and leaves the shared view alone. It goes by the heading, so
 * renaming that column there would bring it back here.
 */
const COLUMNS = VIEWS.rows.columns.filter(({ head }) => head !== 'Commission');

/** What an employee sees of the withdrawals: how each one ended, not what it earned. */
export function NewestWithdrawals() {
  const checks = usePermission()('check_status');
  const list = useList({
    filters: { q: '' },
    load: async ({ q }) =>
      (await callAdmin<{ withdrawals: Row[] }>('upiatm_list', { search_input: q, _quiet: true })).withdrawals,
    limit: 100,
  });
  return (
    <OfficeList
      label="Withdrawals"
      of={list}
      search={{ key: 'q', placeholder: 'User id, name, customer mobile, order no', live: true }}
      columns={COLUMNS}
      empty="No withdrawals."
      actions={checks ? (row) => <CheckWithdrawal row={row} of={list} /> : undefined}
    />
  );
}
