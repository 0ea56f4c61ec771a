import { paise } from '../../../contract/money.ts';
import type { Payout } from '../../../contract/wallet-desk.ts';
import { numbers_before } from '../../accounts/leader-numbers.ts';
import { atomic, changes_row, fetch_all, fetch_one } from '../../database/sql.ts';
import { account_by_username, may_enter } from '../../frame/account.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { param, param_int, report_page } from '../../frame/input.ts';
import { read_record, text_in } from '../../frame/json.ts';
import { KEYS_CHANGED, KEYS_MARK } from '../../frame/keys-mark.ts';
import { notify_user } from '../../messaging/inbox.ts';
import { wallet_move } from '../../money/ledger.ts';
import { ask_about_hand, ask_about_utr } from '../../money/typed-twice.ts';
import { bank_record, IS_PAYOUT } from './request.ts';

const STATUSES = ['process', 'success', 'failed'];

type Listed = Omit<Payout, 'beneficiary_name' | 'ifsc' | 'doubt'> & {
  user_id: number | null;
  bank_details: string | null;
  user_status: string | null;
  user_bank: string | null;
  keys_now: string | null;
};

/** Somebody else may have asked for it: what was done against him since must be read before the money is sent. */
function doubt_about(payout: Listed, numbers: Map<number | null, string>): string {
  const { status, bank, bank_details, user_id, user_status, user_bank, keys_now } = payout;
  const before = numbers.get(user_id);
  if (status !== 'process' || user_status === null) return '';
  const asked_under = text_in(read_record(bank_details ?? ''), 'asked_under') || keys_now;
  const reasons = [
    !may_enter({ status: user_status }) && 'The account is shut out now.',
    text_in(read_record(user_bank ?? ''), 'account_no') !== bank && 'This is not its bank account any more.',
    asked_under !== keys_now && KEYS_CHANGED,
    before !== undefined && `Its mobile number was changed within a month, before it was ${before}.`,
  ].filter(Boolean);
  return reasons.length > 0 ? `${reasons.join(' ')} Call the owner before you send anything.` : '';
}

export async function payout_list() {
  const status = param('status') || 'process';
  if (status !== 'all' && !STATUSES.includes(status)) throw bad_input('Invalid status.');
  const { limit, offset } = report_page(200, 1000);
  const rows = await fetch_all<Listed>(
    `SELECT p.id, p.date_time, p.user, u.owner_name, p.amount, p.payout_amt, p.bank, p.bank_details, p.reference,
       p.orderid, p.remark, p.status, u.id AS user_id, u.status AS user_status, u.bank_details AS user_bank,
       ${KEYS_MARK} AS keys_now
     FROM paymentreq p LEFT JOIN loginusers u ON u.username = p.user
     WHERE ${IS_PAYOUT} AND ? IN ('all', p.status) ORDER BY p.id DESC LIMIT ? OFFSET ?`,
    [status, limit, offset],
  );
  const waiting = rows.flatMap(({ status, user_id }) =>
    status === 'process' && user_id ? { id: user_id } : [],
  );
  const numbers = await numbers_before(waiting);
  const listed = rows.map((row): Payout => {
    const { bank_details, user_id, user_status, user_bank, keys_now, ...payout } = row;
    const { beneficiary_name, ifsc } = bank_record(read_record(bank_details ?? ''));
    return { ...payout, beneficiary_name, ifsc, doubt: doubt_about(row, numbers) };
  });
  return out(true, 'Successfully', listed);
}

type Asked = Pick<Payout, 'id' | 'user' | 'amount' | 'payout_amt' | 'reference'>;

/** Of two decisions at once, the second is told that it did nothing. */
async function close({ id }: Asked, status: string, reference: string): Promise<void> {
  const closed = await changes_row(
    "UPDATE paymentreq SET status = ?, reference = ? WHERE id = ? AND status = 'process'",
    [status, reference, id],
  );
  if (closed) return;
  const row = await fetch_one<Asked & { status: string }>('SELECT * FROM paymentreq WHERE id = ?', [id]);
  // Two may have sent the money: only who reads the other's UTR finds it out.
  const how =
    row?.status === 'success' ? `marked paid, with the UTR ${row.reference}` : 'rejected and returned';
  throw new ApiException(`This payout was already ${how}. Nothing was done.`, 'NOT_PENDING');
}

async function approve(payout: Asked, utr: string): Promise<void> {
  await close(payout, 'success', utr);
  await ask_about_utr(utr, payout.id);
  const member = await account_by_username(payout.user);
  const sent = `₹${payout.payout_amt ?? payout.amount} sent to your bank account. UTR: ${utr}`;
  if (member) await notify_user(member.id, 'money', 'Payout sent', sent, '/user/wallet');
}

/** The debit stays in the ledger; what comes back is a credit of its own. */
async function reject(payout: Asked): Promise<void> {
  await close(payout, 'failed', payout.reference);
  const member = await account_by_username(payout.user);
  if (!member) throw new ApiException('User not found.', 'NO_USER');
  await wallet_move(member, {
    type: 'credit',
    amount: paise(payout.amount),
    mode: 'PAYOUT',
    reference: `REF${payout.reference}`,
    remark: `Payout rejected, refund of ${payout.reference}`,
  });
  await ask_about_hand(payout.reference);
}

export async function payout_decide() {
  const admin = await confirmed();
  const [decision, utr] = [param('decision'), param('utr')];
  if (decision !== 'approve' && decision !== 'reject') throw bad_input('Choose approve or reject.');
  const paid = decision === 'approve';
  if (paid && (!utr || utr.length > 60)) throw bad_input('Enter the UTR of the bank transfer.');
  const payout = await fetch_one<Asked>(
    `SELECT id, user, amount, payout_amt, reference FROM paymentreq WHERE id = ? AND ${IS_PAYOUT}`,
    [param_int('id')],
  );
  if (!payout) throw new ApiException('Payout not found.', 'NOT_FOUND');
  await atomic(async () => {
    await (paid ? approve(payout, utr) : reject(payout));
    const { reference, amount } = payout;
    await admin_log(admin, 'payout_decide', payout.user, {
      decision,
      reference,
      amount,
      ...(paid && { utr }),
    });
  });
  return out(true, paid ? 'Marked paid.' : 'Rejected and returned.');
}
