// The four kinds of order that the office decides at one desk.

import type { OrderService } from '../../../contract/uti.ts';
import { fetch_one, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { own } from '../../frame/json.ts';
import type { FinalState, OrderKind, PaidOrder } from '../../money/order-kind.ts';
import type { Share } from '../../money/shares.ts';
import { find_shares, SEARCHES, type Search } from '../../pan/find/orders.ts';
import { find_pan_check, search_ended } from '../../pan/find/outcome.ts';
import { APPLICATIONS, type Application, nsdl_shares, OPENED_AT, opened_at } from '../../pan/nsdl/orders.ts';
import { application_ended, nsdl_check } from '../../pan/nsdl/outcome.ts';
import { nsdl_web_check } from '../../pan/nsdl/web-applications.ts';
import { NO_ANSWER } from '../answers.ts';
import { PAN2 } from '../pan2/orders.ts';
import { pan2_check } from '../pan2/outcome.ts';
import { pancard_shares } from '../pan2/prices.ts';
import { COUPONS, coupon_commission } from '../tokens/orders.ts';
import { coupon_look, coupons_ended } from '../tokens/outcome.ts';

/** The columns are written for the order `o` and its account `u`. */
export type Service = {
  kind: OrderKind;
  date: string;
  username: string;
  /** What a list shows beside what all orders have. The `name` is a person's, and heads an order's card on a phone. */
  listed: string;
  searched: string;
  /** Which pending orders no job can end, since their provider cannot be asked about them. */
  by_hand: string;
  /** What the status job does with one pending order. */
  check(row: Row): Promise<string | undefined>;
  shares(order: PaidOrder, row: Row): Promise<Share[]>;
  /** Calls a partner back whose waiting order was ended here. Nobody else orders the other kinds. */
  ended?(owner: Account, row: Row, to: FinalState, remark: string): void;
};

const NSDL_CHECKS = {
  inspay: nsdl_check,
  web: nsdl_web_check,
  rechpay: async () => 'this older application cannot be asked about, please decide it',
};

const SERVICES: Record<OrderService, Service> = {
  nsdl: {
    kind: APPLICATIONS,
    date: 'o.date_time',
    username: 'o.username',
    listed: 'o.name, o.mobile AS number, o.ack_no AS ref, o.remark',
    searched: 'o.name o.mobile o.ack_no o.email',
    by_hand: `o.is_prime = ${OPENED_AT.rechpay}`,
    check: (row: Application) => NSDL_CHECKS[opened_at(row)](row),
    shares: (order, { name }) => nsdl_shares(order, String(name)),
    ended: (owner, row: Application, to, remark) => application_ended(owner, row, to, row.ack_no, remark),
  },
  uti: {
    kind: PAN2,
    date: 'o.created_at',
    username: 'o.username',
    listed: 'o.name, o.txn_id AS number, o.application_no AS ref, o.mode AS kind',
    searched: 'o.name o.txn_id o.application_no',
    by_hand: "COALESCE(o.txn_id, '') = ''",
    check: pan2_check,
    shares: pancard_shares,
  },
  find: {
    kind: SEARCHES,
    date: 'o.date_time',
    username: 'u.username',
    listed: 'o.name, o.uid AS number, o.pan AS ref, o.remark',
    searched: 'o.name o.uid o.pan',
    by_hand: '0',
    check: find_pan_check,
    shares: find_shares,
    ended: (owner, row: Search, to, remark) => search_ended(owner, row.order_id, to, '', remark),
  },
  token: {
    kind: COUPONS,
    date: 'o.date_time',
    username: 'o.user',
    listed: 'o.vle_name AS name, o.vle_id AS number, o.ref_id AS ref, o.remark, o.qty',
    searched: 'o.vle_id o.vle_name o.ref_id',
    by_hand: `o.remark = '${NO_ANSWER}'`,
    check: coupon_look,
    shares: coupon_commission,
    ended: coupons_ended,
  },
};

export const svc_def = (key: string): Service | undefined => own(SERVICES, key);

export function service_called(key: string): Service {
  const service = svc_def(key);
  if (!service) throw bad_input('Unknown service.');
  return service;
}

export async function order_of<Order extends Row = Row>({ kind }: Pick<Service, 'kind'>, id: number) {
  const row = await fetch_one<Order & Record<'order_id' | 'status', string>>(
    `SELECT * FROM ${kind.table} WHERE id = ?`,
    [id],
  );
  if (!row) throw new ApiException('Order not found.', 'NOT_FOUND');
  return row;
}

export const orders_with_accounts = ({ kind }: Service): string =>
  `${kind.table} o LEFT JOIN loginusers u ON ${kind.owner === 'user' ? 'u.username = o.user' : 'u.id = o.user_id'}`;

export const listed_columns = ({ date, username, listed }: Service): string =>
  `o.id, ${date} AS date_time, ${username} AS username, u.owner_name, o.order_id, o.amount, o.status, ${listed}`;
