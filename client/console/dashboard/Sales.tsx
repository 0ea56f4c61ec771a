/*
 * Lays the sales of the last days beside a ranking of today's sellers, both taken from the
 * dashboard answer. It loads and sorts nothing itself: a seller's rank is simply the place in
 * `top_users`, counted from 1. Each seller links to the user list, searched by that username.
 */
import { Link } from 'react-router';
import { counted, formatMoney } from '../../kit/format.ts';
import { personName } from '../../kit/people.ts';
import type { Dashboard } from './answer.ts';
import { Panel } from './Panel.tsx';
import { SalesAreaChart } from './SalesAreaChart.tsx';

/**
 * An empty `trend` must not reach the chart, which reads its first and last point unchecked.
 * Usernames are the row keys, so `top_users` may hold each one once.
 */
export const Sales = ({ trend, top_users }: Pick<Dashboard, 'trend' | 'top_users'>) => (
  <div className="grid grid-cols-1 gap-3 side:grid-cols-[minmax(0,3fr)_minmax(0,2fr)]">
    <Panel title="Last 7 days" note="successful recharges & bills">
      {trend.length ? <SalesAreaChart days={trend} /> : <p className="text-dense text-soft">No sales yet.</p>}
    </Panel>
    <Panel title="Top sellers today" note="recharges & bills">
      {top_users.length === 0 && <p className="text-dense text-soft">No sales yet today.</p>}
      <ol className="divide-y divide-line text-dense">
        {top_users.map(({ username, owner_name, n, amt }, at) => (
          <li key={username}>
            <Link
              to={`/admin/users?search_input=${encodeURIComponent(username)}`}
              className="flex items-center gap-3 py-2 hover:text-brand"
            >
              <span className="w-4 text-right text-faint tabular-nums">{at + 1}</span>
              <span className="min-w-0 flex-1">
                <span className="block truncate font-semibold">{personName(owner_name)}</span>
                <span className="block text-faint text-sm tabular-nums">
                  @{username} · {counted(n, 'order')}
                </span>
              </span>
              <b className="figures font-semibold">{formatMoney(amt)}</b>
            </Link>
          </li>
        ))}
      </ol>
    </Panel>
  </div>
);
