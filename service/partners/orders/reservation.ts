// A partner names each order himself. Whoever writes that name down first may sell; everybody after him is a repeat.

import { randomBytes } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import { is_deadlock, is_duplicate } from '../../database/connection.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, execute, exists, fetch_all, fetch_one, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now, seconds_since } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { log } from '../../frame/log.ts';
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

const MOST_TURNS = 20;

/** The id is this request's, or that of an earlier one with the same fields. Repeats of one that is refused take turns. */
export async function partner_reserve(
  partner: Account,
  service: Service,
  partner_order: string,
  fingerprint: string,
): Promise<{ is_new: boolean; row: Reservation }> {
  for (let turn = 0; turn < MOST_TURNS; turn++) {
    const first = await reservation_of(partner, partner_order);
    if (!first) {
      const row = await write_down(partner, service, partner_order, fingerprint);
      if (row) return { is_new: true, row };
    } else if (first.service !== service.name || !same_text(first.fingerprint, fingerprint))
      throw new ApiException(
        'This orderid was already used for a different request. Use a new orderid.',
        'DUPLICATE_ORDER_ID',
      );
    else if (await is_kept(partner, service, first)) return { is_new: false, row: first };
  }
  throw new ApiException('Please try again.', 'BUSY');
}

/** Nothing when somebody else was first. */
async function write_down(
  partner: Account,
  { name: service, prefix }: Service,
  partner_order: string,
  fingerprint: string,
): Promise<Reservation | undefined> {
  const token = randomBytes(16).toString('hex');
  const row = {
    service,
    partner_order,
    order_id: new_order_id(prefix),
    fingerprint,
    token,
    created_at: now(),
  };
  try {
    return { id: await insert(...insertion('partner_orders', { ...row, user_id: partner.id })), ...row };
  } catch (error) {
    // Two that wait for the same id while it is being freed can be in each other's way.
    if (is_duplicate(error) || is_deadlock(error)) return undefined;
    throw error;
  }
}

/** A request that has neither its order nor its refusal by then has most likely died. */
const DECIDED_WITHIN_SECONDS = 15;

/** Waits for the first request's order or refusal: after "Pending" he would wait for an order that never comes. */
async function is_kept(partner: Account, service: Service, first: Reservation): Promise<boolean> {
  while (seconds_since(first.created_at) < DECIDED_WITHIN_SECONDS) {
    if (await order_row(partner, service, first.order_id)) break;
    if (!(await exists('partner_orders WHERE id = ?', [first.id]))) return false;
    await sleep(50);
  }
  return true;
}

export const free_id = ({ id, partner_order }: Reservation): Promise<unknown> =>
  execute('DELETE FROM partner_orders WHERE id = ?', [id]).catch((error) =>
    log('partner', error, `release failed ${partner_order}:`),
  );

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
  if (written) return false;
  await free_id(row);
  return true;
}

/** Some days back, and after a longer stop of the scheduler as far as its last run had left to do. */
const SINCE = `LEAST(NOW() - INTERVAL 3 DAY,
  COALESCE((SELECT ended_at FROM job_runs WHERE job = 'tokens'), NOW()) - INTERVAL 2 HOUR)`;

/** Frees the ids of requests that died before their debit, and tells how many. */
export async function free_unused_ids(services: Service[]): Promise<number> {
  const without_order = services.map(
    ({ name, kind }) =>
      `(r.service = '${name}' AND NOT EXISTS (SELECT 1 FROM ${kind.table} o WHERE o.order_id = r.order_id))`,
  );
  const unused = await fetch_all<{ id: number }>(
    `SELECT id FROM partner_orders r WHERE created_at BETWEEN ${SINCE} AND NOW() - INTERVAL 1 HOUR
       AND (${without_order.join(' OR ')}) ORDER BY created_at DESC LIMIT 300`,
  );
  const ids = unused.map(({ id }) => id);
  return ids.length && execute(`DELETE FROM partner_orders WHERE id IN (${ids.map(() => '?').join()})`, ids);
}
