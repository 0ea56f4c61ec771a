// Whoever shares his line with a crowd is told from it by the session, device token or API key that he shows. It only says
// whose turn it is: what it opens is decided where it is used.

import { database } from '../../database/connection.ts';
import { raw_param } from '../../frame/input.ts';
import { is_token, stored_keys, stored_session, token_hash } from '../../frame/passwords.ts';
import { client_ip, plain_address } from '../../frame/request.ts';
import { api_key, bearer_token } from '../../frame/session.ts';
import { line_of } from './trusted-devices.ts';

/** By what is stored of their tokens. */
type Callers = Map<string, string>;
type ShownDevice = Record<'token_hash' | 'old_hash', string> & Record<'user_id' | 'is_in_use', number>;
type Batch = { tokens: Set<string>; callers: Promise<Callers> };

/** Of a thousand, the database makes a table without a key. An API key may be stored in two forms. */
const MOST_TOGETHER = 300;

let batch: Batch | undefined;
let last: Promise<unknown> = Promise.resolve();

/**
 * The device that an account used last is the owner's, like his session. All its others together are another caller, or the
 * phone of somebody who once helped in the shop would take the owner's turns.
 */
const holder = ({ user_id, is_in_use }: ShownDevice): string =>
  is_in_use ? String(user_id) : `other devices of ${user_id}`;

/** A key opens nothing but at its owner's servers: whoever has copied it takes none of his turns, and gets none by it. */
const at_server = (key: string, address: string): string => `${key} at ${plain_address(address.trim())}`;

/** Whoever asks whose turn it is waits for nobody's: he gets the next connection that is free. */
async function read(tokens: string[]): Promise<Callers> {
  const { plain } = database().pools;
  const places = tokens.map(() => '?').join();
  const keys = tokens.flatMap(stored_keys);
  const [sessions, partners, devices] = await Promise.all([
    plain.query<Array<{ id: number; app_token: string }>>(
      `SELECT id, app_token FROM loginusers WHERE app_token IN (${places})`,
      tokens.map(stored_session),
    ),
    plain.query<Array<{ user_id: number; api_key: string; ip: string }>>(
      `SELECT user_id, api_key, ip FROM loginusers u JOIN api_ip ON user_id = u.id
       WHERE api_key IN (${keys.map(() => '?').join()})`,
      keys,
    ),
    plain.query<ShownDevice[]>(
      `SELECT user_id, token_hash, old_hash,
         id = (SELECT id FROM api_trusted_devices WHERE user_id = d.user_id ORDER BY last_used DESC, id DESC LIMIT 1)
           AS is_in_use
       FROM api_trusted_devices d WHERE line IN (${places})`,
      tokens.map(line_of),
    ),
  ]);
  return new Map([
    ...sessions.map(({ id, app_token }) => [app_token, String(id)] as const),
    ...partners.map(({ user_id, api_key, ip }) => [at_server(api_key, ip), String(user_id)] as const),
    ...devices.flatMap((device) =>
      [device.token_hash, device.old_hash].map((digest) => [digest, holder(device)] as const),
    ),
  ]);
}

function begin(): Batch {
  const tokens = new Set<string>();
  const callers = last.then(() => {
    if (batch?.tokens === tokens) batch = undefined;
    return read([...tokens]);
  });
  last = callers.catch(() => {});
  return { tokens, callers };
}

/** By address and what was shown there, also where it was nobody's: whoever asks again and again costs nothing more. */
let [known, since] = [new Map<string, string>(), 0];
const REMEMBERED = 5_000;

/** Who calls, or nothing. All who ask meanwhile are looked up together: thousands of made-up tokens hold nobody up. */
export async function shown_caller(): Promise<string> {
  const keys = stored_keys(api_key());
  const tokens = [bearer_token(), raw_param('device_token')].filter(is_token);
  const shown = keys.length > 0 ? [...tokens, api_key()] : tokens;
  if (shown.length === 0) return '';
  if (Date.now() - since > REMEMBERED) [known, since] = [new Map(), Date.now()];
  const asked = [client_ip(), ...shown].join();
  const before = known.get(asked);
  if (before !== undefined) return before;
  if (!batch || batch.tokens.size >= MOST_TOGETHER) batch = begin();
  for (const token of shown) batch.tokens.add(token);
  const callers = await batch.callers;
  const stored = tokens.flatMap((token) => [stored_session(token), token_hash(token)]);
  const found = [...keys.map((key) => at_server(key, client_ip())), ...stored].map((one) => callers.get(one));
  const caller = found.find(Boolean) ?? '';
  known.set(asked, caller);
  return caller;
}
