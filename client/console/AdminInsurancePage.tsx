/*
 * Shows the insurance policies and the active agents as two tables under one choice of days. A
 * single call brings both, so a change of the days fetches them together. As the loader returns an
 * object and not a plain list of rows, the page puts the filter bar, the loading state and the
 * tables together itself.
 */
import { Link } from 'react-router';
import { buttonLook } from '../kit/Button.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import type { Row } from '../kit/records.ts';
import { Who } from '../office/columns.tsx';
import { daysOf } from '../office/controls.ts';
import { FilterBar } from '../office/FilterBar.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { CountedList } from './CountedList.tsx';

type Report = Record<'policies' | 'agents', Row[]>;

export default function AdminInsurance() {
  const list = useList({
    filters: { from: '', to: '' },
    // The filter passes through `daysOf` whether or not a day is chosen, unlike in the log, which
    // leaves the days out while `from` is empty.
    async load(filter) {
      const { policies, agents } = await callAdmin<Report>('insurance_report', {
        ...daysOf(filter),
        _quiet: true,
      });
      // The policies take the name `rows`, and the agents ride along beside them. `Loaded` hands
      // this same object to the function below, so both tables belong to the same period's answer.
      return { rows: policies, agents };
    },
  });
  return (
    <div className="grid grid-cols-1 gap-3">
      <p className="text-soft">
        Agents who are active on the insurance POS, and the policies they sold in the period.
      </p>
      <FilterBar of={list} filters={[{ kind: 'days', label: 'Policies of these days' }]} />
      <Loaded of={list}>
        {({ rows, agents }) => (
          <div className="grid grid-cols-1 gap-5">
            <CountedList
              label="Policies"
              rows={rows}
              empty="No policies in this period."
              columns={[
                { head: 'Date', key: 'date_time' },
                { head: 'Agent', cell: (row) => <Who name={row.owner_name} username={row.user} /> },
                { head: 'Amount', key: 'amount' },
                { head: 'Reference', key: 'reference' },
                { head: 'Order', key: 'orderid' },
                { head: 'Customer', key: 'remark' },
                { head: 'Status', key: 'status' },
              ]}
            />
            <CountedList
              label="Active agents"
              rows={agents}
              empty="No insurance agents."
              columns={[
                {
                  head: 'Agent',
                  phone: 'head',
                  // An agent's row has the user id in `username`, a policy's row has it in `user`.
                  // The link to the user encodes it, so that a sign such as & cannot break up the
                  // address.
                  cell: (row) => <Who name={row.owner_name} username={row.username} />,
                },
                { head: 'Mobile', key: 'mobile_no' },
                { head: 'Insurance id', key: 'insurance_id', phone: 'under' },
                { head: 'Joined', key: 'date_time' },
              ]}
              actions={({ username }) => (
                <Link
                  to={`/admin/users?search_input=${encodeURIComponent(username)}`}
                  className={buttonLook({ kind: 'plain', size: 'small' })}
                >
                  Open user
                </Link>
              )}
            />
          </div>
        )}
      </Loaded>
    </div>
  );
}
