// A partner names each order himself. Whoever writes that name down first may sell; everybody after him is a repeat.

import { randomBytes } from 'node:crypto';
import { is_duplicate } from '../../database/connection.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, execute, fetch_all, fetch_one, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { same_text } from '../../frame/passwords.ts';
import { lock_user } from '../../money/ledger.ts';
import { new_order_id } from '../../money/order-id.ts';
import { order_row, type Reserved, type Service } from './service.ts';

/** A row of `partner_orders`. `partner_order` is his id, `order_id` ours. */
export type Reservation = Reserved & Record<'service' | 'fingerprint' | 'created_at', string>;

export const PARTNER_ID_RE = /^[\w-]{6,40}$/;

export const asked_order_id = (): string => param('orderid') || param('order_id');

export function partner_order_id(): string {
  if (PARTNER_ID_RE.test(asked_order_id())) return asked_order_id();
  throw new ApiException('orderid is required: 6 to 40 letters, digits, "-" or "_".', 'BAD_ORDERID');
}

const reservation_of = ({ id }: Account, orderid: string): Promise<Reservation | undefined> =>
  fetch_one<Reservation>('SELECT * FROM partner_orders WHERE user_id = ? AND partner_order = ?', [
    id,
    orderid,
  ]);

export const order_not_found = (): ApiException => new ApiException('Order not found.', 'NOT_FOUND');

/** The order that the request names, which must be his own and, when one is given, of that service. */
export async function partner_find(partner: Account, service?: Service): Promise<Reservation> {
  const row = await reservation_of(partner, partner_order_id());
  if (!row || (service && row.service !== service.name)) throw order_not_found();
  return row;
}

/** An earlier request with this id; nothing for a new one. It must have asked for the same. */
export async function earlier_request(
  partner: Account,
  service: Service,
  fingerprint: string,
): Promise<Reservation | undefined> {
  const orderid = asked_order_id();
  const first = PARTNER_ID_RE.test(orderid) ? await reservation_of(partner, orderid) : undefined;
  if (first && (first.service !== service.name || !same_text(first.fingerprint, fingerprint)))
    throw new ApiException(
      'This orderid was already used for a different request. Use a new orderid.',
      'DUPLICATE_ORDER_ID',
    );
  return first;
}

/** Takes the id for this request. Nothing when another one with it was faster. */
export async function partner_reserve(
  partner: Account,
  { name: service, prefix }: Service,
  partner_order: string,
  fingerprint: string,
): Promise<Reservation | undefined> {
  const row = {
    service,
    partner_order,
    order_id: new_order_id(prefix),
    fingerprint,
    token: randomBytes(16).toString('hex'),
    created_at: now(),
  };
  try {
    return { id: await insert(...insertion('partner_orders', { ...row, user_id: partner.id })), ...row };
  } catch (error) {
    if (is_duplicate(error)) return undefined;
    throw error;
  }
}

/** Frees the id of a sale that broke off, unless its order was written all the same. Tells whether it was not. */
export async function partner_release(
  partner: Account,
  service: Service,
  row: Reservation,
): Promise<boolean> {
  const written = await atomic(async () => {
    // A commit whose answer was lost may still be under way, and holds his wallet until it is through.
    await lock_user(partner);
    return order_row(partner, service, row.order_id);
  });
  if (!written) await execute('DELETE FROM partner_orders WHERE id = ?', [row.id]);
  return !written;
}

/** Frees the ids of requests that died before their debit, and tells how many. */
export async function free_unused_ids(services: Service[]): Promise<number> {
  const without_order = services.map(
    ({ name, kind }) =>
      `(r.service = '${name}' AND NOT EXISTS (SELECT 1 FROM ${kind.table} o WHERE o.order_id = r.order_id))`,
  );
  const unused = await fetch_all<{ id: number }>(
    `SELECT id FROM partner_orders r WHERE created_at BETWEEN NOW() - INTERVAL 3 DAY AND NOW() - INTERVAL 1 HOUR
       AND (${without_order.join(' OR ')}) ORDER BY created_at DESC LIMIT 300`,
  );
  const ids = unused.map(({ id }) => id);
  return ids.length && execute(`DELETE FROM partner_orders WHERE id IN (${ids.map(() => '?').join()})`, ids);
}
