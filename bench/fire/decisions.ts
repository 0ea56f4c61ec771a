// The office decides orders that customers have just placed, while their providers and the jobs are at work on them.

import { ORDER_SERVICES, type OrderService } from '../../contract/uti.ts';
import { ACCOUNT_REQUESTS } from '../../service/banking/accounts/requests.ts';
import { fetch_one } from '../../service/database/sql.ts';
import { GIFT_ORDERS } from '../../service/gifts/orders/order.ts';
import { type FinalState, type OrderKind, order_state } from '../../service/money/order-kind.ts';
import { OFFLINE_APPLICATIONS } from '../../service/pan/offline/applications.ts';
import { RECHARGES } from '../../service/routing/orders.ts';
import { service_called } from '../../service/uti/desk/services.ts';
import type { Action } from './desks.ts';
import type { Dice } from './dice.ts';
import type { Scene } from './scene.ts';

type Row = { id: number; order_id: string; status: string };

/** How the office asks the provider about one kind of order, and how it decides it. */
type Desk = {
  kind: Pick<OrderKind, 'table' | 'words'>;
  ask(order: Row): Action;
  decide(order: Row, to: FinalState): Action;
  /** For an order that has its end already. Most kinds keep that. */
  overturn?(order: Row, to: FinalState): Action;
  /** The provider's word still counts against a success that the office gave to an open order. */
  may_be_denied?: true;
};

const TOP_UPS = {
  table: "(SELECT id, orderid AS order_id, status FROM paymentreq WHERE mode = 'ONLINE') top_ups",
  words: { pending: ['process'], success: ['success'], failed: ['failed'] },
} as const;

const force = (service: OrderService, { id, status }: Row, to: FinalState) => ({
  service,
  id,
  status: to,
  seen: status,
});

/** How open orders are decided where it is not as they are overturned. */
const DECIDES: Partial<Record<OrderService, Desk['decide']>> = {
  // UTI's panel has two numbers for an application.
  uti: (order, to) => ['svc_force', { ...force('uti', order, to), txn_id: 'PAY1', ref_id: 'APP1' }],
  token: ({ id }, decision) => ['coupon_resolve', { id, decision }],
};

function service_desk(service: OrderService): Desk {
  const overturn: Desk['decide'] = (order, to) => ['svc_force', force(service, order, to)];
  return {
    kind: service_called(service).kind,
    ask: ({ id }) => ['svc_check', { service, id }],
    decide: DECIDES[service] ?? overturn,
    overturn,
  };
}

const force_recharge: Desk['decide'] = ({ id, status }, to) => [
  'recharge_force',
  { id, status: to, seen: status },
];

const DESKS: Desk[] = [
  {
    kind: RECHARGES,
    ask: ({ id }) => ['recharge_check', { id }],
    decide: force_recharge,
    overturn: force_recharge,
    may_be_denied: true,
  },
  {
    kind: TOP_UPS,
    ask: ({ id }) => ['wallet_check', { id }],
    decide: ({ id }, to) => ['wallet_settle', { id, do: to }],
  },
  ...(Object.keys(ORDER_SERVICES) as OrderService[]).map(service_desk),
  {
    kind: OFFLINE_APPLICATIONS,
    ask: ({ id }) => ['paam_check', { id }],
    decide: ({ id }, decision) => ['paam_resolve', { id, decision, ack_no: '1234567890' }],
  },
  {
    kind: ACCOUNT_REQUESTS,
    ask: ({ id }) => ['bank_check', { id }],
    decide: ({ id }, decision) => ['bank_resolve', { id, decision }],
  },
  {
    kind: GIFT_ORDERS,
    ask: ({ order_id }) => ['gift_check', { order_id }],
    decide: ({ order_id }, to) => [
      'gift_force',
      { order_id, to: to === 'success' ? to : 'fail', reason: 'Told by phone' },
    ],
  },
];

/** Two desks decide an open order against each other, or overturn its end together. A third asks the provider. */
export async function office_decides(order_id: string, { people, call, decide }: Scene, { shuffled }: Dice) {
  for (const { kind, ...desk } of DESKS) {
    const order = await fetch_one<Row>(`SELECT * FROM ${kind.table} WHERE order_id = ?`, [order_id]);
    const state = order && order_state(kind, order.status);
    if (!state) continue;
    const give = state === 'pending' ? desk.decide : desk.overturn;
    if (!give) return;
    const decision = (to: FinalState) => ({
      to,
      action: give(order, to),
      provisional: state === 'pending' && to === 'success' && desk.may_be_denied,
    });
    const other = state === 'success' ? 'failed' : 'success';
    const [one, two] =
      state === 'pending' ? shuffled(['success', 'failed'] as const) : ([other, other] as const);
    await Promise.all([
      decide(order_id, [decision(one!), decision(two!)]),
      call(people.admin, 'admin', ...desk.ask(order)).catch(() => {}),
    ]);
    return;
  }
}
