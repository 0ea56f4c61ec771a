import { XMLParser } from 'fast-xml-parser';
import { is_record, read_json, write_json } from '../frame/json.ts';
import type { Provider, ProviderResult } from './providers.ts';

type Answer = Record<string, unknown> | unknown[];

const xml = new XMLParser({ parseTagValue: false, ignoreDeclaration: true, ignorePiTags: true });

/** The elements below the root; its own name differs from provider to provider. */
function read_xml(body: string): Answer {
  try {
    const [root] = Object.values(xml.parse(body, true));
    return is_record(root) ? root : {};
  } catch {
    return {};
  }
}

/** A provider's answer as a map; empty when it cannot be read. */
export function parse_provider_body(format: string, body: string): Answer {
  const text = body.trim();
  switch (format.trim().toLowerCase()) {
    case 'json': {
      const value = read_json(text);
      return typeof value === 'object' && value !== null ? (value as Answer) : {};
    }
    case 'xml':
      return read_xml(text);
    default:
      return Object.fromEntries(new URLSearchParams(text));
  }
}

/** The value at a path such as "data.0.status". */
function nested_value(data: unknown, path: string): unknown {
  if (path === '') return undefined;
  let value = data;
  for (const part of path.split('.')) {
    if (typeof value !== 'object' || value === null || !Object.hasOwn(value, part)) return undefined;
    value = (value as Record<string, unknown>)[part];
  }
  return value ?? undefined;
}

export function provider_text(value: unknown): string {
  if (value === undefined || value === null) return '';
  if (typeof value === 'boolean') return value ? 'TRUE' : 'FALSE';
  return typeof value === 'object' ? write_json(value) : String(value);
}

export const text_at = (data: unknown, path: string): string => provider_text(nested_value(data, path));

/** True when a list such as "SUCCESS, DONE" names the word; an empty word is in no list. */
export const word_in = (list: string, word: string): boolean => {
  const wanted = word.trim().toUpperCase();
  return wanted !== '' && list.split(',').some((one) => one.trim().toUpperCase() === wanted);
};

/** What a status word of this provider means; one that it never told us about leaves the order open. */
export function state_of(
  { success_value, failed_value }: Pick<Provider, 'success_value' | 'failed_value'>,
  word: string,
): ProviderResult['status'] {
  if (word_in(success_value, word)) return 'Success';
  return word_in(failed_value, word) ? 'Failed' : 'Pending';
}
