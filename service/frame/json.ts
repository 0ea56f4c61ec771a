/** Reads JSON; numbers too long for JavaScript stay the digits that were sent. Null when it is none. */
export function read_json(text: string): unknown {
  try {
    return JSON.parse(text, exact as (key: string, value: unknown) => unknown);
  } catch {
    return null;
  }
}

const exact = (_key: string, value: unknown, context: { source?: string }) =>
  typeof value === 'number' && !Number.isSafeInteger(value) && /^-?\d+$/.test(context.source ?? '')
    ? context.source
    : value;

export const is_record = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A JSON object, or an empty one for anything else. */
export function read_record(text: string): Record<string, unknown> {
  const value = read_json(text);
  return is_record(value) ? value : {};
}

/** Never fails: what JSON has no word for becomes 0. */
export const write_json = (value: unknown): string =>
  JSON.stringify(value, (_key, part) =>
    typeof part === 'bigint' ? String(part) : typeof part === 'number' && !Number.isFinite(part) ? 0 : part,
  );
