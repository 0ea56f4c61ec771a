// A member becomes a bank agent once. IMB is never asked twice about one attempt: it would make a second agent id.

import { state_name } from '../../../contract/indian-states.ts';
import { NOTHING, paise, rupees } from '../../../contract/money.ts';
import { atomic, changes_row, execute, fetch_one } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { master } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { lock_user, wallet_move } from '../../money/ledger.ts';
import { credit_once } from '../../money/once.ts';
import { new_order_id } from '../../money/order-id.ts';
import { is_anothers_id, missing_in_profile, type Needed, profile_text, real_date } from '../profile.ts';
import { imb_call, imb_data, imb_message, imb_refused, imb_store } from './imb.ts';
import { imb_settings } from './settings.ts';

/** One attempt to become an agent; the member's next one has another order id. */
export type Onboarding = { user_id: number; username: string; order_id: string; fee: string };

export type BankAgent = Onboarding & { status: string; agent_id: string; remark: string };

/**
 * Holds the columns together with FROM, so a query adds only its WHERE. A missing agent id or
 * remark reads as an empty string.
 */
export const BANK_AGENTS = `user_id, username, order_id, fee, status, TRIM(COALESCE(agent_id, '')) AS agent_id,
  COALESCE(remark, '') AS remark FROM imb_agents`;

/**
 * Undefined for a member who has not tried yet; after a failed attempt the row is still there.
 */
export const imb_agent = (user_id: number): Promise<BankAgent | undefined> =>
  fetch_one<BankAgent>(`SELECT ${BANK_AGENTS} WHERE user_id = ?`, [user_id]);

/** Profiles also hold dates with a time, or with the month's name. */
export function imb_dob(text: string): string {
  // Reading the text as UTC keeps the day: 5 Jan 1990 gives 1990-01-05, whereas midnight in India
  // would fall on the 4th in UTC. An impossible date has a null toJSON and goes on as plain text.
  const named =
    /[a-z]{3}/i.test(text) && /\d{4}/.test(text) && new Date(`${text} UTC`).toJSON()?.slice(0, 10);
  // 05/01/1990 00:00:00 reaches real_date as 05-01-1990.
  return real_date(named || text.replaceAll('/', '-').replace(/ \d\d:.*/, ''));
}

/**
 * Covers every column that imb_agent_payload sends, so a field added there needs a line here too.
 * The date of birth is checked through imb_dob, the same reading that is sent.
 */
const NEEDED: Needed[] = [
  ['owner_name', 'name'],
  ['shop_name', 'shop name'],
  ['email_id', 'email'],
  ['mobile_no', 'mobile'],
  ['address', 'address'],
  ['state', 'state'],
  ['district_name', 'city / district'],
  ['pin_code', 'pin code'],
  ['pan_no', 'PAN'],
  ['dob', 'date of birth', imb_dob],
];

export const imb_profile_missing = (member: Account): string[] => missing_in_profile(member, NEEDED);

function imb_agent_payload(member: Account) {
  const his = (column: keyof Account) => profile_text(member, column);
  return {
    shop_name: his('shop_name'),
    name: his('owner_name'),
    email: his('email_id').toLowerCase(),
    mobile: his('mobile_no'),
    dob: imb_dob(his('dob')),
    address: his('address'),
    state: state_name(his('state')) || his('state'),
    city: his('district_name'),
    pincode: his('pin_code'),
    pancard: his('pan_no').toUpperCase(),
  };
}

/** Marks and charges together, so that a second tap does neither. */
const begin = (member: Account): Promise<Onboarding> =>
  atomic(async () => {
    const { id: user_id, username } = member;
    // The lock comes before the status is read: a second tap waits here and then finds pending.
    // Only a member without a row, or whose last attempt failed, gets past the two checks.
    await lock_user(member);
    const status = (await imb_agent(user_id))?.status;
    if (status === 'success') throw new ApiException('You are already a registered bank agent.', 'DUPLICATE');
    if (status === 'pending')
      throw new ApiException(
        'Your onboarding is already in progress. Please wait for the confirmation.',
        'DUPLICATE',
      );
    const [order_id, amount] = [new_order_id('IMBAGT'), paise(imb_settings().agent_fee)];
    const remark = `Bank agent onboarding: ${username} - ${member.owner_name}`;
    // With a fee of zero the wallet is left alone, but the attempt is still recorded.
    if (amount > NOTHING)
      await wallet_move(member, {
        type: 'debit',
        amount,
        mode: 'BANKAGENT',
        reference: order_id,
        remark,
        order_id,
      });
    // A new try takes over the member's row and wipes the old answer. Its new order id keeps late
    // news of the earlier attempt from matching.
    await execute(
      `INSERT INTO imb_agents (user_id, username, status, order_id, fee, created_at, updated_at)
       VALUES (?, ?, 'pending', ?, ?, NOW(), NOW())
       ON DUPLICATE KEY UPDATE status = 'pending', order_id = VALUES(order_id), fee = VALUES(fee), agent_id = '',
         remark = '', response = NULL, created_at = NOW(), updated_at = NOW()`,
      [user_id, username, order_id, rupees(amount)],
    );
    return { user_id, username, order_id, fee: rupees(amount) };
  });

