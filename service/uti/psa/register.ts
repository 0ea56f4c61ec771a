// A member asks to become a PSA agent. His fee is held until the provider has decided.

import { type Paise, paise } from '../../../contract/money.ts';
import { in_their_form } from '../../database/columns.ts';
import { atomic, changes_row, execute, exists, fetch_one, type Row } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import { now } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { write_json } from '../../frame/json.ts';
import { master } from '../../frame/site.ts';
import { lock_user } from '../../money/ledger.ts';
import { credit_once } from '../../money/once.ts';
import { new_order_id } from '../../money/order-id.ts';
import { written } from '../agents/agent.ts';
import { type Fee, fee_of, pass_fee_on, purchase_words, take_fee } from '../fees.ts';
import { type PanMitraAnswer, panmitra_key } from '../tokens/panmitra.ts';
import { is_approved, psa_id_of, psa_mail_details } from './login.ts';
import { add_vle, temporary_psa_id } from './provider.ts';

/**
 * Each of these must be filled before a request can open. `open_request` names the first one
 * missing, in this order.
 */
const PSA_REQUIRED_PROFILE = ['district_name', 'pan_no', 'uid_no', 'pin_code', 'shop_name'] as const;

export const psa_missing = (account: Account): string[] =>
  PSA_REQUIRED_PROFILE.filter((column) => !written(account, column));

export const psa_fee = async (): Promise<Paise> => fee_of((await master()).psanew_vle_id_charge);

/** The provider knows agents by their first mobile: whoever took it over would get their tokens. */
const TAKEN = `(SELECT id FROM loginusers WHERE psanew_vle_id IN (?, ?) AND id <> ? AND status = 'approved'
  UNION ALL SELECT id FROM partner_psa WHERE vle_id = ? AND status IN ('pending', 'success')) taken`;

/** The mark and the debit go together, so that a second press finds him onboarded. */
const open_request = (fee: Fee): Promise<Account> =>
  atomic(async () => {
    // The lock comes before the account is read again. Two presses both start with an account
    // without an id, and only a read under the lock shows the second what the first wrote.
    await lock_user(fee.buyer);
    const account = await account_by_id(fee.buyer.id);
    if (!account) throw new ApiException('User account not found.', 'NO_USER');
    // A pending request has its temporary id here, so it blocks a second one just as an approved
    // agent does.
    if (psa_id_of(account)) throw new ApiException('Agent Already Onboarded!', 'DUPLICATE');
    const [missing] = psa_missing(account);
    if (missing)
      throw new ApiException(
        `Please update your profile / KYC details first (${missing}).`,
        'PROFILE_INCOMPLETE',
      );
    // For the mobile 9820010006 this is `KAVRO9820010006`. Accounts are searched for this and for
    // `PANM-KAVRO9820010006`, as the id changes on approval, and partner requests only for the
    // form that was sent.
    const vle_id = temporary_psa_id(written(account, 'mobile_no'));
    if (await exists(TAKEN, [vle_id, `PANM-${vle_id}`, account.id, vle_id]))
      throw new ApiException(
        'Somebody else is a PSA agent with your mobile number. Please contact support.',
        'DUPLICATE',
      );
    // The fee is taken after the checks above, so a request that they refuse has moved no money.
    await take_fee(fee, 'PSAACTIVE', purchase_words('PSA Activation', account));
    // The stored `order_id` is what `note_answer` later matches its answer against.
    await execute(
      "UPDATE loginusers SET psanew_vle_id = ?, psanew_vle_id_status = 'pending', psanew_vle_req_response = ? WHERE id = ?",
      [vle_id, write_json({ time: now(), order_id: fee.order_id }), account.id],
    );
    return account;
  });

/**
 * The reference follows from the order id, so `psa_register` and `psa_clear` ask for the same
 * credit when they return the fee of one request.
 */
const return_fee = ({ buyer, amount, order_id }: Fee): Promise<boolean> =>
  credit_once(buyer, {
    amount,
    mode: 'PSAACTIVE',
    reference: `REF${order_id}`,
    remark: 'REFUND: PSA Activation Charge due to API Failure',
    order_id,
  });

