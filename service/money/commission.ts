import { type Paise, rate, short_rupees } from '../../contract/money.ts';
import type { Account } from '../frame/account.ts';
import { credit_all, type Movement, type Owner } from './ledger.ts';
import { credit_if_net_zero, credit_once } from './once.ts';
import { calc_margin, plan_columns } from './plans.ts';
import { sale_words } from './sale-words.ts';
import { upline_chain } from './upline.ts';

/** A sale as the accounts above the seller see it. */
export type Sale = {
  order_id: string;
  number: string;
  operator: string;
  amount: Paise;
  /** The plan column that prices it, and how its rates are meant. */
  column: string;
  type: string;
};

/** What one account above the seller earns, and through whom. */
type Share = { to: Owner; through: string; margin: Paise };

/**
 * Each account above the seller earns what lies between its own plan and the one below.
 * Nothing here needs a lock: read it before the transaction that pays.
 */
export async function commission_shares(
  seller: Pick<Account, 'id'>,
  { amount, column, type }: Pick<Sale, 'amount' | 'column' | 'type'>,
): Promise<Share[]> {
  const rate_column = (await plan_columns()).get(column.toLowerCase());
  const chain = rate_column ? await upline_chain(seller, 4, rate_column) : [];
  return chain.slice(1).flatMap((above, at) => {
    const below = chain[at]!;
    const margin = calc_margin(rate(below.plan_rate), rate(above.plan_rate), amount, type);
    return margin > 0 ? [{ to: above, through: below.username, margin }] : [];
  });
}

const commission = ({ margin, through }: Share, sale: Sale): Movement => ({
  type: 'credit',
  amount: margin,
  mode: 'COMMISSION',
  reference: `TXN${sale.order_id}`,
  order_id: sale.order_id,
  counterparty: through,
  remark: `Rs.${short_rupees(margin)}, ${sale.column}, Commission, ${sale_words(sale.number, sale.operator, sale.amount)}`,
});

/**
 * Pays the shares inside the transaction that moves the order out of pending. That happens once to an order,
 * so nobody can have been paid for it before.
 */
export const pay_commissions = (shares: Share[], sale: Sale): Promise<void> =>
  credit_all(shares.map((share) => [share.to, commission(share, sale)] as const));

/**
 * Pays the chain above the seller for an order that may have been paid before; `again` when an administrator
 * confirms one whose commissions were taken back.
 */
export async function distribute_commission(
  seller: Pick<Account, 'id'>,
  sale: Sale,
  { again = false } = {},
): Promise<void> {
  const credit = again ? credit_if_net_zero : credit_once;
  for (const share of await commission_shares(seller, sale)) await credit(share.to, commission(share, sale));
}
