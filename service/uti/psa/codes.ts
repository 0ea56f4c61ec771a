// The registration code, without which an agent cannot sign in for the first time. It stands somewhere in the
// provider's stored answers, which an older portal wrote in several forms.

import { update_of } from '../../database/insertion.ts';
import { atomic, execute, fetch_value } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { is_record, read_json, text_in, write_json } from '../../frame/json.ts';

const PLACES = [
  'registration_code',
  'response_json.registration_code',
  'response.registration_code',
  'code',
  'response.code',
  'response_json.code',
];

const code_in_words = (text: string) => /Registration code\s*:\s*(\d+)/i.exec(text)?.[1] ?? '';

function psa_code_from_entry(entry: unknown): string {
  const raw = text_in(entry, 'response_raw');
  const codes = [...PLACES.map((place) => text_in(entry, place)), text_in(read_json(raw), 'code')];
  return codes.map((code) => code.trim()).find(Boolean) ?? code_in_words(raw);
}

/** Oldest first. */
function entries_of(stored: string): unknown[] {
  const value = read_json(stored);
  if (Array.isArray(value)) return value;
  if (is_record(value)) return [value];
  return stored ? [{ response_raw: stored }] : [];
}

export const psa_registration_code = (stored: string | null): string =>
  entries_of(stored ?? '')
    .map(psa_code_from_entry)
    .findLast(Boolean) ?? '';

export const stored_answers = async (account_id: number, lock: '' | 'FOR UPDATE' = ''): Promise<string> =>
  (await fetch_value<string>(`SELECT psanew_vle_req_response FROM loginusers WHERE id = ? ${lock}`, [
    account_id,
  ])) ?? '';

/** The older portal's list reads only `code`. */
export const store_code = (account_id: number, code: string, response_json: unknown): Promise<unknown> =>
  atomic(async () => {
    const before = entries_of(await stored_answers(account_id, 'FOR UPDATE'));
    const entry = { time: now(), source: 'vle_status', code, registration_code: code, response_json };
    const answers = { psanew_vle_req_response: write_json([...before, entry]) };
    await execute(...update_of('loginusers', account_id, answers));
  });
