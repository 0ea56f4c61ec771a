// Who calls for an account, and which limits he uses up by it. Strangers can use up whatever is counted by its name
// alone. What tells the owner from them, before he has proved anything, is where he is and what device he has.

import { type Account, has_proved_email } from '../../frame/account.ts';
import {
  client_ip,
  client_neighbourhood,
  client_network,
  is_foreign_page,
  near,
  network_of,
} from '../../frame/request.ts';
import { type Count, give_back, have_room, may_go_on } from '../../frame/tries.ts';
import { was_here } from './history.ts';
import { type Device, find_device, is_trusted } from './trusted-devices.ts';
import { under_password } from './under-password.ts';

/**
 * Where a caller is, seen from the account: at the address where his device signed in last, near one where the account
 * did lately, near one where it was only open, or anywhere else.
 */
type Place = 'last' | 'home' | 'seen' | 'away';

/** Who calls for an account. */
export type Caller = { account: Account | undefined; device: Device | undefined; place: Place };

/** Without an account it takes as long. */
export async function who_calls(account: Account | undefined): Promise<Caller> {
  const device = account && (await find_device(account));
  const known_place = await was_here(account ?? { id: 0 });
  const at_last = device && network_of(device.last_ip) === client_network();
  const place = at_last ? 'last' : (!is_foreign_page() && known_place) || 'away';
  return { account, device, place };
}

/**
 * Whose something is that is counted by name: strangers elsewhere use up nothing of what the owner has at home. All his
 * places share one count, for on a carrier's line each phone has been at many. A typed name can be anything, also one of
 * these keys, so none goes without a word before it.
 */
const by_place = ({ place }: Caller, name: string | number): string => `${place}:${name}`;

/**
 * No place uses up all that these share: one may be the home of somebody who once helped in the shop, and its owner has
 * lost his phone.
 */
const from_one_home = (limit: Count[0], { place }: Caller, name: string): Count[] =>
  place === 'home' ? [[limit, `${near(client_ip(), 3)}:${name}`]] : [];

/**
 * What the caller's device counts by itself, while there is room. Its token may have been copied, so away from where it
 * was last each line has a few tries of its own: no copy uses up those of the owner's next one. Of the thousands that a
 * tunnel or an office has, only those near the owner's places count alone.
 */
async function by_device(
  { account, device, place }: Caller,
  there: Count[0],
  elsewhere: Count[0],
): Promise<Count[] | undefined> {
  if (!account || !device) return undefined;
  const line = place === 'away' ? client_neighbourhood() : client_network();
  const its = under_password(account, `${line}:${device.counts_as}`);
  const limits: Count[] = [[place === 'last' ? there : elsewhere, its]];
  return (await have_room(...limits)) ? limits : undefined;
}

/**
 * What each line has for itself under a name. Nothing else tells an owner from strangers when he comes with a new phone from
 * a new place. For whoever has thousands of lines these are limited together.
 */
async function by_line(own: Count[0], together: Count[0], name: string): Promise<Count[] | undefined> {
  // It would bring its author a try on the line of everybody who opens it.
  if (is_foreign_page()) return undefined;
  const limits: Count[] = [
    [own, `${client_neighbourhood()}:${name}`],
    [together, name],
  ];
  return (await have_room(...limits)) ? limits : undefined;
}

/** What a wrong password under this name counts against. */
export async function password_limits(caller: Caller, typed: string): Promise<Count[]> {
  const name = under_password(caller.account, typed);
  return (
    (await by_device(caller, 'devicelogin', 'awaylogin')) ?? [
      ...((await by_line('linelogin', 'linelogins', name)) ?? [
        ...from_one_home('homelogin', caller, name),
        ['login', under_password(caller.account, `${client_network()}:${typed}`)],
        ['loginfail', under_password(caller.account, by_place(caller, typed))],
      ]),
      ['loginnet', client_network()],
    ]
  );
}

/** The same for a code for a new password that is asked for. */
export const reset_limits = async (caller: Caller, name: string): Promise<Count[]> =>
  (await by_device(caller, 'deviceforgot', 'awayforgot')) ?? [
    ['forgot', client_network()],
    ...((await by_line('lineforgot', 'lineforgots', name)) ?? [
      ...from_one_home('homeforgot', caller, name),
      ['forgotu', by_place(caller, name)],
    ]),
  ];

/** The same for a wrong one. */
export async function reset_code_limits(caller: Caller, user_id: number): Promise<Count[]> {
  const { account, device, place } = caller;
  // A copied session must not bring more guesses by being open somewhere.
  if (place === 'seen') return reset_code_limits({ ...caller, place: 'away' }, user_id);
  // An outdated token may be anybody's for ever, and brings no more guesses. All devices that are only known share one
  // count, or a thief would keep each of them.
  if (account && device?.is_live) {
    const whose = is_trusted(account, device) ? device.counts_as : `known:${user_id}`;
    const of_device: Count = ['forgotday', by_place(caller, whose)];
    if (await have_room(of_device)) return [of_device];
  }
  return [
    ...((await by_line('lineguess', 'lineguesses', String(user_id))) ?? [
      ['forgotday', by_place(caller, user_id)] as const,
    ]),
    ['forgotv', client_network()],
  ];
}

/**
 * On the first morning of a site no phone is known, and thousands are behind one address: what some of them mistype would
 * shut out all others. So whoever proves by a code who he is makes room for one neighbour, once a day: strangers have few
 * accounts to do it with.
 */
export async function make_room({ id }: Account, proved_by: 'login' | 'reset'): Promise<void> {
  if (!(await may_go_on('makesroom', `${proved_by}:${id}`))) return;
  const shared: Count[] =
    proved_by === 'login'
      ? [
          ['loginnet', client_network()],
          ['otp', client_network()],
        ]
      : [
          ['forgot', client_network()],
          ['networktexts', client_neighbourhood()],
        ];
  for (const one of shared) await give_back(...one);
}

/**
 * Whether such a code may leave by text. User names can be counted up: whoever asks for all of them from many networks
 * would use up the texts of the owners. Each device has a few of its own: whoever once helped in the shop must not leave its
 * owner none. Those of all strangers together end only for whom a mail reaches, too.
 */
export async function may_text({ account, device, place }: Caller): Promise<boolean> {
  // Nobody types his name there, and whoever opens it would pay for texts with his own line.
  if (is_foreign_page()) return false;
  if (device && (await may_go_on('devicetexts', device.counts_as))) return true;
  const known_by = device ? 'device' : place;
  if (account && known_by !== 'away' && (await may_go_on('knowntexts', `${known_by}:${account.id}`)))
    return true;
  return (
    (await may_go_on('networktexts', client_neighbourhood())) &&
    (!account || !has_proved_email(account) || (await may_go_on('strangertexts', 'all')))
  );
}
