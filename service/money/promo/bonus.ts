// Paying a claim. Nothing here may fail the order that earns it.

import { type Paise, paise, rupees, short_rupees } from '../../../contract/money.ts';
import { PROMO_SERVICES, type PromoCode, type PromoService } from '../../../contract/promo.ts';
import { among, type Condition } from '../../database/conditions.ts';
import { insertion } from '../../database/insertion.ts';
import { changes_row, fetch_all, fetch_one, fetch_value, insert, savepoint } from '../../database/sql.ts';
import { account_by_id } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { log } from '../../frame/log.ts';
import { lock_user, type Owner } from '../ledger.ts';
import { credit_once } from '../once.ts';
import { live_at } from './claims.ts';
import { SERVICE_OF_RECHARGE } from './history.ts';
import { type PromoOrder, promo_verdict } from './rule.ts';

type Claim = { id: number; promo_id: number; service: string };

/** An order that succeeds. */
type Earning = Required<PromoOrder> & { service: PromoService };

/** Pays the bonus, inside the transaction in which the order succeeds; nothing where no claim waits. */
export type DueBonus = (() => Promise<void>) | undefined;

/** The claims that were live when the order was made: how long it takes to succeed is not the customer's doing. */
function live_claims(
  customer: Owner,
  services: PromoService[],
  [made_at, ...of_order]: Condition,
): Condition {
  const [of_service, ...values] = among('service', services);
  const which = `user_id = ? AND ${of_service} AND ${live_at(made_at)}`;
  return [`promo_claims WHERE ${which}`, customer.id, ...values, ...of_order];
}

/** The one read that an order without a claim costs. Ask before the transaction. */
async function due_bonus(
  customer: Owner,
  order_id: string,
  services: PromoService[],
  made_at: Condition,
  read_order: () => Promise<Earning | undefined>,
): Promise<DueBonus> {
  const failed = (error: unknown) => void log('promo', error, `bonus of ${order_id}:`);
  try {
    const [rows, ...values] = live_claims(customer, services, made_at);
    const claims = await fetch_all<Claim>(`SELECT id, promo_id, service FROM ${rows}`, values);
    const order = claims.length > 0 ? await read_order() : undefined;
    const claim = claims.find(({ service }) => service === order?.service);
    return order && claim && (() => savepoint(() => pay(customer, claim, order), failed));
  } catch (error) {
    return failed(error);
  }
}

/** For a top-up or a gift order. */
export const promo_settle = (customer: Owner, order: Earning): Promise<DueBonus> =>
  due_bonus(customer, order.order_id, [order.service], ['?', order.made_at], async () => order);

const OF_RECHARGES: PromoService[] = ['mobile', 'dth', 'googleplay', 'bills'];

/** Holds in a change of the order's row where `promo_after_recharge` would find nothing, and so saves its read. */
export function no_recharge_claim(seller: Owner): Condition {
  const [rows, ...values] = live_claims(seller, OF_RECHARGES, ['recharges.time']);
  return [`NOT EXISTS(SELECT 1 FROM ${rows})`, ...values];
}

/** In SQL, when a recharge was sold: the column `time` moves when it is sent again. */
const SOLD_AT = "LEAST(time, COALESCE(STR_TO_DATE(date_time, '%d-%b-%Y %h:%i:%s %p'), time))";
const MADE_AT = `(SELECT ${SOLD_AT} FROM recharges WHERE order_id = ?)`;

/** For a recharge or a bill, whose row tells its service. */
export const promo_after_recharge = (seller: Owner, order_id: string): Promise<DueBonus> =>
  due_bonus(seller, order_id, OF_RECHARGES, [MADE_AT, order_id], async () => {
    const row = await fetch_one<Earning>(
      `SELECT order_id, ${SERVICE_OF_RECHARGE} AS service, amount, '' AS method, operator_id AS operator,
         ${SOLD_AT} AS made_at FROM recharges WHERE order_id = ?`,
      [order_id],
    );
    return row && { ...row, amount: paise(row.amount) };
  });

/** The code's row is locked first, so that its budgets hold; then the customer, whose claim cannot change after that. */
async function pay(owner: Owner, claim: Claim, order: Earning): Promise<void> {
  const code = await fetch_one<PromoCode>('SELECT * FROM promo_codes WHERE id = ? FOR UPDATE', [
    claim.promo_id,
  ]);
  if (!code?.active) return;
  await lock_user(owner);
  const promised = await fetch_value(
    `SELECT bonus FROM promo_claims WHERE id = ? AND created_at <= ? AND ${live_at('?')}`,
    [claim.id, order.made_at, order.made_at],
  );
  const customer = await account_by_id(owner.id);
  if (!promised || !customer) return;
  const at = Date.now();
  const earned = await promo_verdict(code, customer, order, at);
  const bonus = Math.min(earned.bonus, paise(promised)) as Paise;
  if (bonus <= 0) return;
  const taken = "UPDATE promo_claims SET state = 'used', live = NULL WHERE id = ? AND live = 1";
  if (!(await changes_row(taken, [claim.id]))) return;

  const { service, method, operator, order_id, amount } = order;
  await insert(
    ...insertion('promo_uses', {
      claim_id: claim.id,
      promo_id: code.id,
      code: code.code,
      user_id: customer.id,
      username: customer.username,
      usertype: customer.usertype,
      ...{ service, method, operator, order_id },
      amount: rupees(amount),
      bonus: rupees(bonus),
      created_at: now(at),
    }),
  );
  // Under the order's id it would count as the order's own money, and shorten a refund.
  const credit = { amount: bonus, mode: 'PROMO', reference: `PROMO${claim.id}`, order_id: '' };
  if (!(await credit_once(customer, { ...credit, remark: remark_of(code, order) })))
    throw new Error(`The ledger already holds ${credit.reference}`);
}

const remark_of = ({ code }: PromoCode, { service, amount, order_id }: Earning) =>
  `Promo bonus ${code}, ${PROMO_SERVICES[service]} of Rs.${short_rupees(amount)}, Order ${order_id}`;
