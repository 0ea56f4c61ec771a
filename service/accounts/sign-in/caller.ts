// Strangers can use up whatever is counted by an account's name alone. What tells its owner from them, before he has
// proved anything, is where he is and what device he has.

import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { client_neighbourhood, client_network, is_foreign_page, network_of } from '../../frame/request.ts';
import { type Count, have_room, may_go_on } from '../../frame/tries.ts';
import { was_here } from './history.ts';
import { type Device, find_device, is_trusted } from './trusted-devices.ts';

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
 * What the caller's device counts by itself, while there is room. A token may have been copied, so outside the owner's
 * places each network counts its own.
 */
export async function by_device(
  caller: Caller,
  [often, doubtful, elsewhere, first]: readonly [Count[0], Count[0], Count[0], Count[0]?],
  whose: (token: string) => string = (token) => token,
): Promise<Count[] | undefined> {
  const { account, device, place } = caller;
  if (!account || !device) return undefined;
  const its = whose(device.counts_as);
  const away = place === 'away';
  const here = away ? `${client_network()}:${its}` : by_place(caller, its);
  const counts: Count[] = [[often, here]];
  if (away || !is_trusted(account, device)) counts.push([doubtful, here]);
  const is_first = away && first && (await may_go_on(first, `${client_neighbourhood()}:${its}`));
  if (away && !is_first) counts.push([elsewhere, its]);
  return (await have_room(...counts)) ? counts : undefined;
}
