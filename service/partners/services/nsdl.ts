/*
 * Sells PAN applications and keeps the customer's way to them open. `partner_nsdl_apply` places
 * the order and answers with a link of our own that carries the order's token, while the
 * provider's page address stays in the application's row. `partner_nsdl_incomplete` gets a new
 * page for an open application and writes it to that row, where the link looks it up when it is
 * opened. `NSDL` words a stored application for later status questions.
 */
import { money, rupees } from '../../../contract/money.ts';
import { is_mobile } from '../../../contract/numbers.ts';
import type { ApplicationMode, ApplicationType } from '../../../contract/pan.ts';
import { execute, exists } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { company_reason } from '../../frame/company-words.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { require_service } from '../../frame/switches.ts';
import { is_email } from '../../messaging/mail.ts';
import { change_order, state_now } from '../../money/order-life.ts';
import { nsdl_apply, require_nsdl_seller } from '../../pan/nsdl/apply.ts';
import { type InsPay, inspay_account, inspay_resume } from '../../pan/nsdl/inspay.ts';
import { APPLICATIONS, type Application, is_open, opened_at } from '../../pan/nsdl/orders.ts';
import { inspay_knows, nsdl_check } from '../../pan/nsdl/outcome.ts';
import { name_param, place_order } from '../orders/place.ts';
import { partner_find } from '../orders/reservation.ts';
import { order_row, type Service } from '../orders/service.ts';
import { type Reply, reply } from '../reply.ts';
import { can_be_finished, partner_go_url } from './nsdl-link.ts';

export const NSDL: Service<Application> = {
  name: 'nsdl',
  kind: APPLICATIONS,
  prefix: 'PRT',
  recheck: { is_due: inspay_knows, ask: nsdl_check },
  // `status` is one of the three partner words, while `application_status` is the row's own. The
  // link depends on whether the application can still be finished, not on the word; `opid`, the
  // acknowledgement number, comes only with success.
  tell: (row, word, orderid, reserved) =>
    reply(word, word === 'Pending' ? `Application pending: ${row.remark}` : company_reason(row.remark), {
      txid: row.order_id,
      number: row.mobile,
      orderid,
      application_status: row.status,
      // Who lost the first answer has no other way to the link.
      ...(can_be_finished(row, reserved) && { url: partner_go_url(reserved) }),
      ...(word === 'Success' && { opid: row.ack_no }),
    }),
};

const LINK_READY = 'Pan Redirection url created';

/**
 * Turns a missing account into a refusal, so the callers can use the result without testing it.
 */
async function provider_account(): Promise<InsPay> {
  const account = await inspay_account();
  if (!account) throw new ApiException('PAN service is not configured. Please contact support.', 'CONFIG');
  return account;
}

/**
 * An empty mode means EKYC. The lookahead drops a leading C only before the two known modes:
 * "cesign" becomes CESIGN and then ESIGN, but CORRECTION stays as it is and `check_applicant`
 * refuses it.
 */
const asked_applicant = () => ({
  mobile: param('mobile'),
  email: param('email').toLowerCase(),
  name: name_param('name'),
  gender: param('gender').toUpperCase(),
  // An older interface had words of its own for a correction.
  mode: (param('mode') || 'EKYC').toUpperCase().replace(/^C(?=EKYC$|ESIGN$)/, ''),
  redirect_page: param('redirectionurl'),
});

/**
 * Stops at the first field that is wrong. The mode test is also what makes the cast to
 * `ApplicationMode` in `sell` hold.
 */
