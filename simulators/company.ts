import type { Outcome } from './outcomes.ts';
import type { Answer, Fields, Visit } from './visit.ts';
import type { World } from './world.ts';

type Soon<T> = T | Promise<T>;

/** Nothing means "not mine": several companies may have the same control, and the next one is asked. */
type Control = (fields: Fields) => Soon<Answer | undefined>;

/** One outside company or device. */
export interface Company {
  /** Its name in `POST /next`, in the list of calls, and under `addresses` in a demo's `local.json`. */
  name: string;
  label: string;
  /** The services that depend on it, where the label does not say. The page lists it under them. */
  serves?: string;
  /** Where it is reached, "/<name>/" when missing. An address that ends in "/" stands for everything below it. */
  address?: string;
  /** Further entries for `addresses`, as paths: `{ checkout: '/razorpay/checkout.js' }`. */
  addresses?: Record<string, string>;
  /** What somebody may choose for its next request; the plain outcomes when missing. */
  outcomes?: readonly Outcome[];
  /** Calls whose outcome can be chosen apart, as "<name>/<call>", with their labels. */
  calls?: Record<string, string>;
  /** Which call a request is; when missing, the last part of its path without an ending such as ".php". */
  call_of?(visit: Visit): string;
  /** Answers the service. A device with a port of its own has none, and takes its choice from the world. */
  answer?(visit: Visit): Soon<Answer>;
  /** Answers a browser, and is asked first: a page or picture is no call and uses up no choice. */
  page?(visit: Visit): Soon<Answer | undefined>;
  /** What people and programs can make it do or tell, by method and path: "POST /pay". */
  controls?: Record<`${'GET' | 'POST'} /${string}`, Control>;
  /** How to ask for each outcome, as rows of a table on the simulators' page. */
  guide?: ReadonlyArray<readonly [ask: string, outcome: string]>;
  /** Its part of the simulators' page, as HTML. `about` is what the reader searches for. */
  panel?(about: string): string;
  /** "Clear all" was pressed. */
  forget?(): void;
  stop?(): Soon<void>;
}

/** Opens a company, or several that share their state. Whatever it remembers lives inside this function. */
export type Simulator = (world: World) => Soon<Company | Company[]>;

export const address_of = ({ name, address }: Company): string => address ?? `/${name}/`;

export const find_company = (companies: Company[], path: string): Company | undefined =>
  companies.find((company) => {
    if (!company.answer && !company.page) return false;
    const address = address_of(company);
    return address.endsWith('/') ? `${path}/`.startsWith(address) : path === address;
  });

export const call_of = (company: Company, visit: Visit): string =>
  company.call_of?.(visit) ?? visit.path.replace(/^.*\/(?=.)|\/$|\.\w+$/g, '');

/** The base addresses that the service takes from its settings. */
export function base_addresses(companies: Company[], url: string): Record<string, string> {
  const paths = companies.flatMap((company) => [
    ...(address_of(company).endsWith('/') && (company.answer || company.page)
      ? [[company.name, address_of(company)]]
      : []),
    ...Object.entries(company.addresses ?? {}),
  ]);
  return Object.fromEntries(paths.map(([name, path]) => [name, url + path]));
}
