/*
 * Lists payouts for the office and settles them by hand. A decision is checked and its payout
 * read; then one atomic block closes the entry, tells the member or returns the money, and writes
 * the admin log. The row read beforehand may be out of date, so both ways must start with the
 * UPDATE that closes the entry: it alone settles which of two decisions counts.
 */
import { paise } from '../../../contract/money.ts';
import type { Payout } from '../../../contract/wallet-desk.ts';
import { atomic, changes_row, fetch_all, fetch_one } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { param, param_int, report_page } from '../../frame/input.ts';
import { read_record } from '../../frame/json.ts';
import { notify_user } from '../../messaging/inbox.ts';
import { wallet_move } from '../../money/ledger.ts';
import { ask_if_paid, bank_references } from '../../money/typed-twice.ts';
import { bank_record, IS_PAYOUT } from './request.ts';

const STATUSES = ['process', 'success', 'failed'];

export async function payout_list() {
  const status = param('status') || 'process';
  if (status !== 'all' && !STATUSES.includes(status)) throw bad_input('Invalid status.');
  const { limit, offset } = report_page(200, 1000);
  const rows = await fetch_all<Payout & { bank_details: string | null }>(
    `SELECT p.id, p.date_time, p.user, u.owner_name, p.amount, p.payout_amt, p.bank, p.bank_details, p.reference,
       p.orderid, p.remark, p.status
     FROM paymentreq p LEFT JOIN loginusers u ON u.username = p.user
     WHERE ${IS_PAYOUT} AND ? IN ('all', p.status) ORDER BY p.id DESC LIMIT ? OFFSET ?`,
    [status, limit, offset],
  );
  // The stored bank details stay behind here; of them just the beneficiary's name and the IFSC go
  // out.
  const listed = rows.map(({ bank_details, ...row }): Payout => {
    const { beneficiary_name, ifsc } = bank_record(read_record(bank_details ?? ''));
    return { ...row, beneficiary_name, ifsc };
  });
  return out(true, 'Successfully', listed);
}

type Asked = Pick<Payout, 'id' | 'user' | 'amount' | 'payout_amt' | 'reference'>;

/** Of two decisions at once, the second is told that it did nothing. */
async function close({ id }: Asked, status: string, reference: string): Promise<void> {
  // The condition on the status sits in the UPDATE itself, so a row that has left 'process' is not
  // written again, and the throw below stops the caller before it notifies or refunds.
  const closed = await changes_row(
    "UPDATE paymentreq SET status = ?, reference = ? WHERE id = ? AND status = 'process'",
    [status, reference, id],
  );
  if (!closed) throw new ApiException('This payout was already decided. Nothing was done.', 'NOT_PENDING');
}

async function approve(payout: Asked, utr: string): Promise<void> {
  await close(payout, 'success', utr);
  await ask_if_paid(bank_references(utr), payout.id);
  const member = await account_by_username(payout.user);
  // The amount is the whole debit with the charge, payout_amt what reaches the bank: 1010 against
  // 1000 at a charge of 10.
  const sent = `₹${payout.payout_amt ?? payout.amount} sent to your bank account. UTR: ${utr}`;
  if (member) await notify_user(member.id, 'money', 'Payout sent', sent, '/user/wallet');
}

/** The debit stays in the ledger; what comes back is a credit of its own. */
async function reject(payout: Asked): Promise<void> {
  // The reference stays as it was, because the refund is named after it: PO1 comes back as REFPO1,
  // which is what the payout rule of the books looks for.
  await close(payout, 'failed', payout.reference);
  const member = await account_by_username(payout.user);
  if (!member) throw new ApiException('User not found.', 'NO_USER');
  // The whole debit comes back, charge included.
  await wallet_move(member, {
    type: 'credit',
    amount: paise(payout.amount),
    mode: 'PAYOUT',
    reference: `REF${payout.reference}`,
    remark: `Payout rejected, refund of ${payout.reference}`,
  });
}

export async function payout_decide() {
  const admin = await confirmed();
  const [decision, utr] = [param('decision'), param('utr')];
  if (decision !== 'approve' && decision !== 'reject') throw bad_input('Choose approve or reject.');
  const paid = decision === 'approve';
  if (paid && (!utr || utr.length > 60)) throw bad_input('Enter the UTR of the bank transfer.');
  // The status is not asked here: a payout that is already decided is found too, and refused later
  // with NOT_PENDING.
  const payout = await fetch_one<Asked>(
    `SELECT id, user, amount, payout_amt, reference FROM paymentreq WHERE id = ? AND ${IS_PAYOUT}`,
    [param_int('id')],
  );
  if (!payout) throw new ApiException('Payout not found.', 'NOT_FOUND');
  await atomic(async () => {
    await (paid ? approve(payout, utr) : reject(payout));
    // This reference was read before the decision, so on approval the log has the old one beside
    // the UTR that replaced it.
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