function check_applicant(applicant: ReturnType<typeof asked_applicant>): void {
  const { mobile, email, name, gender, mode, redirect_page } = applicant;
  if (!is_mobile(mobile)) throw bad_input('Invalid mobile number. It must be 10 digits starting with 6-9.');
  if (email.length > 120 || !is_email(email)) throw bad_input('Invalid email.');
  // One letter and then 1 to 98 more characters make the 2 to 99 of the message. Spaces, dots,
  // apostrophes and hyphens are allowed after the first letter.
  if (!/^[a-z][a-z .'-]{1,98}$/i.test(name))
    throw bad_input('Invalid name (letters only, 2 to 99 characters).');
  if (gender !== 'M' && gender !== 'F') throw bad_input('gender must be M or F.');
  if (mode !== 'EKYC' && mode !== 'ESIGN') throw bad_input('mode must be EKYC or ESIGN.');
  if (redirect_page && !/^https?:\/\/\S{4,280}$/i.test(redirect_page))
    throw bad_input('redirectionurl must be a full http(s) address.');
}

async function refuse_second_application({ id }: Account, mobile: string): Promise<void> {
  // Looks only at this partner's own applications. A pending one from five hours ago blocks a new
  // one for the same mobile number; one from seven hours ago does not.
  const open = "user_id = ? AND date_time >= NOW() - INTERVAL 6 HOUR AND mobile = ? AND status = 'Pending'";
  if (await exists(`ekycpancard WHERE ${open}`, [id, mobile]))
    throw new ApiException(
      'An application for this mobile number is already pending. Continue it with nsdl_incomplete.',
      'PENDING_EXISTS',
    );
}

/** "Success" says only that the customer's link is ready: the application ends later. */
export function partner_nsdl_apply(partner: Account, type: ApplicationType): Promise<Reply> {
  // Read once, so that `defined_by`, the check and the sale all see the same normalized values.
  const applicant = asked_applicant();
  const { mobile, mode, name, gender, email } = applicant;
  return place_order(partner, NSDL, {
    defined_by: [type, mobile, mode, name.toLowerCase(), gender, email],
    switch: 'nsdl',
    hourly: ['pnsdl', 30],
    // The applicant and the seller are checked first, and the provider's account is looked up
    // last. `sell` takes only the reservation and makes no use of the account returned here.
    check() {
      check_applicant(applicant);
      require_nsdl_seller(partner);
      return provider_account();
    },
    async sell(reserved) {
      const { order_id: txid, partner_order: orderid } = reserved;
      const { state, page, message, balance } = await nsdl_apply(partner, {
        ...applicant,
        type,
        mode: mode as ApplicationMode,
        dob: '',
        order_id: txid,
        partner_order_id: orderid,
        check: () => refuse_second_application(partner, mobile),
      });
      if (state === 'failed')
        return reply('Failed', `Authorization Failed: ${company_reason(message)}`, { orderid, txid });
      // Neither failed nor a page: there is no link to give, so `sell` returns no reply of its own
      // and does not claim success.
      if (!page) return undefined;
      return reply('Success', LINK_READY, {
        txid,
        url: partner_go_url(reserved),
        number: mobile,
        amount: money(partner.p_nsdl),
        orderid,
        application_status: 'Pending',
        balance: rupees(balance),
      });
    },
  });
}

/**
 * Used twice in `partner_nsdl_incomplete`: before the provider is asked, and again after the new
 * page is written.
 */
const not_pending = () => new ApiException('Application is not pending.', 'NOT_PENDING');

/** Puts a fresh page behind the same link. */
export async function partner_nsdl_incomplete(partner: Account): Promise<Reply> {
  require_service('nsdl');
  await throttle(`pnsdlinc:${partner.id}`, 60, 3600);
  // Passing `NSDL` limits the search to applications, so the id of another service's order does
  // not lead on from here.
  const reserved = await partner_find(partner, NSDL);
  const { order_id, partner_order: orderid } = reserved;
  const row = await order_row(partner, NSDL, order_id);
  // The application must also have been opened at InsPay, because the new page is asked for there.
  if (!row || !is_open(row) || opened_at(row) !== 'inspay') throw not_pending();

  const { status, message, page } = await inspay_resume(await provider_account(), order_id);
  // This failure is about the new page only. Nothing is written, and the order keeps its state.
  if (status.toLowerCase() === 'failure')
    return reply('Failed', message || 'Application edit time out.', { orderid });
  // Without a new page the stored one and its time stay untouched, so a link that still works goes
  // on working.
  if (!page) return reply('Pending', `Application Pending: ${message || 'no answer'}`, { orderid });
  const order = { kind: APPLICATIONS, order_id };
  await change_order(order, 'pending', { set: { redirect_url: page, remark: message } });
  // The order may have ended while the provider was asked. The state is read again after the
  // write, so that no link is handed out for an application that is over.
  if ((await state_now(order)) !== 'pending') throw not_pending();
  // Starts the link's day anew, and only once the page is stored. An application renewed 20 hours
  // after it was made can be opened until 44 hours after, where it would have closed at 24.
  await execute('UPDATE partner_orders SET page_at = NOW() WHERE id = ?', [reserved.id]);
  const url = partner_go_url(reserved);
  return reply('Success', message || LINK_READY, { txid: order_id, url, number: row.mobile, orderid });
}
