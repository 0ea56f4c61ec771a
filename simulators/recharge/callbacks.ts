import type { Reply, World } from '../world.ts';
import { write_callback } from './languages.ts';
import { ORDER_MESSAGES, type Order, type RechargeProviders } from './orders.ts';

/** Where a provider reports the end of an order, and how many seconds after the order. */
interface Habit {
  address: string;
  after: number;
}

const USUAL_DELAY = 5;

/** The providers' way back: they tell the service what became of a pending order. */
export class Callbacks {
  readonly #world: World;
  readonly #habits = new Map<string, Habit>();
  readonly #providers: RechargeProviders;

  constructor(world: World, providers: RechargeProviders) {
    this.#world = world;
    this.#providers = providers;
  }

  habit(provider: string): Habit {
    return this.#habits.get(provider) ?? { address: '', after: USUAL_DELAY };
  }

  set_habit(provider: string, change: Partial<Habit>) {
    this.#habits.set(provider, { ...this.habit(provider), ...change });
  }

  /** Reports a pending order after the provider's usual delay, if it knows where. */
  plan(order: Order, times: number) {
    const { address, after } = this.habit(order.provider);
    if (!address) return;
    this.#world.later(after, async () => {
      this.#providers.end(order);
      for (let i = 0; i < times; i += 1) await this.send(order);
    });
  }

  /** One report, now; gives the service's answer. */
  async send(order: Order): Promise<Reply> {
    const { provider, order: order_id, state: status, opid } = order;
    const { address } = this.habit(provider);
    const fields = { status, order_id, opid, message: ORDER_MESSAGES[status] };
    const answer = address
      ? await this.#world.report(address, write_callback(provider, fields))
      : { status: 0, body: 'no callback address' };
    order.callback = `${answer.status || 'failed'}: ${said(answer.body)}`;
    return answer;
  }
}

/** The sentence in an answer of the service, or its start when it has none. */
function said(body: string): string {
  try {
    return String(JSON.parse(body).message);
  } catch {
    return body.slice(0, 200);
  }
}
