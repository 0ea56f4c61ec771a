import type { Outcome } from './outcomes.ts';

/** A request that an outside company received. */
export interface Call {
  provider: string;
  method: string;
  url: string;
  body: string;
  at: string;
}

/** A text that reached somebody. */
export interface Message {
  to: string;
  text: string;
  at: string;
}

/** A message with the road it took. */
export interface Delivery extends Message {
  via: string;
}

/** A list that keeps only its newest entries. */
export class Recent<T> {
  readonly #limit: number;
  #items: T[] = [];

  constructor(limit: number) {
    this.#limit = limit;
  }

  add(item: T) {
    this.#items.push(item);
    if (this.#items.length >= 2 * this.#limit) this.#items = this.#items.slice(-this.#limit);
  }

  newest_first(): T[] {
    return this.#items.slice(-this.#limit).reverse();
  }

  clear() {
    this.#items = [];
  }
}

/** Everything the outside world remembers. */
export class World {
  readonly calls = new Recent<Call>(2000);
  readonly messages = new Recent<Delivery>(1000);
  readonly #choices = new Map<string, { outcome: Outcome; times: number }>();

  /** Somebody wants the next `times` requests to this company to end in a certain way. */
  choose(company: string, outcome: Outcome | undefined, times = 1) {
    if (outcome && times > 0) this.#choices.set(company, { outcome, times });
    else this.#choices.delete(company);
  }

  take_choice(company: string): Outcome | undefined {
    const choice = this.#choices.get(company);
    if (!choice) return undefined;
    choice.times -= 1;
    if (choice.times === 0) this.#choices.delete(company);
    return choice.outcome;
  }

  choices() {
    return [...this.#choices].map(([company, choice]) => ({ company, ...choice }));
  }

  deliver(to: string, text: string, via: string) {
    this.messages.add({ to, text, via, at: new Date().toISOString() });
  }

  forget() {
    this.calls.clear();
    this.messages.clear();
    this.#choices.clear();
  }
}
