/*
 * Lists gift card orders for the office and lets an open one be checked, or decided by hand.
 * useList holds the filters and loads rows and totals together; its result feeds the table, the
 * tab counts and the figures above. Actions on an order run through list.act, so its busy flag
 * disables the order buttons while one is under way. Forcing a result takes a second step in
 * ForceSheet, which reloads the list once decided.
 */
import { RefreshCw } from 'lucide-react';
import { useState } from 'react';
import {
  type GiftOrderRow,
  type GiftProbe,
  type GiftStats,
  is_open,
  MOST_ORDERS_LISTED,
} from '../../contract/gift-desk.ts';
import { useAuth, usePermission } from '../frame/session.tsx';
import { agoText } from '../kit/ages.ts';
import { Badge } from '../kit/Badge.tsx';
import { Button } from '../kit/Button.tsx';
import { dotted } from '../kit/dotted.ts';
import { dateText, formatMoney } from '../kit/format.ts';
import type { Column } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin, told } from '../shell/callAdmin.ts';
import { ForceSheet, type Forcing } from './desk/orders/ForceSheet.tsx';
import { GiftOrderSheet } from './desk/orders/GiftOrderSheet.tsx';
import { OrderFigures } from './desk/orders/OrderFigures.tsx';

/**
 * Needs an entry for each status an order can have, because stateBadge destructures the entry and
 * would throw on a missing one. 'as const' keeps the tones as literals, as Badge takes a tone and
 * not just any string.
 */
const ORDER_STATE_LABELS = {
  sending: ['Sending', 'wait'],
  processing: ['Waiting', 'wait'],
  success: ['Success', 'ok'],
  failed: ['Failed', 'bad'],
} as const;

function stateBadge({ status }: GiftOrderRow) {
  const [label, tone] = ORDER_STATE_LABELS[status];
  return <Badge tone={tone}>{label}</Badge>;
}

/**
 * Used in both the table and the opened order, so the two read alike: a title 'City Books' with
 * qty 2 gives 'City Books × 2'.
 */
const bought = ({ brand_title, qty }: GiftOrderRow) => `${brand_title} × ${qty}`;

const COLUMNS: Column<GiftOrderRow>[] = [
  {
    head: 'Gift card',
    fills: true,
    phone: 'head',
    cell: (order) => (
      <>
        <span className="font-semibold">{bought(order)}</span>
        <span className="block truncate font-normal text-sm text-soft">{order.note}</span>
      </>
    ),
  },
  { head: 'User', key: 'username', phone: 'under' },
  {
    head: 'Placed',
    minor: true,
    phone: 'under',
    cell: ({ created_at }) => <span className="whitespace-nowrap">{agoText(created_at)}</span>,
  },
  { head: 'Order', key: 'order_id', minor: true },
  { head: 'Value', phone: 'end', figures: true, cell: ({ face }) => formatMoney(face) },
  { head: 'Status', phone: 'end', cell: stateBadge },
];

/**
 * Asks about one order and returns a sentence when it is found, but throws when it isn't, so that
 * list.act receives the miss as a failure. For a 404 without a message the error reads 'Hubble has
 * no such order. Hubble answered HTTP 404: order not found'.
 */
async function probe(order_id: string): Promise<string> {
  const said = await callAdmin<GiftProbe>('gift_probe', { order_id, _quiet: true });
  if (said.found) {
    // Facts that are absent become falsy entries for dotted. The amount is compared with null and
    // not tested for truth, so an amount of 0 is still formatted and shown.
    const facts = [
      said.id && `id ${said.id}`,
      said.amount !== null && formatMoney(said.amount),
      `cards ${said.cards}`,
      said.reason,
    ];
    return `Hubble says ${said.status}. ${dotted(...facts)}`;
  }
  const answer = `Hubble answered HTTP ${said.http}: ${said.message || 'order not found'}`;
  // Only a 404 says that there is none; after silence the cards may well exist.
  throw new Error(said.http === 404 ? `Hubble has no such order. ${answer}` : answer);
}

