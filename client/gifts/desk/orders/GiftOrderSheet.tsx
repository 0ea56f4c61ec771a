/*
 * Shows one gift card order in three tabs: its details, how the money was shared, and its
 * requests. Details and money draw on one loaded order, so moving between them needs no second
 * load. The logs are a component of their own, mounted only while their tab is open and never for
 * staff, who see a sentence instead.
 */
import { useState } from 'react';
import type { GiftOrderSheet as Order } from '../../../../contract/gift-desk.ts';
import { CopyButton } from '../../../kit/CopyButton.tsx';
import { Facts } from '../../../kit/Facts.tsx';
import { dateText, formatMoney, wholeRupees } from '../../../kit/format.ts';
import { Loaded } from '../../../kit/Loaded.tsx';
import { personName } from '../../../kit/people.ts';
import { Skeleton } from '../../../kit/Skeleton.tsx';
import { Tabs } from '../../../kit/Tabs.tsx';
import { Kept, ShareBar } from '../ShareBar.tsx';
import { OrderLogs } from './OrderLogs.tsx';
import { useOrderPart } from './useOrderPart.ts';

/**
 * `as const` keeps the values as literals, from which the type of the `tab` state is taken.
 */
const TABS = [
  { value: 'details', label: 'Details' },
  { value: 'money', label: 'Money' },
  { value: 'logs', label: 'Requests & logs' },
] as const;

/**
 * Drops empty parts before joining, so no separator is left hanging: no mobile and the plan "Gold"
 * give "Gold", not " / Gold".
 */
const joined = (parts: unknown[], by: string) => parts.filter(Boolean).join(by);

const copyable = (text: string, label: string) => (
  <span className="-my-2.5 -mr-2.5 flex items-center text-sm">
    {text}
    <CopyButton text={text} label={label} />
  </span>
);

/**
 * The user row joins twice: first the id and name with a dot, then the shop in brackets after a
 * space. With no shop, the brackets go too. For stored cards only the count is given, and 0 reads
 * 'none'.
 */
const Details = ({ order }: { order: Order }) => (
  <Facts
    rows={[
      ['Order', copyable(order.order_id, 'Copy the order id')],
      [
        'Hubble order',
        order.hubble_id ? copyable(order.hubble_id, 'Copy the id at Hubble') : 'not received yet',
      ],
      [
        'User',
        joined(
          [
            joined([order.username, personName(order.owner_name)], ' · '),
            order.shop_name && `(${order.shop_name})`,
          ],
          ' ',
        ),
      ],
      ['Mobile / plan', joined([order.mobile, order.plan], ' / ')],
      [
        'Cards bought',
        order.lines.map((line) => `${line.quantity} × ${wholeRupees(line.denomination)}`).join(', '),
      ],
      ['Cards stored', order.cards ? `${order.cards} (encrypted, never shown here)` : 'none'],
      ['Created / updated', joined([order.created_at, order.updated_at].map(dateText), ' / ')],
      ['Times checked', order.checks],
      ['Note', order.note || '-'],
      ['Request id', order.req_id],
    ]}
  />
);

/**
 * Covers only the two final states; `Money` falls back to its "held" sentence for any other
 * status.
 */
const WHERE_IT_IS: Partial<Record<Order['status'], string>> = {
  success: 'Team commission is paid.',
  failed: 'The wallet amount went back to the user and no commission was paid.',
};

/**
 * The bar and the table tell the same split in the same order: buyer, up-line credits, company.
 * The company's share is drawn through `Kept` in the table.
 */
function Money({ order }: { order: Order }) {
  // Each credit becomes a pair of label and amount, used in both the bar and the table. `as const`
  // keeps it a pair; otherwise its type would be a plain array that mixes the two.
  const credits = order.credits.map(
    ({ from, to, amount }) => [`${to} (up-line of ${from})`, amount] as const,
  );
  const company = <Kept rupees={Number(order.company)} />;
  return (
    <>
      <ShareBar parts={[['Buyer', Number(order.earn)], ...credits, ['Company', Number(order.company)]]} />
      <Facts
        rows={[
          ['Gift card value', formatMoney(order.face)],
          ['User paid from wallet', formatMoney(order.debit)],
          ['Hubble discount (pool)', formatMoney(order.pool)],
          ['Buyer earned', formatMoney(order.earn)],
          ...credits.map(([who, amount]) => [who, formatMoney(amount)] as const),
          ['Company keeps', company],
        ]}
      />
      <p className="text-soft">
        {WHERE_IT_IS[order.status] ?? 'The amount is held. Commission is paid only when the order succeeds.'}
      </p>
    </>
  );
}

/**
 * `which` gathers the order id and `news`, and goes whole to both the order's load and the logs,
 * so the two are about the same order.
 */
export function GiftOrderSheet({ staff, ...which }: { orderId: string; news: unknown; staff: boolean }) {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('details');
  // Called whichever tab is open, as hooks must run on each render. It sits above the tabs, so a
  // visit to the logs does not throw the loaded order away.
  const sheet = useOrderPart<Order>('gift_order', which);
  const logs = staff ? (
    <p className="text-soft">Only the main admin can read the requests and responses.</p>
  ) : (
    <OrderLogs {...which} />
  );
  // The logs are outside `Loaded`, so they can be opened even while the order is still loading or
  // could not be loaded.
  return (
    <div className="grid grid-cols-1 gap-3 text-dense [&_[role=tab]]:px-2">
      <Tabs label="About the order" tabs={TABS} value={tab} onChange={setTab}>
        {tab === 'logs' ? (
          logs
        ) : (
          <Loaded of={sheet} waiting={<Skeleton className="h-120" />}>
            {(order) => (tab === 'money' ? <Money order={order} /> : <Details order={order} />)}
          </Loaded>
        )}
      </Tabs>
    </div>
  );
}
