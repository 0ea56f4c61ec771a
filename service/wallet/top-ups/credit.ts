import { type Paise, paise, plus, rupees, short_rupees } from '../../../contract/money.ts';
import { fitting } from '../../database/columns.ts';
import { atomic, execute, fetch_one, fetch_value } from '../../database/sql.ts';
import { type Account, account_by_username } from '../../frame/account.ts';
import { after_response } from '../../frame/answer.ts';
import { now } from '../../frame/clock.ts';
import { log } from '../../frame/log.ts';
import { cut } from '../../frame/text.ts';
import { notify_addmoney } from '../../messaging/inbox.ts';
import { send_template } from '../../messaging/templates.ts';
import { type DueBonus, promo_settle } from '../../money/promo/bonus.ts';
import { method_of } from './methods.ts';
import { is_open, is_payable, rpay_is_intent, TOP_UPS, type TopUp } from './order.ts';

/** What rooms above this one do once a top-up is in the wallet. */
export type AfterCredit = (order_id: string) => Promise<void>;

export type Credit = {
  credit: Paise;
  /** What the payer gave, where a fee was taken from it. */
  before_fee?: Paise;
  remark: string;
  /** Takes the place of the row's reference. */
  reference?: string;
  /** What the text message says beyond the usual; false for none. */
  sms?: { RRN?: string; DATETIME?: string } | false;
  /** Decided by the office, whatever the gateway says. */
  by_hand?: true;
};

const id_of = ({ orderid, reference }: TopUp): string => orderid || reference;

type Owner = Pick<Account, 'id' | 'balance' | 'owner_name' | 'mobile_no' | 'email_id'>;

/** What a promotion code gives for the top-up, on no more than was asked for. */
async function promo_bonus(top_up: TopUp, { credit, before_fee = credit }: Credit): Promise<DueBonus> {
  const payer = await account_by_username(top_up.user);
  if (!payer) return;
  return promo_settle(payer, {
    service: 'addmoney',
    order_id: id_of(top_up),
    amount: Math.min(before_fee, paise(top_up.amount)) as Paise,
    method: method_of(top_up.bank),
    operator: '',
    made_at: top_up.date_time,
  });
}

/**
 * The row is locked by its number and then read: who comes second waits, and finds it credited. The money counts from
 * today on, whenever the payment was begun.
 */
const write_credit = (
  top_up: TopUp,
  { credit, remark, reference = top_up.reference, by_hand }: Credit,
  pay_bonus: DueBonus,
) =>
  atomic(async () => {
    const row = await fetch_one<TopUp>(`${TOP_UPS} AND id = ? FOR UPDATE`, [top_up.id]);
    if (!row || !(by_hand ? is_open(row) : is_payable(row))) return null;
    const owner = await fetch_one<Owner>(
      'SELECT id, balance, owner_name, mobile_no, email_id FROM loginusers WHERE username = ? FOR UPDATE',
      [top_up.user],
    );
    if (!owner) return null;
    const balance = plus(paise(owner.balance), credit);
    await execute(
      `UPDATE paymentreq SET date_time = NOW(), amount = ?, balance = ?, status = 'success', remark = ?, reference = ?
       WHERE id = ?`,
      [rupees(credit), rupees(balance), fitting('paymentreq.remark', remark), cut(reference, 100), top_up.id],
    );
    await execute('UPDATE loginusers SET balance = ? WHERE id = ?', [rupees(balance), owner.id]);
    if (!pay_bonus) return { owner, balance };
    await pay_bonus();
    const with_bonus = await fetch_value('SELECT balance FROM loginusers WHERE id = ?', [owner.id]);
    return { owner, balance: paise(with_bonus) };
  });

/**
 * The one credit at the end of every path. Gives the whole balance after it, or null when the order can no longer be
 * paid or its owner is gone. Call it outside transactions: what follows it may call a provider.
 */
export async function job_credit_order(
  top_up: TopUp,
  how: Credit,
  after_credit: AfterCredit,
): Promise<Paise | null> {
  // A recharge earns by codes of its own.
  const bonus = (await rpay_is_intent(top_up)) ? undefined : await promo_bonus(top_up, how);
  const written = await write_credit(top_up, how, bonus);
  if (!written) return null;
  const { owner, balance } = written;
  const order_id = id_of(top_up);
  await after_credit(order_id).catch((error) => log('rpay', error, `after credit ${order_id}:`));
  // The recharge tells of itself. Where none came of the payment, its money is in the wallet like any other.
  if (await rpay_is_intent(top_up, 'running', 'done')) return balance;
  await notify_addmoney(top_up.user, how.credit);
  const variables = {
    NAME: owner.owner_name ?? '',
    AMOUNT: short_rupees(how.credit),
    ORDER_ID: order_id,
    RRN: 'N/A',
    DATETIME: now(),
    BALANCE: short_rupees(balance),
    EMAIL: owner.email_id ?? '',
    ...how.sms,
  };
  if (how.sms !== false)
    after_response(() => send_template('ADDMONEY_CREDIT', owner.mobile_no ?? '', variables));
  return balance;
}
