/*
 * Checks the promo engine against a database: which orders a code refuses, in what words, and how
 * much it pays on the others. `gives` sets up a code with past uses and asks `promo_verdict`
 * directly at a fixed moment, while the last two tests go through the endpoint. All tests share
 * one world, so what one changes there is still there for the next; `gives` empties only
 * `promo_uses`.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { PromoForm } from '../../../client/wallet/promo/form.ts';
import { promoSummaryLines } from '../../../client/wallet/promo/words.ts';
import { paise, rupees } from '../../../contract/money.ts';
import type { PromoCode } from '../../../contract/promo.ts';
import { promo_counter } from '../../../test/promo.ts';
import { start_world } from '../../../test/world.ts';
import { account_by_id } from '../../frame/account.ts';
import { moment } from '../../frame/clock.ts';
import { promo_verdict } from './rule.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const { execute, fetch_one } = world.sql;
const { admin, form, running, check, sell } = promo_counter(world);

type Rule = Partial<PromoForm>;

/**
 * Day 0 and hour 23 for the rows on days and hours. A window from 22 to 6 holds this hour because
 * its start is after its end, and a code that starts or ends at 23:30 sharp still works, since the
 * engine refuses only strictly before or after.
 */
const SUNDAY_NIGHT = '2030-03-10 23:30:00';

/** Of every code: 2 rupees each, to our shop last month, this month and two hours ago, and to another today. */
const USES = [
  [retailer, '2030-02-28 23:59:59'],
  [retailer, '2030-03-09 23:59:59'],
  [retailer, '2030-03-10 21:30:00'],
  [second_retailer, '2030-03-10 00:00:00'],
] as const;

/** What the rule gives our shop for 100 rupees on that night, or why nothing. */
async function gives(rule: Rule, amount = 100): Promise<string> {
  const { id, services } = await running(rule);
  // The shop ends up with 3 uses, 2 of them in March and 1 on the day itself; all customers
  // together with 4 uses and 8 rupees, 4 of those rupees on the day. The limits below refuse at
  // exactly these sums. A gap of 3 hours looks back to 20:30:01 and finds the use of 21:30:00; a
  // gap of 2 looks back to 21:30:01 and just misses it.
  for (const [at, [who, time]] of USES.entries())
    await execute(
      `INSERT INTO promo_uses (claim_id, promo_id, code, user_id, username, service, order_id, amount, bonus, created_at)
       VALUES (?, ?, '', ?, '', 'mobile', ?, 100, 2, ?)`,
      [at, id, who.id, at, time],
    );
  const code = await fetch_one<PromoCode>('SELECT * FROM promo_codes WHERE id = ?', [id]);
  // A code for `dth` alone is thus asked about a mobile order, which is how the first row gets its
  // refusal.
  const service = services.includes('addmoney') ? 'addmoney' : 'mobile';
  // The method counts only for a top-up and the operator only for other services, so some allowing
  // rules carry a list of the other kind that does not match and must be ignored.
  const order = { service, amount: paise(amount), method: 'payu', operator: '1' };
  const customer = { ...(await account_by_id(retailer.id))!, kyc_status: 'Pending' };
  const { bonus, why } = await promo_verdict(code!, customer, order, moment(SUNDAY_NIGHT));
  // The next call numbers its uses from 0 again and must start from sums of nothing.
  await execute('DELETE FROM promo_uses');
  return why || rupees(bonus);
}

const top_up = { services: ['addmoney'] };