/** Writes the answer into this very request: the office may have cleared it meanwhile, and the member made another. */
function note_answer({ buyer, order_id }: Fee, answer: PanMitraAnswer, state: string, psa_id: string | null) {
  const record = {
    time: now(),
    order_id,
    http: answer.http,
    response_status: answer.status,
    response_message: answer.message,
    response_json: answer.json,
    curl_error: answer.error || null,
  };
  const said = in_their_form('loginusers', 'psanew_vle_req_response', write_json(record));
  // Changes no row when the request is no longer pending or another `order_id` stands there. The
  // caller must move money only on true.
  return changes_row(
    `UPDATE loginusers SET psanew_vle_id = ?, psanew_vle_id_status = ?, psanew_vle_req_response = ?
     WHERE id = ? AND psanew_vle_id_status = 'pending' AND JSON_VALUE(psanew_vle_req_response, '$.order_id') = ?`,
    [psa_id, state, said, buyer.id, order_id],
  );
}

export async function psa_register(buyer: Account): Promise<Answer> {
  // Stands before the fee is taken, so that nothing is held if it throws.
  await panmitra_key();
  const [main, fee] = [await master(), { buyer, amount: await psa_fee(), order_id: new_order_id('ACT') }];
  const account = await open_request(fee);
  const his = (column: keyof Account) => written(account, column);
  const vle_id = temporary_psa_id(his('mobile_no'));
  // The provider is asked outside both transactions, so no lock on the account is held while he
  // takes his time. The pending mark keeps other presses out meanwhile.
  const { state, psa_id, answer } = await add_vle({
    vle_id,
    vle_name: his('owner_name'),
    vle_mob: his('mobile_no'),
    vle_email: his('email_id'),
    vle_shop: his('shop_name'),
    vle_loc: his('district_name'),
    vle_state: his('state'),
    vle_pin: his('pin_code'),
    vle_uid: his('uid_no'),
    vle_pan: his('pan_no'),
  });
  const noted = await atomic(async () => {
    // A failed request gives up its id, so that the member may ask again; a pending one, whose
    // `psa_id` is empty, keeps the temporary id. The answer and the move of the fee stand in one
    // transaction, and a pending request moves none.
    if (!(await note_answer(fee, answer, state, state === 'failed' ? null : psa_id || vle_id))) return false;
    if (state === 'success') await pass_fee_on(fee, main, `PSA Commission: ${buyer.username}`);
    if (state === 'failed') await return_fee(fee);
    return true;
  });
  return as_it_stands((await account_by_id(buyer.id)) ?? account, noted ? answer : undefined);
}

/** Without the provider's answer where the job or the office was faster. */
function as_it_stands(account: Account, answer?: PanMitraAnswer): Answer {
  const psa_id = psa_id_of(account);
  if (!psa_id)
    return out(false, company_reason(answer?.message ?? '') || 'PSA Onboarding Failed', {
      state: 'failed',
      refunded: true,
    });
  if (is_approved(account)) {
    // No mail goes out when the job or the office settled the request first, since `answer` is
    // then undefined.
    const emailed = answer?.status === 'SUCCESS' && psa_mail_details(account);
    const also = emailed ? ' The login details were also sent to your email.' : '';
    return out(true, `Agent Onboarded Successfully!${also}`, { psa_id, state: 'success', emailed });
  }
  const usual = answer?.error
    ? 'API connection error. Status will be confirmed by PAN Mitra.'
    : 'PSA Onboarding Pending.';
  const note = 'Activation charge is on hold until status confirmation.';
  return out(true, answer?.message || usual, { psa_id, state: 'pending', note });
}

/** Ends a request that made no agent, and gives its fee back. False when it waits no more. */
export const psa_clear = (buyer: Account, state: '' | 'failed' = ''): Promise<boolean> =>
  atomic(async () => {
    // This update decides who clears: of two at once, the second finds no pending row and returns
    // no fee.
    const cleared = await changes_row(
      `UPDATE loginusers SET psanew_vle_id = DEFAULT, psanew_vle_id_status = ?
       WHERE id = ? AND psanew_vle_id_status = 'pending'`,
      [state, buyer.id],
    );
    if (!cleared) return false;
    // Takes the amount from the newest activation debit, not from today's charge. `slice(3)` below
    // cuts `INS` off, so `INSACT7` becomes `ACT7` and the credit gets the reference `REFACT7`.
    const held = await fetch_one<Row>(
      `SELECT amount, reference FROM paymentreq WHERE reference LIKE 'INSACT%' AND mode = 'PSAACTIVE' AND type = 'debit'
         AND status = 'success' AND user = ? ORDER BY id DESC LIMIT 1`,
      [buyer.username],
    );
    if (held)
      await return_fee({ buyer, amount: paise(held.amount), order_id: String(held.reference).slice(3) });
    return true;
  });
