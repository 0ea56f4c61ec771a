// The simulated companies on a bad day, and a witness of everything that they are asked.

import { setTimeout as sleep } from 'node:timers/promises';
import { own } from '../../service/frame/json.ts';
import { SIMULATORS } from '../../simulators/companies.ts';
import type { Company, Simulator } from '../../simulators/company.ts';
import type { Answer, Fields, Visit } from '../../simulators/visit.ts';
import type { World } from '../../simulators/world.ts';
import type { Dice } from './dice.ts';

/** Why the service could not learn from an answer what the company did. */
export type Unclear = 'silence' | 'an unknown word';

/** A request that a company acted on, and what it meant to answer. */
export type Seen = { fields: Fields; answer: string; unclear?: Unclear };

/** How an answer gets lost on its way. */
const LOSSES = ['silent', 'cut-off', 'html', 'broken-down', 'timed-out', 'rubbish', 'notice'] as const;

/** What comes in its place with HTTP 200, and says nothing about the order. */
const NOTHINGS = {
  'no word': '',
  'an empty object': '{}',
  'an empty list': '[]',
  'a page': '<html><body><h1>Success</h1>We are back soon.</body></html>',
};

const STATE_WORD = /"(success|approved|pending|processing|failed|failure|rejected)"(?!:)/gi;
const GOOD_WORD = /"(success|approved|pending|processing)"(?!:)/gi;

const other_capitals = (word: string) =>
  word === word.toUpperCase() ? word.toLowerCase() : word.toUpperCase();

/** How else the same may be said. */
const DIALECTS = {
  'odd word': (said: string) => said.replace(GOOD_WORD, '"Unheard"'),
  'numbers as text': (said: string) => said.replace(/:(-?\d+(\.\d+)?)(?=[,}])/g, ':"$1"'),
  'other capitals': (said: string) => said.replace(STATE_WORD, other_capitals),
};

const names = <Name extends string>(list: Record<Name, unknown>) => Object.keys(list) as Name[];

const ASKS = /status|check|by-reference|verify|payments$/i;

/** Said of a question, and of no order, with its HTTP status: beside a plain 200 the word "failed" would be the order's. */
const TURNED_AWAY = {
  'Invalid API key': 200,
  'Too many requests': 429,
  'Technical error, please try again later': 503,
};

/** The same in the form of the answer that was meant. */
function refusing(message: string, meant: string): string {
  const refusal = { status: 'FAILED', success: false, message };
  if (meant.startsWith('<')) return `<answer><status>FAILED</status><message>${message}</message></answer>`;
  return /^[{[]/.test(meant) ? JSON.stringify(refusal) : meant;
}

const MISHAPS = [
  'never arrives',
  'refused',
  'turned away',
  ...LOSSES,
  ...names(NOTHINGS),
  ...names(DIALECTS),
] as const;
const ONE_CALL_IN = 7;

/** Only these may be refused at random, in the company's own words: of an order that would be a lie. */
const BEGINS_SOMETHING = /create|orders$|\/pay$|onboard|update$/;

/** Here a mere notice in place of an answer means that nothing was delivered. */
const NOTICE_REFUSES = /^(panmitra\/.*coupon_req|rechpay\/api\/pancard)$/;

/** The service gives them all the time that they want, so their silence must end with a cut line. */
const AWAITED_FOR_EVER = /^paam\//;

export class Outside {
  /** Off, the companies do only what the numbers of their orders ask for, and keep nobody waiting. */
  has_bad_day = false;
  readonly #seen: Array<Seen & { call: string }> = [];
  readonly #dice: Dice;
  readonly #other_service: string;
  #world: World | undefined;

  constructor(dice: Dice, other_service: string) {
    this.#dice = dice;
    this.#other_service = other_service;
  }

  readonly simulators: Simulator[] = SIMULATORS.map((open) => async (world) => {
    if (!this.#world) this.#report_twice(world);
    this.#world = world;
    return [await open(world)].flat().map((company) => this.#watched(company));
  });

  /** The requests whose "<company>/<path>" matches. */
  seen(call: RegExp): Seen[] {
    return this.#seen.filter((one) => call.test(one.call));
  }

  /** What a company has in its own books. */
  book<T extends object>(name: string): T {
    return this.#world!.kept<T>(name, () => {
      throw new Error(`No company keeps ${name}`);
    });
  }

  /** Every report reaches both services at once. */
  #report_twice(world: World): void {
    const report = world.report.bind(world);
    world.report = async (address, content) => {
      const other = new URL(address, world.service);
      other.port = new URL(this.#other_service).port;
      return (await Promise.all([report(address, content), report(other.href, content)]))[0];
    };
  }

  #watched(company: Company): Company {
    const { answer, name } = company;
    if (!answer) return company;
    return { ...company, answer: (visit) => this.#answer(`${name}/${visit.path}`, visit, answer) };
  }

  async #answer(call: string, visit: Visit, work: NonNullable<Company['answer']>): Promise<Answer> {
    const { one_in, pick, below } = this.#dice;
    const mishap = this.has_bad_day && one_in(ONE_CALL_IN) ? pick(MISHAPS) : undefined;
    if (mishap === 'never arrives') return { body: '', manner: 'cut-off' };

    const refuses =
      (mishap === 'refused' && BEGINS_SOMETHING.test(call)) ||
      (mishap === 'notice' && NOTICE_REFUSES.test(call));
    const choice = refuses ? mishap : undefined;
    const meant = await work({ ...visit, choice });
    if (mishap === 'turned away' && ASKS.test(call)) {
      const why = pick(names(TURNED_AWAY));
      return { ...meant, status: TURNED_AWAY[why], body: refusing(why, String(meant.body)) };
    }
    const body =
      own(NOTHINGS, mishap ?? '') ?? own(DIALECTS, mishap ?? '')?.(String(meant.body)) ?? meant.body;
    const manner = LOSSES.find((way) => way === mishap) ?? meant.manner;
    const is_lost = LOSSES.some((way) => way === manner) || Object.hasOwn(NOTHINGS, mishap ?? '');
    const unclear = is_lost ? 'silence' : mishap === 'odd word' ? 'an unknown word' : undefined;
    this.#seen.push({ call, fields: visit.fields, answer: String(meant.body), unclear });

    // A blow does most harm between the deed and its answer.
    if (this.has_bad_day) await sleep(below(300));
    const ends_silence = manner === 'silent' && (!this.has_bad_day || AWAITED_FOR_EVER.test(call));
    return { ...meant, body, manner: ends_silence ? 'cut-off' : manner };
  }
}
