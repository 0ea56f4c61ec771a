// Callers who try at once, or again and again.

import { setTimeout as sleep } from 'node:timers/promises';

/** A refusal ends a customer's turn like a lost line does. */
export class Refused extends Error {}

/** The answers that came; it fails only when none did. */
export async function at_once<T>(times: number, work: (which: number) => Promise<T>): Promise<T[]> {
  const tries = Array.from({ length: times }, (_, which) => work(which));
  const ends = await Promise.allSettled(tries);
  await Promise.any(tries).catch(({ errors }: AggregateError) => Promise.reject(errors[0]));
  return ends.flatMap((end) => (end.status === 'fulfilled' ? [end.value] : []));
}

/** As another company's program does: again and again, until somebody answers who is not in trouble himself. */
export async function insist<Answer extends { http: number }>(send: () => Promise<Answer>): Promise<Answer> {
  for (let tries = 0; tries < 1000; tries++) {
    const answer = await send().catch(() => undefined);
    if (answer && answer.http > 0 && answer.http < 500 && answer.http !== 429) return answer;
    await sleep(300);
  }
  throw new Error('Nobody ever answered');
}
