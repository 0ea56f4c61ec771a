import type { UserType } from '../../contract/account.ts';

/** What people read for the keys that the service stores. */
const WORDS: Record<UserType | 'paywait' | 'process', string> = {
  mainadmin: 'Administrator',
  wluser: 'White label',
  supdistributor: 'Super distributor',
  distributor: 'Distributor',
  retailer: 'Retailer',
  apipartner: 'API partner',
  staff: 'Staff',

  paywait: 'Payment wait',
  process: 'Pending',
};

/** An account's type or a status in words. What is a word already stays as it is. */
export function inWords(key: unknown): string {
  const text = String(key ?? '');
  const known = text.toLowerCase() as keyof typeof WORDS;
  return Object.hasOwn(WORDS, known) ? WORDS[known] : text;
}

/**
 * Marks a figure, name, code or state for browsers that translate: it may change in its place, and there the translation
 * of the first one would stay. What is longer is a sentence.
 */
export const asWritten = (value: unknown) =>
  typeof value === 'number' || (typeof value === 'string' && value.length <= 40) ? 'no' : undefined;
