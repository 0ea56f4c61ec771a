// A payout is one debit of the ledger that waits in "process" until the office has paid it by hand.

import { randomInt } from 'node:crypto';
import {
  maybe_paise,
  NOTHING,
  type Paise,
  paise,
  plus,
  rupees,
  short_rupees,
} from '../../../contract/money.ts';
import { bank_of } from '../../accounts/bank-account.ts';
import { begin_report } from '../../database/reports.ts';
import { atomic, execute, fetch_all, fetch_one } from '../../database/sql.ts';
import { type Account, available_balance } from '../../frame/account.ts';
import { ApiException, out } from '../../frame/answer.ts';
import { compact_time } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, raw_param } from '../../frame/input.ts';
import { read_record, text_in, write_json } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { verify_pin } from '../../frame/pin.ts';
import { auth_user } from '../../frame/session.ts';
import { master } from '../../frame/site.ts';
import { wallet_move } from '../../money/ledger.ts';
import { own_ledger } from '../../money/own-ledger.ts';

/**
 * Both limits are whole rupees, so payout_request turns them into paise before it compares. They
 * bound the transfer alone, both ends included; the fee comes on top.
 */
const PAYOUT_MIN = 1000;
const PAYOUT_MAX = 10_000;

/** The return of a rejected payout has the same mode, and is no payout. */
export const IS_PAYOUT = "mode = 'PAYOUT' AND type = 'debit'";

/**
 * It picks three fields and drops whatever else the stored record holds, for payout_info as for
 * the lines of the history.
 */
export const bank_record = (stored: unknown) => ({
  beneficiary_name: text_in(stored, 'beneficiary_name'),
  account_no: text_in(stored, 'account_no'),
  ifsc: text_in(stored, 'ifsc'),
});

async function payout_fee(): Promise<Paise> {
  // A charge that gives no amount counts as NOTHING, and so does one below zero; a negative fee
  // would make the debit smaller than the transfer.
  const fee = maybe_paise((await master()).payout_charge) ?? NOTHING;
  return fee > 0 ? fee : NOTHING;
}

/**
 * The upper bound of randomInt is exclusive, so the tail runs from 100 to 999 and has three digits
 * each time.
 */
const new_reference = () => `PO${compact_time()}${randomInt(100, 1000)}`;

/**
 * Thrown inside the atomic block and caught outside it. The new try counts on the failed debit
 * being rolled back; otherwise the wallet would pay twice.
 */
class ReferenceTaken extends Error {}

/**
 * The wallet loses both amounts, while payout_amt keeps the transfer alone: with 1000 and a fee of
 * 10, the debit is 1010 and the office pays 1000.
 */
type Asked = { transfer: Paise; fee: Paise; bank: Record<string, unknown> };

/** Debits the wallet and leaves the row waiting. One second has only 900 references, so one may come twice. */
export async function open_payout(member: Account, asked: Asked, draw = new_reference): Promise<string> {
  const { transfer, fee, bank } = asked;
  const reference = draw();
  try {
    await atomic(async () => {
      // The debit has to come first, since the query below relies on the lock it takes and on the
      // row it writes.
      await wallet_move(member, {
        type: 'debit',
        amount: plus(transfer, fee),
        mode: 'PAYOUT',
        reference,
        remark: `Transfer Rs.${short_rupees(transfer)}, charge Rs.${short_rupees(fee)}`,
        counterparty: text_in(bank, 'account_no'),
      });
      // The wallet is locked, so its newest row under this reference is the one just written.
      const row = await fetch_one<{ id: number; orderid: string | null }>(
        `SELECT id, orderid FROM paymentreq WHERE reference = ? AND user = ? AND ${IS_PAYOUT} ORDER BY id DESC LIMIT 1`,
        [reference, member.username],
      );
      // A missing row or one without an orderid counts as a reference already in use.
      if (!row?.orderid) throw new ReferenceTaken();
      // The bank details are copied into the row, and the history reads this copy, not the
      // member's present account.
      await execute(
        "UPDATE paymentreq SET status = 'process', payout_amt = ?, bank_details = ? WHERE id = ?",
        [rupees(transfer), write_json(bank), row.id],
      );
    });
    return reference;
  } catch (error) {
    // Other errors go to the caller. The same draw is passed on, so one given by a caller must
    // sooner or later return a free reference.
    if (error instanceof ReferenceTaken) return open_payout(member, asked, draw);
    throw error;
  }
}

/**
 * Without an account number the result is the empty text, not a label with a gap in it.
 */
function bank_words(stored: unknown): string {
  const { beneficiary_name, account_no } = bank_record(read_record(String(stored ?? '')));
  return account_no && `${beneficiary_name} · A/c ${account_no}`.trim();
}

export const payout_actions: Actions = {
  async payout_info() {
    const member = await auth_user({ kyc: false });
    const bank = await bank_of(member);
    return out(true, 'Successfully', {
      bank: bank && bank_record(bank),
      min: PAYOUT_MIN,
      max: PAYOUT_MAX,
      charge: rupees(await payout_fee()),
      balance: rupees(available_balance(member)),
    });
  },

  async payout_history() {
    const member = await auth_user({ kyc: false });
    begin_report();
    // The inner query picks the newest 100 ids, and only those are joined to the wide columns. The
    // outer ORDER BY is needed because a join promises no order.
    const rows = await fetch_all(
      `SELECT id, date_time, amount, balance, reference, remark, status, payout_amt, bank_details
       FROM (SELECT id FROM ${await own_ledger()} WHERE user = ? AND ${IS_PAYOUT}
             ORDER BY date_time DESC, id DESC LIMIT 100) his
       JOIN paymentreq USING (id) ORDER BY id DESC`,
      [member.username],
    );
    // The stored JSON is taken out of each row and replaced by one readable line.
    const listed = rows.map(({ bank_details, ...row }) => ({ ...row, bank: bank_words(bank_details) }));
    return out(true, 'Successfully', listed);
  },

  async payout_request() {
    const member = await auth_user();
    if (member.usertype === 'mainadmin')
      throw new ApiException('Not available for this account.', 'FORBIDDEN', 403);
    await verify_pin(member, raw_param('t_pin'));
    const bank = await bank_of(member);
    if (!bank) throw new ApiException('Add your bank account in Profile first.', 'NO_BANK');
    // A missing or unreadable amount becomes NOTHING, falls under the minimum and ends as
    // BAD_AMOUNT.
    const transfer = maybe_paise(param('amount')) ?? NOTHING;
    if (transfer < paise(PAYOUT_MIN) || transfer > paise(PAYOUT_MAX))
      throw new ApiException(`Payout must be between Rs.${PAYOUT_MIN} and Rs.${PAYOUT_MAX}.`, 'BAD_AMOUNT');
    const fee = await payout_fee();
    // This stands after the checks, so a request with a wrong PIN, no bank account or a bad amount
    // does not reach the limit, which is kept per member.
    await throttle(`payout:${member.id}`, 5, 3600);
    const reference = await open_payout(member, { transfer, fee, bank });
    // The amount in the answer is the whole debit, fee included, not what reaches the bank.
    const results = { reference, amount: rupees(plus(transfer, fee)) };
    return out(true, 'Payout requested. It is paid to your bank account after review.', results);
  },
};
