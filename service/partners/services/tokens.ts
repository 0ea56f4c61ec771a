/*
 * Sells coupons to partners, lists their orders and agents, and resets an agent's password. What
 * an agent id may be used for hangs on partner_vles: the purchase and the reset look the id up
 * there through name_of_his_agent before anything reaches the provider, and the agent list is the
 * same map written out. In a purchase, check builds the wish with the name and the rate, and sell
 * buys exactly that wish. TOKENS words the orders that are looked up later.
 */
import { money, rupees } from '../../../contract/money.ts';
import { TOKENS_AT_ONCE } from '../../../contract/uti.ts';
import { begin_report } from '../../database/reports.ts';
import { fetch_all } from '../../database/sql.ts';
import { type Account, account_by_id, available_balance } from '../../frame/account.ts';
import { is_day, today } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { param, param_float } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { require_service } from '../../frame/switches.ts';
import { pass_reset } from '../../uti/psa/provider.ts';
import { COUPONS, type Coupons, told_remark } from '../../uti/tokens/orders.ts';
import { coupon_check } from '../../uti/tokens/outcome.ts';
import { panmitra_key } from '../../uti/tokens/panmitra.ts';
import { allowed_vles, buy_coupons, coupon_rate, require_coupon_rate } from '../../uti/tokens/purchase.ts';
import { place_order } from '../orders/place.ts';
import type { Service } from '../orders/service.ts';
import { partner_word, type Reply, reply, successfully } from '../reply.ts';

/**
 * Shared by sell and tell, so a pending order reads the same at the purchase and at a later
 * look-up.
 */
const WAIT = 'Token generation in progress';

export const TOKENS: Service<Coupons> = {
  name: 'coupon',
  kind: COUPONS,
  prefix: '',
  recheck: { is_due: ({ ref_id }) => Boolean(ref_id), ask: coupon_check },
  // A pending order is told with the fixed words and not with its stored remark.
  tell: ({ remark, vle_id, vle_name, qty, rate, amount }, word, orderid) =>
    reply(word, word === 'Pending' ? WAIT : told_remark(remark), {
      orderid,
      vle_id,
      vle_name,
      qty: Number(qty),
      rate: money(rate),
      amount: money(amount),
    }),
};

/** The PSA ids that he may act for, with their names: his own, his team's, and those that he made here. */
async function partner_vles(partner: Account): Promise<Map<string, string>> {
  // Trimmed, because name_of_his_agent looks ids up by exact match: a stored "AB1 " would not be
  // found as "AB1".
  const of_app = (await allowed_vles(partner)).map(
    (vle) => [vle.psanew_vle_id.trim(), vle.owner_name] as const,
  );
  const made = await fetch_all<{ psa_id: string; name: string }>(
    "SELECT psa_id, name FROM partner_psa WHERE user_id = ? AND status = 'success' AND psa_id <> '' ORDER BY id",
    [partner.id],
  );
  // A later entry replaces an earlier one with the same id, so the name in partner_psa wins over
  // the app's, and among rows of partner_psa the newest wins.
  return new Map([...of_app, ...made.map(({ psa_id, name }) => [psa_id, name] as const)]);
}

async function name_of_his_agent(partner: Account, vle_id: string): Promise<string> {
  const name = (await partner_vles(partner)).get(vle_id);
  // Compared with undefined, so that an agent whose stored name is empty still counts as his.
  if (name === undefined)
    throw new ApiException('This PSA ID does not belong to you or your team.', 'NOT_FOUND');
  return name;
}

