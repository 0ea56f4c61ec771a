// Strangers can use up whatever is counted by an account's name alone. What tells its owner from them, before he has
// proved anything, is where he is and what device he has.

import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { client_network } from '../../frame/request.ts';
import { type Count, have_room } from '../../frame/tries.ts';
import { known_place } from './history.ts';
import { type Device, is_trusted, live_device } from './trusted-devices.ts';

/** Who calls for an account. `place` is empty where it hasn't been signed in lately. */
export type Caller = { account: Account | undefined; device: Device | undefined; place: string };

/** Without an account it takes as long. */
export const who_calls = async (account: Account | undefined): Promise<Caller> => ({
  account,
  device: account && (await live_device(account, param('device_token'))),
  place: await known_place(account ?? { id: 0 }),
});

/** Whose something is that is counted by name: where the owner has been, strangers elsewhere use up nothing of his. */
export const by_place = ({ place }: Caller, name: string | number): string =>
  place ? `${place}:${name}` : String(name);

/**
 * What the caller's device counts by itself, while there is room. A token may have been copied, so each network counts
 * its own: what is used up elsewhere is left to the owner where he is.
 */
export async function by_device(
  { account, device, place }: Caller,
  [often, doubtful, elsewhere]: readonly [Count[0], Count[0], Count[0]],
  whose: (device: number) => string | number = (device) => device,
): Promise<Count[] | undefined> {
  if (!account || !device) return undefined;
  const here = `${place || client_network()}:${whose(device.id)}`;
  const counts: Count[] = [[often, here]];
  if (!place || !is_trusted(account, device)) counts.push([doubtful, here]);
  if (!place) counts.push([elsewhere, whose(device.id)]);
  return (await have_room(...counts)) ? counts : undefined;
}
