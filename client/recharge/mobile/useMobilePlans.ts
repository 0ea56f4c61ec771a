/*
 * Joins the two lookups for a mobile number under one question text and flattens the answer for
 * the screen. A changed number, operator, circle code or refresh count makes a new question.
 */
import { useRef, useState } from 'react';
import { useAnswer } from '../../kit/useAnswer.ts';
import { listOf, NO_LIST } from '../plans/lists.ts';
import { fetchMobilePlans, fetchROffers, NO_PLANS } from '../plans/offerFetch.ts';

/** A number's own offers and its operator's plans. Both come together, so that the screen changes once. */
export function useMobilePlans(number: string, operator: string, circleCode: string) {
  const [refreshes, setRefreshes] = useState(0);
  // Set by refresh, then read and cleared by the next asking. So only that one asks for plans
  // anew; a later change of operator does not, which a test of the count, as in refreshes > 0,
  // would not achieve.
  const forced = useRef(false);
  const question = operator && `${number} ${operator} ${circleCode} ${refreshes}`;
  const { data, busy } = useAnswer(question, async () => {
    const anew = forced.current;
    forced.current = false;
    const [offers, plans] = await Promise.all([
      listOf(fetchROffers(number, operator), ''),
      listOf(fetchMobilePlans(operator, anew, circleCode), NO_PLANS),
    ]);
    return { offers, plans };
  });
  const { plans, offers } = data ?? { plans: NO_LIST, offers: NO_LIST };
  return {
    load: question,
    offers: offers.groups,
    offersError: offers.error,
    plans: plans.groups,
    plansError: plans.error,
    loading: busy,
    refresh() {
      forced.current = true;
      setRefreshes((count) => count + 1);
    },
  };
}
