import { paise } from '../../../contract/money.ts';
import { ApiException } from '../../frame/errors.ts';
import { own } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { PENDING, type TopUpCheck } from '../gateways/gateway.ts';
import { payu_check } from '../gateways/payu.ts';
import { phonepe_check } from '../gateways/phonepe.ts';
import { razorpay_check } from '../gateways/razorpay.ts';
import { smartupi_check } from '../gateways/smartupi.ts';
import { tez_check } from '../gateways/tez.ts';
import { p2n_topup_check } from '../gateways/upi-qr.ts';
import { upigateway_check } from '../gateways/upigateway.ts';
import { type AfterCredit, type Credit, job_credit_order } from './credit.ts';
import { close_top_up, day_first, fail_top_up, find_top_up, is_open, type TopUp } from './order.ts';

/** How each gateway is asked, by its label in lower case. */
export const CHECKS = {
  payu: ({ orderid, amount }) => payu_check(orderid ?? '', paise(amount)),
  phonepe: ({ orderid }) => phonepe_check(orderid ?? ''),
  razorpay: ({ reference }) => razorpay_check(reference),
  smartupi: ({ orderid, amount }) => smartupi_check(orderid ?? '', paise(amount)),
  tez: ({ reference, amount }) => tez_check(reference, paise(amount)),
  'upi qr pay': ({ orderid }) => p2n_topup_check(orderid ?? ''),
  upigateway: ({ orderid, date_time }) => upigateway_check(orderid ?? '', day_first(date_time)),
} satisfies Record<string, (top_up: TopUp) => Promise<TopUpCheck>>;

export const is_tez = ({ bank }: TopUp): boolean => /tez/i.test(bank);

/** Asks the order's gateway and moves no money. An older portal's other gateways are never asked. */
export async function job_check_online_order(top_up: TopUp): Promise<TopUpCheck> {
  const check = is_tez(top_up) ? CHECKS.tez : own(CHECKS, top_up.bank.toLowerCase());
  return check ? check(top_up) : PENDING;
}

/** The order as it stands afterwards, and whether this call credited or closed it. */
export type Settled = { top_up: TopUp; changed: boolean };

/** Credits or closes the order as the gateway or the office says. Somebody else may have been first, either way. */
export async function apply_check(
  top_up: TopUp,
  check: TopUpCheck & Credit,
  after_credit: AfterCredit,
): Promise<Settled> {
  if (check.state === 'pending') return { top_up, changed: false };
  const changed =
    check.state === 'success'
      ? (await job_credit_order(top_up, check, after_credit)) !== null
      : await (check.by_hand ? close_top_up : fail_top_up)(top_up.id, check.remark);
  const fresh = (await find_top_up('id = ?', top_up.id)) ?? top_up;
  if (check.state === 'success' && fresh.status !== 'success') {
    if (is_open(fresh)) throw new ApiException('User not found.', 'NO_USER');
    log('addmoney', `${fresh.orderid} of ${fresh.user} was paid, but is closed and was not credited`);
  }
  return { top_up: fresh, changed };
}

export const settle_top_up = async (top_up: TopUp, after_credit: AfterCredit): Promise<Settled> =>
  apply_check(top_up, await job_check_online_order(top_up), after_credit);

/** For callers that may only credit: a failure is left to the job. */
export const unless_failed = (check: TopUpCheck): TopUpCheck => (check.state === 'failed' ? PENDING : check);
