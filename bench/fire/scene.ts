// What a road has at hand: the people, both services and the outside world.

import { setTimeout as sleep } from 'node:timers/promises';
import type { OrderState } from '../../service/money/order-kind.ts';
import type { Envelope } from '../../test/world.ts';
import { PIN } from '../crowd.ts';
import type { People, Person } from './people.ts';
import type { Stage } from './stage.ts';

/** A refusal ends a customer's turn like a lost line does. */
export class Refused extends Error {}

export type Scene = ReturnType<typeof make_scene>;

export function make_scene({ services, outside, simulators, demo }: Stage, people: People) {
  let calls = 0;
  /** The services take turns, so that what is sent twice at once meets both. */
  async function post(address: string, body: object | string, headers = {}): Promise<Envelope> {
    const response = await fetch(`${services[++calls % 2]!.url}/portal_api/${address}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', ...headers },
      body: typeof body === 'string' ? body : JSON.stringify(body),
      signal: AbortSignal.timeout(150_000),
    });
    return { ...((await response.json()) as Envelope), http: response.status };
  }

  const call = (who: Person, module: string, action: string, fields: object = {}) =>
    post(`${module}.php`, { action, t_pin: PIN, ...fields }, { authorization: `Bearer ${who.app_token}` });

  /** The results, or `Refused`. */
  async function ask(...question: Parameters<typeof call>) {
    const { status, results, message } = await call(...question);
    if (!status) throw new Refused(message);
    return results;
  }

  /** What customers were told of their orders. It must be true in the end. */
  const told = new Map<string, OrderState>();

  return {
    people,
    outside,
    demo,
    told,
    post,
    call,
    ask,
    control: (path: string, fields: Record<string, unknown>): Promise<Envelope['results']> =>
      simulators.control(path, fields),
    look: async <T>(path: string) => (await (await fetch(simulators.url + path)).json()) as T,
    office: (action: string, fields: object = {}) => ask(people.admin, 'admin', action, fields),

    /** Gives the results of whichever tap made an order, also a failed one. */
    async buy(taps: number, ...question: Parameters<typeof call>) {
      const answers = await at_once(taps, () => call(...question));
      const orders = answers.map(({ results }) => results).filter((results) => results?.order_id);
      for (const { order_id, state = 'pending' } of orders)
        if (state === 'success' || state === 'failed' || !told.has(order_id)) told.set(order_id, state);
      if (orders.length === 0) throw new Refused(answers[0]!.message);
      return orders[0];
    },
  };
}

/** The answers that came; it fails only when none did. */
export async function at_once<T>(times: number, work: (which: number) => Promise<T>): Promise<T[]> {
  const tries = Array.from({ length: times }, (_, which) => work(which));
  const ends = await Promise.allSettled(tries);
  await Promise.any(tries).catch(({ errors }: AggregateError) => Promise.reject(errors[0]));
  return ends.flatMap((end) => (end.status === 'fulfilled' ? [end.value] : []));
}

/** As another company's program does: again and again, until somebody answers who is not in trouble himself. */
export async function insist(send: () => Promise<Envelope>): Promise<Envelope> {
  for (let tries = 0; tries < 1000; tries++) {
    const answer = await send().catch(() => undefined);
    if (answer && answer.http < 500 && answer.http !== 429) return answer;
    await sleep(300);
  }
  throw new Error('Nobody ever answered');
}
