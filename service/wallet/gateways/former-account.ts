// Whoever has a payment page open pays at the account where it was opened, also after the office has moved to another
// one at that gateway. So all keys before are kept for a while, and ask about what the new account does not know.

import { execute, fetch_value } from '../../database/sql.ts';
import { now, seconds_since } from '../../frame/clock.ts';
import { read_record, write_json } from '../../frame/json.ts';
import { gateway, with_gateway } from '../../frame/site.ts';

type Settings = Record<string, unknown>;

type FormerAccount = {
  gateway: string;
  /** The moment at which other keys took their place. */
  until: string;
  keys: Record<string, string>;
};

/** Orders end after three days; the others are for gateways that are silent for a while. */
const DAYS_KEPT = 7;

const former_accounts = ({ former_accounts: kept }: Settings) =>
  (Array.isArray(kept) ? kept : []) as FormerAccount[];

/** With such keys Razorpay takes no money: who had a page open when the real ones came would pay on it for nothing. */
const IS_TEST = /^rzp_test_/;

/** What to keep beside the settings of the gateways when one of them gets other keys than these. */
export const keep_former_account = (settings: Settings, of: string, keys: Record<string, string>) =>
  Object.values(keys).some((key) => IS_TEST.test(key))
    ? {}
    : { former_accounts: [...former_accounts(settings), { gateway: of, until: now(), keys }] };

/** Asks with today's keys alone. Somebody else may own a former account, and what stands there is his word. */
export const at_present_account = async <T>(ask: () => Promise<T>): Promise<T> =>
  with_gateway({ ...(await gateway()), former_accounts: [] }, ask);

/**
 * Asks with the keys of each account that we had at that gateway since, until one knows the order; `undefined` says that
 * it does not. Fails when none knows it but one could not tell: the order may be there.
 */
export async function at_former_accounts<T>(
  of: string,
  ask: () => Promise<T | undefined>,
  made_at = '',
): Promise<T | undefined> {
  const settings = await gateway();
  const since = former_accounts(settings).filter((one) => one.gateway === of && one.until >= made_at);
  const failures: unknown[] = [];
  for (const { keys } of since) {
    const there = { ...settings, ...keys, former_keys: keys, former_accounts: [] };
    const known = await with_gateway(there, ask).catch((error) => void failures.push(error));
    if (known !== undefined) return known;
  }
  if (failures.length > 0) throw failures[0];
  return undefined;
}

/** Whoever writes the settings in this moment keeps his change: the next run comes soon. */
export async function forget_former_accounts(): Promise<void> {
  const text = String(await fetch_value('SELECT gateway_api FROM settings WHERE id = 1'));
  const settings = read_record(text);
  const all = former_accounts(settings);
  const kept = all.filter(({ until }) => seconds_since(until) < DAYS_KEPT * 86_400);
  if (kept.length < all.length)
    await execute('UPDATE settings SET gateway_api = ? WHERE id = 1 AND gateway_api = ?', [
      write_json({ ...settings, former_accounts: kept }),
      text,
    ]);
}
