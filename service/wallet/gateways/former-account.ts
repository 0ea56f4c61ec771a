// Whoever has a payment page open pays at the account where it was opened, also after the office has moved to another
// one at that gateway. So the keys before are kept for a while, and ask about what the new account does not know.

import { now } from '../../frame/clock.ts';
import { gateway, with_gateway } from '../../frame/site.ts';

type Settings = Record<string, unknown>;

type FormerAccount = {
  gateway: string;
  /** The moment at which other keys took their place. */
  until: string;
  keys: Record<string, string>;
};

const a_week_ago = () => now(Date.now() - 7 * 86_400_000);

/** Oldest first. */
const former_accounts = ({ former_accounts: kept }: Settings) =>
  (Array.isArray(kept) ? kept : []) as FormerAccount[];

/** What to keep beside the settings of the gateways when one of them gets other keys than these. */
export const keep_former_account = (settings: Settings, of: string, keys: Record<string, string>) => ({
  former_accounts: [
    ...former_accounts(settings).filter(({ until }) => until > a_week_ago()),
    { gateway: of, until: now(), keys },
  ],
});

/** Does the work with the keys that the gateway had at that time; nothing when they are still the same. */
export async function at_former_account<T>(
  of: string,
  work: () => Promise<T>,
  made_at = a_week_ago(),
): Promise<T | undefined> {
  const settings = await gateway();
  const former = former_accounts(settings).find((one) => one.gateway === of && one.until >= made_at);
  return former && with_gateway({ ...settings, ...former.keys, former_accounts: [] }, work);
}
