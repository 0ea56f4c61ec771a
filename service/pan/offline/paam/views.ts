// What may be kept and shown of the traffic with PAAM: no files, and no numbers that name a person.

import { is_record } from '../../../frame/json.ts';
import { staff_mask_id } from '../../../frame/staff-mask.ts';

/** The same value with every text and number changed, however deep it lies. */
function rewritten(value: unknown, change: (text: string, key: string) => string, key = ''): unknown {
  if (Array.isArray(value)) return value.map((member) => rewritten(member, change, key));
  if (is_record(value))
    return Object.fromEntries(
      Object.entries(value).map(([name, member]) => [name, rewritten(member, change, name)]),
    );
  if (typeof value !== 'string' && typeof value !== 'number') return value;
  const changed = change(String(value), key);
  return changed === String(value) ? value : changed;
}

/** A long text without a blank is a file: its length and beginning are enough. */
function shortened(text: string): string {
  const bytes = Buffer.byteLength(text);
  const readable = bytes <= 300 || (bytes <= 4000 && text.includes(' '));
  return readable ? text : `[${bytes} characters: ${text.slice(0, 30)}...]`;
}

export const paam_log_view = (value: unknown): unknown => rewritten(value, shortened);

function masked(text: string, key: string): string {
  if ((key === 'aadhaar_number' || key === 'ra_aadhaar') && text.length >= 8) return staff_mask_id(text);
  if (key === 'mobile' && text.length >= 6)
    return text.slice(0, 2) + 'X'.repeat(text.length - 4) + text.slice(-2);
  return text;
}

export const paam_request_view = (body: unknown): unknown => paam_log_view(rewritten(body, masked));

/** A complaint may quote what it complains of, and goes on into logs and remarks. */
export function without_echo<T>(answer: T, key: string, request: Record<string, unknown>): T {
  const hidden = [
    [key, '***'],
    ...[request.aadhaar_number, request.ra_aadhaar].map((number) => [
      String(number),
      staff_mask_id(String(number)),
    ]),
  ].filter(([text = '']) => text.length >= 12) as [string, string][];
  return rewritten(answer, (text) =>
    hidden.reduce((rest, [from, to]) => rest.replaceAll(from, to), text),
  ) as T;
}
