import assert from 'node:assert/strict';
import { PROMO_DEFAULTS, type PromoForm } from '../client/wallet/promo/form.ts';
import type { World } from './world.ts';

/** What the tests of promotion codes do again and again. */
export function promo_counter(world: World) {
  const { retailer, mainadmin } = world.accounts;
  let made = 0;
  const admin = async (action: string, fields: object = {}) => {
    await world.sql.execute('DELETE FROM api_throttle');
    return world.call('admin', action, { t_pin: mainadmin.t_pin, ...fields }, mainadmin);
  };
  /** 2 % on mobile recharges, as often as one likes, unless the rule says otherwise. */
  const form = (rule: Partial<PromoForm> = {}): PromoForm => ({
    ...PROMO_DEFAULTS,
    ...{ code: `CODE${++made}`, services: ['mobile'], value: '2', per_user: '0' },
    ...rule,
  });
  return {
    admin,
    form,
    async running(rule: Partial<PromoForm> = {}): Promise<PromoForm> {
      const typed = form(rule);
      const { results, message } = await admin('promo_save', typed);
      assert.ok(results, message);
      await admin('promo_toggle', { id: results.id, on: '1' });
      return { ...typed, id: results.id };
    },
    check: ({ code }: { code: string }, order: object = {}, who = retailer) =>
      world.call('promo', 'check', { code, service: 'mobile', amount: 100, operator: '1', ...order }, who),
    /** Each to another number, whose ending asks for the outcome. Gives the order's id. */
    async sell(amount = 100, ending = '10', who = retailer, operator = '1'): Promise<string> {
      const sale = { number: `98${String(++made).padStart(6, '0')}${ending}`, operator, amount };
      const { results, message } = await world.call('recharge', 'submit', { ...sale, t_pin: who.t_pin }, who);
      assert.ok(results, message);
      return results.order_id;
    },
    /** What the ledger holds of a code's bonuses. */
    async paid({ code }: { code: string }): Promise<string[]> {
      const credits = await world.sql.fetch_all<{ amount: string }>(
        `SELECT l.amount FROM promo_claims c JOIN promo_codes p ON p.id = c.promo_id
         JOIN paymentreq l ON l.reference = CONCAT('PROMO', c.id) WHERE p.code = ? ORDER BY l.id`,
        [code],
      );
      return credits.map(({ amount }) => amount);
    },
  };
}
