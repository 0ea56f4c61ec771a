/*
 * Shows today's business: the successful amount with order counts, a few money figures, and the
 * same counts again as a donut. The counts are looked up by status in `recharge_today` once and
 * used in both panels, so the two agree. Money stays text here until it is formatted.
 */
import { Link } from 'react-router';
import { formatCount, formatMoney } from '../../kit/format.ts';
import { MoneyText } from '../../kit/MoneyText.tsx';
import type { Dashboard } from './answer.ts';
import { Panel } from './Panel.tsx';
import { ResultDonut } from './ResultDonut.tsx';

export function Today({ state }: { state: Dashboard }) {
  // The row's status is lowered before comparing, so the argument must be lower case: "SUCCESS" is
  // found by 'success'. The first match wins. A status without a row gives undefined.
  const of = (status: string) => state.recharge_today.find((row) => row.status.toLowerCase() === status);
  // The names on the left follow the order of the list on the right, so change both together. A
  // status without orders today counts as 0; one outside these three is in neither the line of
  // counts nor the donut.
  const [done, waiting, failed] = ['success', 'pending', 'failed'].map((status) => of(status)?.n ?? 0);
  const { my_today, payment_pending, wallet_load_today } = state.money;
  // A third entry makes the figure a link. `as const` keeps the rows as tuples, so `to` is known
  // to be a path or absent.
  const figures = [
    ['Your commission today', my_today],
    ['Payment pending', payment_pending, '/admin/payouts'],
    ['Wallet loaded', wallet_load_today],
    ['All user balance', state.wallet_total],
  ] as const;
  return (
    <div className="grid grid-cols-1 gap-3 @3xl:grid-cols-[minmax(0,1fr)_auto]">
      <Panel title="Business today" note="recharges & bills">
        <div className="flex flex-wrap items-center gap-x-8 gap-y-5">
          <div>
            <MoneyText value={of('success')?.amt} size="hero" />
            <p className="mt-1 text-dense text-soft tabular-nums">
              {formatCount(done)} successful · {formatCount(waiting)} pending · {formatCount(failed)} failed
            </p>
          </div>
          <dl className="grid grow grid-cols-[auto_auto] gap-x-3 gap-y-3">
            {figures.map(([label, amount, to]) => (
              <div key={label} className="grid content-between">
                <dt className="text-faint text-sm">{label}</dt>
                <dd className="figures font-semibold text-lg">
                  {to ? (
                    <Link to={to} className="reach text-brand hover:underline">
                      {formatMoney(amount)}
                    </Link>
                  ) : (
                    formatMoney(amount)
                  )}
                </dd>
              </div>
            ))}
          </dl>
        </div>
      </Panel>
      <Panel title="Today at a glance" note="recharges by result">
        <ResultDonut
          parts={[
            { label: 'Successful', count: done!, color: '#10b981' },
            { label: 'Pending', count: waiting!, color: '#f59e0b' },
            { label: 'Failed', count: failed!, color: '#ef4444' },
          ]}
        />
      </Panel>
    </div>
  );
}
