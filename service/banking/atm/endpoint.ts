/*
 * Answers the app's requests about the UPI ATM, from the first look to the history. A shop gets an
 * outlet by `onboard`, passes the biometric check, and only then can make a QR and ask how it
 * went. Each request reads the shop's row anew, so every step tests for itself that the earlier
 * ones are done. The steps up to the QR need the service switched on, while status, `qr_status`
 * and history answer without it, so payments under way can still be followed.
 */
import { ATM_STEP, type AtmQrStatus, type AtmStatus } from '../../../contract/banking.ts';
import { money } from '../../../contract/money.ts';
import { ApiException, listed, out } from '../../frame/answer.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { input, param_int, raw_param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { verify_pin } from '../../frame/pin.ts';
import { auth_user } from '../../frame/session.ts';
import { require_service, service_on } from '../../frame/switches.ts';
import { p2n_msg, require_pay2new } from '../../wallet/pay2new/client.ts';
import { p2n_user_rates } from '../../wallet/pay2new/pool.ts';
import { p2n_settings } from '../../wallet/pay2new/settings.ts';
import { activate } from './activation.ts';
import { is_onboarded, p2n_agent, p2n_ready_agent } from './agents.ts';
import { p2n_missing_profile, shown_profile } from './applicant.ts';
import { asked_activation, asked_position, asked_withdrawal, withdrawal_history } from './counter.ts';
import { kyc_status } from './kyc.ts';
import { p2n_refresh, told_remark } from './outcome.ts';
import { checked_capture, submit_scan } from './scan.ts';
import { create_qr, withdrawal_where } from './withdrawals.ts';

export const upiatm = endpoint({
  async status() {
    const user = await auth_user({ kyc: false });
    const [agent, settings] = [await p2n_agent(user.id), p2n_settings()];
    // The switch is reported here instead of enforced. `satisfies` holds the answer to the type in
    // the shared contract.
    return out(true, 'Successfully', {
      service_on: service_on('upiatm'),
      onboarded: is_onboarded(agent),
      kyc_ok: agent?.kyc_ok === 1,
      activation_fee: money(settings.activation_fee),
      min: settings.min,
      max: settings.max,
      step: ATM_STEP,
      rates: p2n_user_rates(user.usertype, settings),
      missing_profile: p2n_missing_profile(user),
      profile: shown_profile(user),
    } satisfies AtmStatus);
  },

  async onboard() {
    require_service('upiatm');
    const user = await auth_user();
    // The form is checked before the PIN and the throttle, so a mistyped field does not use up one
    // of the tries. Money moves only in `activate`, after all of these have passed.
    const form = asked_activation(user);
    await require_pay2new();
    await verify_pin(user, raw_param('t_pin'));
    await throttle(`p2nonb:${user.id}`, 5, 3600);
    // This returns only if the shop is onboarded and throws in every other case, so the answer
    // below can be a fixed success.
    await activate(user, form);
    return out(true, 'UPI ATM activated.', { state: 'success' });
  },

  async kyc_status() {
    require_service('upiatm');
    const user = await auth_user();
    const agent = await p2n_ready_agent(user);
    await throttle(`p2nkycs:${user.id}`, 60, 3600);
    return out(true, 'Successfully', await kyc_status(user, agent));
  },

  async kyc_submit() {
    require_service('upiatm');
    const user = await auth_user();
    const agent = await p2n_ready_agent(user);
    await throttle(`p2nkyc:${user.id}`, 6, 3600);
    const referenceKey = raw_param('referenceKey').trim();
    // The capture is checked against the same `referenceKey` that is then submitted with it.
    const biometricData = await checked_capture(user, referenceKey, input().biometricData);
    const answer = await submit_scan(agent, { referenceKey, ...asked_position(), biometricData });
    // A submission is not yet a pass: Pay2New's status is handed on, and the app learns the result
    // through `kyc_status`.
    return out(true, p2n_msg(answer, 'KYC submitted. Checking the result...'), { status: answer.status });
  },

  async qr_create() {
    require_service('upiatm');
    const user = await auth_user();
    const agent = await p2n_ready_agent(user);
    // `p2n_ready_agent` vouches only for the outlet, so the KYC needs its own test.
    if (agent.kyc_ok !== 1) throw new ApiException('Complete the biometric KYC first.', 'NO_KYC');
    const wanted = asked_withdrawal();
    await require_pay2new();
    await throttle(`p2nqr:${user.id}`, 40, 3600);
    return out(true, 'QR ready', await create_qr(agent, wanted));
  },

  async qr_status() {
    const user = await auth_user({ kyc: false });
    // The user's id is part of the condition, so the number of another shop's withdrawal gives the
    // same 404 as one that does not exist.
    const withdrawal = await withdrawal_where('id = ? AND user_id = ?', param_int('id'), user.id);
    if (!withdrawal) throw new ApiException('Withdrawal not found.', 'NOT_FOUND', 404);
    // For each QR: the screen asks about one up to 45 times, and a busy shop shows many in an hour.
    await throttle(`p2nqrs:${withdrawal.id}`, 240, 3600);
    // Amount and commission come from the row that the refresh returns, not from the one read
    // before it.
    const { row, state, message, qr_status } = await p2n_refresh(withdrawal);
    return out(true, 'Successfully', {
      state,
      message: told_remark(message),
      amount: row.amount,
      commission: row.commission,
      qr_status,
    } satisfies AtmQrStatus);
  },

  async history() {
    const rows = await withdrawal_history(await auth_user({ kyc: false }));
    return listed(rows);
  },
});
