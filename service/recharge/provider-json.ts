import { ApiException } from '../frame/answer.ts';
import { decoded, type HttpResult } from '../frame/http.ts';
import { first_record } from '../frame/json.ts';
import { cut, without_markup } from '../frame/text.ts';

export type Fields = Record<string, unknown>;

/** The answer of a look-up service; what it was about stands in front of every complaint. */
export function provider_json(what: string, result: HttpResult): Fields | unknown[] {
  const { code, body, error } = result;
  if (!body.trim()) {
    const why = error ? `HTTP ${code}, ${error}` : `HTTP ${code}`;
    throw new ApiException(`${what}: no answer from the provider (${why}).`, 'GATEWAY_ERROR');
  }
  const answer = decoded(result);
  if (answer) return answer;
  const words = without_markup(cut(body, 200)).replace(/\s+/g, ' ');
  throw new ApiException(
    `${what}: unreadable answer from the provider (HTTP ${code}): ${cut(words, 90)}`,
    'GATEWAY_ERROR',
  );
}

/** Asks the second way where the first one fails. When both do, the first says why. */
export const either = <T>(first: () => Promise<T>, second: () => Promise<T>): Promise<T> =>
  first().catch((error) =>
    second().catch(() => {
      throw error;
    }),
  );

export const is_numeric = (value: unknown): boolean =>
  (typeof value === 'string' || typeof value === 'number') && /^\s*\d+(\.\d+)?\s*$/.test(String(value));

/** The answer itself, or the first of a list of answers. */
export const dth_record = (value: unknown): Fields => first_record(value) ?? {};

/** Plain values under names without blanks and capitals: "Next Recharge Date" is "nextrechargedate". */
export const dth_norm = (record: Fields): Map<string, string> =>
  new Map(
    Object.entries(record)
      .filter(([, value]) => value !== null && typeof value !== 'object')
      .map(([name, value]) => [name.toLowerCase().replace(/[^a-z0-9]/g, ''), String(value).trim()]),
  );

const NOTHING = /^(n\/a|null|not found)?$/i;

/** The first of the names that has a real value. */
export const dth_pick = (values: Map<string, string>, ...names: string[]): string =>
  names.map((name) => values.get(name) ?? '').find((value) => !NOTHING.test(value)) ?? '';

/** Only the fields that say something. */
export const filled = (fields: Record<string, string>): Record<string, string> =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== ''));
