import { useState } from 'react';
import { callApi, callApiCached } from '../../frame/api.ts';
import { messageOf } from '../../kit/loads.ts';
import { normalizePlanOffers, type PlanOfferGroup } from '../plans/offerFetch.ts';
import { useAnswer } from '../useAnswer.ts';

export const PLANS_KEPT_MS = 600_000;

export const NO_PLANS = 'No plans were returned for this operator.';

type List = { groups: PlanOfferGroup[]; error: string };

const NONE: List = { groups: [], error: '' };

async function listOf(answer: Promise<unknown>, name: string, empty: string): Promise<List> {
  try {
    const groups = normalizePlanOffers(await answer, name);
    return { groups, error: groups.length > 0 ? '' : empty };
  } catch (failure) {
    return { groups: [], error: messageOf(failure) };
  }
}

/** The operator's plans and the customer's own offers. After a first "Try again" plans are always asked anew. */
export function useDthPlans(number: string, operator: string) {
  const [retries, setRetries] = useState(0);
  const question = operator && `${number} ${operator} ${retries}`;
  const { data, busy } = useAnswer(question, async () => {
    const customer = { number, operator };
    const kept = retries > 0 ? 0 : PLANS_KEPT_MS;
    const [plans, offers] = await Promise.all([
      listOf(callApiCached('recharge', 'dth_plans', customer, kept), 'Plans', NO_PLANS),
      listOf(callApi('recharge', 'dth_offers', customer), 'Offers', ''),
    ]);
    return { plans, offers };
  });
  const { plans, offers } = data ?? { plans: NONE, offers: NONE };
  return {
    load: question,
    loading: busy,
    plans: plans.groups,
    plansError: plans.error,
    offers: offers.groups,
    offersError: offers.error,
    retry: () => setRetries((count) => count + 1),
  };
}
