import { minus, NOTHING, type Paise, paise, short_rupees } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import type { PaidOrder } from '../../money/order-kind.ts';
import { plan_of } from '../../money/plans.ts';
import { distribute_commission, type Share } from '../../money/shares.ts';
import { upline_chain } from '../../money/upline.ts';

/** What an e-PAN costs us: it is not sold below that, and nobody earns out of it. */
export const EPAN_COST = paise(70);
const EPAN_DEFAULT = paise(107);

type Priced = Pick<Account, 'plan_name'> & { e_pan_rate?: unknown };
type Column = 'p_pan_card' | 'e_pan_card';

export const card_column = (mode: string): Column => (mode === 'E' ? 'e_pan_card' : 'p_pan_card');

/** The account's own price, else its plan's, else the usual one. */
export async function epan_rate(account: Priced): Promise<Paise> {
  const prices = [account.e_pan_rate, (await plan_of(account)).e_pan_card];
  return prices.map((price) => paise(price ?? 0)).find((price) => price > 0) ?? EPAN_DEFAULT;
}

export const pan2_rate = async (account: Priced, column: Column): Promise<Paise> =>
  column === 'e_pan_card' ? epan_rate(account) : paise((await plan_of(account))[column] ?? 0);

type Sold = Record<'mode' | 'application_no' | 'name', string>;

/**
 * The money stands at a level that only falls on its way up: each account earns the step down to its own price.
 * One without a price, or with a higher one, leaves the level as it is.
 */
export async function pancard_shares({ owner, price }: PaidOrder, sold: Sold): Promise<Share[]> {
  const column = card_column(sold.mode);
  const floor = column === 'e_pan_card' ? EPAN_COST : NOTHING;
  const [, ...above] = await upline_chain(owner, 5);
  const shares: Share[] = [];
  let [level, through] = [price, owner.username];
  for (const account of above) {
    const rate = await pan2_rate(account, column);
    const next = Math.max(rate, floor) as Paise;
    if (rate > 0 && next < level) {
      const amount = minus(level, next);
      const remark = `Rs.${short_rupees(amount)} Commission Received For PAN 2.0 Application (${sold.application_no}) ${sold.name}`;
      shares.push({ to: account, through, amount, remark });
      level = next;
    }
    through = account.username;
  }
  return shares;
}

/** Pays those who hold nothing of the application yet. */
export const pancard_commission = async (order: PaidOrder, sold: Sold): Promise<void> =>
  distribute_commission(order, await pancard_shares(order, sold));
