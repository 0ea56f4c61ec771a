/*
 * Shows the shop's results for the last 7, 30 or 90 days: what needs attention, the totals, the
 * charts and the rankings. The chosen number of days decides one shop_dashboard read, and its
 * answer is handed out to the cards below. They only format what they are given, apart from the
 * bar that compares the best shops. The times of the last reads come from the state prop instead,
 * so they show even while the figures load.
 */
import type { ReactNode } from 'react';
import type { ShopFigures, ShopState } from '../../../contract/shop-desk.ts';
import { Bar } from '../../kit/Bar.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { Counts } from '../../kit/Counts.tsx';
import { counted, formatCount, formatMoney } from '../../kit/format.ts';
import { ListRow } from '../../kit/ListRow.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { personName } from '../../kit/people.ts';
import { useAddress } from '../../kit/useAddress.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { StoreLogo } from '../StoreLogo.tsx';
import { DayBars, Journey } from './charts.tsx';
import { lastRead, read } from './desk.ts';

/**
 * A string, because the chips compare it with their own values by ===; the number 30 would select
 * none of them.
 */
const USUAL = { days: '30' };

export function OverviewTab({ state }: { state: ShopState }) {
  const [{ days }, choose] = useAddress(USUAL);
  // Days is listed as a dependency, so choosing another period reads the figures again.
  const figures = useLoad(() => read<ShopFigures>('shop_dashboard', { days }), [days]);
  return (
    <div className="grid grid-cols-1 gap-3">
      <Chips label="Days">
        {['7', '30', '90'].map((n) => (
          <Chip key={n} selected={n === days} onClick={() => choose({ days: n })}>
            Last {n} days
          </Chip>
        ))}
      </Chips>
      <Loaded of={figures}>
        {(data) => (
          <>
            <Attention {...data.todo} />
            <Totals {...data.funnel} />
            <div className="grid grid-cols-1 gap-3 split:grid-cols-2">
              <DayBars days={data.by_day} />
              <Journey {...data.funnel} />
              <Rankings {...data} />
            </div>
          </>
        )}
      </Loaded>
      <p className="text-faint text-sm">
        Shops last read {lastRead(state.campaigns_at)} · sales last read {lastRead(state.txn_at)}
      </p>
    </div>
  );
}

/**
 * Shows a card only when something is waiting, and each row links to the Sales tab with the
 * matching filter.
 */
function Attention({ unmatched, manual, stuck }: ShopFigures['todo']) {
  // Count, words and the filter for the link. With 3 unmatched, 0 manual and 1 stuck there are two
  // rows, and the first reads "3 sale(s) without a customer" and opens ?tab=sales&only=unmatched.
  // The 60 days are wording only: the count arrives ready made.
  const all = [
    [unmatched, 'sale(s) without a customer', 'only=unmatched'],
    [manual, 'confirmed sale(s) waiting for your payment (manual mode)', 'only=waiting'],
    [stuck, 'sale(s) still pending after 60 days', 'status=pending'],
  ] as const;
  const due = all.filter(([count]) => count > 0);
  if (due.length === 0) return null;
  return (
    <Card title="Needs your attention" className="tint-wait pb-1 [&>header]:mb-0">
      {due.map(([count, words, filter]) => (
        <ListRow key={words} title={`${formatCount(count)} ${words}`} to={`?tab=sales&${filter}`} />
      ))}
    </Card>
  );
}

/**
 * Every figure comes from the answer as it is, the profit too; nothing is added or subtracted
 * here.
 */
const Totals = (all: ShopFigures['funnel']) => (
  <Card aria-label="Figures">
    <Counts
      className="grid-cols-2 wide:grid-cols-4"
      counts={[
        ['Shop visits', formatCount(all.clicks), counted(all.clickers, 'customer')],
        ['Sales', formatCount(all.sales), `order value ${formatMoney(all.sale_amt)}`],
        ['Commission we earned', formatMoney(all.commission), `${formatCount(all.confirmed_n)} confirmed`],
        ['Paid to customers', formatMoney(all.paid), counted(all.paid_n, 'cashback')],
        ['Team commission paid', formatMoney(all.up_paid), 'to distributors above'],
        ['Our profit', formatMoney(all.profit), 'commission minus all payouts'],
        [
          'Still waiting',
          formatMoney(all.pending_comm),
          `${counted(all.pending_n, 'sale')} not yet confirmed`,
        ],
      ]}
    />
  </Card>
);

/**
 * Children must be the mapped array itself, as its length decides between the rows and the none
 * text. A second child beside it would make the length 2 or more, and the none text would never
 * show.
 */
const Ranking = ({ title, none, children }: { title: string; none: string; children: ReactNode[] }) => (
  <Card title={title} aria-label={title}>
    {children.length > 0 ? children : <p className="text-dense text-soft">{none}</p>}
  </Card>
);

/**
 * Money arrives as a string, which is why the Bar in Rankings turns it into a number before
 * dividing.
 */
const amountOver = (amount: string, note: string) => (
  <span className="block text-right">
    <b className="block font-semibold text-ink">{formatMoney(amount)}</b>
    <span className="text-faint text-sm">{note}</span>
  </span>
);

/**
 * Rows keep the order of the answer. The bar measures each shop against the first one: with
 * commissions of 500 and 125 the second bar has a part of 0.25. Reading brands[0] needs no check
 * there, because the map runs only when there is at least one brand.
 */
const Rankings = ({ brands, cats, top_clicks, users }: ShopFigures) => (
  <>
    <Ranking title="Best shops (by our commission)" none="No sales in this period.">
      {brands.map((store) => (
        <ListRow
          key={store.campaign_id}
          icon={<StoreLogo store={store} size={40} />}
          title={store.name}
          note={
            <>
              {store.category || 'Other'} · {counted(store.clicks, 'visit')} · {counted(store.sales, 'sale')}
              <Bar part={Number(store.commission) / Number(brands[0]!.commission)} />
            </>
          }
          end={amountOver(store.commission, `paid ${formatMoney(store.paid)}`)}
        />
      ))}
    </Ranking>
    <Ranking title="Categories" none="No sales in this period.">
      {cats.map(({ category, sales, commission, paid }) => (
        <ListRow
          key={category}
          title={category || 'Other'}
          note={counted(sales, 'sale')}
          end={amountOver(commission, `paid ${formatMoney(paid)}`)}
        />
      ))}
    </Ranking>
    <Ranking title="Most visited shops" none="No visits in this period.">
      {top_clicks.map(({ campaign_id, name, clicks }) => (
        <ListRow key={campaign_id} title={name} end={counted(clicks, 'visit')} />
      ))}
    </Ranking>
    <Ranking title="Top customers" none="No customer sales in this period.">
      {users.map(({ username, owner_name, sales, sale_amt, paid }) => (
        <ListRow
          key={username}
          title={personName(owner_name) || username}
          note={`${username} · ${counted(sales, 'sale')} · order value ${formatMoney(sale_amt)}`}
          end={amountOver(paid, 'cashback')}
        />
      ))}
    </Ranking>
  </>
);
