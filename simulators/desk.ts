import type { Company } from './company.ts';
import { is_outcome, PLAIN_OUTCOMES } from './outcomes.ts';
import { type Answer, done, type Fields, json, refuse } from './visit.ts';
import type { World } from './world.ts';

/** What a person or a program at the desk can look at and change. */
export interface Desk {
  world: World;
  companies: Company[];
}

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

/** Every company, and every single call of one, whose next answer can be chosen. */
export const choosable = ({ companies }: Desk) =>
  companies
    .flatMap(({ name, label, outcomes = PLAIN_OUTCOMES, calls = {} }) => [
      { name, label, outcomes },
      ...Object.entries(calls).map(([call, words]) => ({
        name: `${name}/${call}`,
        label: `${label}, ${words}`,
        outcomes,
      })),
    ])
    .filter(({ outcomes }) => outcomes.length > 0);

function choose_next(desk: Desk, { provider, outcome = '', times = '1' }: Fields) {
  const company = choosable(desk).find(({ name }) => name === provider);
  if (!company) return refuse('Unknown provider');
  if (outcome !== '' && !is_outcome(outcome)) return refuse('Unknown outcome');
  if (outcome !== '' && !company.outcomes.includes(outcome))
    return refuse(`${company.label} cannot answer like that`);
  desk.world.choose(company.name, outcome || undefined, Number(times) || 1);
  return done();
}

function forget({ world, companies }: Desk) {
  world.forget();
  for (const company of companies) company.forget?.();
  return done();
}

/** The addresses for programs; the page's forms use the same. */
export async function serve_desk(desk: Desk, request: string, fields: Fields): Promise<Answer | undefined> {
  switch (request) {
    case 'GET /messages':
      return json(find_messages(desk, fields.to).map(({ to, text, at }) => ({ to, text, at })));
    case 'GET /calls':
      return json(find_calls(desk, fields.about));
    case 'POST /next':
      return choose_next(desk, fields);
    case 'POST /forget':
      return forget(desk);
  }
  const controls = desk.companies
    .flatMap(({ controls = {} }) => Object.entries(controls))
    .filter(([known]) => known === request);
  for (const [, control] of controls) {
    const answer = await control(fields);
    if (answer) return answer;
  }
  return controls.length > 0 ? refuse('No company knows this', 404) : undefined;
}
