/*
 * Lets the administrator credit or debit a wallet by hand. The input is checked first; then, in
 * one transaction with the account locked, a repeated request is recognised, a likely double entry
 * is questioned, and the log entry and the movement are written together. Amounts are counted in
 * whole paise and turned into rupees only for the log and the answer.
 */
import { maybe_paise, paise, rupees } from '../../contract/money.ts';
import { atomic, exists } from '../database/sql.ts';
import { confirmed, named_account } from '../frame/acting.ts';
import { admin_log } from '../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../frame/answer.ts';
import { param } from '../frame/input.ts';
import { lock_user, wallet_move } from '../money/ledger.ts';
import { id_of_attempt } from '../money/order-id.ts';
import { ask_if_moved, ask_if_paid, bank_references } from '../money/typed-twice.ts';

/** Puts money in or takes it out by hand, under a reference that no order has. */
export async function wallet_adjust() {
  const admin = await confirmed();
  const account = await named_account();
  const type = param('type');
  const [amount, remark] = [maybe_paise(param('amount')), param('remark')];
  if (type !== 'credit' && type !== 'debit') throw bad_input('Choose credit or debit.');
  if (!remark) throw bad_input('Write a remark.');
  // Catches zero and an amount that could not be read. A negative one is refused because the
  // direction is given by type alone.
  if (!amount || amount < 0) throw new ApiException('Invalid amount.', 'BAD_AMOUNT');
  // Made from account, type, amount and remark, so that the same attempt sent again has the same
  // reference.
  const reference = `ADJ${id_of_attempt(account.id, type, amount, remark)}`;
  const movement = { type, amount, mode: 'PORTAL', reference, remark, counterparty: admin.username } as const;
  const balance = await atomic(async () => {
    // The lock comes before the look for the reference: of two equal requests at once, the second
    // waits here and then finds what the first has written.
    await lock_user(account);
    // A repeat moves nothing and is answered like a success. The balance is read anew, because
    // account was loaded before the lock.
    if (await exists('paymentreq WHERE reference = ?', [reference]))
      return paise((await named_account()).balance);
    // A shop may pay in the same sum twice, by two bank transfers.
    const references = type === 'credit' ? bank_references(remark) : [];
    await (references.length > 0 ? ask_if_paid(references) : ask_if_moved(account, movement));
    const told = { type, amount: rupees(amount), remark, reference };
    await admin_log(admin, 'wallet_adjust', account.username, told);
    return wallet_move(account, movement);
  });
  return out(true, 'Wallet adjusted.', { balance: rupees(balance) });
}
