// What the companies behind PAN services and UTI tokens say of an order. Their word decides; a sentence never does.

import { may_be_about_us } from '../frame/company-words.ts';
import { cut } from '../frame/text.ts';
import type { OrderState } from '../money/order-kind.ts';

const WORDS: Record<OrderState, readonly string[]> = {
  success: ['success', 'true', 'approved', 'completed'],
  pending: ['pending', 'process', 'processing'],
  failed: ['failed', 'failure', 'false', 'refund', 'rejected', 'cancelled', 'declined'],
};

/** What a word for an order means; nothing for one that we do not know. */
export const state_said = (word: string): OrderState | undefined =>
  (['success', 'pending', 'failed'] as const).find((state) =>
    WORDS[state].includes(word.trim().toLowerCase()),
  );

/** What a company calls an order; "0" is its word for none. */
export const number_said = (text: string): string => (text.trim() === '0' ? '' : cut(text, 255));

type Said = {
  /** 0 when there was no answer, or none that could be read. */
  http: number;
  word: string;
  reason: string;
};

/** How an order stands after the first answer to it; nothing while the company may have taken it or not. */
export function first_state({
  http,
  word,
  reason,
  number,
}: Said & { number: string }): OrderState | undefined {
  const state = state_said(word);
  if (http === 0 || state) return state;
  if (number) return 'pending';
  return http < 500 && (word || reason) ? 'failed' : undefined;
}

/**
 * How an order that waits stands after a later answer. One that does not name it may be about our question, but is also all
 * that they can say of an order which never reached them. `unheard`: nobody there has ever answered it, and it is no longer
 * on its way.
 */
export function later_state(
  { http, word, reason, names_it }: Said & { names_it: boolean },
  unheard = false,
): OrderState {
  const state = http === 0 ? undefined : state_said(word);
  if (state === 'success' && names_it) return state;
  const is_about_it = (names_it || unheard) && !may_be_about_us(reason, http);
  return state === 'failed' && is_about_it ? state : 'pending';
}
