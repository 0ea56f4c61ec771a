import { messageOf } from '../../kit/loads.ts';
import type { PlanOfferGroup } from './offerFetch.ts';

/** What came of asking for plans or offers, and why there is none. */
export type List = { groups: PlanOfferGroup[]; error: string };

export const NO_LIST: List = { groups: [], error: '' };

export async function listOf(asked: Promise<PlanOfferGroup[]>, empty: string): Promise<List> {
  try {
    const groups = await asked;
    return { groups, error: groups.length > 0 ? '' : empty };
  } catch (failure) {
    return { groups: [], error: messageOf(failure) };
  }
}
