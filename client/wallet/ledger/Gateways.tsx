/*
 * Draws one card for each gateway in the report, with the money it brought and how its attempts
 * ended. Pressing a card calls show with that gateway and the credit type, which narrows the
 * ledger to its top-ups.
 */
import { Badge } from '../../kit/Badge.tsx';
import { counted, formatCount, formatMoney } from '../../kit/format.ts';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { Gateway, Lead, Note, Nothing, percent, SplitBar, Spread, type ViewProps } from './pieces.tsx';

/** What each gateway brought, and how often an attempt there succeeds. */
export function Gateways({ report: { by_gateway }, show }: ViewProps) {
  if (by_gateway.length === 0) return <Nothing>No add-money entries for these filters.</Nothing>;
  // Only successful money counts. Gateways with 300 and 100 make 400, so the first has a share of
  // 75%.
  const added = by_gateway.reduce((sum, { ok_amt }) => sum + Number(ok_amt), 0);
  // Two different ratios stand on a card: the first note divides money by the total of all
  // gateways, while the bar and the last note divide successes by this gateway's own attempts, so
  // 8 of 10 fill 80%.
  return (
    <div className="grid grid-cols-1 gap-3 wide:grid-cols-[repeat(auto-fill,minmax(300px,1fr))]">
      {by_gateway.map(({ gateway, n, ok_n, ok_amt, pending_n, pending_amt, failed_n, users }) => (
        <Lead
          key={gateway}
          className="rounded-card bg-card p-4 shadow-card hover:ring-1 hover:ring-edge"
          onClick={() => show({ gateway, type: 'credit' })}
        >
          <Spread>
            <Gateway name={gateway} /> <MoneyText value={ok_amt} size="large" />
          </Spread>
          <Note>{percent(ok_amt, added)}% of all money added</Note>
          <SplitBar parts={[[percent(ok_n, n), 'bg-ok']]} />
          <span className="my-2 flex flex-wrap gap-1.5">
            <Badge tone="ok">{formatCount(ok_n)} success</Badge>
            <Badge tone={pending_n ? 'wait' : 'none'}>{formatCount(pending_n)} pending</Badge>
            <Badge tone={failed_n ? 'bad' : 'none'}>{formatCount(failed_n)} failed</Badge>
          </span>
          <Note>
            {percent(ok_n, n)}% of attempts succeeded · {counted(users, 'user')}
            {Number(pending_amt) > 0 && ` · ${formatMoney(pending_amt)} still pending`}
          </Note>
        </Lead>
      ))}
    </div>
  );
}
