/*
 * Runs the whole diary once against a test world and then looks at what it left behind. The checks
 * share that one world and go in order: first the days and the sold services, then the times in
 * the ledger, then the work that waits, before and after the background jobs. Last come the demo's
 * own accounts, which must be as ready for use as they were at the start.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { cut_off } from '../../../test/cut-off.ts';
import { start_world } from '../../../test/world.ts';
import { waiting_counts } from '../../console/waiting.ts';
import { moment, today } from '../../frame/clock.ts';
import { make_past } from './past.ts';

const world = await start_world();
const { fetch_all, fetch_one, fetch_value } = world.sql;

/** The orders of each service that ended well. */
const SOLD = [
  ...['MOBILE', 'DTH', 'GOOGLEPLAY', 'ELECTRICITY', 'MKBILL'].map(
    (type) => `recharges WHERE status = 'success' AND operator_type = '${type}'`,
  ),
  ...'ekycpancard findpan pancard paam_apps couponreq gift_orders imb_accounts p2n_withdrawals'
    .split(' ')
    .map((table) => `${table} WHERE status IN ('success', 'approved')`),
  ...'ONLINE PAYOUT PROMO SHOP INSURANCEPOLICY UTIAGENT IDACTIVE REFER'
    .split(' ')
    .map((mode) => `paymentreq WHERE status = 'success' AND mode = '${mode}'`),
  'partner_orders',
];

/** What waits without a badge in the menu. */
const ALSO_WAITING = [
  "paymentreq WHERE mode = 'PAYOUT' AND status = 'process'",
  "gift_orders WHERE status = 'processing'",
  "p2n_withdrawals WHERE status = 'Pending'",
  'p2n_agents WHERE NOT kyc_ok',
  "imb_agents WHERE status = 'pending'",
  'paam_apps WHERE hold',
  "cl_txn WHERE status = 'pending'",
];

async function counts(lists: string[]): Promise<Record<string, number>> {
  // The piece of SQL that names the rows is also the key of its count, so a failed check shows
  // which rows it was about.
  const counted = lists.map(async (rows) => [rows, await fetch_value(`SELECT COUNT(*) FROM ${rows}`)]);
  return Object.fromEntries(await Promise.all(counted));
}

/**
 * Gives the names of the lists without rows. Comparing them with an empty array prints the missing
 * ones, where a plain true or false would not.
 */
const empty = (counted: Record<string, number>) => Object.keys(counted).filter((list) => !counted[list]);
const waiting = async () => ({ ...(await waiting_counts()), ...(await counts(ALSO_WAITING)) });

/**
 * The limit keeps to the accounts that were there first. The newcomers get later ids, and would
 * otherwise make the two readings differ.
 */
const states = () =>
  fetch_all(
    `SELECT username, status, kyc_status, nsdl_active, pancard_active, insurance_active, psanew_vle_id_status,
       (SELECT status FROM imb_agents WHERE user_id = u.id) AS bank, (SELECT status FROM p2n_agents WHERE user_id = u.id) AS atm
     FROM loginusers u ORDER BY id LIMIT ?`,
    [world.demo.accounts.length],
  );

test('a demo made at the stroke of midnight has two weeks behind it, and work for the office that stays', async () => {
  // The states have to be read before make_past, as they are the yardstick for the comparison near
  // the end.
  const [day, before] = [today(), await states()];
  // The tightest case for the opening hours: the last day opens and closes at 00:00:00, so all its
  // errands fall on one moment and still have to count as today.
  const midnight = moment(`${day} 00:00:00`);
  const simulators = { control: world.control };
  await make_past(world.demo, simulators, midnight);

  assert.deepEqual(
    await fetch_one(
      'SELECT COUNT(DISTINCT date) AS days, MIN(date) AS first, MAX(date) AS last FROM recharges',
    ),
    { days: 15, first: today(midnight - 14 * 86_400_000), last: day },
  );
  // Each service needs at least one good order, and at least one recharge must have failed.
  assert.deepEqual(empty(await counts([...SOLD, "recharges WHERE status = 'failed'"])), []);
  // Ids follow the order of writing, so times should rise with them. Ten minutes backwards are
  // allowed, and a row later than now is caught as well. The first row has no earlier one, and its
  // comparison with NULL leaves it out.
  const out_of_order = await fetch_all(
    `SELECT id FROM (SELECT id, date_time, LAG(date_time) OVER (ORDER BY id) AS earlier FROM paymentreq) l
     WHERE date_time < earlier - INTERVAL 10 MINUTE OR date_time > NOW()`,
  );
  assert.deepEqual(out_of_order, []);

  // The counts after the diary and before any job of this test. The later readings must equal them
  // exactly.
  const at_first = await waiting();
  assert.deepEqual(empty(at_first), []);
  // A question that reaches nobody says nothing about an order.
  assert.equal((await cut_off(() => world.job('all'))).http, 200);
  assert.deepEqual(await waiting(), at_first);
  // One run could leave an order alone that a later run settles or gives up, so the jobs go round
  // ten times before the counts are compared again.
  for (let run = 0; run < 10; run++) assert.equal((await world.job('all')).http, 200);
  assert.deepEqual(await waiting(), at_first);

  // The errands may move money, but not the standing of the first accounts: their status, KYC and
  // service registrations are as before.
  assert.deepEqual(await states(), before);
  for (const { id, usertype } of world.demo.accounts)
    if (usertype === 'retailer')
      assert.ok(Number(await fetch_value('SELECT balance FROM loginusers WHERE id = ?', [id])) >= 20_000);
  // Holds the diary to its rule that the second retailer never tops up: a top-up would use up the
  // welcome code that a visitor is meant to try.
  const welcome = { code: 'WELCOME50', service: 'addmoney', amount: 500, method: 'razorpay' };
  const { status, message } = await world.call('promo', 'check', welcome, world.accounts.second_retailer);
  assert.ok(status, message);
});
