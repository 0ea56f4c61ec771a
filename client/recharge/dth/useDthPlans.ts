/*
 * Turns a customer number and an operator into one question text, and the two answers to it into
 * the flat lists and errors that a screen shows. Until there is data both lists are NO_LIST, so a
 * caller can read the groups without a check.
 */
import { useState } from 'react';
import { useAnswer } from '../../kit/useAnswer.ts';
import { listOf, NO_LIST } from '../plans/lists.ts';
import { fetchDthOffers, fetchDthPlans, NO_DTH_PLANS } from '../plans/offerFetch.ts';

/** The operator's plans and the customer's own offers. After a first "Try again" plans are always asked anew. */
export function useDthPlans(number: string, operator: string) {
  const [retries, setRetries] = useState(0);
  // A retry changes only the last part of the text, as from "123 7 0" to "123 7 1", which makes it
  // a new question for the same customer.
  const question = operator && `${number} ${operator} ${retries}`;
  const { data, busy } = useAnswer(question, async () => {
    const customer = { number, operator };
    const [plans, offers] = await Promise.all([
      listOf(fetchDthPlans(customer, retries > 0), NO_DTH_PLANS),
      listOf(fetchDthOffers(customer), ''),
    ]);
    return { plans, offers };
  });
  const { plans, offers } = data ?? { plans: NO_LIST, offers: NO_LIST };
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
