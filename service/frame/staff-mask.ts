import { hide_provider_names } from './company-words.ts';
import { is_record } from './json.ts';
import { STAFF_DROP_KEYS } from './staff-rights.ts';

/** All but the last four characters hidden. */
export const staff_mask_id = (text: string): string =>
  text.length <= 4 ? text : 'X'.repeat(text.length - 4) + text.slice(-4);

/** An Aadhaar or PAN number, wherever it stands; some answers carry Aadhaar as a number. */
const IDENTITY = /^(\d{12}|[A-Z]{5}\d{4}[A-Z])$/;

/** The name on an Aadhaar card is no number, and who reviews an application has to read it. */
const IDENTITY_KEY = /aadhaar(?!_name$)|aadhar|uid_no|pan_no|pan_number|pannumber|^uid$|^pan$/i;

const is_text = (value: unknown): value is string | number =>
  typeof value === 'string' || typeof value === 'number';

/** What a staff member may see of an answer; `full` shows identity numbers whole. */
function staff_mask(value: unknown, full: boolean): unknown {
  if (Array.isArray(value)) return value.map((member) => staff_mask(member, full));
  if (is_record(value))
    return Object.fromEntries(
      Object.entries(value)
        .filter(([key]) => !STAFF_DROP_KEYS.has(key.toLowerCase()))
        .map(([key, member]) => {
          if (!full && is_text(member) && IDENTITY_KEY.test(key)) return [key, staff_mask_id(String(member))];
          if (key === 'remark' && typeof member === 'string') return [key, hide_provider_names(member)];
          return [key, staff_mask(member, full)];
        }),
    );
  return !full && is_text(value) && IDENTITY.test(String(value)) ? staff_mask_id(String(value)) : value;
}

type Body = Record<string, unknown>;

/** The filter that every good answer to a staff member passes. */
export const staff_answer =
  (action: string, full: boolean) =>
  (body: Body): Body => {
    const { total_amount: _, ...rest } = body;
    const results = staff_mask(without_money(action, body.results), full);
    return { ...rest, results, ...(is_record(body.sum) && { sum: staff_mask(body.sum, full) }) };
  };

function without_money(action: string, results: unknown): unknown {
  if (!is_record(results)) return results;
  if (action === 'dashboard') return { waiting: results.waiting ?? [] };
  if (action === 'recharge_filters') return { ...results, apis: [] };
  if (action === 'global_search') return { ...results, wallet: undefined };
  return results;
}
