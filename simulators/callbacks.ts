import { write_callback } from './provider-languages.ts';
import { ORDER_MESSAGES, type Order, type RechargeProviders } from './recharge-provider.ts';

/** Where a provider reports the end of an order, and how many seconds after the order. */
interface Habit {
  address: string;
  after: number;
}

const USUAL_DELAY = 5;

/** The providers' way back: they tell the service what became of a pending order. */
export class Callbacks {
  readonly #service: string;
  readonly #habits = new Map<string, Habit>();
  readonly #providers: RechargeProviders;
  readonly #timers = new Set<NodeJS.Timeout>();
  readonly #stopped = new AbortController();

  constructor(service: string, providers: RechargeProviders) {
    this.#service = service;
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
    const timer = setTimeout(async () => {
      this.#timers.delete(timer);
      this.#providers.end(order);
      for (let i = 0; i < times; i += 1) await this.send(order);
    }, after * 1000);
    this.#timers.add(timer);
  }

  /** One report, now; gives the service's answer. */
  async send(order: Order): Promise<{ status: number; body: string }> {
    const { provider, order: order_id, state: status, opid } = order;
    const answer = { status: 0, body: '' };
    try {
      const path = this.habit(provider).address;
      if (!path) throw new Error('no callback address');
      const address = new URL(path, this.#service || undefined);
      const fields = { status, order_id, opid, message: ORDER_MESSAGES[status] };
      const signal = AbortSignal.any([this.#stopped.signal, AbortSignal.timeout(60_000)]);
      const response = await fetch(write_callback(provider, address, fields), { signal });
      answer.status = response.status;
      answer.body = await response.text();
    } catch (error) {
      answer.body = error instanceof Error ? error.message : String(error);
    }
    order.callback = `${answer.status || 'failed'}: ${said(answer.body)}`;
    return answer;
  }

  stop() {
    for (const timer of this.#timers) clearTimeout(timer);
    this.#stopped.abort();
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
