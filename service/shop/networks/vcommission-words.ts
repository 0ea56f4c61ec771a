// vCommission says little about a store in fields of its own: name, domain and payout are read from hints.

import { maybe_paise, short_rupees } from '../../../contract/money.ts';
import { text_in, value_in } from '../../frame/json.ts';

export const first_of = (entry: unknown, list: string): unknown => {
  const items = value_in(entry, list);
  return Array.isArray(items) ? items[0] : undefined;
};

export const in_rupees = (entry: unknown): boolean =>
  (text_in(entry, 'currency') || 'INR').toUpperCase() === 'INR';

const AFTER_THE_NAME = /\s(?:(?:Android|iOS|Mobile|CPS|CPA|CPL|CPI|CPT|CPR|Ecommerce|Utility)\b|-[a-z0-9])/i;

/** From titles such as "Shoebox.in Ecommerce CPS - India" and "Quick Loan Android CPL - India". */
export function vc_names(campaign: unknown): [name: string, domain: string] {
  const title = text_in(campaign, 'title').trim();
  const [first = ''] = title.split(/\s/);
  if (/^[a-z0-9-]+(\.[a-z0-9-]+)+$/i.test(first)) return [first.split('.')[0]!, first.toLowerCase()];
  const host = URL.parse(text_in(campaign, 'preview_url'))?.hostname ?? '';
  const domain = /play\.google\.|apps\.apple\./.test(host) ? '' : host.replace(/^www\./, '');
  return [title.split(AFTER_THE_NAME)[0]!.trim() || title, domain];
}

/** A percent stands in the same field as an amount. Both texts are empty where nothing can be promised. */
export function vc_payout(campaign: unknown): [payout: string, type: string] {
  const [payout, goal] = [first_of(campaign, 'payouts'), first_of(campaign, 'goals')];
  const fixed = value_in(payout, 'fixedPayout');
  const amount = maybe_paise(
    value_in(payout, 'payout') ?? fixed ?? value_in(first_of(goal, 'payouts'), 'payout'),
  );
  if (amount === null || amount <= 0) return ['', ''];
  const hints = [
    ...['type', 'payout_type', 'payoutType', 'payout_model'].map((field) => value_in(payout, field)),
    value_in(goal, 'payout_model'),
    ...['payout_model', 'payoutModel'].map((field) => value_in(campaign, field)),
  ];
  if (/percent|rev_?share|revenue|%/i.test(JSON.stringify(hints)) || maybe_paise(fixed) === 0)
    return [short_rupees(amount), 'Per Sale(%)'];
  if (!in_rupees(campaign)) return ['', ''];
  return [
    short_rupees(amount),
    /^(cps|cpo|revshare)$/i.test(text_in(campaign, 'model')) ? 'Per Sale' : 'Per Lead',
  ];
}

/** The store's link with our number in `p1`, wherever the template has room for it. */
export function with_sub_id(template: string, sub_id: string): string {
  const [address = '', ...fragment] = template
    .replaceAll('{your-transaction-id}', sub_id)
    .replaceAll('{your-sub-aff-id}', 'app')
    .split('#');
  const filled = address.replace(/([?&]p1=)(?=&|$)/, `$1${sub_id}`);
  const whole = /[?&]p1=/.test(filled) ? filled : `${filled}${filled.includes('?') ? '&' : '?'}p1=${sub_id}`;
  return [whole, ...fragment].join('#');
}
