// What a plan earns on a gift card. The service prices by it, and the commission screen tries rules with it.

import { flat, minus, NOTHING, type Paise, percent_of, plus, rate, share_of_percent } from './money.ts';

export const GC_TYPES = {
  share_pct: { label: 'Share of Hubble discount', unit: '%' },
  commission_percent: { label: 'Commission on amount', unit: '%' },
  commission_flat: { label: 'Commission per order', unit: '₹' },
  charge_percent: { label: 'Charge on amount', unit: '%' },
  charge_flat: { label: 'Charge per order', unit: '₹' },
} as const;

export type RuleType = keyof typeof GC_TYPES;

export type GiftRule = { rtype: RuleType; val: string };

/** Where a rule applies. The key is empty for all gift cards, else a category's code or a brand's id. */
export type Place = { scope: 'all' | 'cat' | 'brand'; skey: string };

export type SavedRule = Place & GiftRule & { plan: string };

export const EVERYWHERE: Place = { scope: 'all', skey: '' };

/** The places whose rules reach a brand; the first that has one for a plan decides. */
export const places_of = ({ id, cats }: { id: string; cats: string[] }): Place[] => [
  { scope: 'brand', skey: id },
  ...cats.map((skey): Place => ({ scope: 'cat', skey })),
  EVERYWHERE,
];

/** Hubble's discount on an order: all that there is to share. */
export const pool_of = (amount: Paise, discount: string | null): Paise => percent_of(amount, rate(discount));

/** A commission is above 0, a charge below. */
export function gc_earning(rule: GiftRule | undefined, amount: Paise, discount: string | null): Paise {
  const value = rate(rule?.val);
  switch (rule?.rtype) {
    case 'share_pct':
      return share_of_percent(amount, rate(discount), value);
    case 'commission_percent':
      return percent_of(amount, value);
    case 'commission_flat':
      return flat(value);
    case 'charge_percent':
      return minus(NOTHING, percent_of(amount, value));
    case 'charge_flat':
      return minus(NOTHING, flat(value));
    default:
      return NOTHING;
  }
}

/** Shares a pool by the earnings of a chain, the buyer's first. Each one above is compared with the one right below. */
export function share_pool(pool: Paise, earnings: Paise[]) {
  const [earn = NOTHING, ...higher] = earnings;
  const above = higher.map((own, below) => (own > earnings[below]! ? minus(own, earnings[below]!) : NOTHING));
  return { earn, above, company: minus(pool, plus(earn, ...above)) };
}

/** How the refusal of rules that lose money begins. */
export const LOSING_RULES = "Hubble's discount is lower than this commission, so we would lose money";
