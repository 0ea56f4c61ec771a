/*
 * Answers a signed-in member's requests for his rates and prices, his commission and his
 * referrals. Each action takes the member from the session and not from the request, hands him to
 * the modules that work out the figures, and wraps the result with `found`.
 */
import type { PlanRates } from '../../../contract/team.ts';
import { found } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { auth_user } from '../../frame/session.ts';
import { gc_user_rates } from '../../gifts/shelf.ts';
import { plan_of } from '../../money/plans.ts';
import { own_rates } from '../members/rates.ts';
import { operator_rates } from './operator-rates.ts';
import { service_prices } from './prices.ts';
import { referrals } from './referrals.ts';

/** What a member earns and pays. These only read. */
export const plan_actions: Actions = {
  async rates() {
    // Rates may be read before KYC is done; the two other actions leave this option out and so
    // keep the check.
    const member = await auth_user({ kyc: false });
    return found({
      plan_name: member.plan_name,
      usertype: member.usertype,
      operators: [...(await operator_rates(await plan_of(member))), ...(await gc_user_rates(member))],
      prices: await service_prices(member),
    } satisfies PlanRates);
  },

  async commission() {
    const member = await auth_user();
    // Whatever is not named here goes out to the member, so a column of `plans` that he should not
    // see belongs in this list.
    const { id, name, remark, user_id, status, ...rates } = await plan_of(member);
    // Without a plan there is no id, and the member gets an empty list.
    return found({ plan_name: member.plan_name, plan: id ? rates : [], coupons: own_rates(member) });
  },

  refer: async () => found(await referrals(await auth_user())),
};
