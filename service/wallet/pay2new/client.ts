// The one door to Pay2New, for top-ups by QR and for cash withdrawals.

import { isIPv4 } from 'node:net';
import { networkInterfaces } from 'node:os';
import { fetch_all } from '../../database/sql.ts';
import { api_credentials } from '../../frame/api-credentials.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { decoded, http_call } from '../../frame/http.ts';
import { is_record, read_record, text_in, write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { client_ip, per_request } from '../../frame/request.ts';
import { secret } from '../../frame/secrets.ts';
import { cut } from '../../frame/text.ts';
import { p2n_log } from './call-log.ts';

/** `status` is 1 for done and 2 for refused; anything else is not final. */
export type P2nAnswer = Record<string, unknown> & { status: number; unreachable?: true };

type ProviderRow = { headers: string | null; payload: string | null; api_key: string | null };

function secret_of({ headers, payload, api_key }: ProviderRow): string {
  const entries = [headers, payload].flatMap((column) => Object.entries(read_record(column ?? '')));
  const [, named] =
    entries.find(([name, value]) => /^secret$/i.test(name) && typeof value === 'string') ?? [];
  const key = api_key?.trim() ?? '';
  return (
    String(named ?? '')
      .replaceAll('{API_KEY}', () => key)
      .trim() || key
  );
}

/** An older portal keeps it with its recharge providers. */
async function stored_secret(): Promise<string> {
  const rows = await fetch_all<ProviderRow>(
    `SELECT headers, payload, api_key FROM apis
     WHERE api_id = 51 OR INSTR(LOWER(CONCAT_WS(' ', api_name, api_url)), 'pay2new')
     ORDER BY api_id <> 51, api_id LIMIT 10`,
  );
  return rows.map(secret_of).find(Boolean) ?? text_in(await api_credentials(51), 'api_key').trim();
}

const p2n_secret = (): Promise<string> =>
  per_request('p2n_secret', async () => {
    const found =
      (await secret('pay2new_secret')).trim() ||
      (await stored_secret().catch((error) => log('pay2new', error, 'secret:')));
    if (!found) throw new ApiException('Pay2New is not configured (secret missing).', 'CONFIG');
    return found;
  });

/** Refuses when address or secret are missing. A fee is taken only after this. */
export async function require_pay2new(): Promise<{ base: string; secret: string }> {
  const [base, secret] = [outside('pay2new'), await p2n_secret()];
  if (!base) throw new ApiException('Pay2New is not configured (address missing).', 'CONFIG');
  return { base, secret };
}

/** `who` is the account that the log names. For money, an unreachable answer never means that it failed. */
export async function p2n_call(
  path: string,
  body: object,
  { who, outlet = '' }: { who: string; outlet?: string },
): Promise<P2nAnswer> {
  const { base, secret } = await require_pay2new();
  const headers = [`secret: ${secret}`, 'Content-Type: application/json', 'Accept: application/json'];
  if (outlet) headers.push(`outletId: ${outlet}`);
  const result = await http_call('POST', `${base}/apis${path}`, write_json(body), headers, 45);
  await p2n_log(who, path, body, result.code, result.body);
  const answer = decoded(result);
  if (!is_record(answer)) return { status: 3, message: 'Pay2New did not answer.', unreachable: true };
  return { ...answer, status: Number(text_in(answer, 'status')) || 0 };
}

/** The server's own address, which Pay2New wants with every order. */
export function p2n_ip(): string {
  const own = Object.values(networkInterfaces())
    .flatMap((addresses = []) => addresses)
    .find(({ family, internal }) => family === 'IPv4' && !internal);
  return own?.address ?? (isIPv4(client_ip()) ? client_ip() : '127.0.0.1');
}

/** The answer's message for people, with its first complaint about a field. */
export function p2n_msg(answer: P2nAnswer, fallback: string): string {
  const [first] = Object.values(typeof answer.errors === 'object' ? (answer.errors ?? {}) : {}).flat();
  const words = [text_in(answer, 'message').trim(), text_in({ first }, 'first')];
  return cut(words.filter(Boolean).join(': '), 200) || fallback;
}
