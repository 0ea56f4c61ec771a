import { insertion } from '../../database/insertion.ts';
import { insert } from '../../database/sql.ts';
import { in_steps } from '../../database/steps.ts';
import { now } from '../../frame/clock.ts';
import { is_record, read_json, write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { cut } from '../../frame/text.ts';

const short_aadhaar = (number: string) => number.slice(-4).padStart(number.length, 'X');
export const short_pan = (pan: string) => `${pan.slice(0, 2)}XXXXX${pan.slice(-3)}`;

/** A complaint may repeat the number that it is about, and a broken answer has no names to go by. */
const masked_text = (text: string) =>
  text.replace(/\b[2-9]\d{3} ?\d{4} ?\d{4}\b/g, short_aadhaar).replace(/\b[A-Z]{5}\d{4}[A-Z]\b/gi, short_pan);

/** A request or an answer as it may be kept. */
export function masked(value: unknown, name = ''): unknown {
  if (name === 'biometricData') return '[fingerprint capture, not stored]';
  if (Array.isArray(value)) return value.map((member) => masked(member));
  if (is_record(value))
    return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, masked(member, key)]));
  if (typeof value !== 'string' && typeof value !== 'number') return value;
  if (/aadhaar/i.test(name)) return short_aadhaar(String(value));
  if (/^pan(_?(number|no))?$/i.test(name)) return short_pan(String(value));
  // Orders and bank references may have twelve digits too, and are what one looks for here.
  return typeof value === 'string' && !/id$|rrn|utr/i.test(name) ? masked_text(value) : value;
}

/** Notes one call, without fingerprints and identity numbers, for thirty days. Never fails its caller. */
export async function p2n_log(who: string, path: string, body: object, http_code: number, answer: string) {
  try {
    const read = read_json(answer);
    await insert(
      ...insertion('p2n_log', {
        username: cut(who, 80) || null,
        path: cut(path, 80),
        http_code,
        request: cut(write_json(masked(body)), 4000),
        response: cut(is_record(read) ? write_json(masked(read)) : masked_text(answer), 4000),
        created_at: now(),
      }),
    );
    await in_steps('DELETE FROM p2n_log WHERE created_at < NOW() - INTERVAL 30 DAY');
  } catch (error) {
    log('pay2new', error, 'call log:');
  }
}
