import { type Paise, paise, rupees } from '../../../contract/money.ts';
import { update_of } from '../../database/insertion.ts';
import { execute, fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { log } from '../../frame/log.ts';
import { server_host } from '../../frame/site.ts';
import { new_order_id } from '../../money/order-id.ts';
import type { OrderState } from '../../money/order-kind.ts';
import { change_order, fail_order, state_now } from '../../money/order-life.ts';
import { type NewOrder, pay_for_order } from '../../money/pay-order.ts';
import { inspay_open, type Opening, opening_on_record, require_inspay } from './inspay.ts';
import { APPLICATIONS, OPENED_AT } from './orders.ts';

/** What an application costs us: below it the service counts as down. */
const LOWEST_PRICE = paise(96);

export const may_sell_nsdl = ({ nsdl_active, p_nsdl }: Account): boolean =>
  nsdl_active === 'YES' && paise(p_nsdl ?? 0) >= LOWEST_PRICE;

export function require_nsdl_seller(seller: Account): void {
  if (!may_sell_nsdl(seller)) throw new ApiException('PAN Service Is Down', 'SERVICE_DOWN');
}

export type Applicant = Opening & Record<'name' | 'dob' | 'gender' | 'email', string>;

type Sale = Applicant & {
  /** Where the customer's browser goes when it comes back from Protean. */
  redirect_page: string;
  /** Ours, when the caller has made it already. */
  order_id?: string;
  partner_order_id?: string;
  /** Runs under the seller's lock before the debit, and throws to refuse. */
  check?: () => Promise<unknown>;
};

export type Applied = {
  order_id: string;
  /** Pending: the customer goes on at `page`. */
  state: OrderState;
  /** Empty unless it is pending. */
  page: string;
  /** Why it failed. */
  message: string;
  /** The wallet after the debit. */
  balance: Paise;
};

/** Sells one application and has InsPay open its page. Without a page the customer can do nothing, so the money goes back. */
export async function nsdl_apply(seller: Account, sale: Sale): Promise<Applied> {
  const inspay = await require_inspay();
  const { name, dob, gender, mobile, email, redirect_page, partner_order_id, check } = sale;
  const order = await pay_for_order(APPLICATIONS, seller, {
    order_id: sale.order_id ?? (() => new_order_id('NSDLAPP')),
    price: paise(seller.p_nsdl),
    remark: `NSDL EKYC PAN: ${[name, mobile, partner_order_id].filter(Boolean).join(' - ')}`,
    check,
    row: ({ order_id, old_balance, balance }) => ({
      web_url: server_host(),
      username: seller.username,
      date_time: now(),
      type: 'P',
      name,
      dob,
      gender,
      mobile,
      email,
      old_balance: rupees(old_balance),
      new_balance: rupees(balance),
      redirect_page,
      is_prime: OPENED_AT.inspay,
      encrypted_data: opening_on_record(inspay, sale, order_id),
      apipartner_order_id: partner_order_id ?? '',
    }),
    also: () => execute('UPDATE loginusers SET active_date_time = NOW() WHERE id = ?', [seller.id]),
  });

  const begun = performance.now();
  const answer = await inspay_open(inspay, sale, order.order_id);
  const seconds = ((performance.now() - begun) / 1000).toFixed(1);
  log('nsdl_apply', `${order.order_id} provider answered in ${seconds}s (${answer.status || 'no status'})`);

  const said = { response: answer.whole, ref_id: answer.txid, redirect_url: answer.page };
  await execute(...update_of('ekycpancard', order.id, said));
  // Somebody may have settled it while InsPay was thinking: then neither of these changes anything.
  const set = { remark: answer.message || 'No response' };
  if (answer.page) await change_order(order, 'pending', { set });
  else await fail_order(order, { set, refund: `NSDL EKYC PAN REFUND: ${name} - ${mobile}` });
  return as_it_stands(order, answer.page);
}

async function as_it_stands(order: NewOrder, page: string): Promise<Applied> {
  const { id, order_id, balance } = order;
  const state = await state_now(order);
  const remark = await fetch_value<string>('SELECT remark FROM ekycpancard WHERE id = ?', [id]);
  return { order_id, state, page: state === 'pending' ? page : '', message: remark ?? '', balance };
}
