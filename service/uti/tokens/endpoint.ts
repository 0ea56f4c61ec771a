/*
 * Answers a member's calls about buying UTI tokens and about his own PSA agent account. The
 * actions other than `history` pass through `member`, directly or by way of `limited`, so they
 * need the service switched on; `history` skips that switch and asks for the user with `kyc:
 * false`. The work itself is done by the purchase and PSA modules, and what is left here is to
 * check the input, limit the calls and word the answers. A refusal comes out as a thrown
 * `ApiException` or as an answer that is false.
 */
import { rupees } from '../../../contract/money.ts';
import { type PsaStatus, TOKENS_AT_ONCE } from '../../../contract/uti.ts';
import { with_district } from '../../accounts/registration/places.ts';
import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException, bad_input, found, listed, out } from '../../frame/answer.ts';
import { asked_rows } from '../../frame/asked-rows.ts';
import { company_reason } from '../../frame/company-words.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { param, param_int, raw_param, report_page } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { verify_pin } from '../../frame/pin.ts';
import { auth_user } from '../../frame/session.ts';
import { require_service } from '../../frame/switches.ts';
import { attach_balances } from '../../money/balances.ts';
import { code_answer, psa_fetch_code, psa_id_of, psa_login_details, psa_mail_details } from '../psa/login.ts';
import { pass_reset } from '../psa/provider.ts';
import { psa_fee, psa_missing, psa_register } from '../psa/register.ts';
import { told_remark } from './orders.ts';
import { panmitra_key } from './panmitra.ts';
import { allowed_vles, type Bought, buy_coupons, coupon_rate, require_coupon_rate } from './purchase.ts';

function member() {
  require_service('tokens');
  return auth_user();
}

async function limited(key: string, an_hour: number): Promise<Account> {
  const user = await member();
  // The key holds the user's id, so the sign-in comes first and members do not use up each other's
  // calls. The window is 3600 seconds.
  await throttle(`${key}:${user.id}`, an_hour, 3600);
  return user;
}

/**
 * The id of a pending request passes too; approval is not asked for.
 */
function require_psa(user: Account): string {
  if (!psa_id_of(user))
    throw new ApiException('PSA ID not found. Please complete PSA onboarding first.', 'NO_PSA');
  return psa_id_of(user);
}

const refund = (message: string, amount: string) =>
  `Token: ${company_reason(message).toLowerCase()} Refund, Amt Rs.${amount}`;

function purchase_answer({ order_id, state, message, amount, balance }: Bought, qty: number): Answer {
  // A failed purchase carries neither amount nor balance; only a finished one tells the quantity.
  if (state === 'failed')
    return out(false, `Purchase Failed! ${company_reason(message)}`.trim(), { order_id, state });
  const paid = { order_id, state, amount: rupees(amount), balance: rupees(balance) };
  if (state === 'pending') return out(true, 'Request Token Successfully! Wait for Approval', paid);
  return out(true, `Coupon Purchased Successfully! ${message}`.trim(), { ...paid, qty });
}

export const tokens = endpoint({
  vle_list: async () => found(await allowed_vles(await member())),

  async rate() {
    const user = await member();
    return found({
      rate: rupees(await coupon_rate(user)),
      min_qty: TOKENS_AT_ONCE.least,
      psa_id: psa_id_of(user),
    });
  },

  async purchase() {
    const user = await member();
    const [vle_id, qty] = [param('psanew_vle_id'), param_int('qty')];
    // The id is taken only if it stands in the list allowed to this member, whatever the request
    // says.
    const vle = (await allowed_vles(user)).find(({ psanew_vle_id }) => psanew_vle_id.trim() === vle_id);
    if (!vle) throw new ApiException('VLE not found!', 'NOT_FOUND');
    if (qty < TOKENS_AT_ONCE.least || qty > TOKENS_AT_ONCE.most)
      throw bad_input('Invalid quantity (minimum 2).');
    // Key, PIN and rate are settled before `buy_coupons`, so a failure in any of them buys
    // nothing.
    await panmitra_key();
    await verify_pin(user, raw_param('t_pin'));
    const wish = { vle_id, vle_name: vle.owner_name, qty, rate: await require_coupon_rate(user) };
    return purchase_answer(await buy_coupons(user, wish, { refund }), qty);
  },

  async history() {
    const { username } = await auth_user({ kyc: false });
    const own = ['user = ?', username] as const;
    // The first condition ties the rows to the member himself. The values keep the order of the
    // placeholders, so the limit and the offset come last.
    const [where, ...values] = asked_rows('date_time', ['order_id', 'vle_id', 'vle_name'], own);
    const { limit, offset } = report_page();
    // The id settles the order of rows with the same time, so that they do not change places
    // between pages.
    const rows = await fetch_all(
      `SELECT order_id, date_time, vle_id, vle_name, type, qty, rate, amount, old_bal, new_bal, remark, status
       FROM couponreq WHERE ${where} ORDER BY date_time DESC, id DESC LIMIT ? OFFSET ?`,
      [...values, limit, offset],
    );
    const told = rows.map((row) => ({ ...row, remark: told_remark(String(row.remark ?? '')) }));
    return listed(
      await attach_balances(told, username, 'order_id', {
        opening: 'old_bal',
        closing: 'new_bal',
      }),
    );
  },

  async psa_status() {
    const user = await with_district(await member());
    return found({
      psa_id: psa_id_of(user),
      onboarded: psa_id_of(user) !== '',
      activation_fee: rupees(await psa_fee()),
      missing_profile: psa_missing(user),
      ...(await psa_login_details(user)),
      email: user.email_id ?? '',
    } satisfies PsaStatus);
  },

  psa_register: async () => psa_register(await limited('psareg', 3)),

  psa_code: async () => code_answer(await psa_fetch_code(await limited('psacode', 5))),

  async psa_send_mail() {
    // Counted before the id is checked, so a call that ends in `NO_PSA` uses up one of the three.
    const user = await limited('psamail', 3);
    require_psa(user);
    return psa_mail_details(user)
      ? out(true, `The login details were sent to ${user.email_id}.`)
      : out(false, 'There is no valid email address on your profile.');
  },

  async psa_password_reset() {
    const { answer, done, message } = await pass_reset(require_psa(await limited('psareset', 3)));
    if (!answer.json)
      throw new ApiException(`Invalid API response. HTTP Code: ${answer.http}`, 'GATEWAY_ERROR');
    // A reset that is still pending counts as accepted; only a failed one is told as false.
    return out(done !== 'failed', company_reason(message), { state: answer.status.toLowerCase() });
  },
});
