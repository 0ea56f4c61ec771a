import { useState } from 'react';
import { messageOf } from '../../kit/loads.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import { fetchDthOffers, fetchDthPlans, NO_DTH_PLANS, type PlanOfferGroup } from '../plans/offerFetch.ts';

type List = { groups: PlanOfferGroup[]; error: string };

const NONE: List = { groups: [], error: '' };

async function listOf(asked: Promise<PlanOfferGroup[]>, empty: string): Promise<List> {
  try {
    const groups = await asked;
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
    const [plans, offers] = await Promise.all([
      listOf(fetchDthPlans(customer, retries > 0), NO_DTH_PLANS),
      listOf(fetchDthOffers(customer), ''),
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