export function partner_coupon_buy(partner: Account): Promise<Reply> {
  const [vle_id, qty] = [param('vle_id'), param_float('qty')];
  const { least, most } = TOKENS_AT_ONCE;
  return place_order(partner, TOKENS, {
    defined_by: [vle_id, qty],
    switch: 'tokens',
    async check() {
      // Number.isInteger refuses NaN as well as a fraction such as 2.5; both bounds are themselves
      // allowed.
      if (!vle_id || !Number.isInteger(qty) || qty < least || qty > most)
        throw bad_input(`vle_id and qty (${least} to ${most}) are required.`);
      const vle_name = await name_of_his_agent(partner, vle_id);
      const rate = await require_coupon_rate(partner);
      // The key is not used here. If this call fails, check fails with it, and sell, which needs
      // the wish from check, has nothing to buy.
      await panmitra_key();
      return { vle_id, vle_name, qty, rate };
    },
    async sell({ order_id: txid, partner_order: orderid }, wish) {
      const { state, message, amount, balance } = await buy_coupons(partner, wish, { order_id: txid });
      // After a failure the account is read again, so that the balance told is the present one. In
      // the other states, or if no account is found, the balance from buy_coupons is used.
      const refunded = state === 'failed' && (await account_by_id(partner.id));
      const words = {
        success: 'Coupon Purchased',
        pending: WAIT,
        failed: `Purchase Failed: ${company_reason(message)}`,
      };
      // The order of the fields matters: rate comes after the spread and replaces the wish's raw
      // rate with rupees.
      return reply(partner_word(state), words[state], {
        orderid,
        txid,
        ...wish,
        rate: rupees(wish.rate),
        amount: rupees(amount),
        balance: rupees(refunded ? available_balance(refunded) : balance),
      });
    },
  });
}

/** Also the orders that he made in the app, under our id. */
export async function partner_coupon_history({ id, username }: Account): Promise<Reply> {
  // A missing or malformed date is replaced, not refused: without from_date the list begins 30
  // days back, and without to_date it ends today.
  const day = (key: string, days_back: number) =>
    is_day(param(key)) ? param(key) : today(Date.now() - days_back * 86_400_000);
  begin_report();
  // The first id belongs to the subquery, the username to couponreq. Both days count in full, from
  // 00:00:00 to 23:59:59. If more than 200 orders fall between them, the oldest are left out.
  const rows = await fetch_all(
    `SELECT date_time, vle_id, vle_name, qty, rate, amount, remark, status, order_id, (
       SELECT partner_order FROM partner_orders r WHERE r.order_id = o.order_id AND service = 'coupon' AND r.user_id = ?
       LIMIT 1) AS his_id
     FROM couponreq o WHERE user = ? AND date_time BETWEEN ? AND ?
     ORDER BY date_time DESC, id DESC LIMIT 200`,
    [id, username, `${day('from_date', 30)} 00:00:00`, `${day('to_date', 0)} 23:59:59`],
  );
  // The partner's own id is told where he gave one, otherwise ours; taking order_id and his_id out
  // of the row keeps them from being sent as fields of their own.
  const orders = rows.map(({ order_id, his_id, remark, ...row }) => ({
    ...row,
    remark: told_remark(String(remark ?? '')),
    orderid: his_id ?? order_id,
  }));
  return successfully({ count: orders.length, orders });
}

export async function partner_psa_list(partner: Account): Promise<Reply> {
  require_service('tokens');
  return successfully({
    rate: rupees(await coupon_rate(partner)),
    min_qty: TOKENS_AT_ONCE.least,
    agents: [...(await partner_vles(partner))].map(([vle_id, name]) => ({ vle_id, name })),
  });
}

export async function partner_psa_password_reset(partner: Account): Promise<Reply> {
  require_service('tokens');
  await throttle(`ppsareset:${partner.id}`, 10, 3600);
  const vle_id = param('vle_id');
  // The name is not needed, only the refusal: an id that is not his stops here, before the
  // provider is asked to reset anything.
  await name_of_his_agent(partner, vle_id);
  const { answer, done, message } = await pass_reset(vle_id);
  // Without a JSON answer the outcome is unknown, so an error is raised and no state is told.
  if (!answer.json) throw new ApiException('The provider did not answer. Please try again.', 'GATEWAY_ERROR');
  return reply(partner_word(done), message, { vle_id });
}
