/** Reads JSON; numbers too long for JavaScript stay the digits that were sent. Null when it is none. */
export function read_json(sent: string): unknown {
  // Some companies begin with a byte order mark.
  const text = sent.replace(/^\uFEFF/, '');
  try {
    const value = JSON.parse(text);
    return /\d{16}/.test(text) ? JSON.parse(text.replace(TEXT_OR_LONG_NUMBER, exact)) : value;
  } catch {
    return null;
  }
}

// A function called for every value would take a second for each megabyte of a list.
const TEXT_OR_LONG_NUMBER = /"[^"\\]*(?:\\.[^"\\]*)*"|(?<![\w.+-])-?\d{16,}[\d.eE+-]*/gs;

const exact = (found: string): string =>
  /^-?\d+$/.test(found) && !Number.isSafeInteger(Number(found)) ? `"${found}"` : found;

export const is_record = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** What a table itself holds under a name from outside; `table[name]` would also find "constructor". */
export const own = <Value>(table: Record<string, Value>, name: string): Value | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined;

/** The object that a company sends either alone or as the first of a list. */
export function first_record(value: unknown): Record<string, unknown> | undefined {
  const first: unknown = Array.isArray(value) ? value[0] : value;
  return is_record(first) ? first : undefined;
}

/** A JSON object, or an empty one for anything else. */
export function read_record(text: string): Record<string, unknown> {
  const value = read_json(text);
  return is_record(value) ? value : {};
}

/** Never fails: NaN and infinity become 0, and half a character becomes the sign for a broken one. */
export const write_json = (value: unknown): string =>
  JSON.stringify(value, (_key, part) => {
    if (typeof part === 'string') return part.toWellFormed();
    if (typeof part === 'bigint') return String(part);
    return typeof part === 'number' && !Number.isFinite(part) ? 0 : part;
  });

/** What stands at a path such as "data.payment.id" in somebody's answer; undefined where the path ends early. */
export const value_in = (answer: unknown, path: string): unknown =>
  path.split('.').reduce((part, name) => (is_record(part) ? own(part, name) : undefined), answer);

/** The text or number at such a path; empty for anything else. */
export function text_in(answer: unknown, path: string): string {
  const value = value_in(answer, path);
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}

/** A number, also one that came as text; null for anything else. */
export function as_number(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : null;
}

export const number_in = (answer: unknown, path: string): number | null => as_number(value_in(answer, path));

/** The members of a stored JSON list or object; none for anything else. */
export function read_list<T = unknown>(text: string | null): T[] {
  const value = read_json(text ?? '');
  return typeof value === 'object' && value !== null ? Object.values(value) : [];
}

/** A flag in somebody's answer, which may write its no as a text. */
export const is_yes = (flag: unknown): boolean => Boolean(flag) && !/^(0|false)$/i.test(String(flag));

/** Whether a stored or answered value says anything: the text "0" says as little as the number. */
export const is_filled = (value: unknown): boolean => Boolean(value) && value !== '0';