export default function AdminGiftOrders() {
  // Staff keep the check button if they have the permission, but don't get the buttons for asking
  // or forcing.
  const [staff, can] = [useAuth().user?.usertype === 'staff', usePermission()];
  const [live, setLive] = useState(false);
  // Holds the order and the wanted outcome while ForceSheet is open; undefined closes it.
  const [forcing, setForcing] = useState<Forcing>();
  const list = useList({
    filters: { status: '', q: '', stuck: '', from: '', to: '' },
    // Status and stuck are taken out of the filters so that the totals can be asked without them.
    // Choosing the 'Failed' tab thus narrows the rows but leaves the counts on the other tabs as
    // they were, while search text and days narrow both.
    load: async ({ status, stuck, ...of }) => {
      // Both calls start at once and must both succeed; one failure rejects the whole load, so
      // rows never appear with totals from another load.
      const [rows, stats] = await Promise.all([
        callAdmin<GiftOrderRow[]>('gift_orders', { ...of, status, stuck, _quiet: true }),
        callAdmin<GiftStats>('gift_stats', { ...of, _quiet: true }),
      ]);
      return { rows, stats };
    },
    limit: MOST_ORDERS_LISTED,
    // The key is the same order_id that find sends to fetch a single order, so the two must change
    // together.
    keyOf: ({ order_id }) => order_id,
    find: (order_id) => callAdmin<GiftOrderRow>('gift_order', { order_id, _quiet: true }),
    every: live ? 30_000 : 0,
  });
  // Undefined until the first load has answered. The tabs then pass null as their count, which
  // keeps 'not known yet' apart from a real 0.
  const stats = list.data?.stats;
  // Either permission is enough, and it covers the whole foot of an opened order, including the
  // decisions.
  const mayCheck = can('check_status') || can('dispute_decide');
  const button = (label: string, onClick: () => void, kind: 'plain' | 'danger' = 'plain') => (
    <Button kind={kind} size="small" disabled={list.busy} onClick={onClick}>
      {label}
    </Button>
  );
  // Without permission this yields false, which React renders as nothing, so callers needn't test
  // again. The row and the opened order share it under different labels.
  const check = ({ order_id }: GiftOrderRow, label: string) =>
    mayCheck && button(label, () => list.act(() => told('gift_check', { order_id })));

  // The first button only runs probe and reports what it says. The two force buttons send nothing
  // themselves: they set forcing, which opens ForceSheet. Callers show them only for an open order
  // and a user who isn't staff.
  const decisions = ({ order_id }: GiftOrderRow) => (
    <>
      {button('Ask Hubble (no change)', () => list.act(() => probe(order_id)))}
      {button('Force success', () => setForcing({ order_id, to: 'success' }))}
      {button('Force fail + refund', () => setForcing({ order_id, to: 'fail' }), 'danger')}
    </>
  );
  // GiftOrderSheet is keyed by order_id, so moving to another order starts a fresh sheet and
  // carries no state over. The note under the list spells out 200 by hand while the limit comes
  // from MOST_ORDERS_LISTED, so the two have to be kept in step.
  return (
    <div className="grid grid-cols-1 gap-3">
      <OfficeList
        label="Gift card orders"
        of={list}
        columns={COLUMNS}
        empty="No gift card orders here."
        tabs={{
          key: 'status',
          options: [
            { value: '', label: 'All', count: stats?.total ?? null },
            { value: 'processing', label: 'Waiting', count: stats?.open_n ?? null },
            { value: 'success', label: 'Success', count: stats?.ok ?? null },
            { value: 'failed', label: 'Failed', count: stats?.bad ?? null },
          ],
        }}
        search={{ key: 'q', placeholder: 'Order, user, brand or Hubble id', live: true }}
        filters={[
          { kind: 'days', label: 'Days', any: 'Any date' },
          { kind: 'toggle', key: 'stuck', label: 'Stuck' },
        ]}
        tools={
          <Button
            kind={live ? 'main' : 'plain'}
            size="small"
            icon={RefreshCw}
            title="Refresh every 30 seconds"
            aria-pressed={live}
            onClick={() => setLive(!live)}
          >
            {live ? 'Live' : 'Auto'}
          </Button>
        }
        actions={(order) => is_open(order.status) && check(order, 'Check')}
        story={(order) => ({
          title: <span className="wrap-anywhere text-base">Order {order.order_id}</span>,
          note: (
            <>
              {stateBadge(order)} {bought(order)} · {formatMoney(order.face)} · {dateText(order.created_at)} (
              {agoText(order.created_at)})
            </>
          ),
          body: (
            <GiftOrderSheet key={order.order_id} orderId={order.order_id} news={list.data} staff={staff} />
          ),
          foot: is_open(order.status) && mayCheck && (
            <div className="grid grid-cols-2 gap-2">
              {check(order, 'Check and update')}
              {!staff && decisions(order)}
            </div>
          ),
        })}
      >
        <OrderFigures stats={stats} />
      </OfficeList>
      <p className="text-dense text-soft">
        Shows the latest 200. An order that stays waiting is asked at Hubble again; it is refunded only when
        Hubble says it failed (or never received it).
      </p>
      {forcing && <ForceSheet {...forcing} onDecided={list.reload} onClose={() => setForcing(undefined)} />}
    </div>
  );
}
