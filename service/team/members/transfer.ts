import { maybe_paise, minus, type Paise, paise, short_rupees } from '../../../contract/money.ts';
import { atomic, exists } from '../../database/sql.ts';
import { type Account, account_by_id, available_balance } from '../../frame/account.ts';
import { user_not_found } from '../../frame/acting.ts';
import { ApiException, after_response } from '../../frame/answer.ts';
import { now } from '../../frame/clock.ts';
import { write_to } from '../../messaging/templates.ts';
import { lock_user, wallet_move } from '../../money/ledger.ts';
import { id_of_attempt } from '../../money/order-id.ts';
import { ask_if_moved } from '../../money/typed-twice.ts';
import { forbidden, is_direct_user } from './target.ts';

const LARGEST = paise(500_000);

/** Both movements or none; gives the giver's whole balance after them, or null when they stand already. */
const hand_down = (
  giver: Account,
  receiver: Account,
  amount: Paise,
  reference: string,
): Promise<Paise | null> =>
  atomic(async () => {
    const about = (direction: string, { username, owner_name }: Account) => ({
      amount,
      mode: 'PORTAL',
      reference,
      counterparty: username,
      remark: `Transfer ${direction} ${username} - ${owner_name}`,
    });
    // From below upwards, like the receiver's own sales: the other way round each would wait for the other.
    await lock_user(receiver);
    if (await exists('paymentreq WHERE reference = ?', [reference])) return null;
    const credit = { type: 'credit', ...about('from', giver) } as const;
    await ask_if_moved(receiver, credit);
    // The administrator's wallet is where money enters.
    const enforce_balance = giver.usertype !== 'mainadmin';
    const left = await wallet_move(giver, { type: 'debit', ...about('to', receiver) }, { enforce_balance });
    await wallet_move(receiver, credit);
    return left;
  });

/** Moves money to a direct user. `balance` is what the giver can still spend. */
export async function transfer(giver: Account, receiver_id: number, typed_amount: string) {
  const receiver = await account_by_id(receiver_id);
  if (!receiver || receiver.id === giver.id) throw user_not_found();
  if (!is_direct_user(giver, receiver)) throw forbidden('You can only transfer to your direct users.');
  const amount = maybe_paise(typed_amount);
  if (!amount || amount < 0 || amount > LARGEST) throw new ApiException('Invalid amount.', 'BAD_AMOUNT');

  const reference = `TXN${id_of_attempt(giver.id, receiver.id, amount)}`;
  const left = await hand_down(giver, receiver, amount, reference);
  if (left === null) {
    const latest = await account_by_id(giver.id);
    return { amount, reference, balance: available_balance(latest ?? giver) };
  }
  const letter = {
    AMOUNT: short_rupees(amount),
    DATETIME: now(),
    BALANCE: short_rupees(left),
    REFERANCE: reference,
  };
  after_response(() => write_to(giver, 'AMT_DEBIT', letter));
  return { amount, reference, balance: minus(left, paise(giver.backup_balance ?? 0)) };
}
