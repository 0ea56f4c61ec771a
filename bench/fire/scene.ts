// What a road has at hand: the people, both services and the outside world.

import { setTimeout as sleep } from 'node:timers/promises';
import { rupees } from '../../contract/money.ts';
import type { OrderState } from '../../service/money/order-kind.ts';
import { price_shown } from '../../test/prices.ts';
import type { Envelope } from '../../test/world.ts';
import { PIN } from '../crowd.ts';
import { skipped } from './clocks.ts';
import { open_desks } from './desks.ts';
import type { Market } from './market.ts';
import type { People, Person } from './people.ts';
import type { Stage } from './stage.ts';
import { at_once, Refused } from './tries.ts';

export type Scene = ReturnType<typeof make_scene>;

/** The fields of a sale, with what will leave the wallet where the screen says it. */
type Confirmed = { confirmed_debit?: string };

export function make_scene({ services, outside, simulators, demo }: Stage, people: People, market: Market) {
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

  /** How often a sale was refused because its price had risen since it was shown. */
  const raised = { times: 0 };

  async function call(who: Person, module: string, action: string, fields: object = {}) {
    const answer = await post(
      `${module}.php`,
      { action, t_pin: PIN, ...fields },
      { authorization: `Bearer ${who.app_token}` },
      who.web_url,
    );
    if (answer.code === 'PRICE_CHANGED') raised.times += 1;
    return answer;
  }

  /** The results, or `Refused`. */
  async function ask(...question: Parameters<typeof call>) {
    const { status, results, message } = await call(...question);
    if (!status) throw new Refused(message);
    return results;
  }

  /** What customers were told of their orders. It must be true in the end. */
  const told = new Map<string, OrderState>();
  /** What was typed for orders of which they were told that there are none. */
  const refused = new Set<unknown>();

  /** The most that was shown as the price of an order, by its id, or of a newcomer's service, by his name. */
  const shown = new Map<string, number>();

  /** What a screen sends once its customer has read the price and typed his PIN. */
  async function confirmed(...[who, module, action, fields]: Parameters<typeof call>): Promise<Confirmed> {
    const price = await price_shown((...question) => ask(who, ...question), module, action, { ...fields });
    if (price === undefined) return { ...fields };
    await sleep(150);
    return { ...fields, confirmed_debit: rupees(price) };
  }

  function note_price(of: string, ...screens: Confirmed[]) {
    const prices = screens.map(({ confirmed_debit = Infinity }) => Number(confirmed_debit));
    shown.set(of, Math.max(shown.get(of) ?? 0, ...prices));
  }

  const office = (action: string, fields: object = {}) => call(people.admin, 'admin', action, fields);

  return {
    people,
    market,
    outside,
    demo,
    told,
    refused,
    shown,
    raised,
    confirmed,
    note_price,
    ...open_desks(office, told),
    post,
    call,
    ask,
    control: (path: string, fields: Record<string, unknown>): Promise<Envelope['results']> =>
      simulators.control(path, fields),
    look: async <T>(path: string) => (await (await fetch(simulators.url + path)).json()) as T,
    office: (action: string, fields: object = {}) => ask(people.admin, 'admin', action, fields),

    /** Gives the results of whichever tap made an order, also a failed one. A shop that hears of none tries again. */
    async buy(taps: number, ...[who, module, action, typed]: Parameters<typeof call>) {
      // An answer that gets lost or tells of trouble leaves open whether there is an order.
      let in_doubt = 0;
      const tap = async (fields: object) => {
        in_doubt += 1;
        const { results, message, http } = await call(who, module, action, fields);
        if (http < 500) in_doubt -= 1;
        if (!results?.order_id) throw new Refused(message);
        return results;
      };
      const { hours } = skipped;
      const again = async (trouble: unknown) => {
        await sleep(1000);
        // An hour later the same number may be sold to again: that would be no second try.
        if (skipped.hours > hours) throw trouble;
        return [await tap(await look())];
      };
      const screens: Confirmed[] = [];
      async function look() {
        const screen = await confirmed(who, module, action, typed);
        screens.push(screen);
        return screen;
      }
      const screen = await look();
      const orders = await at_once(taps, () => tap(screen))
        .catch(again)
        .catch((error) => {
          if (in_doubt === 0) for (const value of Object.values(typed ?? {})) refused.add(value);
          throw error;
        });
      for (const { order_id } of orders) note_price(order_id, ...screens);
      for (const { order_id, state = 'pending' } of orders)
        if (state === 'success' || state === 'failed' || !told.has(order_id)) told.set(order_id, state);
      return orders[0];
    },
  };
}
