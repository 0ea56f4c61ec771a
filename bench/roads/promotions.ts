/*
 * Lets a shop claim a code and then place two orders at once that could both earn its bonus. The
 * audit reads each bonus as an order of its own: the customer is the user for WELCOME50 and the
 * order for other codes, so a second bonus for the same customer shows as a double charge.
 */
import { fetch_all } from '../../service/database/sql.ts';
import { at_once } from '../fire/tries.ts';
import type { Order, Roads } from './road.ts';
import { top_up } from './top-ups.ts';

/** A bonus counts as a success where its order has been one: who loses that keeps it. Commissions remember it. */
const BONUSES = `
  SELECT CONCAT(code, ' on ', order_id) AS id, IF(code = 'WELCOME50', username, order_id) AS customer,
    IF(EXISTS(SELECT 1 FROM paymentreq c WHERE c.reference = CONCAT('TXN', u.order_id) AND c.mode = 'COMMISSION')
      OR EXISTS(SELECT 1 FROM paymentreq p WHERE p.orderid = u.order_id AND p.mode = 'ONLINE' AND p.status = 'success'),
      'success', 'failed') AS state
  FROM promo_uses u`;

/** One claim, and two orders at once that could both earn it. */
export const promotions: Roads = (scene) => [
  {
    name: 'promotion',
    async drive(turn) {
      const { shop, mobile, one_in } = turn;
      if (one_in(2)) {
        // The claim is checked for razorpay, so both top-ups must go through that gateway to be
        // able to earn it.
        const order = { service: 'addmoney', amount: 500, method: 'razorpay' };
        await scene.ask(shop, 'promo', 'check', { code: 'WELCOME50', ...order });
        return at_once(2, () => top_up(scene, turn, 'razorpay'));
      }
      const order = { amount: 300, operator: '1' };
      await scene.ask(shop, 'promo', 'check', { code: 'RECHARGE1', service: 'mobile', ...order });
      // The second number differs in its first digit, 8, so that the two recharges are separate
      // orders and not a repeat of one. Both keep the ending that chooses the provider's outcome.
      const numbers = [mobile, `8${mobile.slice(1)}`];
      return at_once(2, (which) =>
        scene.buy(1, shop, 'recharge', 'submit', { ...order, number: numbers[which] }),
      );
    },
    async audit() {
      const orders = await fetch_all<Order>(BONUSES);
      // A bonus whose order has neither a commission nor a successful online payment behind it was
      // paid for nothing.
      const unearned = orders.filter(({ state }) => state === 'failed');
      return { orders, faults: unearned.map(({ id }) => `${id} was paid for an order that is no success`) };
    },
  },
];
