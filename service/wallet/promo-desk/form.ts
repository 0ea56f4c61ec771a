// The code form as the columns of a code. Its numbers come as they were typed.

import { MEMBER_TYPES } from '../../../contract/account.ts';
import {
  as_promo_code,
  members_of,
  PROMO_AMOUNTS,
  PROMO_COUNTS,
  PROMO_FLAGS,
  PROMO_SERVICES,
  type PromoStep,
  paying_steps,
  SHORTEST_CODE,
} from '../../../contract/promo.ts';
import { search_text } from '../../../contract/text.ts';
import type { Row } from '../../database/sql.ts';
import { is_day } from '../../frame/clock.ts';
import { bad_input } from '../../frame/errors.ts';
import { param, param_list, param_rows } from '../../frame/input.ts';
import { cut } from '../../frame/text.ts';
import { ALL_METHODS } from '../top-ups/methods.ts';

/** What the columns can hold. */
const FORMS = {
  rate: /^(\d{1,6}\.?|\d{0,6}\.\d{1,4})$/,
  rupees: /^(\d{1,10}\.?|\d{0,10}\.\d{1,2})$/,
  count: /^\d{1,7}$/,
  place: /^-?\d{1,9}$/,
};

/**
 * Empty text is 0. What fails the pattern is refused with a message that fits: '-1' as rupees is
 * called negative, while '1.2.3' is not a number and gets the other words. Only the form 'place'
 * lets a minus through, so '-2' is good for sort.
 */
function number_in(typed: string, form: keyof typeof FORMS): number {
  if (!typed || FORMS[form].test(typed)) return Number(typed);
  throw bad_input(
    Number(typed) < 0 ? 'A number cannot be negative.' : `"${cut(typed, 20)}" is not a valid number here.`,
  );
}

const number = (key: string, form: keyof typeof FORMS) => number_in(param(key), form);

/**
 * The values are joined and split again, so several fields and one field with commas give the same
 * list. Repeated members are kept once, in the order of their first appearance.
 */
function ticked(key: string, known?: readonly string[]): string {
  const members = [...new Set(members_of(param_list(key).join()))];
  // One unknown member refuses the whole form; dropping it would save another rule than the one
  // chosen. Without a known list, as for operators, this check is skipped.
  if (known && members.some((member) => !known.includes(member))) throw bad_input(`Invalid value in ${key}.`);
  return fitting(members.join());
}

/** A list that is cut short would let in those at its end. */
function fitting(list: string): string {
  // The limit counts bytes, and a letter outside ASCII takes more than one.
  if (Buffer.byteLength(list) > 65_000) throw bad_input('A list is too long.');
  return list;
}

/** As lists show them, with an "@", they would name nobody, and whoever is to be left out would get his bonus. */
const usernames = (key: string) => fitting(members_of(param(key)).map(search_text).join());

/**
 * Empty means no limit and is stored as null. Typed seconds are dropped: a start at 10:00:30 is
 * stored as 10:00:00, an end at 10:00 as 10:00:59.
 */
function time(key: string): string | null {
  if (!param(key)) return null;
  // Text that does not fit leaves day empty, and the check below has to refuse that; only then is
  // clock sure to be set.
  const [, day = '', clock] = /^(.{10})[T ]((?:[01]\d|2[0-3]):[0-5]\d)(:\d\d)?$/.exec(param(key)) ?? [];
  if (!is_day(day)) throw bad_input('Enter the start and the end as a date with a time.');
  // An end at 23:59 means the whole day.
  return `${day} ${clock}:${key === 'ends_at' ? '59' : '00'}`;
}

/**
 * first is 0 for the start and 1 for the end, so the start may be 0 to 23 and the end 1 to 24.
 */
function hour(key: string, first: number): number | null {
  const typed = param(key) ? number(key, 'count') : null;
  // The comparison is with null, because 0 is a real hour, midnight, and has to pass through the
  // range check like the others.
  if (typed !== null && (typed < first || typed > first + 23))
    throw bad_input('The hours run from 0-23 to 1-24.');
  return typed;
}

