// Customers buy from us: who stands behind a service is not their business.

import { companys_reason } from './about-us.ts';
import { first_capital } from './text.ts';

const NAMES = '(?:pay2new|mobikwik|rechpay|hubble|cuelinks|upigateway|tezgateway|tezexchange)';

/** A company that begins a sentence by naming itself, as in "TezExchange: completed". */
const SPEAKER = new RegExp(`(^|[.!?]\\s+)${NAMES}\\s*:\\s+(\\S)`, 'gi');

/** A name with the word before it, unless it is part of an address or of a longer name. */
const NAMED = new RegExp(`(?:\\b([a-z]+)(\\s+))?(?<![\\w@/])${NAMES}(?!\\w|\\.\\w)`, 'gi');

/** After these words the name stands before a noun, as in "your Hubble id". */
const BEFORE_A_NOUN =
  /^(?:the|this|that|an?|any|no|our|your|my|his|her|its|their|new|old|invalid|wrong|unknown|missing)$/i;

function service_for(_: string, before = '', blank = '', at = 0, text = ''): string {
  if (BEFORE_A_NOUN.test(before)) return `${before.replace(/^(a)n$/i, '$1')}${blank}service`;
  const begins = !before && /(?:^|[.!?]\s+)$/.test(text.slice(0, at));
  return `${before}${blank}${begins ? 'The' : 'the'} service`;
}

/**
 * A sentence as everybody outside the office reads it, without the names of the companies behind us. It is for
 * messages and remarks, not for addresses or people's names, in which such a word may stand.
 */
export const outside_words = (text: string): string =>
  text
    .replace(SPEAKER, (_, before: string, first: string) => before + first_capital(first))
    .replace(NAMED, service_for);

/** The remarks in a list of what companies have answered. */
export const with_outside_remarks = <Listed extends object>(rows: Listed[]) =>
  rows.map((row) => {
    const remark = String('remark' in row ? (row.remark ?? '') : '');
    return { ...row, remark: outside_words(companys_reason(remark)) };
  });
