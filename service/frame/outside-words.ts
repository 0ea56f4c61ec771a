// Customers buy from us: who stands behind a service is not their business.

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

const KEYS = '(?:api|token|secret|credentials?|client|merchant|username|user name|password|ip)';
const OUR_ACCESS = new RegExp(
  `unauthori[sz]ed|white ?list|\\b(?:invalid|wrong|expired|missing|inactive)\\b.*\\b${KEYS}\\b|` +
    `\\b${KEYS}\\b.*\\b(?:invalid|wrong|expired|not allowed|denied)\\b`,
  'i',
);

/** Whether a company turns us away: its "failed" is then about our key or address, and about nothing that we asked. */
export const turns_us_away = (said: string): boolean => OUR_ACCESS.test(said);

/** The same, or what our balance there is, or the line between us. */
export const is_about_us = (said: string): boolean =>
  turns_us_away(said) ||
  /insufficient|balance is low|\b(low|enough) balance|curl error|json response/i.test(said);

/** Why a company refuses, as shops read it: of "insufficient balance" they would think that their wallet is empty. */
export const companys_reason = (said: string): string =>
  is_about_us(said) ? 'The service is not available right now.' : said;

/** The remarks in a list of what companies have answered. */
export const with_outside_remarks = <Listed extends object>(rows: Listed[]) =>
  rows.map((row) => {
    const remark = String('remark' in row ? (row.remark ?? '') : '');
    return { ...row, remark: outside_words(companys_reason(remark)) };
  });
