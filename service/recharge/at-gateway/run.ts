/*
 * Turns a paid intent into a recharge bought from the seller's wallet. rpay_run checks the top-up,
 * claims the intent by moving it from awaiting to running, and then either ends it as short or
 * sells it. Every ending starts from running, so only a claimed intent can reach one. When selling
 * throws, give_up decides between failed and leaving the intent running for the job.
 */
import { paise } from '../../../contract/money.ts';
import { type IntentState, operator_words } from '../../../contract/recharge.ts';
import { atomic, changes_row } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { ApiException, after_response } from '../../frame/answer.ts';
import { log } from '../../frame/log.ts';
import { first_capital } from '../../frame/text.ts';
import { write_to } from '../../messaging/templates.ts';
import { recharge_validate } from '../check.ts';
import type { EngineAnswer } from '../first-answer.ts';
import { recharge_execute } from '../order.ts';
import { type Intent, order_made_for, rpay_set, top_up_of } from './intent.ts';

const ONLY_WALLET = 'The money was added to your wallet; the recharge was not done.';
const RECEIVED = 'Payment received and added to your wallet, but the recharge could not be';

/**
 * The time limit is tested inside the update, so an intent cannot expire between a check and the
 * claim.
 */
const claim = ({ id }: Intent): Promise<boolean> =>
  atomic(() =>
    changes_row(
      `UPDATE recharge_intents SET state = 'running', updated_at = NOW()
       WHERE id = ? AND state = 'awaiting' AND expires_at >= NOW()`,
      [id],
    ),
  );

const end = (intent: Intent, state: IntentState, message: string, order_id?: string) =>
  rpay_set(intent, ['running', state], message, order_id);

/** Sells the recharge of a paid intent from the wallet. Of all who see the payment, one gets past the claim. */
export async function rpay_run(intent: Intent): Promise<void> {
  // Read anew on each call, so a caller may pass an intent whose payment has not arrived: nothing
  // happens then.
  const top_up = await top_up_of(intent);
  if (top_up?.status !== 'success') return;
  if (!(await claim(intent))) {
    // The claim fails for a late payment and also when another caller was first. In the second
    // case the intent is no longer awaiting, so this move finds no row and leaves the other's run
    // alone.
    await rpay_set(
      intent,
      ['awaiting', 'expired'],
      `The payment was confirmed after the time limit. ${ONLY_WALLET}`,
    );
  } else if (paise(top_up.amount) < paise(intent.total)) {
    // For example, 199.00 paid with a fee of 2 percent credits 195.02, which does not cover a
    // price of 196.01.
    const why = 'The gateway fee made the received amount smaller than the recharge price.';
    await end(intent, 'short', `${why} ${ONLY_WALLET}`);
  } else await sell(intent).catch((error) => give_up(intent, error));
}

async function sell(intent: Intent): Promise<void> {
  const user = await account_by_id(intent.user_id);
  if (!user) throw new ApiException('User not found.', 'NO_USER');
  const recharge = await recharge_validate(user, intent.number, intent.operator, intent.amount);
  // A lower price stops the sale too: the seller agreed to the price stored with the intent.
  if (recharge.total !== paise(intent.total))
    throw new ApiException(
      'The price changed while you were paying. The money is in your wallet, please recharge again.',
      'PRICE_CHANGED',
    );
  const sold = await recharge_execute(user, recharge);
  // Queued before the intent is ended, so that the seller hears of the sale even if that update
  // fails.
  tell_seller(user, intent, sold);
  await end(intent, 'done', sold.message, sold.data.order_id);
}

/** "Recharge again" would sell it twice once the order exists: then the intent stays running, and the job links it. */
async function give_up(intent: Intent, error: unknown): Promise<void> {
  // Such an error is taken as a refusal, and its message is passed on to the seller. Any other may
  // have struck after the order was made, so the orders are searched first.
  if (error instanceof ApiException && error.errorCode !== 'SERVER_ERROR')
    return void (await end(intent, 'failed', `${RECEIVED} done: ${error.message}`));
  log('rpay', error, `run ${intent.intent_id}:`);
  if (!(await order_made_for(intent)))
    await end(intent, 'failed', `${RECEIVED} started. Please recharge again from your wallet.`);
}

const tell_seller = (user: Account, { gateway, number, amount }: Intent, { data }: EngineAnswer) =>
  after_response(() =>
    write_to(user, 'TRANSACTION_UPDATA', {
      OPERATOR: `${operator_words(data.operator)} (paid via ${first_capital(gateway)})`,
      STATUS: first_capital(data.state),
      NUMBER: number,
      AMOUNT: amount,
    }),
  );
