/*
 * Answers the administrator's questions about the MobiKwik connection: what is set up, whether it
 * works and what the log holds. The actions read the provider's row and configuration through the
 * routing settings, and the log through logged_calls. mk_setup creates the row, and mk_balance
 * makes a real call and returns the log rows which that call left.
 */
import type { MobikwikInfo } from '../../../contract/biller-desk.ts';
import { maybe_paise } from '../../../contract/money.ts';
import type { MobikwikBalance } from '../../../contract/routing-desk.ts';
import { with_lock } from '../../database/locks.ts';
import { exists, fetch_one, fetch_value } from '../../database/sql.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param } from '../../frame/input.ts';
import { is_record, read_json, text_in } from '../../frame/json.ts';
import { mk_call } from '../../routing/mobikwik/client.ts';
import {
  MOBIKWIK,
  mk_base,
  mk_cfg,
  mk_missing,
  mk_row,
  mk_test_host,
  on_test_host,
} from '../../routing/mobikwik/settings.ts';
import { read_public_key } from '../../routing/mobikwik/wire.ts';
import { add_provider } from '../../routing/new-provider.ts';
import { logged_calls, shown_call, without_token } from './calls.ts';

/** The row begins at the test host, switched off and without keys. */
function add_mobikwik(): Promise<number> {
  // Throws the same refusal from two places: add calls it on finding the row, and with_lock
  // receives it as its last argument.
  const there = () => {
    throw new ApiException('The MobiKwik provider exists already.', 'DUPLICATE');
  };
  // The look for an existing row belongs inside the lock. Outside it, two setups at once could
  // both find none and both add one.
  const add = async () => {
    if (await exists('apis WHERE api_name = ?', [MOBIKWIK])) there();
    return add_provider({
      api_name: MOBIKWIK,
      api_type: 'billpay',
      api_url: mk_test_host(),
      api_method: 'POST',
    });
  };
  return with_lock('kavro_add_provider', 5, add, there);
}

/** Enough to see that something was pasted into the wrong box. */
function looks_like(value: string): string {
  // The first kind that fits is named, so the narrow tests come before the one for spaces. A JSON
  // list is no record and falls through to the last line.
  if (/^https?:\/\//.test(value)) return 'a web address';
  if (read_public_key(value)) return 'a public key';
  if (is_record(read_json(value))) return 'JSON';
  return /\s/.test(value) ? 'text with spaces' : 'one word';
}

const BALANCE = 'BALANCE';

export const connection_actions: Actions = {
  async mk_info() {
    const [row, missing] = [await mk_row(), await mk_missing()];
    const provider_id = row?.api_id ?? null;
    // Without a provider row the id is null, and a comparison with NULL holds for no row, so all
    // three counts are 0. A SELECT of counts yields one row in any case, which is why `use!` holds
    // below.
    const use = await fetch_one<Pick<MobikwikInfo, 'mapped' | 'switched' | 'pending'>>(
      `SELECT (SELECT COUNT(*) FROM api_operator WHERE api_id = ? AND TRIM(operator_id) <> '') AS mapped,
         (SELECT COUNT(*) FROM operator_code WHERE api_id = ?) AS switched,
         (SELECT COUNT(*) FROM recharges WHERE status = 'pending' AND api_id = ?) AS pending`,
      [provider_id, provider_id, provider_id],
    );
    // For the columns that may hold keys only the length and the apparent kind are told, not the
    // content. Empty columns are left out.
    const info: MobikwikInfo = {
      base: await mk_base(),
      key_version: await mk_cfg('key_version'),
      client_id: await mk_cfg('client_id'),
      ready: missing.length === 0,
      missing,
      provider_id,
      ...use!,
      columns: (['api_url', 'api_username', 'api_password', 'api_key', 'payload'] as const).flatMap(
        (column) =>
          row?.[column] ? [{ column, length: row[column].length, looks_like: looks_like(row[column]) }] : [],
      ),
    };
    return out(true, 'Successfully', info);
  },

  async mk_setup() {
    // The administrator has to confirm before the row is added, and the admin log is written only
    // once it exists.
    const admin = await confirmed();
    const api_id = await add_mobikwik();
    await admin_log(admin, 'api_add', `${api_id} ${MOBIKWIK}`);
    return out(true, 'Created.', { api_id });
  },

  async mk_balance() {
    // The newest log id before the call. Rows above it that carry BALANCE are those of this call,
    // not of an earlier check; an empty log counts from 0.
    const before = (await fetch_value<number | null>('SELECT MAX(id) FROM mk_log')) ?? 0;
    const memberId = await mk_cfg('member_id');
    const { ok, data, message } = await mk_call('retailerBalance', { memberId }, BALANCE);
    const amount = text_in(data, 'balance');
    // A balance that cannot be read as money is told as null, which keeps it apart from a real 0.
    // The log rows come newest first and are reversed, so that they read in the order of the
    // calls.
    const balance: MobikwikBalance = {
      ok,
      balance: maybe_paise(amount) === null ? null : Number(amount),
      message: message || (ok ? 'Connected' : 'No answer'),
      host: await mk_base(),
      uat: await on_test_host(),
      member_set: memberId !== '',
      logs: (await logged_calls(['order_id = ? AND id > ?', BALANCE, before], 4)).reverse().map(shown_call),
    };
    return out(true, 'Successfully', balance);
  },

  /** By the beginning of an order id or API name, which the keys find. */
  async mk_logs() {
    // LIKE would take % and _ as wildcards, so they are escaped: a typed "50%" looks for just that
    // text.
    const search = param('search_input').replace(/[\\%_]/g, '\\$&');
    // The third pattern spares typing the prefix that the API names share: "Pay" finds
    // retailerPayment. An empty search shows the newest 50 rows.
    const rows = await logged_calls(
      search
        ? [
            'order_id LIKE ? OR endpoint LIKE ? OR endpoint LIKE ?',
            `${search}%`,
            `${search}%`,
            `retailer${search}%`,
          ]
        : ['TRUE'],
      50,
    );
    return out(true, 'Successfully', rows.map(without_token));
  },

  async mkb_calls() {
    // The names are fixed text, so this condition has no values to bind. It shows the last eight
    // calls about bills and payments, whoever caused them.
    const rows = await logged_calls(
      ["endpoint IN ('retailerViewbill', 'retailerCCBill', 'retailerPayment', 'retailerStatus')"],
      8,
    );
    return out(true, 'Successfully', rows.map(shown_call));
  },
};
