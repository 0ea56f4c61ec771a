/*
 * Answers the member's requests about offline PAN applications: prices and choices, sending a new
 * one, following those already sold, and correcting one on hold. Actions that sell go through
 * seller, which needs the service to be on; reading goes through reader, which does not. Submit
 * and edit check the content first, then the PIN, then the limit on attempts, and hand over to the
 * sending function last.
 */
import { rupees } from '../../../contract/money.ts';
import type { HeldApplication, PaamStatus } from '../../../contract/pan-offline.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { outside } from '../../frame/config.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { param, raw_param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { verify_pin } from '../../frame/pin.ts';
import { auth_user } from '../../frame/session.ts';
import { require_service } from '../../frame/switches.ts';
import {
  first_answer_of,
  no_such_application,
  own_application,
  paam_row_out,
  stored_form,
} from './applications.ts';
import { checked_correction, held_application, send_correction } from './correction.ts';
import { paam_docs_get, uploaded_files } from './files.ts';
import { form_choices, paam_form } from './form.ts';
import { application_history } from './history.ts';
import { paam_ack_data } from './paam/acknowledgement.ts';
import { paam_configured, require_paam } from './paam/key.ts';
import { paam_proofs } from './paam/proofs.ts';
import { hold_fee, paam_price_for } from './settings.ts';
import { refuse_repeat, submit_application } from './submit.ts';

/** What was sold can be followed while the service is off. */
const reader = () => auth_user({ kyc: false });

/**
 * The service switch is tested before the session. KYC is asked for unless the caller waives it,
 * as status and proofs do, so a member can look at the service before completing it.
 */
function seller({ kyc = true } = {}) {
  require_service('panapi');
  return auth_user({ kyc });
}

export const paampan = endpoint({
  async status() {
    const member = await seller({ kyc: false });
    const ao_search = outside('ao_search');
    // service_on can be a plain true, because seller has already passed the service switch.
    const status: PaamStatus = {
      service_on: true,
      configured: await paam_configured(),
      price_new: rupees(await paam_price_for(member, 'new')),
      price_csf: rupees(await paam_price_for(member, 'csf')),
      hold_fee: rupees(hold_fee()),
      ...form_choices(),
      ao_help_url: ao_search && `${ao_search}/pan/servlet/AOSearch`,
    };
    return found(status);
  },

  async proofs() {
    await seller({ kyc: false });
    return found(await paam_proofs());
  },

  async submit() {
    const member = await seller();
    await require_paam();
    // Any kind other than 'csf' is taken as 'new', including an empty one.
    const kind = param('kind') === 'csf' ? 'csf' : 'new';
    const form = await paam_form(kind);
    // A new application needs all three files. They are read one after the other, so the error
    // names the first that is missing.
    const files = await uploaded_files((_, label) => {
      throw bad_input(`${label} is required. Upload it with the application.`);
    });
    // The price is worked out once and handed on to submit_application. Zero or less means that
    // none is set, and the member learns this before the PIN is checked.
    const price = await paam_price_for(member, kind);
    if (price <= 0)
      throw new ApiException(
        'The price of this service is not set for your account. Please contact support.',
        'NO_RATE',
      );
    await refuse_repeat({ kind, form });
    await verify_pin(member, raw_param('t_pin'));
    // The limit counts for each member and comes after the PIN, so an attempt that fails on its
    // form, files or PIN does not use it up.
    await throttle(`paamsubmit:${member.id}`, 10, 3600);
    return submit_application(member, { kind, form, files, price });
  },

  history: async () => application_history(await reader()),

  async ack() {
    const application = await own_application(await reader(), param('order_id'));
    // An order that own_application does not find gets the same answer as one that is not yet
    // successful.
    if (application?.status !== 'Success')
      throw new ApiException('The acknowledgement is not ready yet.', 'NOT_READY');
    const { ack_pdf, response_log } = await first_answer_of(application);
    const { file } = await paam_ack_data(ack_pdf, response_log);
    return out(true, 'OK', { ack_no: application.ack_no, pdf: file });
  },

  async check() {
    const application = (await own_application(await reader(), param('order_id'))) ?? no_such_application();
    // The state is the status in small letters, 'Success' becoming 'success', and it replaces a
    // state that paam_row_out might bring.
    return found({
      ...paam_row_out(application),
      state: application.status.toLowerCase(),
    });
  },

  // Gives what is needed to correct a held application. Of the files it tells only whether each is
  // there: a missing one is an empty text, so has says false.
  async get() {
    const application = await held_application(await reader(), param('order_id'));
    const { photo, signature, documents } = await paam_docs_get(application.order_id);
    const held: HeldApplication = {
      kind: application.kind,
      form: stored_form(application),
      hold_reason: application.hold_reason,
      fee: rupees(hold_fee()),
      has: { photo: photo !== '', signature: signature !== '', documents: documents !== '' },
    };
    return out(true, 'OK', held);
  },

  async edit() {
    const member = await seller();
    const held = await held_application(member, param('order_id'));
    await require_paam();
    const correction = await checked_correction(held);
    // Read once, so that the fee passed to send_correction is also the one reported back.
    const fee = hold_fee();
    await verify_pin(member, raw_param('t_pin'));
    await throttle(`paamedit:${member.id}`, 10, 3600);
    const { refused } = await send_correction(member, held, correction, fee);
    // With a fee of 0 there is nothing to give back, and refunded is false.
    if (refused) return out(false, refused, { refunded: fee > 0 }, { code: 'PROVIDER_REFUSED' });
    return out(true, 'Your correction was sent. The admin will prepare the form again.', {
      order_id: held.order_id,
      fee: rupees(fee),
    });
  },
});
