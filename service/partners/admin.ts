/*
 * Lets the office list the API partners, save their callbacks, edit their listed addresses and
 * replace their keys. A change first settles who is acting, then which partner the request names,
 * and goes through the same helpers as the partner's own actions, so the same limits and patterns
 * hold. The log entry comes last, so a change that throws leaves none. Callback paths and new keys
 * are kept out of the log.
 */
import type { AllowedIp, PartnerRow } from '../../contract/partners.ts';
import { update_of } from '../database/insertion.ts';
import { execute, fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { acting, confirmed, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { ApiException, found, out } from '../frame/answer.ts';
import type { Actions } from '../frame/endpoint.ts';
import { like, param, param_int, search_param, was_sent } from '../frame/input.ts';
import { add_ip, allowed_ips, asked_callback, CALLBACKS, remove_ip } from './access/addresses.ts';
import { make_keys } from './access/keys.ts';

/**
 * Partners beyond the newest 500 matches drop off the list and have to be found by a narrower
 * search.
 */
const MOST_LISTED = 500;

async function named_partner(): Promise<Account> {
  const account = await named_account();
  // Stops the office from giving keys or addresses to an account of another type, and answers as
  // if it did not exist.
  if (account.usertype !== 'apipartner') throw new ApiException('This user is no API partner.', 'NOT_FOUND');
  return account;
}

/** The rest of a callback address may hold a key of the partner's. */
const host_of = (address: string) => URL.parse(address)?.host ?? '';

/** The office looks after the partners' access. None of it is open to staff. */
export const partners_admin: Actions = {
  // The search runs over three columns joined by line breaks, so a term does not match across the
  // end of one and the start of the next. CONCAT_WS skips a NULL column, so a partner without a
  // name is still found by his number.
  async partners() {
    const rows = await fetch_all<Omit<PartnerRow, 'ips'>>(
      `SELECT id, owner_name, username, mobile_no, callback, nsdl_callback_url, api_key <> '' AS has_key
       FROM loginusers WHERE usertype = 'apipartner' AND CONCAT_WS('\\n', username, owner_name, mobile_no) LIKE ?
       ORDER BY id DESC LIMIT ${MOST_LISTED}`,
      [like(search_param('search_input'))],
    );
    // One query fetches the addresses of all partners, which spares a query for each row of the
    // list. Grouping keeps their order, newest first.
    const ips = await fetch_all<AllowedIp & { user_id: number }>(
      'SELECT id, ip, user_id FROM api_ip ORDER BY id DESC',
    );
    const by_partner = Map.groupBy(ips, ({ user_id }) => user_id);
    // SQL gives has_key as a number, and a partner without addresses has no group, so both are
    // brought into the shape the page expects.
    return found(
      rows.map((row) => ({
        ...row,
        has_key: Boolean(row.has_key),
        ips: (by_partner.get(row.id) ?? []).map(({ id, ip }) => ({ id, ip })),
      })),
    );
  },

  async partner_save() {
    // The elements are awaited from left to right, so the acting admin is settled before the
    // partner is looked up.
    const [admin, partner] = [await acting(), await named_partner()];
    // What is not sent stays as it is: the partner may have changed it himself since.
    const sent = CALLBACKS.filter(was_sent).map((column) => [column, asked_callback(column)] as const);
    // By now both addresses have been checked, so one bad address saves neither. An empty one that
    // was sent clears its column, unlike in the partner's own action.
    if (sent.length > 0) await execute(...update_of('loginusers', partner.id, Object.fromEntries(sent)));
    const hosts = sent.map(([column, address]) => [column, host_of(address)]);
    await admin_log(admin, 'partner_save', partner.username, Object.fromEntries(hosts));
    return out(true, 'Saved.');
  },

  async partner_ip_add() {
    const [admin, partner, ip] = [await acting(), await named_partner(), param('ip')];
    await add_ip(partner, ip);
    await admin_log(admin, 'partner_ip_add', partner.username, { ip });
    return out(true, 'IP added.');
  },

  async partner_ip_remove() {
    const [admin, partner] = [await acting(), await named_partner()];
    // The row is looked up before it is deleted because the log needs the address, while the
    // request only carries its id.
    const row = (await allowed_ips(partner)).find(({ id }) => id === param_int('ip_id'));
    // Logs only when a row really went, so of two clicks at once just one is recorded.
    if (row && (await remove_ip(partner, row.id)))
      await admin_log(admin, 'partner_ip_remove', partner.username, { ip: row.ip });
    return out(true, 'IP removed.');
  },

  async partner_keys() {
    // Unlike the other changes this one asks for confirmed(), which refuses a wrong PIN, because
    // new keys cut off the partner's running program.
    const [admin, partner] = [await confirmed(), await named_partner()];
    const keys = await make_keys(partner);
    await admin_log(admin, 'partner_keys', partner.username);
    return out(true, 'New keys created. The old keys stop working now.', keys);
  },
};
