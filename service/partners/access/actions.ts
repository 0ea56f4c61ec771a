// What a partner does for himself in the app.

import { type ApiInfo, may_use_api, ONLY_FOR_PARTNERS } from '../../../contract/partners.ts';
import { execute, exists } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException, found, out } from '../../frame/answer.ts';
import type { Actions, Handler } from '../../frame/endpoint.ts';
import { param, param_int, raw_param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { verify_pin } from '../../frame/pin.ts';
import { api_public_base, app_url } from '../../frame/site.ts';
import { add_ip, allowed_ips, asked_callback, CALLBACKS, remove_ip } from './addresses.ts';
import { make_keys } from './keys.ts';

/**
 * Wraps an action so that the permission check comes before any PIN check, count or write inside
 * it. An action left unwrapped would be open to every member who reaches this table.
 */
const need_api_partner =
  (action: Handler<[partner: Account]>): Handler<[member: Account]> =>
  (member) => {
    if (!may_use_api(member)) throw new ApiException(ONLY_FOR_PARTNERS, 'FORBIDDEN', 403);
    return action(member);
  };

export const api_access_actions: Actions<[member: Account]> = {
  api_info: need_api_partner(async (partner) =>
    found({
      has_key: await exists("loginusers WHERE id = ? AND api_key <> ''", [partner.id]),
      callback: String(partner.callback ?? ''),
      nsdl_callback_url: String(partner.nsdl_callback_url ?? ''),
      ips: await allowed_ips(partner),
      docs_url: `${app_url()}/#/user/api-docs`,
      endpoint: `${api_public_base()}/partner.php`,
    } satisfies ApiInfo),
  ),

  api_generate: need_api_partner(async (partner) => {
    // Nothing looks at the result, so a wrong PIN has to throw to stop the action. Because this
    // comes before the throttle, a mistyped PIN uses up none of the five new keys allowed in 3600
    // seconds.
    await verify_pin(partner, raw_param('t_pin'));
    await throttle(`apigen:${partner.id}`, 5, 3600);
    // The answer below is the one place where the partner sees both in plain text, since the table
    // gets only a digest and a sealed secret.
    const keys = await make_keys(partner);
    return out(true, 'New API key generated. The old key stops working now.', keys);
  }),

  api_callback: need_api_partner(async ({ id }) => {
    // The column name goes into the SQL text itself, which works because it comes from the
    // constant list and not from the request.
    for (const column of CALLBACKS) {
      const address = asked_callback(column);
      // An empty or absent address leaves the stored one alone, so a partner can replace a
      // callback here but not clear it.
      if (address) await execute(`UPDATE loginusers SET ${column} = ? WHERE id = ?`, [address, id]);
    }
    return out(true, 'Callback URL updated');
  }),

  ip_add: need_api_partner(async (partner) => {
    await add_ip(partner, param('ip'));
    return out(true, 'IP address added', await allowed_ips(partner));
  }),

  ip_remove: need_api_partner(async (partner) => {
    // An id that is not on his list deletes nothing, and he still gets his current list back.
    await remove_ip(partner, param_int('id'));
    return out(true, 'IP address removed', await allowed_ips(partner));
  }),
};
