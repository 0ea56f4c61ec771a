// The office decides orders that customers have just placed, while their providers and the jobs are at work on them.

import { ACCOUNT_REQUESTS } from '../../service/banking/accounts/requests.ts';
import { fetch_one } from '../../service/database/sql.ts';
import { GIFT_ORDERS } from '../../service/gifts/orders/order.ts';
import {
  type FinalState,
  type OrderKind,
  type OrderState,
  order_state,
} from '../../service/money/order-kind.ts';
import { SEARCHES } from '../../service/pan/find/orders.ts';
import { APPLICATIONS } from '../../service/pan/nsdl/orders.ts';
import { OFFLINE_APPLICATIONS } from '../../service/pan/offline/applications.ts';
import { RECHARGES } from '../../service/routing/orders.ts';
import { PAN2 } from '../../service/uti/pan2/orders.ts';
import { COUPONS } from '../../service/uti/tokens/orders.ts';
import type { Action } from './desks.ts';
import type { Dice } from './dice.ts';
import type { Scene } from './scene.ts';

type Row = { id: number; order_id: string; status: string };

/** How the office decides one kind of order, and asks the provider about it. */
type Desk = {
  kind: Pick<OrderKind, 'table' | 'words'>;
  decide(order: Row, to: FinalState): Action;
  ask(order: Row): Action;
  /** It also overturns an end. */
  overturns?: true;
};

const TOP_UPS = {
  table: "(SELECT id, orderid AS order_id, status FROM paymentreq WHERE mode = 'ONLINE') top_ups",
  words: { pending: ['process'], success: ['success'], failed: ['failed'] },
} as const;

/** UTI's panel has two numbers for an application that it took. */
const TYPED = { txn_id: 'PAY1', ref_id: 'APP1' };

const service_desk = (kind: OrderKind, service: string): Desk => ({
  kind,
  decide: ({ id, status }, to) => [
    'svc_force',
    { service, id, status: to, seen: status, ...(service === 'uti' && /pending/i.test(status) && TYPED) },
  ],
  ask: ({ id }) => ['svc_check', { service, id }],
  overturns: true,
});

const DESKS: Desk[] = [
  {
    kind: RECHARGES,
    decide: ({ id, status }, to) => ['recharge_force', { id, status: to, seen: status }],
    ask: ({ id }) => ['recharge_check', { id }],
    overturns: true,
  },
  {
    kind: TOP_UPS,
    decide: ({ id }, to) => ['wallet_settle', { id, do: to }],
    ask: ({ id }) => ['wallet_check', { id }],
  },
  service_desk(APPLICATIONS, 'nsdl'),
  service_desk(SEARCHES, 'find'),
  service_desk(PAN2, 'uti'),
  service_desk(COUPONS, 'token'),
  {
    kind: OFFLINE_APPLICATIONS,
    decide: ({ id }, decision) => ['paam_resolve', { id, decision, ack_no: '1234567890' }],
    ask: ({ id }) => ['paam_check', { id }],
  },
  {
    kind: ACCOUNT_REQUESTS,
    decide: ({ id }, decision) => ['bank_resolve', { id, decision }],
    ask: ({ id }) => ['bank_check', { id }],
  },
  {
    kind: GIFT_ORDERS,
    decide: ({ order_id }, to) => [
      'gift_force',
      { order_id, to: to === 'failed' ? 'fail' : to, reason: 'Told by phone' },
    ],
    ask: ({ order_id }) => ['gift_check', { order_id }],
  },
];

const other = (state: FinalState): FinalState => (state === 'success' ? 'failed' : 'success');

/** A provider may still deny that it has done what the office took for done. */
const may_be_denied = (kind: Desk['kind'], from: OrderState, to: FinalState) =>
  kind === RECHARGES && from === 'pending' && to === 'success';

/** Two desks decide an open order against each other, and overturn an end together. A third asks the provider. */
export async function office_decides(order_id: string, { people, call, decide }: Scene, { shuffled }: Dice) {
  for (const { kind, overturns, ...desk } of DESKS) {
    const order = await fetch_one<Row>(`SELECT * FROM ${kind.table} WHERE order_id = ?`, [order_id]);
    const state = order && order_state(kind, order.status);
    if (!state || (state !== 'pending' && !overturns)) continue;
    const ends =
      state === 'pending' ? shuffled(['success', 'failed'] as const) : [other(state), other(state)];
    const decision = (to: FinalState) => ({
      to,
      action: desk.decide(order, to),
      provisional: may_be_denied(kind, state, to),
    });
    await Promise.all([
      decide(order_id, [decision(ends[0]!), decision(ends[1]!)]),
      call(people.admin, 'admin', ...desk.ask(order)).catch(() => {}),
    ]);
    return;
  }
}
