import type { GiftCredit } from '../../../contract/gift-desk.ts';
import {
  type GiftRule,
  gc_earning,
  type Place,
  places_of,
  pool_of,
  type SavedRule,
  share_pool,
} from '../../../contract/gift-rules.ts';
import type { GiftEffect } from '../../../contract/gifts.ts';
import { minus, type Paise, paise } from '../../../contract/money.ts';
import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { upline_chain } from '../../money/upline.ts';
import type { Brand } from '../catalogue/brands.ts';

/** Every rule, by `rule_key`. */
export type Rules = Map<string, SavedRule>;

/** Without case, as the table's own key is. */
export const rule_key = ({ scope, skey }: Place, plan: string): string =>
  `${scope}\n${skey}\n${plan}`.toLowerCase();

export async function gc_load_rules(): Promise<Rules> {
  const rows = await fetch_all<SavedRule>(
    'SELECT scope, skey, plan, rtype, val FROM hubble_rates ORDER BY scope, skey, plan',
  );
  return new Map(rows.map((rule) => [rule_key(rule, rule.plan), rule]));
}

export const gc_pick = (rules: Rules, plan: string | null, brand: Pick<Brand, 'id' | 'cats'>) =>
  places_of(brand)
    .map((place) => rules.get(rule_key(place, plan ?? '')))
    .find(Boolean);

/** A rule as its owner sees it: a share of the discount reads as a percentage of the card, which does not tell the discount. */
export function gc_effect(rule: GiftRule | undefined, discount: string | null): GiftEffect {
  if (!rule || Number(rule.val) <= 0) return { effect: 'none', mode: 'none', rate: 0 };
  if (rule.rtype === 'share_pct')
    return { effect: 'commission', mode: 'percent', rate: gc_earning(rule, paise(100), discount) / 100 };
  return {
    effect: rule.rtype.startsWith('commission') ? 'commission' : 'charge',
    mode: rule.rtype.endsWith('_flat') ? 'flat' : 'percent',
    rate: Number(rule.val),
  };
}

/** What the buyer pays for cards of this value, and who above him earns what. Not `ok` when the company would lose. */
export async function gc_quote(user: Pick<Account, 'id'>, brand: Brand, amount: Paise) {
  const [chain, rules] = await Promise.all([upline_chain(user), gc_load_rules()]);
  const pool = pool_of(amount, brand.discount_pct);
  const earnings = chain.map(({ plan_name }) =>
    gc_earning(gc_pick(rules, plan_name, brand), amount, brand.discount_pct),
  );
  const { earn, above, company } = share_pool(pool, earnings);
  const credits = above
    .map(
      (share, below): GiftCredit => ({
        from: chain[below]!.username,
        to: chain[below + 1]!.username,
        amount: share / 100,
      }),
    )
    .filter((credit) => credit.amount > 0);
  return { debit: minus(amount, earn), earn, pool, credits, company, ok: company >= 0 };
}