type News = Partial<Record<'status' | 'agent_id' | 'request_id' | 'response', string>> & { remark: string };

/** Writes into this very attempt while it waits. The member is locked first, as when it began. */
async function change({ user_id, order_id }: Onboarding, news: News): Promise<boolean> {
  // Callers wrap this in atomic, so the lock lasts until the status and any credit are written
  // together.
  await lock_user({ id: user_id });
  const set = { ...news, remark: cut(news.remark, 255) };
  // The array inside the template joins with commas, as SET needs. Once the attempt has ended or
  // been replaced, no row matches and the answer is false.
  return changes_row(
    `UPDATE imb_agents SET ${Object.keys(set).map((column) => `${column} = ?`)}, updated_at = NOW()
     WHERE user_id = ? AND order_id = ? AND status = 'pending'`,
    [...Object.values(set), user_id, order_id],
  );
}

/**
 * The fee goes to the account that owns the master site. Nothing is credited if that account is
 * not found, or if it is the new agent himself.
 */
async function imb_agent_fee_to_master({ user_id, username, order_id, fee }: Onboarding): Promise<void> {
  const main = await account_by_id(Number((await master()).users ?? 0));
  if (!main || main.id === user_id) return;
  const remark = `Bank agent onboarding Commission: ${username}`;
  // The debit uses the bare order id, this credit TXN before it and a refund REF, so the three can
  // be told apart.
  const reference = `TXN${order_id}`;
  await credit_once(main, {
    amount: paise(fee),
    mode: 'COMMISSION',
    reference,
    remark,
    order_id,
    counterparty: username,
  });
}

/** He is an agent, and the fee is earned. False when somebody else has ended the attempt. */
export const agent_onboarded = (attempt: Onboarding, news: News): Promise<boolean> =>
  atomic(async () => {
    // Only the call that ends the waiting gets to the credit, so two decisions at once pay the fee
    // out once.
    if (!(await change(attempt, { ...news, status: 'success' }))) return false;
    await imb_agent_fee_to_master(attempt);
    return true;
  });

/** He is none, and has his fee back. False when somebody else has ended the attempt. */
export const agent_refused = (attempt: Onboarding, news: News): Promise<boolean> =>
  atomic(async () => {
    if (!(await change(attempt, { ...news, status: 'failed' }))) return false;
    const { user_id: id, username, order_id, fee } = attempt;
    const remark = 'REFUND: Bank agent onboarding failed';
    // Gives back the fee noted in the attempt, which stays right even if the settings have changed
    // since.
    await credit_once(
      { id, username },
      { amount: paise(fee), mode: 'BANKAGENT', reference: `REF${order_id}`, remark, order_id },
    );
    return true;
  });

/** Gives the attempt as it stands afterwards, which the administrator may have decided while IMB was thinking. */
export async function agent_register(member: Account): Promise<BankAgent> {
  // The debit and the pending mark are made before IMB is called. If the process stops during the
  // call, the row still shows that an attempt is under way and blocks another.
  const attempt = await begin(member);
  const sent = imb_agent_payload(member);
  const answer = await imb_call('POST', '/onboarding', sent);
  const response = imb_store(answer, sent);
  const agent_id = cut(imb_data(answer, 'bc_agentid'), 120);
  // An id that belongs to another member's account is treated like a refusal, with the fee
  // returned, though IMB itself said yes.
  if (agent_id && (await is_anothers_id('imb_agents.agent_id', agent_id, member)))
    await agent_refused(attempt, {
      response,
      remark: 'Another shop is a bank agent with your details. Please contact support.',
    });
  else if (agent_id) {
    const request_id = cut(imb_data(answer, 'request_id'), 160);
    await agent_onboarded(attempt, { agent_id, request_id, response, remark: 'Onboarded' });
  } else if (imb_refused(answer))
    await agent_refused(attempt, { response, remark: imb_message(answer, 'Onboarding was not accepted.') });
  else await atomic(() => change(attempt, { response, remark: 'Waiting for confirmation from IMB' }));
  // Reads the row again instead of trusting the branch above, whose change may have come too late.
  return (await imb_agent(member.id))!;
}
