// Strangers can use up whatever is counted by an account's name alone. What tells its owner from them, before he has
// proved anything, is where he is and what device he has.

import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { client_network, is_foreign_page } from '../../frame/request.ts';
import { type Count, have_room } from '../../frame/tries.ts';
import { was_here } from './history.ts';
import { type Device, is_trusted, live_device } from './trusted-devices.ts';

/** Who calls for an account, and whether it has been signed in lately where he is. */
export type Caller = { account: Account | undefined; device: Device | undefined; at_home: boolean };

/** Without an account it takes as long. */
export const who_calls = async (account: Account | undefined): Promise<Caller> => ({
  account,
  device: account && (await live_device(account, param('device_token'))),
  at_home: (await was_here(account ?? { id: 0 })) && !is_foreign_page(),
});

/**
 * Whose something is that is counted by name: strangers elsewhere use up nothing of what the owner has at home. All his
 * places share one count, for on a carrier's line each phone has been at many. A typed name can be anything, also one of
 * these keys, so none goes without a word before it.
 */
export const by_place = ({ at_home }: Caller, name: string | number): string =>
  `${at_home ? 'home' : 'away'}:${name}`;

/**
 * What the caller's device counts by itself, while there is room. A token may have been copied, so outside the owner's
 * places each network counts its own.
 */
export async function by_device(
  { account, device, at_home }: Caller,
  [often, doubtful, away]: readonly [Count[0], Count[0], Count[0]],
  whose: (device: number) => string | number = (device) => device,
): Promise<Count[] | undefined> {
  if (!account || !device) return undefined;
  const here = `${at_home ? 'home' : client_network()}:${whose(device.id)}`;
  const counts: Count[] = [[often, here]];
  if (!at_home || !is_trusted(account, device)) counts.push([doubtful, here]);
  if (!at_home) counts.push([away, whose(device.id)]);
  return (await have_room(...counts)) ? counts : undefined;
}
