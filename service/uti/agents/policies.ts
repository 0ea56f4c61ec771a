// Policies that an agent sells on the insurer's portal. Each is the ledger row of its premium.

import { type Paise, paise, percent_of, type Rate, rate, short_rupees } from '../../../contract/money.ts';
import { POLICY_FIELDS, type Policy } from '../../../contract/uti.ts';
import { in_their_form } from '../../database/columns.ts';
import { atomic, changes_row, exists, fetch_one, type Row } from '../../database/sql.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { read_record, text_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { lock_user, type Owner, wallet_move } from '../../money/ledger.ts';
import { credit_once } from '../../money/once.ts';
import { upline_chain } from '../../money/upline.ts';

/** In SQL, of a ledger row `p`. */
export const IS_POLICY = "p.mode = 'INSURANCEPOLICY' AND p.type = 'debit'";

/** An amount for the policy that the provider calls so. */
type ForPolicy = { amount: Paise; order_id: string; ref_id: string };

/** The ledger row of a premium, and who paid it. */
export const premium_of = ({ order_id, ref_id }: Omit<ForPolicy, 'amount'>) =>
  fetch_one<{ id: number } & Record<'user' | 'amount', string>>(
    `SELECT p.id, p.user, p.amount FROM paymentreq p WHERE p.orderid = ? AND p.reference = ? AND ${IS_POLICY}`,
    [order_id, ref_id],
  );

/**
 * Debits a premium once; false when it stands already, for the provider repeats a call whose reply it did not get. An
 * order id that the ledger knows otherwise is refused.
 */
export const debit_premium = (agent: Owner, premium: ForPolicy, remark: string): Promise<boolean> =>
  atomic(async () => {
    const { amount, order_id, ref_id: reference } = premium;
    const used = new ApiException('This order id was used before.', 'DUPLICATE');
    await lock_user(agent);
    const first = await premium_of(premium);
    if (first?.user === agent.username && paise(first.amount) === amount) return false;
    if (first || (await exists('paymentreq WHERE orderid = ?', [order_id]))) throw used;
    await wallet_move(agent, { type: 'debit', amount, mode: 'INSURANCEPOLICY', reference, remark, order_id });
    // Another agent's call may have taken the id in this very moment.
    if ((await premium_of(premium))?.user !== agent.username) throw used;
    return true;
  });

/** The first account with a rate gets all of it, each later one what his lies above that of the last who has one. */
async function insurance_commission(agent: Owner, payout: ForPolicy & { description: string }) {
  let below = rate(0);
  for (const account of await upline_chain(agent, 5, 'insurance')) {
    const own = rate(account.plan_rate);
    if (own <= 0) continue;
    const amount = percent_of(payout.amount, (own - below) as Rate);
    const remark = `Rs.${short_rupees(amount)} Commission Received For Insurance Policy (${payout.ref_id}) ${payout.description}`;
    await credit_once(account, {
      amount,
      mode: 'COMMISSION',
      reference: payout.order_id,
      remark,
      counterparty: agent.username,
    });
    below = own;
  }
}

/** Keeps the insurer's record and shares its commission, once. False when that was done before. */
export const share_payout = (
  agent: Owner,
  row: number,
  payout: ForPolicy,
  record: unknown,
): Promise<boolean> =>
  atomic(async () => {
    await lock_user(agent);
    const first = await changes_row(
      'UPDATE paymentreq SET policy_data = ?, is_payout = 1 WHERE id = ? AND COALESCE(is_payout, 0) = 0',
      [in_their_form('paymentreq', 'policy_data', write_json(record ?? {})), row],
    );
    const description = `${text_in(record, 'customerName')} (${text_in(record, 'policyNumber')})`;
    if (first) await insurance_commission(agent, { ...payout, description });
    return first;
  });

/** A ledger row as its agent sees it: in place of the insurer's record, what he may know of it. */
export function shown_policy<Sold extends Row>({ policy_data, is_payout, ...row }: Sold) {
  const record = read_record(String(policy_data ?? ''));
  const known = POLICY_FIELDS.map((field) => [field, cut(text_in(record, field), 120)]).filter(
    ([, text]) => text,
  );
  const [portal, lead] = [outside('insurance_pos'), text_in(record, 'leadId')];
  const page = `${portal}/proposal/payment_success?leadId=${encodeURIComponent(lead.toWellFormed())}`;
  return {
    ...row,
    receipt_url: Number(is_payout) === 1 && portal && lead ? page : null,
    policy: known.length > 0 ? (Object.fromEntries(known) as Policy) : null,
  };
}
