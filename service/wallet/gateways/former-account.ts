// Whoever has a payment page open pays at the account where it was opened, also after the office has moved to another
// one at that gateway. So the keys before are kept for a while, and ask about what the new account does not know.

import { now, seconds_since } from '../../frame/clock.ts';
import { gateway, with_gateway } from '../../frame/site.ts';

type Settings = Record<string, unknown>;

type FormerAccount = {
  gateway: string;
  /** The moment at which other keys took their place. */
  until: string;
  keys: Record<string, string>;
};

const DAYS_KEPT = 7;

/** Oldest first. */
const former_accounts = ({ former_accounts: kept }: Settings): FormerAccount[] =>
  Array.isArray(kept) ? kept.filter(({ until }) => seconds_since(until) < DAYS_KEPT * 86_400) : [];

/** What to keep beside the settings of the gateways when one of them gets other keys than these. */
export const keep_former_account = (settings: Settings, of: string, keys: Record<string, string>) => ({
  former_accounts: [...former_accounts(settings), { gateway: of, until: now(), keys }],
});

/** Does the work with the keys that the gateway had at that time; nothing when they are still the same. */
export async function at_former_account<T>(
  of: string,
  work: () => Promise<T>,
  made_at = '',
): Promise<T | undefined> {
  const settings = await gateway();
  const former = former_accounts(settings).find((one) => one.gateway === of && one.until >= made_at);
  const { keys } = former ?? {};
  return keys && with_gateway({ ...settings, ...keys, former_keys: keys, former_accounts: [] }, work);
}
