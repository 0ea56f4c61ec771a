/*
 * Checks a member's rates, prices, commission and referrals through the same calls that a client
 * makes, in one started world with its own accounts and database. The tests share that world and
 * run in their order, each on the tables as the earlier ones left them. So the first prices of the
 * retailer's plan have to be checked before a later test overwrites those columns, and the
 * services switched off near the end must be on until then. Changes mostly go in by SQL, and the
 * answers are read back through the actions.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { paise } from '../../../contract/money.ts';
import type { PlanRates } from '../../../contract/team.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { start_world } from '../../../test/world.ts';
import { as_request } from '../../frame/request.ts';
import { services_store } from '../../frame/switches.ts';
import { wallet_move } from '../../money/ledger.ts';
import { FIXED } from '../../money/plan-units.ts';

const world = await start_world();
const { distributor, retailer, second_retailer } = world.accounts;
const { execute } = world.sql;

const rates_of = async ({ app_token }: { app_token: string }): Promise<PlanRates> =>
  (await world.call('user', 'rates', {}, app_token)).results;

// Sells each example for real and compares the debit with the margin that was shown. Airtel at
// 2.125% of 1000 earns 21.25, so 978.75 is debited although the rate is shown as 2.13; a margin
// taken from the rounded rate would give 978.70.
test('the example of every recharge rate is what that recharge debits', async () => {
  await execute("UPDATE plans SET Airtel = 2.125, Sun = 4 WHERE name = 'Retailer'");
  await execute("UPDATE operator_code SET amount_type = 'charge_flat' WHERE id = 9");
  // A type without "_flat" or "_percent" has no effect: Dish TV shows its rate of 3, yet the full
  // 1000.00 is debited.
  await execute("UPDATE operator_code SET amount_type = 'commission' WHERE id = 8");
  const { operators } = await rates_of(retailer);
  const cases = [
    ['Airtel', 2.13, 'commission', 'percent', 'For recharges above ₹250', '978.75'],
    ['Airtel (small amount)', 1.5, 'commission', 'percent', 'For recharges of ₹10 - ₹250 only', '98.50'],
    ['Sun Direct', 4, 'charge', 'flat', '', '1004.00'],
    ['Dish TV', 3, 'none', 'none', '', '1000.00'],
    ['Google Play', 1.5, 'commission', 'percent', '', '985.00'],
  ] as const;
  for (const [at, [name, ...wanted]] of cases.entries()) {
    const { operator_id, rate, effect, mode, note, example } = operators.find((row) => row.name === name)!;
    const { amount, margin } = example!;
    // The index ends the number, so each of the five sales goes to a different one.
    const sale = { number: `987650001${at}`, operator: operator_id, amount, t_pin: retailer.t_pin };
    const { results, message } = await world.call('recharge', 'submit', sale, retailer);
    assert.deepEqual([rate, effect, mode, note, results?.debited], wanted, `${name}: ${message}`);
    // A charge is added to the amount and a commission taken off it. With the effect "none" the
    // margin has to be 0 for this to hold.
    assert.equal(Number(results.debited), amount + Number(margin) * (effect === 'charge' ? 1 : -1));
  }
});

test('billers that are priced alike share a row, between recharges and gift cards', async () => {
  // The world's own gas billers are put out of the way, so that only the three added below are
  // counted.
  await execute("UPDATE operator_code SET is_active = '0' WHERE operator_type = 'GAS'");
  await execute(
    `INSERT INTO operator_code (operator_id, operator_name, operator_type, amount_type) VALUES
     ('g1', 'B Gas', 'GAS', 'commission_flat'), ('g2', 'A Gas', 'GAS', 'commission_flat'), ('g3', 'C Gas', 'GAS', 'charge_flat')`,
  );
  // B Gas is inserted before A Gas, yet A Gas must be the sample, since the operators are read by
  // name. C Gas has the same rate but is a charge, and so keeps a row of its own.
  const { operators } = await rates_of(retailer);
  assert.deepEqual(
    operators
      .filter((row) => row.service === 'BILL' && row.category === 'GAS')
      .map((row) => [row.sample, row.note, row.rate, row.effect]),
    [
      ['A Gas', '2 billers', 0.2, 'commission'],
      ['C Gas', '1 biller', 0.2, 'charge'],
    ],
  );
  // A set keeps the order in which its values were first met, so this proves that the bills come
  // after the recharges and that the gift cards come last.
  assert.deepEqual([...new Set(operators.map(({ service }) => service))].slice(-2), ['BILL', 'GIFT']);
});

test('every service that is on has its price', async () => {
  const { prices } = await rates_of(retailer);
  const row = (key: string) => prices.find((price) => price.key === key)!;
  const sold =
    'tokens findpan nsdl utipan utipan_e upiatm bankacc panapi_new panapi_csf utiagent_p utiagent_e psa insurance_rto';
  // Comparing the missing keys with an empty list makes a failure name the services that have no
  // row.
  assert.deepEqual(
    sold.split(' ').filter((key) => !row(key)),
    [],
  );
  assert.deepEqual(
    ['tokens', 'findpan', 'utipan_e', 'psa'].map((key) => row(key).price),
    ['107.00', '45.00', '90.00', '149.00'],
  );
  // The middle of the pattern leaves room for a highest rate and for further slabs; only the first
  // slab, the separator and the closing activation fee are fixed.
  assert.match(
    row('upiatm').note,
    /^Rs\.\d+ to Rs\.\d+: Rs\.\d+\.\d\d.* {2}\| {2}One-time activation Rs\.\d+\.\d\d$/,
  );
  assert.equal(row('utiagent_e').note, 'Price of your plan per application');
  // A retailer gets the plain note, so what a leader earns on his team can only be seen with the
  // distributor's account.
  const leaders = (await rates_of(distributor)).prices.find(({ key }) => key === 'utiagent_p')!;
  assert.match(leaders.note, /You earn up to 3\.00 on every application/);
});

test('every price of a plan is read by its members', async () => {
  // Only the columns of `FIXED` counted in rupees are prices; the others are left as they are.
  const columns = Object.entries(FIXED).flatMap(([column, unit]) => (unit === '₹' ? [column] : []));
  // Each column gets a price of its own, 201.00, 202.00 and so on, so a service that reads its
  // neighbour's column leaves its own price missing from the list.
  const price_of = (column: string) => `${201 + columns.indexOf(column)}.00`;
  const changes = columns.map((column) => `${column} = ${price_of(column)}`);
  await execute(`UPDATE plans SET ${changes} WHERE name = 'Retailer'`);
  const shown = (await rates_of(retailer)).prices.map(({ price }) => price);
  assert.deepEqual(
    columns.filter((column) => !shown.includes(price_of(column))),
    [],
  );
});

test('without a plan no rate is set, and a service that is off has no price', async () => {
  await as_request(() =>
    services_store({
      utipan: false,
      upiatm: false,
      bankacc: false,
      panapi: false,
      insurance: false,
      giftcards: false,
    }),
  );
  // No plan goes by this name, so nothing can come from one. The NSDL price stands on the account
  // itself and must still be shown.
  const member = await newcomer({ plan_name: 'Gone', p_nsdl: 99, kyc_status: 'Completed' });
  const { operators, prices } = await rates_of(member);
  assert.deepEqual([...new Set(operators.map(({ rate }) => rate))], [null]);
  // Tokens and Find PAN have no switch but drop out because they have no price here, while the two
  // UTI E-Wallet rows stay and say "Not set". Those rows have an empty price, so the text is
  // compared instead.
  assert.deepEqual(
    prices.map(({ key, price, text }) => `${key} ${price || text}`),
    ['nsdl 99.00', 'utiagent_p Not set', 'utiagent_e Not set', 'psa 149.00'],
  );
  assert.deepEqual((await world.call('user', 'commission', {}, member.app_token)).results.plan, []);
  const { plan, coupons } = (await world.call('user', 'commission', {}, retailer)).results;
  // With a plan, its columns are given without its id, and the member's own coupon rates stand
  // beside them.
  assert.deepEqual([Number(plan.Jio), 'id' in plan, coupons.find_pan], [2, false, '30.00']);
});

test('a member sees who came by his link and what each earned him, but not how to reach them', async () => {
  // This friend has registered but is not approved, so he counts in `total` and not in `active`.
  const friend = await newcomer({ refer_id: retailer.id });
  const reward = {
    type: 'credit',
    amount: paise(25),
    mode: 'REFER',
    reference: 'R1',
    remark: 'Refer',
  } as const;
  // The reward is tied to a friend by the counterparty's user name, which is what `referrals`
  // groups by.
  await as_request(() => wallet_move(retailer, { ...reward, counterparty: second_retailer.username }));
  const { referred, link, ...rest } = (await world.call('user', 'refer', {}, retailer)).results;
  assert.equal(link, `${world.url}/#/register?refer_id=${retailer.id}`);
  assert.deepEqual(rest, {
    name: 'RAVI JADHAV',
    code: String(retailer.id),
    refer_rate: '25.00',
    total: 2,
    active: 1,
    earned: '25.00',
  });
  // The whole row is compared except for its changing date, so a user name or a full mobile number
  // in the answer would fail here.
  assert.deepEqual(
    referred.map(({ date_time, ...row }: Record<string, string>) => row),
    [
      {
        owner_name: 'Meena Rao',
        status: 'paywait',
        mobile_no: `97XXXXXX${friend.mobile_no.slice(-2)}`,
        earned: '0.00',
      },
      { owner_name: 'LATA BHOSALE', status: 'approved', mobile_no: '98XXXXXX06', earned: '25.00' },
    ],
  );
  assert.equal((await world.call('user', 'refer', {}, friend.app_token)).code, 'KYC_REQUIRED');

  // She is no longer among the newest, and has earned him as much as before.
  await world.sql.execute(
    "INSERT INTO loginusers (username, usertype, refer_id) SELECT CONCAT('FRIEND', seq), 'retailer', ? FROM seq_1_to_200",
    [retailer.id],
  );
  const later = (await world.call('user', 'refer', {}, retailer)).results;
  // The 200 new accounts fill the list and push out both earlier friends. The total becomes 2 +
  // 200 = 202, while `active` stays at 1 because none of the new ones is approved.
  assert.deepEqual([later.referred.length, later.total, later.active, later.earned], [200, 202, 1, '25.00']);
});
