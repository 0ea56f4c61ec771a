// The one door to IMB Payment, which opens accounts at NSDL Payments Bank.

import type { BankSettings } from '../../../contract/banking.ts';
import { outside } from '../../frame/config.ts';
import { change_settings, read_settings, save_failed } from '../../frame/data-files.ts';
import { ApiException } from '../../frame/errors.ts';
import { gave_up, http_call } from '../../frame/http.ts';
import { read_record, text_in, write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { secret } from '../../frame/secrets.ts';
import { cut, without_markup } from '../../frame/text.ts';
import { short_pan } from '../../wallet/pay2new/call-log.ts';

const KEYS_FILE = 'imb_keys.json';

type Keys = { id: string; secret: string; source: BankSettings['keys_source'] };

/**
 * The first source with both halves wins, the server file before the admin panel. Halves are never
 * mixed: with only an id in the file and a full pair in the panel, the panel's pair is used.
 * Without a full pair the source is "none", which `imb_configured` tests.
 */
export async function imb_keys(): Promise<Keys> {
  const typed = read_settings(KEYS_FILE);
  const sources: Keys[] = [
    { id: await secret('imb_client_id'), secret: await secret('imb_client_secret'), source: 'server file' },
    { id: text_in(typed, 'client_id'), secret: text_in(typed, 'client_secret'), source: 'admin panel' },
  ];
  return sources.find((keys) => keys.id && keys.secret) ?? { id: '', secret: '', source: 'none' };
}

export async function imb_keys_save(client_id: string, client_secret: string): Promise<void> {
  const failed = save_failed('Could not save the keys (private folder is not writable).');
  // The callback ignores what was stored, so both values are given anew each time. 0o600 is the
  // file mode that leaves reading and writing to the owner alone.
  await change_settings(KEYS_FILE, () => ({ client_id, client_secret }), 0o600).catch(failed);
}

/**
 * Both the address and a full pair of keys are needed; either one alone counts as not configured.
 */
export const imb_configured = async (): Promise<boolean> =>
  outside('imb') !== '' && (await imb_keys()).source !== 'none';

export async function require_imb(): Promise<void> {
  if (!(await imb_configured()))
    throw new ApiException('Bank account service is not configured yet.', 'CONFIG', 503);
}

/** `http` is 0 when nothing came, and `json` is empty when what came cannot be read. */
type ImbAnswer = { http: number; json: Record<string, unknown>; error: string; connected: boolean };

/**
 * Throws before anything is sent when the service is not configured. Otherwise the caller gets an
 * answer whatever its HTTP code, and has to judge it with `imb_ok` or `imb_refused`.
 */
export async function imb_call(
  method: 'GET' | 'POST',
  path: string,
  body?: object,
  seconds = 40,
): Promise<ImbAnswer> {
  await require_imb();
  const keys = await imb_keys();
  const headers = [
    'Accept: application/json',
    'Content-Type: application/json',
    `x-client-id: ${keys.id}`,
    `x-client-secret: ${keys.secret}`,
  ];
  // `performance.now` only moves forward, so a corrected system clock cannot spoil the measured
  // time.
  const began = performance.now();
  const address = `${outside('imb')}/api/v1/nsdl-payment-bank${path}`;
  const {
    code,
    body: text,
    error,
    connected,
  } = await http_call(method, address, body && write_json(body), headers, seconds);
  const took = ((performance.now() - began) / 1000).toFixed(1);
  log('imb', `${method} ${path.replace(/\/[^/]{12,}$/, '/*')} -> ${code} in ${took}s ${error}`.trim());
  return { http: code, json: read_record(text), error, connected };
}

const status_of = ({ json }: ImbAnswer) => text_in(json, 'status').toLowerCase();

/**
 * Both the HTTP code and the body must say so: a 200 whose status is "failed" is no success.
 */
export const imb_ok = (answer: ImbAnswer): boolean =>
  answer.http >= 200 && answer.http < 300 && status_of(answer) === 'success';

/**
 * An empty object does not count, because unreadable text is also turned into one.
 */
export const imb_answered = ({ http, json }: ImbAnswer): boolean =>
  !gave_up({ code: http }) && Object.keys(json).length > 0;

/** A clear no, or a request that never left. What is neither this nor `imb_ok` leaves open what IMB did. */
export const imb_refused = (answer: ImbAnswer): boolean =>
  !answer.connected ||
  (imb_answered(answer) && ((answer.http >= 400 && answer.http < 500) || status_of(answer) === 'failed'));

/** A field of a successful answer's `data`; empty for any other answer. */
export const imb_data = (answer: ImbAnswer, field: string): string =>
  imb_ok(answer) ? text_in(answer.json, `data.${field}`).trim() : '';

/**
 * Makes the text that is kept as the remark of a failed request. For the listed codes IMB's own
 * words are dropped in favour of a general sentence.
 */
export function imb_message({ http, json }: ImbAnswer, fallback: string): string {
  // 401 is about our keys.
  if ([0, 401, 404, 405, 500, 502, 503, 504].includes(http))
    return `The bank service is not available right now. Please try again later. (code ${http})`;
  // The inner `?? {}` is needed because `typeof null` is also "object". Only the first field's
  // complaints are used: message "Check input" with error { email: ["Invalid"] } and HTTP 422
  // gives "Check input Invalid (IMB HTTP 422)". An `error` that is plain text adds nothing.
  const [first] = Object.values(typeof json.error === 'object' ? (json.error ?? {}) : {});
  const complaint = [first].flat().filter((part) => typeof part === 'string');
  // The fallback is taken only when neither a message nor a complaint has any words.
  const words = without_markup([text_in(json, 'message'), ...complaint].join(' ')) || fallback;
  const code = text_in(json, 'error_code');
  return cut(`${words} (IMB HTTP ${http}${code && `, ${code}`})`, 260);
}

export const imb_mask_pan = short_pan;

/** A call as it is kept with its row, for whoever asks later why it failed. */
export const imb_store = ({ http, json, error }: ImbAnswer, sent?: { pancard: string }): string =>
  write_json({
    http,
    curl_error: error,
    answer: json,
    sent: sent ? { ...sent, pancard: imb_mask_pan(sent.pancard) } : null,
  });
