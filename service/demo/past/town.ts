import type { Simulators } from '../../../simulators/main.ts';
import { new_session } from '../../accounts/sign-in/sessions.ts';
import { execute } from '../../database/sql.ts';
import { modules } from '../../endpoints.ts';
import { account_by_username } from '../../frame/account.ts';
import { Page } from '../../frame/answer.ts';
import { as_request, type PortalRequest } from '../../frame/request.ts';
import { switch_site } from '../../frame/site.ts';
import type { DemoAccount } from '../accounts.ts';
import type { DemoFacts } from '../part.ts';
import { white_label_host } from '../sites.ts';
import { customers } from './customers.ts';

// biome-ignore lint/suspicious/noExplicitAny: every action has results of its own, and an errand reads one or two
type Results = any;
type Fields = Record<string, unknown>;

/** Somebody who is signed in. */
export type Member = {
  id: number;
  username: string;
  /** Gives the action's results, and throws a refusal. */
  ask(module: string, action: string, fields?: Fields, files?: PortalRequest['files']): Promise<Results>;
};

export type Town = Awaited<ReturnType<typeof open_town>>;

/** One thing that somebody does. */
export type Errand = (town: Town) => Promise<unknown>;

/** A request that takes the road of every other one, from the endpoint on. Its messages have left when it ends. */
export const request_to = (module: string, of: Partial<PortalRequest>): Promise<Results> =>
  as_request(
    async () => {
      await switch_site();
      const answer = await modules[module]!();
      return answer instanceof Page ? answer.body : answer.results;
    },
    { module, headers: { host: 'localhost' }, ...of },
  );

/** The members, their customers and the outside world. */
export async function open_town(facts: DemoFacts, simulators: Pick<Simulators, 'control'>) {
  const members = new Map<string, Member>();
  /** Each with the session that he had. */
  const signed_in_here: Array<[id: number, session: string | null]> = [];

  /** Later errands find him under `name`. */
  async function sign_in({ username, t_pin }: Pick<DemoAccount, 'username' | 't_pin'>, name = username) {
    const { id, usertype, web_url, app_token } = (await account_by_username(username))!;
    const token = await new_session({ id });
    signed_in_here.push([id, app_token]);
    const host = usertype === 'wluser' ? white_label_host('localhost') : String(web_url);
    const headers = { host, authorization: `Bearer ${token}` };
    const ask: Member['ask'] = (module, action, fields, files = {}) =>
      request_to(module, { headers, fields: { action, t_pin, ...fields }, files }).catch((cause: Error) => {
        throw new Error(`${username}, ${module} ${action}: ${cause.message}`, { cause });
      });
    members.set(name, { id, username, ask });
  }

  for (const account of facts.accounts) await sign_in(account);
  const member = (name: string): Member => members.get(name)!;
  return {
    facts,
    member,
    sign_in,
    customer: customers(),
    office: (action: string, fields?: Fields) => member('ADMIN').ask('admin', action, fields),
    control: simulators.control as (path: string, fields?: Fields) => Promise<Results>,
    async sign_out() {
      for (const [id, session] of signed_in_here)
        await execute('UPDATE loginusers SET app_token = ? WHERE id = ?', [session, id]);
    },
  };
}
