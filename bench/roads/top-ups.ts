// Money from all seven gateways, and the recharge that is paid at one.

import { fetch_all } from '../../service/database/sql.ts';
import { outcome, type Payment } from '../../simulators/gateways/till.ts';
import type { Scene } from '../fire/scene.ts';
import { at_once } from '../fire/tries.ts';
import { type Audit, column, type Order, type Roads, type Sale, type Turn } from './road.ts';

/**
 * Where each gateway's payment is opened. The keys matter beyond this table: one is picked at
 * random for a top-up, and the audit builds the name of each payment book from them, as in
 * `payu-payments`.
 */
const METHODS: Record<string, [module: string, action: string]> = {
  razorpay: ['addmoney', 'razorpay_create'],
  upigateway: ['wallet', 'add_money_create'],
  tez: ['addmoney', 'tez_create'],
  pay2new: ['addmoney', 'atm_create'],
  payu: ['addmoney', 'gw_create'],
  phonepe: ['addmoney', 'gw_create'],
  smartupi: ['addmoney', 'gw_create'],
};

/**
 * Opens a payment, may let it fail once, then pays it while the app asks about it. The promotions
 * road calls this too, twice at once for one shop.
 */
export async function top_up({ ask, control }: Scene, turn: Turn, gateway: string) {
  const { shop, mobile, one_in, pick } = turn;
  const opened = await ask(shop, ...METHODS[gateway]!, { gateway, amount: 500, customer_mobile: mobile });
  const { order_id } = opened;
  // Only payu is opened by posting its form. This is awaited, so the form has arrived before
  // anything is paid.
  if (gateway === 'payu')
    await fetch(opened.post_url, { method: 'POST', body: new URLSearchParams(opened.fields) });
  // Two identical questions at once, so that two answers may try to credit the same payment.
  const follow = () => at_once(2, () => ask(shop, 'addmoney', 'order_status', { order_id }));

  // In one turn of eight the payment fails first and the app hears of it. Half of these end there;
  // the others go on to pay the same order, so a failure that is already known can still be
  // followed by money.
  if (one_in(8)) {
    await control('/pay', { order: order_id, result: 'failed' });
    await follow();
    if (one_in(2)) return { order_id };
  }
  // The gateway's report races with the app's questions; without either, only the job is left.
  const paying = control('/pay', {
    order: order_id,
    method: pick(['upi', 'card']),
    report: pick(['0', '1']),
  });
  // In about a third of the turns the app never asks. If the gateway's report is off as well,
  // nothing in this turn tells us of the payment.
  await Promise.all([paying, one_in(3) || follow()]);
  return { order_id };
}

/**
 * Serves both roads. An online payment belongs to the recharge road when an intent names it as its
 * `pay_order`, and to the top-ups otherwise; `of_recharges` chooses the side.
 */
async function audit({ outside, office }: Scene, of_recharges: boolean): Promise<Audit> {
  const intents = new Set(column(await fetch_all('SELECT pay_order FROM recharge_intents'), 'pay_order'));
  const all = await fetch_all<Order>(
    "SELECT orderid AS id, IF(status = 'process', 'pending', status) AS state FROM paymentreq WHERE mode = 'ONLINE'",
  );
  // Our orders and the gateways' payments are divided by the same test, so each payment is
  // compared on the road where its order is.
  const orders = all.filter(({ id }) => intents.has(id) === of_recharges);
  // Only payments whose outcome is paid become sales. Each counts as one, so an order that was
  // paid twice gives two entries.
  const sales = Object.keys(METHODS)
    .flatMap((gateway) => outside.book<Payment[]>(`${gateway}-payments`))
    .filter((payment) => outcome(payment)?.result === 'paid')
    // Activations and withdrawals lie in the same books.
    .filter(({ order }) => !/^(ACT|ATM)/.test(order) && intents.has(order) === of_recharges)
    .map(({ order }): Sale => ({ key: order, state: 'success', times: 1 }));
  const listed = column(await office('wallet_pending', { limit: 2000 }), 'orderid');
  return { orders, sales, listed, money_comes_in: true };
}

/** Their payments add no money, so no code for that may pay on them. */
const EARNED_BY_RECHARGES = `
  SELECT intent_id, u.code FROM recharge_intents i JOIN promo_uses u ON u.order_id = i.pay_order`;

/** Paid ones that still wait, and those for which the shop was told to recharge again although the order stands. */
const WRONG_INTENTS = `
  SELECT intent_id, state FROM recharge_intents i JOIN paymentreq p ON p.orderid = i.pay_order
  WHERE i.state = 'running'
    OR (i.state = 'failed' AND EXISTS(SELECT 1 FROM recharges r WHERE r.number = i.number AND r.status <> 'failed'))`;

export const top_ups: Roads = (scene) => [
  {
    name: 'top-up',
    weight: 3,
    // All gateways have the same chance, as the keys of the table are picked from evenly.
    drive: (turn) => top_up(scene, turn, turn.pick(Object.keys(METHODS))),
    audit: () => audit(scene, false),
  },
  {
    name: 'recharge paid at a gateway',
    async drive({ shop, mobile, pick, one_in }) {
      // A second `begin` sends exactly this wish again, as a customer does who left the payment
      // window and starts anew.
      const wish = { gateway: 'razorpay', operator: '1', number: mobile, amount: 599 };
      const code = { code: 'WELCOME50', service: 'addmoney', amount: 599, method: 'razorpay' };
      // The code is claimed for adding money, with the very amount and gateway of this recharge.
      // It must still earn nothing, and the audit reports it if it does.
      if (one_in(2)) await scene.call(shop, 'promo', 'check', code);
      const begin = () => scene.ask(shop, 'recharge', 'pay_create', wish);
      const first = await begin();
      // In one turn of four the recharge is begun again, and the newer order and intent are the
      // ones followed below.
      const { order_id: order, intent_id } = one_in(4) ? await begin() : first;
      // A customer may also pay in the window that he had left.
      if (one_in(8)) await scene.control('/pay', { order: first.order_id, report: pick(['0', '1']) });
      // The report and two questions about the intent race to start the recharge. In about a third
      // of the turns nobody asks.
      await Promise.all([
        scene.control('/pay', { order, report: pick(['0', '1']) }),
        one_in(3) || at_once(2, () => scene.ask(shop, 'recharge', 'pay_status', { intent_id })),
      ]);
    },
    // Beside the payments themselves, this looks at the intents: none may still be running or have
    // failed while a recharge of its number stands, and none may have earned a code.
    audit: async () => ({
      ...(await audit(scene, true)),
      faults: [
        ...(await fetch_all(WRONG_INTENTS)).map(({ intent_id, state }) => `${intent_id} is left ${state}`),
        ...(await fetch_all(EARNED_BY_RECHARGES)).map(({ intent_id, code }) => `${intent_id} earned ${code}`),
      ],
    }),
  },
];