// biome-ignore format: a table
const CONDITIONS: Array<[says: string, refusing: Rule, why: RegExp, allowing: Rule]> = [
  ['Works on: DTH recharge.', { services: ['dth'] }, /this service/, { services: ['dth', 'mobile'] }],
  ['Order amount from ₹100.01.', { min_amount: '100.01' }, /at least/, { min_amount: '100' }],
  ['Order amount up to ₹99.', { max_amount: '99' }, /up to ₹99/, { max_amount: '100' }],
  ['Add Money only through: UPI Apps.', { ...top_up, methods: ['tez'] }, /payment method/, { ...top_up, methods: ['payu'], operators: ['2'] }],
  ['Only for 2 chosen operators.', { operators: ['2', '11'] }, /operator/, { operators: ['2', '1'], methods: ['tez'] }],
  ['Account types: distributor.', { usertypes: ['distributor'] }, /your account/, { usertypes: ['retailer'] }],
  ['Only the listed usernames.', { users: 'RT100000' }, /your account/, { users: 'X, rt1000001 ' }],
  ['The listed usernames are blocked.', { exclude_users: 'X, rt1000001' }, /your account/, { exclude_users: 'RT1000002' }],
  ['Only accounts made in the last 8 days.', { new_days: '8' }, /new accounts/, { new_days: '9' }],
  ['Only customers with 2+ completed orders.', { min_orders: '2' }, /completed orders/, { ...top_up, min_orders: '1' }],
  ['Only KYC-completed customers.', { kyc_only: true }, /KYC/, {}],
  ["Only on the customer's first order of that service.", { first_only: true }, /first order/, { ...top_up, first_only: true }],
  ['Each customer 3 times in total.', { per_user: '3' }, /already used/, { per_user: '4' }],
  ['Max 1 per customer per day.', { per_user_day: '1' }, /today's limit/, { per_user_day: '2' }],
  ['Max 2 per customer per month.', { per_user_month: '2' }, /month's limit/, { per_user_month: '3' }],
  ['At least 3 hours between two uses by one customer.', { min_gap_hours: '3' }, /Wait 3 h/, { min_gap_hours: '2' }],
  ['One customer gets at most ₹6 from this code.', { user_bonus_cap: '6' }, /whole bonus/, { user_bonus_cap: '8' }],
  ['4 uses in total, all customers.', { total_limit: '4' }, /used up\./, { total_limit: '5' }],
  ['Total bonus budget ₹8.', { budget: '8' }, /used up\./, { budget: '10' }],
  ['Daily bonus budget ₹4.', { daily_budget: '4' }, /for today/, { daily_budget: '6' }],
  ['From 2030-03-10 23:31.', { starts_at: '2030-03-10T23:31' }, /not started/, { starts_at: '2030-03-10T23:30' }],
  ['Until 2030-03-10 23:29.', { ends_at: '2030-03-10T23:29' }, /expired/, { ends_at: '2030-03-10T23:30' }],
  ['Days: Mon, Sat.', { days: ['6', '1'] }, /day of the week/, { days: ['0'] }],
  ['Hours 9:00 to 23:00.', { hour_from: '9', hour_to: '23' }, /only from 9:00/, { hour_from: '23', hour_to: '24' }],
  ['Hours 0:00 to 6:00.', { hour_from: '0', hour_to: '6' }, /only from 0:00/, { hour_from: '22', hour_to: '6' }],
];

test('each condition of the plain words is one that the engine enforces', async () => {
  // Nine days before the fixed night, so `new_days` of 8 refuses and 9 allows.
  await execute("UPDATE loginusers SET joined_on = '2030-03-01' WHERE id = ?", [retailer.id]);
  // After both sales the shop must have exactly one completed order, and that a mobile one:
  // `min_orders` refuses at 2 and allows at 1, and `first_only` refuses mobile but allows a
  // top-up.
  await sell();
  await sell(100, '91');
  const options = (await admin('promo_options')).results;
  for (const [says, refusing, why, allowing] of CONDITIONS) {
    // The sentence must be a whole line of the summary of the very rule that refuses next, which
    // ties the console's words to the engine.
    assert.ok(promoSummaryLines(form(refusing), options).includes(says), says);
    assert.match(await gives(refusing), why, says);
    // The full 2% of 100 rupees: an allowing budget must also leave room for all of it, as 10 does
    // after 8 are given.
    assert.equal(await gives(allowing), '2.00', says);
  }
});

test('the bonus follows the steps and its bounds, and is cut to what a budget has left', async () => {
  // Below 5000 no step applies and `value` pays: 1% of 800 is 8.00. The step that pays 0 is passed
  // over, so 6000 still earns the 2% of the step at 5000, which is 120.00.
  const slabs = [
    { min: '20000', value: '3' },
    { min: '5000', value: '2' },
    { min: '5500', value: '0' },
  ];
  const steps = { value: '1', slabs, max_bonus: '500' };
  // `max_bonus` bounds a percentage but not a flat bonus, hence 50.00 despite a bound of 5.
  // `min_bonus` lifts 2.00 to 5.00, yet gives nothing where no rate applies. Budgets cut last, and
  // the smallest remainder wins: 7 less the shop's 6 leaves 1, but 4.25 less the day's 4 leaves
  // 0.25.
  const cases: Array<[Rule, number, string]> = [
    [steps, 800, '8.00'],
    [steps, 5000, '100.00'],
    [steps, 6000, '120.00'],
    [steps, 30000, '500.00'],
    [{ value: '1' }, 100.5, '1.01'],
    [{ btype: 'flat', value: '50', max_bonus: '5' }, 100, '50.00'],
    [{ min_bonus: '5' }, 100, '5.00'],
    [{ value: '', slabs, min_bonus: '5' }, 100, 'This code gives no bonus on this amount.'],
    [{ min_bonus: '5', budget: '9.5' }, 100, '1.50'],
    [{ user_bonus_cap: '7', daily_budget: '4.25' }, 100, '0.25'],
  ];
  for (const [rule, amount, bonus] of cases)
    assert.equal(await gives(rule, amount), bonus, JSON.stringify(rule));
});

test('a check needs an amount, and tells nobody that a code exists while it is off', async () => {
  const code = await running();
  for (const amount of [0, -5, 1_000_000.01, 'many'])
    assert.equal((await check(code, { amount })).message, 'Enter the amount first.');
  // The upper bound itself is allowed, and 2% of it is paid.
  assert.equal((await check(code, { amount: 1_000_000 })).results.bonus, '20000.00');
  await admin('promo_toggle', { id: code.id, on: '0' });
  // The whole answers are compared, so neither the message nor another field may tell a
  // switched-off code from an unknown one.
  assert.deepEqual(await check(code), await check({ code: 'NOSUCH' }));
});

test('the offers are the public codes that the customer can use now', async () => {
  // Each rule breaks one condition. The query drops the private code and the one for bills;
  // `is_open_to` drops the rest, by `Date.now()` and not by the fixed night, hence the far-off
  // years.
  const others: Rule[] = [
    { is_public: false },
    { usertypes: ['distributor'] },
    { exclude_users: retailer.username },
    { ends_at: '2020-01-01T00:00' },
    { starts_at: '2999-01-01T00:00' },
    { services: ['bills'] },
    { min_orders: '9' },
  ];
  // `rule` is spread last so that it can override the public DTH defaults.
  for (const rule of [...others, { code: 'FIRST', sort: '5' }])
    await running({ services: ['dth'], is_public: true, ...rule });
  // The service is sent in capitals because the endpoint lowers it. FIRST leads through its higher
  // `sort`.
  assert.deepEqual((await world.call('promo', 'offers', { service: 'DTH' }, retailer)).results, [
    { code: 'FIRST', title: '', benefit: '2%' },
    { code: 'RECHARGE1', title: '1% back on mobile and DTH', benefit: '1% (max ₹20)' },
  ]);
});
