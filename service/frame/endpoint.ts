import { begin_report } from '../database/reports.ts';
import { type Answer, ApiException, type Page } from './answer.ts';
import { action, action_name } from './input.ts';
import { own } from './json.ts';

/** `Given` is what a module has found out before it looks at the action, such as who is signed in. */
export type Handler<Given extends unknown[] = []> = (
  ...given: Given
) => Answer | Page | Promise<Answer | Page>;

/** The actions of one module, by name. */
export type Actions<Given extends unknown[] = []> = Record<string, Handler<Given>>;

/** With `reports`, whatever an action sums, searches or lists is read as a report until it changes something. */
type Options = { message?: string; http?: number; reports?: boolean };

/** A module that knows the names of its actions. */
export type Endpoint<Given extends unknown[] = []> = Handler<Given> & { actions: string[] };

/**
 * A module endpoint: finds the asked action among its own and runs it, or refuses with these words. A name that no
 * request can ask for stops the start.
 */
export function endpoint<Given extends unknown[] = []>(
  actions: Actions<Given>,
  { message = 'Unknown action', http = 400, reports = false }: Options = {},
): Endpoint<Given> {
  const lost = Object.keys(actions).find((name) => action_name(name) !== name);
  if (lost) throw new Error(`No request finds "${lost}": an action is named in small letters and "_".`);
  const dispatch: Handler<Given> = (...given) => {
    const handler = own(actions, action());
    if (!handler) throw new ApiException(message, 'BAD_ACTION', http);
    if (reports) begin_report();
    return handler(...given);
  };
  return Object.assign(dispatch, { actions: Object.keys(actions) });
}

/** An endpoint behind a gate, which runs before the action is looked at and decides whether it is. */
export const gated = <Given extends unknown[]>(
  dispatch: Endpoint<Given>,
  gate: Handler<[dispatch: Handler<Given>]>,
): Endpoint => Object.assign(() => gate(dispatch), { actions: dispatch.actions });

const called_by_servers = new WeakSet<Handler>();

/** An endpoint without the cross-origin headers, so that no web page can read its answers. */
export function for_servers(handler: Handler): Handler {
  called_by_servers.add(handler);
  return handler;
}

export const is_for_servers = (handler: Handler): boolean => called_by_servers.has(handler);

/** The tables of several rooms as one. A name that comes twice stops the start: one would silently hide the other. */
export function joined<Entry>(tables: Record<string, Record<string, Entry>>): Record<string, Entry> {
  const owners = new Map<string, string>();
  for (const [table, entries] of Object.entries(tables))
    for (const name of Object.keys(entries)) {
      if (owners.has(name)) throw new Error(`"${name}" stands both in ${owners.get(name)} and in ${table}.`);
      owners.set(name, table);
    }
  return Object.assign({}, ...Object.values(tables));
}
