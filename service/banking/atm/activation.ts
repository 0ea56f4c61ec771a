// The fee is either taken together with an outlet or given back once. Silence refunds too: asked again, Pay2New
// updates the outlet that it may have made.

import { type Paise, paise, rupees } from '../../../contract/money.ts';
import { execute, fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { seconds_since, unix_time } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { lines_about } from '../../frame/cron.ts';
import { ApiException } from '../../frame/errors.ts';
import { text_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { type Owner, wallet_move } from '../../money/ledger.ts';
import { new_order_id } from '../../money/order-id.ts';
import { masked } from '../../wallet/pay2new/call-log.ts';
import { type P2nAnswer, p2n_call, p2n_ip, p2n_msg } from '../../wallet/pay2new/client.ts';
import { p2n_settings } from '../../wallet/pay2new/settings.ts';
import { is_anothers_id, profile_text } from '../profile.ts';
import {
  type AtmAgent,
  is_onboarded,
  is_outlet_id,
  p2n_agent,
  refund_unfinished,
  with_agent,
} from './agents.ts';
import { applicant, p2n_dob } from './applicant.ts';

/** What the form adds to the profile. */
export type Activation = Record<'latitude' | 'longitude' | 'city' | 'dob', string>;

/**
 * Ten minutes. The shop's own retry and the clean-up job both go by it, so neither of them ends an
 * attempt younger than this.
 */
const ABANDONED_AFTER_SECONDS = 600;

/**
 * A missing row or a failed one may begin at once, a successful one may not. The age test is
 * negated on purpose: should the age come out as NaN, `<=` is false and the shop may still begin,
 * where a plain `>` would lock it out.
 */
const may_begin = (agent: AtmAgent | undefined) =>
  !agent ||
  agent.status === 'failed' ||
  (agent.status === 'pending' && !(seconds_since(agent.updated_at ?? '') <= ABANDONED_AFTER_SECONDS));

/** Of two taps one gets the row. */
const claim = (shop: Account, order_id: string) =>
  with_agent(shop, async (agent) => {
    // The row is read under the lock on the account, so the second tap waits, then finds a fresh
    // pending row and is turned away.
    if (!may_begin(agent))
      throw new ApiException('UPI ATM is already activated or being activated.', 'ALREADY');
    // This must come before the upsert, which overwrites the old order id and sets the fee to 0.
    // After that nothing on the row would tell what to give back. For a failed row it does
    // nothing, as only a pending one is refunded.
    await refund_unfinished(shop, agent);
    await execute(
      `INSERT INTO p2n_agents (user_id, username, status, order_id, created_at, updated_at)
       VALUES (?, ?, 'pending', ?, NOW(), NOW())
       ON DUPLICATE KEY UPDATE status = 'pending', order_id = VALUES(order_id), fee = 0, remark = NULL, updated_at = NOW()`,
      [shop.id, shop.username, order_id],
    );
  });

/** Does the work only while this very attempt runs, and tells whether: the administrator or a later attempt may have taken over. */
const while_running = (shop: Owner, order_id: string, work: (agent: AtmAgent) => Promise<unknown>) =>
  with_agent(shop, async (agent) => {
    // The order id tells attempts apart. If A was abandoned and B has claimed the row since, a
    // late result of A finds B's id, changes nothing and gets false.
    if (agent?.status !== 'pending' || agent.order_id !== order_id) return false;
    await work(agent);
    return true;
  });

/**
 * The fee on the row and the debit belong to one transaction, so a later refund reads from the row
 * what was really taken. That transaction ends before Pay2New is called, so the account is not
 * locked while the call lasts.
 */
const charge = (shop: Account, order_id: string, amount: Paise) =>
  while_running(shop, order_id, async () => {
    // Without a fee the result is still true, as the attempt is running, and the onboarding goes
    // ahead.
    if (amount <= 0) return;
    await execute('UPDATE p2n_agents SET fee = ? WHERE user_id = ?', [rupees(amount), shop.id]);
    const remark = `Purchase UPI ATM Service: ${shop.username} - ${shop.owner_name}`;
    await wallet_move(shop, {
      type: 'debit',
      amount,
      mode: 'UPIATM',
      reference: `ATM${order_id}`,
      remark,
      order_id,
    });
  });

/**
 * The fee stays on the row. Once the status is `success`, `refund_unfinished` no longer gives it
 * back.
 */
const succeed = (shop: Account, order_id: string, outlet_id: string) =>
  while_running(shop, order_id, () =>
    execute(
      `UPDATE p2n_agents SET status = 'success', outlet_id = ?, remark = 'Activated', updated_at = NOW() WHERE user_id = ?`,
      [outlet_id, shop.id],
    ),
  );

const fail = (shop: Owner, order_id: string, remark: string) =>
  while_running(shop, order_id, async (agent) => {
    await execute(
      "UPDATE p2n_agents SET status = 'failed', remark = ?, updated_at = NOW() WHERE user_id = ?",
      [cut(remark, 250), shop.id],
    );
    // `agent` was read before the update and still says `pending`, which the refund requires. A
    // row read anew here would say `failed` and nothing would be returned.
    await refund_unfinished(shop, agent);
  });

const AADHAAR_NOTE =
  ' (This check is done by Pay2New with UIDAI. Wait a few minutes and try again. If it repeats, the Aadhaar number, name and date of birth must be exactly as on the Aadhaar card, and your mobile must be linked to that Aadhaar.)';

/** Gives Pay2New's refusal, if there was one. */
async function onboard(shop: Account, order_id: string, form: Activation): Promise<P2nAnswer | undefined> {
  const body = {
    ...applicant(shop),
    ...form,
    terms_agree: 'Y',
    ip: p2n_ip(),
    request_id: `ONB${shop.id}${unix_time()}`,
  };
  let answer = await p2n_call('/v1/onboard/customerMinKyc', body, { who: shop.username });
  const outlet_id = text_in(answer, 'outletId');
  // The answer is replaced rather than thrown, so that it takes the same way as a refusal by
  // Pay2New: the test below fails, the fee goes back and the shop reads this message.
  if (outlet_id && (await is_anothers_id('p2n_agents.outlet_id', outlet_id, shop)))
    answer = { status: 2, message: 'Another shop has UPI ATM with your details. Please contact support.' };
  // Status 1 alone is not enough, the outlet id must also be 1 to 20 digits. `void` makes the
  // result undefined, which `activate` reads as no refusal.
  if (answer.status === 1 && is_outlet_id(outlet_id)) return void (await succeed(shop, order_id, outlet_id));
  // The masked copy is what gets stored in the remark. The caller receives the answer itself.
  const harmless = masked(answer) as P2nAnswer;
  await fail(shop, order_id, `${p2n_msg(harmless, 'Activation failed')} | ${write_json(harmless)}`);
  return answer;
}

export async function activate(shop: Account, form: Activation): Promise<void> {
  const [order_id, fee] = [new_order_id(), paise(p2n_settings().activation_fee)];
  // This stands outside the `try`: whoever is turned away here has no attempt of his own to end.
  await claim(shop, order_id);
  let refusal: P2nAnswer | undefined;
  try {
    if (!p2n_dob(profile_text(shop, 'dob')))
      await execute('UPDATE loginusers SET dob = ? WHERE id = ?', [form.dob, shop.id]);
    // False means that the administrator or a later attempt took over before the debit. Nothing
    // was charged then, and Pay2New is not asked.
    if (await charge(shop, order_id, fee)) refusal = await onboard(shop, order_id, form);
  } catch (error) {
    // If the attempt has ended already, this changes nothing, so there is no second refund. Errors
    // other than an `ApiException` are stored only as "Server error".
    await fail(shop, order_id, error instanceof ApiException ? error.message : 'Server error');
    throw error;
  }
  // The row decides, not the answer: if the administrator linked an outlet in the meantime, the
  // shop is activated even though this attempt came to nothing.
  if (is_onboarded(await p2n_agent(shop.id))) return;
  const why = refusal
    ? company_reason(p2n_msg(refusal, 'Activation failed.'), 'company')
    : 'Activation failed.';
  const returned = fee > 0 ? ' Your money was returned.' : '';
  throw new ApiException(why + (/aadhaar/i.test(why) ? AADHAAR_NOTE : '') + returned, 'FAILED');
}

/** Activations that broke off with the service: their shops may never try again, and their fees come back all the same. */
export async function job_upiatm_fees(over: AbortSignal): Promise<string[]> {
  // `user_id` is renamed to `id` so that each row can serve as the `Owner` that `fail` locks and
  // refunds.
  const due = await fetch_all<Owner & { order_id: string }>(
    `SELECT user_id AS id, username, order_id FROM p2n_agents WHERE status = 'pending' AND order_id <> ''
       AND updated_at BETWEEN NOW() - INTERVAL 14 DAY AND NOW() - INTERVAL ${ABANDONED_AFTER_SECONDS} SECOND`,
  );
  // A row may have changed since the query. `fail` checks it again under the lock and gives false
  // if so, and no line is reported for that shop.
  return lines_about(due, over, async (shop) =>
    (await fail(shop, shop.order_id, 'Activation interrupted')) ? 'broke off' : undefined,
  );
}
