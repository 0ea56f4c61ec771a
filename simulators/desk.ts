import type { Callbacks } from './callbacks.ts';
import type { Company } from './companies.ts';
import { is_outcome, PLAIN_OUTCOMES } from './outcomes.ts';
import type { OrderState, RechargeProviders } from './recharge-provider.ts';
import { type Answer, json } from './visit.ts';
import type { World } from './world.ts';

/** What a person or a program at the desk can look at and change. */
export interface Desk {
  world: World;
  providers: RechargeProviders;
  callbacks: Callbacks;
  companies: Company[];
}

type Fields = Record<string, string>;

const done = () => json({ done: true });
const refuse = (error: string, status = 400) => json({ error }, status);

/** Mobile numbers are the same with and without their country code. */
const plain_address = (to: string) =>
  /^\+?[\d -]{10,}$/.test(to.trim()) ? to.replace(/\D/g, '').slice(-10) : to.trim().toLowerCase();

/** An address without its percent signs, as far as that is possible. */
export function readable(url: string) {
  try {
    return decodeURIComponent(url.replaceAll('+', ' '));
  } catch {
    return url;
  }
}

export function find_messages({ world }: Desk, to = '') {
  const wanted = plain_address(to);
  return world.messages.newest_first().filter((message) => !to || plain_address(message.to) === wanted);
}

export const find_calls = ({ world }: Desk, about = '') =>
  world.calls
    .newest_first()
    .filter(({ url, body }) =>
      [url, readable(url), body, readable(body)].some((text) => text.includes(about)),
    );

export const find_orders = ({ providers }: Desk, about = '') =>
  providers.shown
    .newest_first()
    .filter(({ order, number }) => order.includes(about) || number.includes(about));

/** Everybody whose next answer can be chosen; the mail server has no web address. */
export const choosable = ({ companies }: Desk): Array<Pick<Company, 'name' | 'label' | 'outcomes'>> => [
  ...companies,
  { name: 'mail', label: 'Mail server', outcomes: PLAIN_OUTCOMES },
];

function choose_next(desk: Desk, { provider, outcome = '', times = '1' }: Fields) {
  const company = choosable(desk).find(({ name }) => name === provider);
  if (!company) return refuse('Unknown provider');
  if (outcome !== '' && !is_outcome(outcome)) return refuse('Unknown outcome');
  if (outcome !== '' && company.outcomes?.includes(outcome) === false) {
    return refuse('Only recharges can end like that');
  }
  desk.world.choose(company.name, outcome || undefined, Number(times) || 1);
  return done();
}

function change_settings({ callbacks, companies }: Desk, { provider = '', callback, after }: Fields) {
  if (!companies.some(({ address }) => address === `/provider/${provider}/recharge`)) {
    return refuse('Unknown provider');
  }
  if (callback !== undefined) callbacks.set_habit(provider, { address: callback.trim() });
  if (after) callbacks.set_habit(provider, { after: Number(after) || 0 });
  return done();
}

const STATES = new Map<string | undefined, OrderState>([
  ['success', 'SUCCESS'],
  ['failed', 'FAILED'],
  ['pending', 'PENDING'],
]);

async function call_back({ providers, callbacks }: Desk, { provider = '', order = '', status }: Fields) {
  const found = providers.find(provider, order);
  if (!found) return refuse('Unknown order', 404);
  found.mute = undefined;
  providers.end(found, STATES.get(status));
  return json(await callbacks.send(found));
}

function forget({ world, providers }: Desk) {
  world.forget();
  providers.shown.clear();
  return done();
}

/** The addresses for programs; the page's forms use the same. */
export async function serve_desk(desk: Desk, request: string, fields: Fields): Promise<Answer | undefined> {
  switch (request) {
    case 'GET /messages':
      return json(find_messages(desk, fields.to).map(({ to, text, at }) => ({ to, text, at })));
    case 'GET /calls':
      return json(find_calls(desk, fields.about));
    case 'GET /orders':
      return json(find_orders(desk, fields.about));
    case 'POST /next':
      return choose_next(desk, fields);
    case 'POST /settings':
      return change_settings(desk, fields);
    case 'POST /callback':
      return call_back(desk, fields);
    case 'POST /forget':
      return forget(desk);
  }
  return undefined;
}
