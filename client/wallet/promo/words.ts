/*
 * Puts promo codes into words: names for ids, the state of a listed code and a plain summary of
 * the rule being typed. The form, the report and the code list share its name lists, so an id
 * reads the same in each. promoCodeState works on a stored code, while promoSummaryLines works on
 * the form's texts, where an empty field and a zero both mean that no such limit is set. The
 * summary is built as a fixed list of candidate lines, from which the ones that do not apply are
 * dropped.
 */
import { paying_steps, rate_words, promo_rupees as rs } from '../../../contract/promo.ts';
import type { ListedPromo, PromoOptions } from '../../../contract/promo-desk.ts';
import { minutesSince } from '../../kit/ages.ts';
import type { PromoForm, TextKey } from './form.ts';

/**
 * The order matters, not just the names. The report looks a weekday up by its place here, and
 * RULE_DAYS works out its ids from it: Monday at 0 becomes "1", and Sunday at 6 becomes (6 + 1) %
 * 7, which is "0".
 */
export const WEEKDAYS = ['Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat', 'Sun'];

/** A rule counts its days from Sunday. */
export const RULE_DAYS = WEEKDAYS.map((name, at) => ({ id: String((at + 1) % 7), name }));

export type Named = readonly { id: string; name: string }[];

/**
 * An id missing from the list is returned itself, so a service no longer offered still shows as
 * something.
 */
export const nameIn = (named: Named, id: string) => named.find((one) => one.id === id)?.name ?? id;
export const choicesOf = (named: Named) => named.map(({ id, name }) => ({ value: id, label: name }));

export const STATES = {
  on: { label: 'Running', tone: 'ok', edge: 'border-ok' },
  off: { label: 'OFF', tone: 'none', edge: 'border-edge' },
  soon: { label: 'Scheduled', tone: 'brand', edge: 'border-[#2563eb]' },
  ended: { label: 'Ended', tone: 'bad', edge: 'border-bad' },
  full: { label: 'Limit reached', tone: 'wait', edge: 'border-wait' },
} as const;

export function promoCodeState(code: ListedPromo): keyof typeof STATES {
  // Both sides go through Number because sums come as text, and as text "90.00" would count as
  // more than "100.00". A limit of 0, null or empty text is no limit.
  const reached = (figure: unknown, limit: unknown) => Number(limit) > 0 && Number(figure) >= Number(limit);
  // The first match wins, so the order is the rule: a switched-off code is "off" even when its end
  // has passed, and one that has ended is not called full. A missing start or end is skipped.
  if (code.active !== 1) return 'off';
  if (code.ends_at && minutesSince(code.ends_at) > 0) return 'ended';
  if (code.starts_at && minutesSince(code.starts_at) < 0) return 'soon';
  return reached(code.uses, code.total_limit) || reached(code.given, code.budget) ? 'full' : 'on';
}

/**
 * Steps take the lead when there are any, and the plain bonus is then described as what applies
 * below the first one. `base` is empty for a missing or zero value, which drops that part, or asks
 * for a bonus when there are no steps either.
 */
function bonusLine({ btype, value, slabs }: PromoForm): string {
  const base = Number(value) ? rate_words(btype, value) : '';
  const steps = paying_steps(slabs).map((step) => `${rate_words(btype, step.value)} from ${rs(step.min)}`);
  if (steps.length > 0)
    return `Bonus by amount: ${steps.join(', ')}${base && `; below the first step ${base}`}.`;
  if (!base) return 'Enter the bonus.';
  return `Customer gets ${base}${btype === 'percent' ? ' of the amount' : ''} in the wallet after success.`;
}

/** The rule in plain words. */
export function promoSummaryLines(
  form: PromoForm,
  options: Pick<PromoOptions, 'services' | 'methods'>,
): string[] {
  const { services, methods, operators, usertypes, starts_at, ends_at, hour_from, hour_to } = form;
  // The fields are text, and "0" as text would be truthy; comparing as a number leaves out both ""
  // and "0".
  const set = (key: TextKey) => Number(form[key]) > 0;
  // An empty list gives an empty text, which is what lets the services line fall back to "no
  // service".
  const names = (named: Named, ids: string[]) => ids.map((id) => nameIn(named, id)).join(', ');
  // Joins only the parts that apply. With neither bound set the result is empty, and the line
  // built on it is dropped.
  const bounds = (...parts: (string | false)[]) => parts.filter(Boolean).join(' ');
  const amounts = bounds(
    set('min_amount') && `from ${rs(form.min_amount)}`,
    set('max_amount') && `up to ${rs(form.max_amount)}`,
  );
  // "Until" takes a capital only when no start stands before it in the sentence.
  const times = bounds(
    starts_at && `From ${starts_at.replace('T', ' ')}`,
    ends_at && `${starts_at ? 'until' : 'Until'} ${ends_at.replace('T', ' ')}`,
  );
  // Filtering RULE_DAYS, not walking the form's list, gives the days from Monday on whatever the
  // order of ticking: "0" then "6" still reads Sat, Sun.
  const days = RULE_DAYS.filter(({ id }) => form.days.includes(id)).map(({ name }) => name);
  const plural = (count: unknown) => (Number(count) > 1 ? 's' : '');
  // biome-ignore format: a table
  const lines = [
    bonusLine(form),
    form.btype === 'percent' && set('max_bonus') && `Never more than ${rs(form.max_bonus)} per order.`,
    set('min_bonus') && `Never less than ${rs(form.min_bonus)} per order.`,
    `Works on: ${names(options.services, services) || 'no service'}.`,
    amounts && `Order amount ${amounts}.`,
    services.includes('addmoney') && methods.length > 0 && `Add Money only through: ${names(options.methods, methods)}.`,
    services.some((id) => id !== 'addmoney') && operators.length > 0 && `Only for ${operators.length} chosen operator${plural(operators.length)}.`,
    usertypes.length > 0 && `Account types: ${usertypes.join(', ')}.`,
    form.users.trim() && 'Only the listed usernames.',
    form.exclude_users.trim() && 'The listed usernames are blocked.',
    set('new_days') && `Only accounts made in the last ${form.new_days} days.`,
    set('min_orders') && `Only customers with ${form.min_orders}+ completed orders.`,
    form.kyc_only && 'Only KYC-completed customers.',
    form.first_only && "Only on the customer's first order of that service.",
    set('per_user') ? `Each customer ${form.per_user} time${plural(form.per_user)} in total.` : 'No limit per customer in total.',
    set('per_user_day') && `Max ${form.per_user_day} per customer per day.`,
    set('per_user_month') && `Max ${form.per_user_month} per customer per month.`,
    set('min_gap_hours') && `At least ${form.min_gap_hours} hours between two uses by one customer.`,
    set('user_bonus_cap') && `One customer gets at most ${rs(form.user_bonus_cap)} from this code.`,
    set('total_limit') && `${form.total_limit} uses in total, all customers.`,
    set('budget') && `Total bonus budget ${rs(form.budget)}.`,
    set('daily_budget') && `Daily bonus budget ${rs(form.daily_budget)}.`,
    times && `${times}.`,
    days.length > 0 && `Days: ${days.join(', ')}.`,
    hour_from && hour_to && `Hours ${hour_from}:00 to ${hour_to}:00.`,
  ];
  // A condition that fails leaves false or an empty text in the list, and both go here. Hours are
  // tested as text, so "0" counts as filled in and a rule from midnight keeps its line; both hours
  // are needed for it.
  return lines.filter((line): line is string => Boolean(line));
}
