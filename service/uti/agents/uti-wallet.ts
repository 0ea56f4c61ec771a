// Applications that an agent makes on UTI's own portal. All that we know of a charged one stands in the ledger.

import { minus, type Paise, paise } from '../../../contract/money.ts';
import type { CardType } from '../../../contract/uti.ts';
import { atomic, exists, fetch_all, fetch_one } from '../../database/sql.ts';
import { type Account, account_by_username } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { cut } from '../../frame/text.ts';
import { lock_user, type Owner, wallet_move } from '../../money/ledger.ts';
import { credit_once, refund_order } from '../../money/once.ts';
import { plan_of } from '../../money/plans.ts';
import { kept_by_newcomer } from '../../money/shares.ts';
import { upline_chain } from '../../money/upline.ts';

/** In SQL, of a ledger row `p`. The column `orderid` will not do: it stays empty when another row has that value. */
export const CHARGE = {
  is: "p.mode = 'UTIAGENT' AND p.type = 'debit'",
  order_id: 'SUBSTRING(p.reference, 4)',
  refunded: `EXISTS(SELECT 1 FROM paymentreq r WHERE r.reference = CONCAT('TXN', SUBSTRING(p.reference, 4))
    AND r.user = p.user AND r.type = 'credit' AND r.status = 'success' AND r.mode <> 'COMMISSION')`,
};

export const CHARGE_STATUS = `IF(${CHARGE.refunded}, 'refunded', p.status)`;

export const card_type = (word: string): CardType => (word.toUpperCase() === 'E' ? 'E' : 'P');

/** Nothing means that the plan has no price for the card. */
export const uti_wallet_rate = async (account: Pick<Account, 'plan_name'>, type: string): Promise<Paise> =>
  paise((await plan_of(account))[card_type(type) === 'E' ? 'uti_ewallet_epan' : 'uti_ewallet_physical'] ?? 0);

/** The charge for an application, and whose it is. */
export const uti_charge_of = (order_id: string) =>
  fetch_one<Record<'user' | 'amount', string> & { refunded: number }>(
    `SELECT p.user, p.amount, ${CHARGE.refunded} AS refunded FROM paymentreq p WHERE p.reference = ? AND ${CHARGE.is}`,
    [`UTI${order_id}`],
  );

const MARGIN = 'UTI PAN Commission';

/** An account without a price is passed over. Every other sets the level for the next, up or down. */
async function uti_agent_commission(agent: Account, price: Paise, { order_id, applicant, type }: Applied) {
  const [, ...above] = await upline_chain(agent, 4);
  let level = price;
  for (const account of above) {
    const rate = await uti_wallet_rate(account, type);
    if (rate <= 0) continue;
    await credit_once(account, {
      amount: minus(level, rate),
      mode: 'COMMISSION',
      reference: `TXN${order_id}`,
      remark: `${MARGIN}: ${applicant} - ${order_id}`,
      counterparty: agent.username,
    });
    level = rate;
  }
}

type Applied = { order_id: string; type: CardType; applicant: string; application_no: string };

/** Charges an application and pays the chain, once; false when this agent's charge stands already. */
export const uti_agent_charge = (agent: Account, price: Paise, applied: Applied): Promise<boolean> =>
  atomic(async () => {
    const { order_id, type, applicant, application_no } = applied;
    await lock_user(agent);
    const charge = await uti_charge_of(order_id);
    if (charge && (charge.refunded || charge.user !== agent.username))
      throw new ApiException('This application was refunded, or is another agent’s.', 'DUPLICATE');
    if (charge) return false;
    const about = `UTI PAN ${type === 'E' ? 'e-PAN ' : ''}${applicant} (${application_no}) By Agent ${agent.insurance_id}`;
    await wallet_move(agent, {
      type: 'debit',
      amount: price,
      mode: 'UTIAGENT',
      reference: `UTI${order_id}`,
      remark: cut(about, 200),
      order_id,
    });
    await uti_agent_commission(agent, price, applied);
    return true;
  });

/** Gives a charge back and takes its margins back, each once. False when the agent had his money already. */
export const uti_agent_refund = (
  agent: Owner,
  charge: { amount: string },
  order_id: string,
  reason: string,
) =>
  atomic(async () => {
    const remark = `REFUND: UTI PAN ${order_id}${reason && ` - ${reason}`}`;
    // It locks the agent, so that of two calls at once the second also sees what the first took back.
    const returned = await refund_order(agent, paise(charge.amount), order_id, 'UTIAGENT', remark);
    const margins = await fetch_all<Record<'user' | 'amount', string>>(
      `SELECT user, amount FROM paymentreq WHERE reference = ? AND mode = 'COMMISSION' AND type = 'credit'
         AND status = 'success' AND bank = ? AND LOCATE(?, remark) = 1 ORDER BY id`,
      [`TXN${order_id}`, agent.username, MARGIN],
    );
    for (const { user, amount } of margins)
      await take_back(user, paise(amount), agent, order_id).catch(kept_by_newcomer(order_id, user));
    return returned;
  });

async function take_back(user: string, amount: Paise, agent: Owner, order_id: string): Promise<void> {
  const reference = `RVC${order_id}`;
  const account = await account_by_username(user);
  const taken = await exists("paymentreq WHERE reference = ? AND type = 'debit' AND user = ?", [
    reference,
    user,
  ]);
  if (!account || taken) return;
  const remark = `Commission reversed: UTI PAN refund ${order_id}`;
  await wallet_move(
    account,
    { type: 'debit', amount, mode: 'COMMISSION', reference, remark, counterparty: agent.username },
    { enforce_balance: false },
  );
}
