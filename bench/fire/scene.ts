// What a road has at hand: the people, both services and the outside world.

import { setTimeout as sleep } from 'node:timers/promises';
import type { OrderState } from '../../service/money/order-kind.ts';
import type { Envelope } from '../../test/world.ts';
import { PIN } from '../crowd.ts';
import type { People, Person } from './people.ts';
import type { Stage } from './stage.ts';

export type Action = [name: string, fields: object];

/** The end that a desk of the office gives to an order. */
type Decision = {
  to: OrderState;
  action: Action;
  /** Its provider may still prove it wrong. */
  provisional?: boolean;
};

/** A refusal ends a customer's turn like a lost line does. */
export class Refused extends Error {}

export type Scene = ReturnType<typeof make_scene>;

export function make_scene({ services, outside, simulators, demo }: Stage, people: People) {
  let calls = 0;
  /** The services take turns, so that what is sent twice at once meets both. */
  async function post(
    address: string,
    body: object | string,
    headers = {},
    site = 'localhost',
  ): Promise<Envelope> {
    const { port } = new URL(services[++calls % 2]!.url);
    const response = await fetch(`http://${site}:${port}/portal_api/${address}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', ...headers },
      body: typeof body === 'string' ? body : JSON.stringify(body),
      signal: AbortSignal.timeout(150_000),
    });
    return { ...((await response.json()) as Envelope), http: response.status };
  }

  const call = (who: Person, module: string, action: string, fields: object = {}) =>
    post(
      `${module}.php`,
      { action, t_pin: PIN, ...fields },
      { authorization: `Bearer ${who.app_token}` },
      who.web_url,
    );

  /** The results, or `Refused`. */
  async function ask(...question: Parameters<typeof call>) {
    const { status, results, message } = await call(...question);
    if (!status) throw new Refused(message);
    return results;
  }

  /** What customers were told of their orders. It must be true in the end. */
  const told = new Map<string, OrderState>();

  /** The ends that the office has given to orders: one, or more where its desks did not hear who won. */
  const rulings = new Map<string, OrderState[]>();
  const decided: string[] = [];
  const decided_twice: string[] = [];

  /** Two desks of the office act at once. Gives which of them were obeyed, and how many heard of it. */
  async function at_two_desks(actions: Action[]) {
    const answers = await at_once(2, async (desk) => {
      const [name, fields] = actions[desk]!;
      const { status, message, http } = await call(people.admin, 'admin', name, fields);
      if (http >= 500) throw new Refused(message);
      const obeyed = status && !/already/i.test(message);
      if (obeyed) decided.push(name);
      return obeyed ? [desk] : [];
    });
    return { obeyed: answers.flat(), heard: answers.length };
  }

  /** They decide about an order, mostly against each other: at most one may be obeyed. */
  async function decide(order_id: string, decisions: [Decision, Decision]): Promise<void> {
    const before = rulings.get(order_id) ?? [];
    rulings.set(order_id, [...before, ...decisions.map(({ to }) => to)]);
    if (told.has(order_id)) told.set(order_id, 'pending');
    const { obeyed, heard } = await at_two_desks(decisions.map(({ action }) => action));
    if (obeyed.length > 1) decided_twice.push(order_id);
    if (obeyed.length > 0) {
      const { to, provisional } = decisions[obeyed[0]!]!;
      rulings.set(order_id, [to]);
      if (!provisional) told.set(order_id, to);
    } else if (heard === 2) rulings.set(order_id, before);
  }

  return {
    people,
    outside,
    demo,
    told,
    rulings,
    decided,
    decided_twice,
    decide,
    at_two_desks,
    post,
    call,
    ask,
    control: (path: string, fields: Record<string, unknown>): Promise<Envelope['results']> =>
      simulators.control(path, fields),
    look: async <T>(path: string) => (await (await fetch(simulators.url + path)).json()) as T,
    office: (action: string, fields: object = {}) => ask(people.admin, 'admin', action, fields),

    /** Gives the results of whichever tap made an order, also a failed one. A shop that hears of none tries again. */
    async buy(taps: number, ...question: Parameters<typeof call>) {
      const tap = async () => {
        const { results, message } = await call(...question);
        if (!results?.order_id) throw new Refused(message);
        return results;
      };
      const orders = await at_once(taps, tap).catch(async () => {
        await sleep(1000);
        return [await tap()];
      });
      for (const { order_id, state = 'pending' } of orders)
        if (state === 'success' || state === 'failed' || !told.has(order_id)) told.set(order_id, state);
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
export async function insist<Answer extends { http: number }>(send: () => Promise<Answer>): Promise<Answer> {
  for (let tries = 0; tries < 1000; tries++) {
    const answer = await send().catch(() => undefined);
    if (answer && answer.http > 0 && answer.http < 500 && answer.http !== 429) return answer;
    await sleep(300);
  }
  throw new Error('Nobody ever answered');
}
