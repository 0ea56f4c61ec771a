// Hubble writes the brands' texts and names itself in them. Customers buy from us.

import { is_record, text_in } from '../../frame/json.ts';

const names_provider = (text: string) => /hubble/i.test(text);

const is_dropped = (entry: unknown) =>
  names_provider(typeof entry === 'string' ? entry : text_in(entry, 'text'));

const is_empty_section = (entry: unknown) =>
  is_record(entry) && Array.isArray(entry.items) && entry.items.length === 0;

/** Without the sentences, terms and steps that name the provider, and without sections that held nothing else. */
export function go_clean<T>(value: T): T {
  if (typeof value === 'string')
    return value
      .split(/(?<=[.!?])\s+/)
      .filter((sentence) => !names_provider(sentence))
      .join(' ')
      .trim() as T;
  if (typeof value !== 'object' || value === null) return value;
  const kept = Object.entries(value)
    .filter(([, entry]) => !is_dropped(entry))
    .map(([key, entry]) => [key, go_clean(entry)])
    .filter(([, entry]) => !is_empty_section(entry));
  return (Array.isArray(value) ? kept.map(([, entry]) => entry) : Object.fromEntries(kept)) as T;
}
