import { useRef, useState } from 'react';
import { useAnswer } from '../../kit/useAnswer.ts';
import { fetchMobilePlans, fetchROffers, type PlanOfferGroup } from '../plans/offerFetch.ts';

const NONE: PlanOfferGroup[] = [];

/** A number's own offers and its operator's plans. Both come together, so that the screen changes once. */
export function useMobilePlans(number: string, operator: string, circleCode: string) {
  const [refreshes, setRefreshes] = useState(0);
  const forced = useRef(false);
  const question = operator && `${number} ${operator} ${circleCode} ${refreshes}`;
  const { data, busy } = useAnswer(question, async () => {
    const anew = forced.current;
    forced.current = false;
    const [offers, plans] = await Promise.all([
      fetchROffers(number, operator).catch(() => NONE),
      fetchMobilePlans(operator, anew, circleCode).catch(() => NONE),
    ]);
    return { offers, plans };
  });
  return {
    load: question,
    offers: data?.offers ?? NONE,
    plans: data?.plans ?? NONE,
    loading: busy,
    refresh() {
      forced.current = true;
      setRefreshes((count) => count + 1);
    },
  };
}
