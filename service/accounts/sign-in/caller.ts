// Strangers can use up whatever is counted by an account's name alone. What tells its owner from them, before he has
// proved anything, is where he is and what device he has.

import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { client_neighbourhood, client_network, is_foreign_page, network_of } from '../../frame/request.ts';
import { type Count, have_room } from '../../frame/tries.ts';
import { was_here } from './history.ts';
import { under_password } from './password-mark.ts';
import { type Device, find_device } from './trusted-devices.ts';

/**
 * Where a caller is, seen from the account: at the address where his device was last, near one where the account was
 * signed in lately, or anywhere else.
 */
type Place = 'last' | 'home' | 'away';

/** Who calls for an account. */
export type Caller = { account: Account | undefined; device: Device | undefined; place: Place };

/** Without an account it takes as long. */
export async function who_calls(account: Account | undefined): Promise<Caller> {
  const device = account && (await find_device(account, param('device_token')));
  const at_home = (await was_here(account ?? { id: 0 })) && !is_foreign_page();
  const at_last =
    device && [device.last_ip, device.seen_ip].map((ip) => network_of(ip)).includes(client_network());
  return { account, device, place: at_last ? 'last' : at_home ? 'home' : 'away' };
}

/**
 * Whose something is that is counted by name: strangers elsewhere use up nothing of what the owner has at home. All his
 * places share one count, for on a carrier's line each phone has been at many. A typed name can be anything, also one of
 * these keys, so none goes without a word before it.
 */
export const by_place = ({ place }: Caller, name: string | number): string => `${place}:${name}`;

/**
 * What the caller's device counts by itself, while there is room. Its token may have been copied, so away from where it was
 * last each line has a few tries of its own: no copy uses up those of the owner's next one. Of the thousands that a tunnel
 * or an office has, only those near the owner's places count alone.
 */
export async function by_device(
  { account, device, place }: Caller,
  [there, elsewhere]: readonly [Count[0], Count[0]],
): Promise<Count[] | undefined> {
  if (!account || !device) return undefined;
  const line = place === 'away' ? client_neighbourhood() : client_network();
  const its: Count = [
    place === 'last' ? there : elsewhere,
    under_password(account, `${line}:${device.counts_as}`),
  ];
  return (await have_room(its)) ? [its] : undefined;
}
