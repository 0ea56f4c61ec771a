// What a code gives one customer for one order. Applying it, paying it and the console's test all ask here.

import { flat, minus, NOTHING, type Paise, paise, percent_of, rate } from '../../../contract/money.ts';
import {
  members_of,
  type PromoCode,
  type PromoService,
  paying_steps,
  promo_rupees,
  stored_steps,
} from '../../../contract/promo.ts';
import { exists } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { moment, now, today } from '../../frame/clock.ts';
import { has_orders, uses_of } from './history.ts';

/** An order that is about to be made, or with its id and its time one that has succeeded. */
export type PromoOrder = {
  service: string;
  amount: Paise;
  method: string;
  operator: string;
  order_id?: string;
  made_at?: string;
};

/** Without a bonus, `why` tells the customer the reason. `cut` says that a budget had only so much left. */
export type Verdict = { bonus: Paise; why: string; cut?: boolean };

const HOUR = 3600_000;

const names = (list: string, name: string) => members_of(list.toLowerCase()).includes(name.toLowerCase());
const allows = (list: string, name: string) => members_of(list).length === 0 || names(list, name);

const is_meant_for = (code: PromoCode, { usertype, username }: Account): boolean =>
  allows(code.usertypes, usertype) && allows(code.users, username) && !names(code.exclude_users, username);

async function is_used_up({ id, total_limit, budget }: PromoCode): Promise<boolean> {
  if (!total_limit && !paise(budget)) return false;
  const { times, given } = await uses_of(id, {});
  return (total_limit > 0 && times >= total_limit) || (paise(budget) > 0 && given >= paise(budget));
}

/** A window whose start is after its end runs over midnight. */
function in_hours({ hour_from: from, hour_to: to }: PromoCode, hour: number): boolean {
  if (from === null || to === null) return true;
  return from > to ? hour >= from || hour < to : hour >= from && hour < to;
}

/** When it holds the code is refused, with these words. Each is asked only after those before it have passed. */
type Refusal = readonly [holds: () => boolean | Promise<boolean>, why: string];

/** `at` is when the order is made: one that succeeds later has kept these. */
// biome-ignore format: a table
function out_of_time(code: PromoCode, customer: Account, at: number): Refusal[] {
  const [time, day] = [now(at), today(at)];
  const is_new = () =>
    exists('loginusers WHERE id = ? AND DATEDIFF(?, joined_on) <= ?', [customer.id, day, code.new_days]);
  return [
    [() => code.starts_at !== null && code.starts_at > time, 'This code has not started yet.'],
    [() => code.ends_at !== null && code.ends_at < time, 'This code has expired.'],
    [() => !allows(code.days, String(new Date(day).getUTCDay())), 'This code does not work on this day of the week.'],
    [() => !in_hours(code, Number(time.slice(11, 13))), `This code works only from ${code.hour_from}:00 to ${code.hour_to}:00.`],
    [async () => code.new_days > 0 && !(await is_new()), 'This code is for new accounts only.'],
  ];
}

// biome-ignore format: a table
function wrong_order(code: PromoCode, { service, amount, method, operator }: PromoOrder): Refusal[] {
  const top_up = service === 'addmoney';
  return [
    [() => !names(code.services, service), 'This code does not work on this service.'],
    [() => amount < paise(code.min_amount), `This code needs an order of at least ${promo_rupees(code.min_amount)}.`],
    [() => paise(code.max_amount) > 0 && amount > paise(code.max_amount), `This code works on orders up to ${promo_rupees(code.max_amount)}.`],
    [() => top_up && !allows(code.methods, method), 'This code does not work with this payment method.'],
    [() => !top_up && !allows(code.operators, operator), 'This code does not work with this operator or brand.'],
  ];
}

/** `order_id` names the order that is not counted among his earlier ones. */
// biome-ignore format: a table
function wrong_customer(code: PromoCode, customer: Account, at: number, service: string, order_id = ''): Refusal[] {
  const day = today(at);
  const used = async (most: number, since?: string) =>
    most > 0 && (await uses_of(code.id, { user_id: customer.id, since })).times >= most;
  return [
    [() => !is_meant_for(code, customer), 'This code is not meant for your account.'],
    [() => code.kyc_only === 1 && customer.kyc_status !== 'Completed', 'Complete your KYC to use this code.'],
    [async () => !(await has_orders(customer, code.min_orders, order_id)), `This code needs ${code.min_orders} or more completed orders.`],
    [() => code.first_only === 1 && has_orders(customer, 1, order_id, [service as PromoService]), 'This code is for your first order of this service only.'],
    [() => used(code.per_user), 'You have already used this code.'],
    [() => used(code.per_user_day, day), "You have reached today's limit for this code."],
    [() => used(code.per_user_month, `${day.slice(0, 8)}01`), "You have reached this month's limit for this code."],
    [() => code.min_gap_hours > 0 && used(1, now(at - code.min_gap_hours * HOUR + 1000)), `Wait ${code.min_gap_hours} h between two uses of this code.`],
    [() => is_used_up(code), USED_UP],
  ];
}

const USED_UP = 'This code has been used up.';

async function first_why(refusals: Refusal[]): Promise<string> {
  for (const [holds, why] of refusals) if (await holds()) return why;
  return '';
}

/** Whether the customer could use the code now, on some order of the service. */
export async function is_open_to(code: PromoCode, customer: Account, service: string): Promise<boolean> {
  const at = Date.now();
  return !(await first_why([
    ...out_of_time(code, customer, at),
    ...wrong_customer(code, customer, at, service),
  ]));
}

function bonus_on(code: PromoCode, amount: Paise): Paise {
  const step = paying_steps(stored_steps(code.slabs)).findLast(({ min }) => paise(min || 0) <= amount);
  const value = rate(step?.value ?? code.value);
  if (value <= 0) return NOTHING;
  const most = paise(code.max_bonus) || Number.POSITIVE_INFINITY;
  const bonus = code.btype === 'percent' ? Math.min(percent_of(amount, value), most) : flat(value);
  return Math.max(bonus, paise(code.min_bonus)) as Paise;
}

/** Asks everything but the code's switch. Who pays by it locks the code's row first, or the sums may be old. */
export async function promo_verdict(
  code: PromoCode,
  customer: Account,
  order: PromoOrder,
  at = Date.now(),
): Promise<Verdict> {
  const why = await first_why([
    ...out_of_time(code, customer, order.made_at ? moment(order.made_at) : at),
    ...wrong_order(code, order),
    ...wrong_customer(code, customer, at, order.service, order.order_id),
  ]);
  if (why) return { bonus: NOTHING, why };
  const whole = bonus_on(code, order.amount);
  if (whole <= 0) return { bonus: NOTHING, why: 'This code gives no bonus on this amount.' };

  const budgets = [
    [code.user_bonus_cap, { user_id: customer.id }, 'You have had the whole bonus of this code.'],
    [code.budget, {}, USED_UP],
    [code.daily_budget, { since: today(at) }, 'This code has been used up for today.'],
  ] as const;
  let bonus = whole;
  for (const [budget, whose, why] of budgets) {
    if (paise(budget) <= 0) continue;
    const left = minus(paise(budget), (await uses_of(code.id, whose)).given);
    if (left <= 0) return { bonus: NOTHING, why };
    if (left < bonus) bonus = left;
  }
  return { bonus, why: '', cut: bonus < whole };
}
