import { insertion } from '../../database/insertion.ts';
import { execute, insert } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { type HttpResult, http_call } from '../../frame/http.ts';
import { log } from '../../frame/log.ts';
import { cut } from '../../frame/text.ts';
import { mk_base, on_test_host } from './settings.ts';

export const shortened = (secret: string, shown = 4): string => `${secret.slice(0, shown)}********`;

/** The text with the JSON values of these names (a pattern) shortened. */
export const masked = (text: string, names = 'token'): string =>
  text.replace(new RegExp(`("(?:${names})"\\s*:\\s*"[^"]{4})[^"]+`, 'g'), '$1********');

type Call = {
  endpoint: string;
  /** The order or test case that it is about. */
  about: string;
  path: string;
  token?: string;
  body: string;
  /** The body as the log shows it. */
  plain: string;
  seconds: number;
};

/** A row keeps no more of what was sent, nor of what came. */
const LONGEST = 60_000;

/** One request and its row in the log, written first so that a crash cannot hide it. A failing log stops nothing. */
export async function logged_post({
  endpoint,
  about,
  path,
  token,
  body,
  plain,
  seconds,
}: Call): Promise<HttpResult> {
  const url = (await mk_base()) + path;
  // Only the sign-off document needs tokens whole, and only those of the test host.
  const whole = await on_test_host();
  const unlogged = (error: unknown) => log('mobikwik', error, `${endpoint} ${about} was not logged:`);
  const row = await insert(
    ...insertion('mk_log', {
      endpoint,
      order_id: about,
      url: cut(url, 500),
      auth: token && !whole ? shortened(token) : (token ?? ''),
      plain_request: cut(plain, LONGEST),
      encrypted_request: token ? cut(body, LONGEST) : '',
      response: '',
      created_at: now(),
    }),
  ).catch(unlogged);

  const headers = ['Content-Type: application/json', ...(token ? [`Authorization: ${token}`] : [])];
  const result = await http_call('POST', url, body, headers, seconds, { follow: false, whose: 'MobiKwik' });

  const hidden = masked(token ? result.body.replaceAll(token, shortened(token)) : result.body);
  if (row)
    await execute('UPDATE mk_log SET response = ?, http_code = ?, error = ? WHERE id = ?', [
      cut(whole ? result.body : hidden, LONGEST),
      result.code,
      result.error,
      row,
    ]).catch(unlogged);
  return result;
}
