import { type Answer, ApiException, type Page } from './answer.ts';
import { action } from './input.ts';
import { own } from './json.ts';

export type Handler = () => Answer | Page | Promise<Answer | Page>;

/** The actions of one module, by name. */
export type Actions = Record<string, Handler>;

/** A module endpoint: finds the asked action among its own and runs it, or refuses with these words. */
export function endpoint(
  actions: Actions,
  { message = 'Unknown action', http = 400 }: { message?: string; http?: number } = {},
): Handler {
  return () => {
    const handler = own(actions, action());
    if (!handler) throw new ApiException(message, 'BAD_ACTION', http);
    return handler();
  };
}