/**
 * Each number is checked and written back as plain text, so '05.50' becomes '5.5' and an empty
 * field '0'.
 */
const steps = (): PromoStep[] =>
  paying_steps(
    param_rows('slabs').map((step) => ({
      min: String(number_in(step.get('min')?.trim() ?? '', 'rupees')),
      value: String(number_in(step.get('value')?.trim() ?? '', 'rate')),
    })),
  );

/**
 * Reads one number for each key. The cast is needed because Object.fromEntries forgets the names
 * of the keys.
 */
const each = <Key extends string>(keys: readonly Key[], read: (key: Key) => number) =>
  Object.fromEntries(keys.map((key) => [key, read(key)])) as Record<Key, number>;

/**
 * The keys are column names that promo_save puts into its SQL, so a new key needs a column. There
 * is no key for active, which is why saving cannot switch a code. Each field is checked while the
 * object is built; the rules between fields come after.
 */
export function typed_rule(): Row & { code: string } {
  const slabs = steps();
  const rule = {
    code: as_promo_code(param('code')),
    title: cut(param('title'), 80),
    info: cut(param('info'), 200),
    tag: cut(param('tag'), 30),
    note: cut(param('note'), 300),
    btype: param('btype') === 'percent' ? 'percent' : 'flat',
    value: number('value', 'rate'),
    slabs: fitting(JSON.stringify(slabs)),
    services: ticked('services', Object.keys(PROMO_SERVICES)),
    methods: ticked(
      'methods',
      ALL_METHODS.map(({ id }) => id),
    ),
    operators: ticked('operators'),
    usertypes: ticked('usertypes', MEMBER_TYPES),
    days: ticked('days', [...'0123456']),
    users: usernames('users'),
    exclude_users: usernames('exclude_users'),
    starts_at: time('starts_at'),
    ends_at: time('ends_at'),
    hour_from: hour('hour_from', 0),
    hour_to: hour('hour_to', 1),
    sort: number('sort', 'place'),
    ...each(PROMO_AMOUNTS, (key) => number(key, 'rupees')),
    ...each(PROMO_COUNTS, (key) => number(key, 'count')),
    ...each(PROMO_FLAGS, (key) => Number(param(key) === '1')),
  };
  const percent = rule.btype === 'percent';
  // Steps count as well as the base value: a base of 0 passes if some step pays, and a percent
  // code of 5 with a step of 101 is refused for the 101.
  const highest = Math.max(rule.value, ...slabs.map(({ value }) => Number(value)));
  // A most of 0 stands for no upper limit: 6 against 5 is a fault, 6 against 0 is not.
  const above = (least: number, most: number) => most > 0 && least > most;
  // Start and end are texts of one fixed pattern from year to second, so comparing them as text
  // compares the times. For the hours only equality is refused: 22 to 6 passes, as does a start
  // without an end.
  const faults: Array<[unknown, string]> = [
    [rule.code.length < SHORTEST_CODE, `A code needs at least ${SHORTEST_CODE} letters or digits.`],
    [!rule.services, 'Choose at least one service.'],
    [highest <= 0, 'Enter the bonus.'],
    [percent && highest > 100, 'A percent cannot be above 100.'],
    [percent && above(rule.min_bonus, rule.max_bonus), 'The lowest bonus is above the highest.'],
    [above(rule.min_amount, rule.max_amount), 'The smallest order is above the biggest.'],
    [rule.starts_at && rule.ends_at && rule.ends_at < rule.starts_at, 'The end is before the start.'],
    [rule.hour_from !== null && rule.hour_from === rule.hour_to, 'The two hours must differ.'],
  ];
  // The first fault in the list that holds is the only one reported.
  for (const [holds, words] of faults) if (holds) throw bad_input(words);
  return rule;
}
