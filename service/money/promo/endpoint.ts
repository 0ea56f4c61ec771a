import { maybe_paise, paise } from '../../../contract/money.ts';
import { begin_report } from '../../database/reports.ts';
import { bad_input, found, out } from '../../frame/answer.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { auth_user } from '../../frame/session.ts';
import { promo_apply, promo_clear, promo_offers } from './claims.ts';
import type { PromoOrder } from './rule.ts';

const lower = (key: string) => param(key).toLowerCase();

/** The order that the request describes. */
export function described_order(): PromoOrder {
  const amount = maybe_paise(param('amount'));
  if (!amount || amount < 0 || amount > paise(1_000_000)) throw bad_input('Enter the amount first.');
  return { service: lower('service'), amount, method: lower('method'), operator: lower('operator') };
}

export const promo = endpoint({
  async check() {
    const user = await auth_user({ kyc: false });
    // A busy counter asks some times a minute; who asks more is guessing codes that are not public.
    await throttle(`promo:${user.id}`, 300, 3600);
    // A code may ask how much he has bought in all his years.
    begin_report();
    try {
      const order = { ...described_order(), number: param('number').replace(/[^A-Za-z0-9]/g, '') };
      return out(true, 'Promo code applied', await promo_apply(user, param('code'), order));
    } catch (refusal) {
      // The box shows no code after a refusal, so none may stay behind it.
      await promo_clear(user, lower('service'));
      throw refusal;
    }
  },

  async clear() {
    await promo_clear(await auth_user({ kyc: false }), lower('service'));
    return out(true, 'Removed');
  },

  async offers() {
    const user = await auth_user({ kyc: false });
    begin_report();
    return found(await promo_offers(user, lower('service')));
  },
});
