// What all gateways share: their settings, their fee, and the form of their verdict.

import type { ErrorCode } from '../../../contract/answer.ts';
import { minus, NOTHING, type Paise, rupees } from '../../../contract/money.ts';
import { less_fee, type TopUpState } from '../../../contract/top-ups.ts';
import type { Account } from '../../frame/account.ts';
import { company_reason } from '../../frame/company-words.ts';
import { ApiException } from '../../frame/errors.ts';
import { text_in, value_in } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { api_public_base, gateway } from '../../frame/site.ts';

/** What a gateway says about an order. `utr` is the bank's number of a payment by UPI. */
export type TopUpCheck = {
  state: TopUpState;
  credit: Paise;
  remark: string;
  utr?: string;
  before_fee?: Paise;
};

export const PENDING: TopUpCheck = { state: 'pending', credit: NOTHING, remark: '' };

export const failed = (remark = 'Payment failed'): TopUpCheck => ({
  state: 'failed',
  credit: NOTHING,
  remark,
});

/** A payment of nothing is none. */
export const paid = (credit: Paise | null, remark: string, utr?: string): TopUpCheck =>
  credit !== null && credit > 0 ? { state: 'success', credit, remark, utr } : PENDING;

/** A key, switch or fee of the gateways; empty when it is not set. */
export const setting = async (key: string): Promise<string> => text_in(await gateway(), key);

const FEE = ' | Fee:Rs.';

/** A payment of which the percentage under this key is kept back. Only the remark tells how much that was. */
export async function paid_less_fee(amount: Paise, key: string, remark: string): Promise<TopUpCheck> {
  const credit = less_fee(amount, await setting(key));
  const fee = minus(amount, credit);
  return { ...paid(credit, fee > 0 ? `${remark}${FEE}${rupees(fee)}` : remark), before_fee: amount };
}

/** What was kept back of a credited payment, for the eyes of who paid it. */
export const fee_in = (remark: string | null): string | undefined => remark?.split(FEE)[1];

/** Rupees as a gateway wrote them, less than a paisa away from ours. */
export const same_amount = (said: string, amount: Paise): boolean =>
  Math.abs(Number(said) * 100 - amount) < 0.95;

/** An amount that a gateway gives in paise. */
export const paise_in = (answer: unknown, path: string): Paise =>
  /^\d{1,13}$/.test(text_in(answer, path)) ? (Number(text_in(answer, path)) as Paise) : NOTHING;

/** Gateways say no with false, 0, "0" or nothing. */
export const says_yes = (answer: unknown, path: string): boolean =>
  Boolean(value_in(answer, path)) && value_in(answer, path) !== '0';

export const NOT_REACHABLE = 'Payment gateway is not reachable. Please try again.';

/** Why no payment can begin. The office finds the gateway's own words in the log. */
export function no_order(gateway: string, why: string, code: ErrorCode = 'GATEWAY_ERROR'): ApiException {
  if (why) log('addmoney', `${gateway} opens no order: ${why}`);
  return new ApiException(company_reason(why, 'gateway') || NOT_REACHABLE, code);
}

type PageAnswer = { gateway: string; yes: string; address: string; why: string };

/** The address of the gateway's payment page, or its refusal. The last three say where they stand in the answer. */
export function payment_page(answer: unknown, { gateway, yes, address, why }: PageAnswer): string {
  const page = text_in(answer, address);
  if (says_yes(answer, yes) && page) return page;
  throw no_order(gateway, text_in(answer, why));
}

export const PURPOSE = 'Add Money To Consume Services';

export const customer = ({ owner_name, email_id, mobile_no }: Account) => ({
  customer_name: owner_name ?? '',
  customer_email: email_id ?? '',
  customer_mobile: mobile_no ?? '',
});

/** The return page for gateways that put their own fields behind an address. */
export const plain_return_url = (): string => `${api_public_base()}/pay_return.php`;
