// The one-time fees of this room: taken when a member asks for a service, and the site owner's once he has it.

import { maybe_paise, NOTHING, type Paise } from '../../contract/money.ts';
import { savepoint } from '../database/sql.ts';
import { type Account, account_by_id } from '../frame/account.ts';
import { log } from '../frame/log.ts';
import type { Site } from '../frame/site.ts';
import { type Owner, wallet_move } from '../money/ledger.ts';
import { credit_once } from '../money/once.ts';

export type Fee = { buyer: Owner; amount: Paise; order_id: string };

export const fee_of = (setting: unknown): Paise => maybe_paise(setting) ?? NOTHING;

export const purchase_words = (service: string, { username, owner_name }: Account): string =>
  `Purchase ${service}: ${username} - ${owner_name}`;

/** Gives the wallet after it; nothing for a service that is free. */
export const take_fee = async ({ buyer, amount, order_id }: Fee, mode: string, remark: string) =>
  amount > 0
    ? wallet_move(buyer, { type: 'debit', amount, mode, reference: `INS${order_id}`, remark, order_id })
    : undefined;

/** What goes wrong here is the owner's loss: the member keeps the service that he paid for. */
export async function pass_fee_on(fee: Fee, site: Partial<Site>, remark: string): Promise<void> {
  const { buyer, amount, order_id } = fee;
  const owner = await account_by_id(site.users ?? 0);
  if (!owner) return;
  const credit = { amount, mode: 'COMMISSION', reference: `TXN${order_id}`, remark, order_id };
  await savepoint<unknown>(
    () => credit_once(owner, { ...credit, counterparty: buyer.username }),
    (error) => log('fees', error, `${order_id}:`),
  );
}
