import { setMaxListeners } from 'node:events';
import { setTimeout as sleep } from 'node:timers/promises';
import { Memory } from './memory.ts';
import type { Outcome } from './outcomes.ts';
import type { Fields } from './visit.ts';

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

/** A company's call to the service: a GET, or a POST when it has a body. JSON that is signed is given as text. */
export interface Report {
  query?: Fields;
  form?: Fields;
  json?: object | string;
  headers?: Record<string, string>;
}

/** What the service said to it; the status is 0 when it said nothing. */
export interface Reply {
  status: number;
  body: string;
}

interface Surroundings {
  url: string;
  service: string;
  folder: string | undefined;
  devices: boolean;
}

/** What all companies share: where they are, what they saw, and their way back to the service. */
export class World {
  /** The simulators' own address, for links to their pages. */
  readonly url: string;
  readonly service: string;
  /** Whether devices may take their fixed ports on this computer. */
  readonly devices: boolean;
  readonly calls = new Recent<Call>(2000);
  readonly messages = new Recent<Delivery>(1000);
  readonly #choices = new Map<string, { outcome: Outcome; times: number }>();
  readonly #memory: Memory;
  readonly #stopped = new AbortController();

  constructor({ url, service, folder, devices }: Surroundings) {
    this.url = url;
    this.service = service;
    this.devices = devices;
    this.#memory = new Memory(folder, { simulators: url, service });
    setMaxListeners(0, this.#stopped.signal);
  }

  /** Plain data that outlives a restart. Change the object as you like: it is saved by itself. */
  kept<T extends object>(name: string, fresh: () => T): T {
    return this.#memory.kept(name, fresh);
  }

  /** Calls the service at a path of its own or a whole address. Never throws. */
  async report(address: string, { query = {}, form, json, headers }: Report = {}): Promise<Reply> {
    try {
      const url = new URL(address, this.service || undefined);
      for (const [name, value] of Object.entries(query)) url.searchParams.set(name, value);
      const body = form ? new URLSearchParams(form) : typeof json === 'object' ? JSON.stringify(json) : json;
      const response = await fetch(url, {
        method: body === undefined ? 'GET' : 'POST',
        headers: { ...(json !== undefined && { 'content-type': 'application/json' }), ...headers },
        body,
        redirect: 'manual',
        signal: AbortSignal.any([this.#stopped.signal, AbortSignal.timeout(60_000)]),
      });
      return { status: response.status, body: await response.text() };
    } catch (error) {
      return { status: 0, body: error instanceof Error ? error.message : String(error) };
    }
  }

  /** Waits; when the world stops meanwhile, for ever. */
  pause(seconds: number): Promise<void> {
    return sleep(seconds * 1000, undefined, { signal: this.#stopped.signal }).catch(
      () => new Promise(() => {}),
    );
  }

  later(seconds: number, work: () => unknown): void {
    this.pause(seconds)
      .then(work)
      .catch((error) => console.error('[simulators]', error));
  }

  stop() {
    this.#stopped.abort();
    this.#memory.close();
  }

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
