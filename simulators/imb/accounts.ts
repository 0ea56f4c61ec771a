/*
 * Holds bank account requests, the page where a customer completes or rejects one, and what
 * callers and the panel see of them. A request starts as processing and is settled through end(),
 * from that page or from a status call when a fate was set. Settling as created is what gives it a
 * number, and the bank details follow from the number.
 */
import { digits } from '../gateways/till.ts';
import { button, buttons, safe, stand_in_page, state, time } from '../html.ts';
import { type Answer, redirect, type Visit } from '../visit.ts';

export type End = 'created' | 'rejected';

/** An account request as IMB knows it. */
export interface Account {
  request_id: string;
  name: string;
  phone: string;
  return_url: string;
  status: End | 'processing';
  /** How it ends when it is asked about. Without it, it waits for the customer. */
  fate?: End;
  number?: string;
  at: string;
}

/** The first end holds. */
export function end(account: Account, status: End): void {
  // A late click or status call changes nothing, so an account keeps the number it was first
  // given.
  if (account.status !== 'processing') return;
  account.status = status;
  if (status === 'created') account.number = `5010${digits(8)}`;
}

/**
 * Bank details appear only once there is a number. The cif_number is a 1 and the number's last
 * eight characters: 501012345678 gives 112345678.
 */
export const account_data = ({ request_id, status, number }: Account) => ({
  request_id,
  account_status: status,
  is_completed: status === 'created',
  is_refunded: status === 'rejected',
  ...(number && {
    account_number: number,
    ifsc_code: 'NSPB0000002',
    cif_number: `1${number.slice(-8)}`,
    bank_name: 'NSDL Payments Bank',
    branch: 'Lower Parel, Mumbai',
  }),
});

/**
 * The id must stay the last part, because requests are found by the end of the path.
 */
export const page_path = ({ request_id }: Account): string => `/imb/ekyc/${request_id}`;

/** Where the customer finishes. Nobody tells the service: it has to ask. */
export function ekyc_page(account: Account | undefined, { method, fields }: Visit): Answer {
  if (!account) return { ...stand_in_page('Bank e-KYC', '<p>No such request.</p>'), status: 404 };
  // A POST with another result ends nothing and shows the choices again.
  if (method === 'POST' && (fields.result === 'success' || fields.result === 'failed')) {
    end(account, fields.result === 'success' ? 'created' : 'rejected');
    // Goes back even if the request had ended before; end() has then ignored the click.
    return redirect(account.return_url);
  }
  const choose = (label: string, result: string) => button(label, page_path(account), { result });
  const choices = buttons(choose('Complete', 'success'), choose('Reject', 'failed'));
  return stand_in_page('Bank e-KYC', `<p>An account for ${safe(account.name)}</p>${choices}`);
}

const LOOKS = { created: 'ok', processing: 'wait', rejected: 'bad' } as const;

export const account_item = (account: Account): string => {
  const { name, phone, status, number = '', at } = account;
  return `<li><p class="head"><b>${safe(name)}</b>${state(LOOKS[status], status)}${time(at)}</p>
    <p class="text">${safe(`${phone} ${number}`)}</p>
    ${status === 'processing' ? `<a href="${page_path(account)}" target="_blank">Open its e-KYC page</a>` : ''}</li>`;
};
