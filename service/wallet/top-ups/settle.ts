import { paise } from '../../../contract/money.ts';
import { moment, now, today } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { own } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { at_former_accounts } from '../gateways/former-account.ts';
import { NOT_REACHABLE, PENDING, type TopUpCheck } from '../gateways/gateway.ts';
import { payu_check } from '../gateways/payu.ts';
import { phonepe_check } from '../gateways/phonepe.ts';
import { razorpay_check } from '../gateways/razorpay.ts';
import { smartupi_check } from '../gateways/smartupi.ts';
import { tez_check } from '../gateways/tez.ts';
import { p2n_topup_check } from '../gateways/upi-qr.ts';
import { upigateway_check } from '../gateways/upigateway.ts';
import { type AfterCredit, type Credit, job_credit_order } from './credit.ts';
import { has_keys, method_of } from './methods.ts';
import { close_top_up, day_first, fail_top_up, find_top_up, is_open, type TopUp } from './order.ts';

/** An order is written down once its gateway has answered, so it was made up to a minute before. */
const ANSWERED_MS = 60_000;

/** UPI Gateway finds an order under its day alone. Around midnight that may be the day before ours. */
async function check_by_day({ orderid, date_time }: TopUp): Promise<TopUpCheck> {
  const day_of = (earlier: number) => day_first(today(moment(date_time) - earlier));
  const [day, eve] = [day_of(0), day_of(ANSWERED_MS)];
  const check = await upigateway_check(orderid ?? '', day);
  return check.state === 'pending' && eve !== day ? upigateway_check(orderid ?? '', eve) : check;
}

type Check = (top_up: TopUp) => Promise<TopUpCheck>;

/**
 * Asks about an order that is unknown at our account there at those that we have had since it was made. Some gateways
 * know an order only once its page was opened, so a new one may be unknown, too.
 */
const at_its_account =
  (gateway: string, check: Check): Check =>
  async (top_up) => {
    const said = await check(top_up);
    const there = async () => {
      const answer = await check(top_up);
      if (answer === PENDING) throw new ApiException(NOT_REACHABLE, 'GATEWAY_ERROR');
      return answer.unknown ? undefined : answer;
    };
    const made_at = now(moment(top_up.date_time) - ANSWERED_MS);
    return (said.unknown && (await at_former_accounts(gateway, there, made_at))) || said;
  };

/** How each gateway is asked, by its label in lower case. */
export const CHECKS = {
  payu: at_its_account('payu', ({ orderid, amount }) => payu_check(orderid ?? '', paise(amount))),
  phonepe: at_its_account('phonepe', ({ orderid }) => phonepe_check(orderid ?? '')),
  razorpay: ({ reference }) => razorpay_check(reference),
  smartupi: at_its_account('smartupi', ({ orderid, amount }) => smartupi_check(orderid ?? '', paise(amount))),
  tez: at_its_account('tez', ({ reference, amount }) => tez_check(reference, paise(amount))),
  'upi qr pay': ({ orderid }) => p2n_topup_check(orderid ?? ''),
  upigateway: at_its_account('upigateway', check_by_day),
} satisfies Record<string, Check>;

export const is_tez = ({ bank }: TopUp): boolean => /tez/i.test(bank);

const check_of = (top_up: TopUp) => (is_tez(top_up) ? CHECKS.tez : own(CHECKS, top_up.bank.toLowerCase()));

/** Not about an older portal's other gateways, nor at one whose keys were taken out. */
export const can_be_asked_about = async (top_up: TopUp): Promise<boolean> =>
  check_of(top_up) !== undefined && has_keys(method_of(top_up.bank));

/** Asks the order's gateway and moves no money. */
export const job_check_online_order = async (top_up: TopUp): Promise<TopUpCheck> =>
  (await check_of(top_up)?.(top_up)) ?? PENDING;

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
