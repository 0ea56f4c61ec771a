/*
 * Runs the sale, settling and follow-up of applications against a started world with its own
 * database, accounts and provider answers. The two digits given to apply choose how the provider
 * behaves, and the tests then compare the money moved per user, the stored row and the reply. All
 * tests share one world, so settings, prices and rows changed by one remain for the next unless it
 * puts them back.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { moved_by } from '../../../test/money.ts';
import { company_that_says } from '../../../test/own-company.ts';
import { uti_helpers } from '../../../test/uti.ts';
import { start_world, until } from '../../../test/world.ts';
import { local_config } from '../../frame/config.ts';

const world = await start_world();
const { execute, fetch_one } = world.sql;
const { retailer, second_retailer } = world.accounts;
const { apply, desk, gained, paying, row_of } = uti_helpers(world);

/**
 * An application costs the retailer 107; while it waits, that debit is the sole movement.
 */
const PAID = { RT1000001: '-107.00' };
/**
 * The shares are the steps down from 107: 3 to 104, 2 to 102, 2 to 100 and 3 to 97.
 */
const SOLD = { ...PAID, DT1000001: '3.00', SD1000001: '2.00', WL1000001: '2.00', ADMIN: '3.00' };
const RETURNED = { RT1000001: '0.00' };
/**
 * Unlike RETURNED, this names everyone who had earned: their shares were booked and then taken
 * back to zero.
 */
const UNDONE = Object.fromEntries(Object.keys(SOLD).map((user) => [user, '0.00']));

test('every answer leaves the right money, at once and after the job', async () => {
  // Each case gives the ending, the state reported at once, the money at once and the money after
  // the jobs.
  const cases = [
    ['00', 'success', SOLD, SOLD],
    ['91', 'failed', RETURNED, RETURNED],
    ['93', 'pending', PAID, SOLD],
    ['94', 'pending', PAID, RETURNED],
    ['96', 'pending', PAID, PAID],
    ['98', 'success', SOLD, UNDONE],
  ] as const;
  const orders: string[] = [];
  for (const [ending, state, money] of cases) {
    const { results } = await apply(ending);
    assert.deepEqual([results.state, await moved_by(results.order_id)], [state, money], ending);
    orders.push(results.order_id);
  }
  // The '93' case: while it is pending, no application number is stored.
  assert.equal((await row_of('pancard', orders[2]!)).application_no, '');
  // Two runs at the same time and one more afterwards must not pay or refund anything twice.
  await Promise.all([world.job('pan'), world.job('pan')]);
  await world.job('pan');
  assert.deepEqual(
    await Promise.all(orders.map(moved_by)),
    cases.map(([, , , later]) => later),
  );
  // The '96' case stays pending with its money held, and its remark tells why.
  assert.match(String((await row_of('pancard', orders[4]!)).remark), /did not answer/);
});

test('whoever joins the chain or earns more while an application waits gets nothing of it', async () => {
  const distributors_pay = (price: number) =>
    execute("UPDATE plans SET p_pan_card = ? WHERE name = 'Distributor'", [price]);
  // At 107 the distributor's price equals the retailer's, so there is no step for him to earn.
  await distributors_pay(107);
  const [{ results: asked }, { results: forced }] = [await apply('00'), await apply('00')];
  // From here on he would earn 3 by the new price. Neither the office nor the job may pay that,
  // since the shares were already given out at the sale.
  await distributors_pay(104);
  await desk('svc_force', {
    service: 'uti',
    id: forced.id,
    status: 'success',
    seen: 'Pending',
    txn_id: 'P',
    ref_id: 'A',
    provider_order_id: 'mistyped',
  });
  // The order kept the id that the provider gave, although the office typed another one.
  assert.match(String((await row_of('pancard', forced.order_id)).txn_id), /^UP/);
  await world.job('pan');
  for (const { order_id } of [asked, forced]) {
    assert.equal((await row_of('pancard', order_id)).status, 'Success');
    // With the distributor out, the next account earns the whole step from 107 to 102, which is 5.
    assert.deepEqual(await moved_by(order_id), {
      ...PAID,
      SD1000001: '5.00',
      WL1000001: '2.00',
      ADMIN: '3.00',
    });
  }
});

test('a late answer pays nothing on an application that was refunded meanwhile', async () => {
  // Not awaited on purpose: the refund below has to happen while the provider's answer is still on
  // its way.
  const answer = apply('97', { last_name: 'Late' });
  // The name is searched in capitals because the form stores names that way.
  const row = await until(() =>
    fetch_one<{ id: number; order_id: string }>("SELECT * FROM pancard WHERE name LIKE '%LATE'"),
  );
  await desk('service_refund', { type: 'uti', id: row.id });
  assert.equal((await answer).results.state, 'failed');
  assert.deepEqual(await moved_by(row.order_id), RETURNED);
});

test('what cannot be sold is refused before the PIN', async () => {
  // Ten years back makes the applicant a minor in every year the test runs, so the
  // representative's fields are required.
  const minor = `${new Date().getFullYear() - 10}-05-05`;
  // Where two fields are wrong, the expected message shows the order: the foreign letter beats the
  // empty title, and address2 beats the state.
  const cases = [
    [{ dob: '31/02/2000' }, 'Enter a valid Date of Birth'],
    [{ dob: '1899-12-31' }, 'Enter a valid Date of Birth'],
    [{ dob: '2999-01-01' }, 'Enter a valid Date of Birth'],
    [{ first_name: 'Strauß', title: '' }, 'Use English letters and numbers only (first_name)'],
    [{ address2: 'x', state: '' }, 'Required address2 (2-25 characters)'],
    [{ dob: minor }, 'Required RA Last Name'],
    [{ dob_proof: '1' }, 'Required Proof of Date of Birth'],
    [{ father_first_name: 'X'.repeat(256) }, 'Too long: father_first_name'],
  ] as const;
  // The PIN is left empty, so getting the form's message proves that the form is read before the
  // PIN is asked for.
  for (const [fields, refusal] of cases)
    assert.equal((await apply('00', { ...fields, t_pin: '' })).message, refusal);
  local_config().rechpayToken = '';
  assert.equal((await apply('00', { t_pin: '' })).code, 'CONFIG');
  local_config().rechpayToken = 'demo';
  // One rupee below the e-PAN cost of 70.
  await execute("UPDATE loginusers SET e_pan_rate = 69 WHERE username = 'RT1000001'");
  assert.equal((await apply('00', { app_mode: 'E', t_pin: '' })).code, 'NO_RATE');
});

test('one Aadhaar is taken once in half an hour, however many taps', async () => {
  const same = () => apply('00', { aadhaar_number: '700011112222' });
  const taps = await Promise.all([same(), same(), same()]);
  // Sorting puts undefined last, so this reads as two refusals and one sale, whichever tap won.
  assert.deepEqual(taps.map(({ code }) => code).sort(), ['DUPLICATE', 'DUPLICATE', undefined]);
  // Moves the first sale just out of the window of 1800 seconds.
  await execute('UPDATE pancard SET created_at = created_at - INTERVAL 31 MINUTE');
  assert.equal((await same()).status, true);
});

test('the level of an e-PAN only falls, and not below its cost', async () => {
  // The level goes from 107 to 95, a gain of 12. The 100 lies above that and earns nothing. Then
  // 80 gives 15, and the 60 counts as the cost of 70, which gives 10.
  const prices = { RT1000001: 107, DT1000001: 95, SD1000001: 100, WL1000001: 80, ADMIN: 60 };
  for (const [user, price] of Object.entries(prices))
    await execute('UPDATE loginusers SET e_pan_rate = ? WHERE username = ?', [price, user]);
  assert.deepEqual(await gained(() => apply('00', { app_mode: 'E' })), {
    RT1000001: -107,
    DT1000001: 12,
    WL1000001: 15,
    ADMIN: 10,
  });
});

test('an application is followed by its own shop only, once it is confirmed', async () => {
  const { id, order_id } = (await apply('99')).results;
  const ask = (action: string, who = retailer) => world.call('utipan', action, { id }, who);
  // Refused even to its own shop, as the application is not confirmed yet.
  assert.equal((await ask('upload_docs')).code, 'NOT_FOUND');
  await desk('svc_check', { service: 'uti', id });
  assert.equal((await ask('track', second_retailer)).code, 'NOT_FOUND');
  assert.equal((await ask('track')).results.objection, true);
  // Tracking has moved the status to Objection, so the history filter finds the application
  // without any further step.
  const objected = await world.call('utipan', 'history', { status: 'objection' }, retailer);
  assert.deepEqual([objected.count, objected.results[0].order_id], [1, order_id]);
  assert.match((await ask('objection_upload')).results.redirect_url, /objection/);
  const [sent] = await world.calls('pancard_objection');
  assert.match(sent!.body, /"ra_last_name":"KALE"/);
  assert.doesNotMatch(sent!.body, /aadhaar_number/);
  // The shop may clear an objection but not set one.
  assert.equal((await ask('mark_objection')).code, 'NOT_FOUND');
  assert.equal((await ask('clear_objection')).status, true);
  // The provider still reports the objection, so tracking from the office puts back what the shop
  // has just cleared.
  await desk('uti_track', { id });
  assert.equal((await row_of('pancard', order_id)).status, 'Objection');
  assert.match((await desk('uti_receipt', { id })).results.url, /^http.*receipt/);
});

test('an application whose answer was lost gets its documents by the number that the office types', async () => {
  const { id, order_id } = (await apply('00')).results;
  const { txn_id: number } = await row_of('pancard', order_id);
  // Puts the row in the state it would have if the provider's answer had never arrived.
  await execute("UPDATE pancard SET txn_id = '' WHERE id = ?", [id]);
  const numbers = { txn_id: 'P', ref_id: 'A', provider_order_id: number };
  await desk('svc_force', { service: 'uti', id, status: 'success', ...numbers });
  const { results } = await world.call('utipan', 'upload_docs', { id }, retailer);
  // With no id stored, the typed one is taken and used to ask for the page.
  assert.match(results.redirect_url, new RegExp(`documents/${number}`));
});

test('two activations at once cost one fee', async () => {
  // Both calls run at once; the fee of 199 may move one time only.
  const activate = () => paying('utipan', 'activate', {}, second_retailer);
  assert.deepEqual(await gained(() => Promise.all([activate(), activate()])), {
    RT1000002: -199,
    ADMIN: 199,
  });
});

test('an application that has a number at its provider is refunded only by a word of refusal', async () => {
  let answer = {};
  // The server builds its reply at each call, so assigning `answer` in the loop changes what the
  // next application hears.
  const { address, close } = await company_that_says(() => JSON.stringify(answer));
  const { addresses } = local_config();
  Object.assign(local_config(), { addresses: { ...(addresses as object), rechpay: address } });
  // With a number, 'Submitted' waits and only a word of refusal refunds. Without one, 'process'
  // still waits, but 'Unknown' is refunded.
  for (const [status, order_id, state, money] of [
    ['process', '', 'pending', PAID],
    ['Submitted', 'RP1', 'pending', PAID],
    ['Failed', 'RP2', 'failed', RETURNED],
    ['Rejected', 'RP3', 'failed', RETURNED],
    ['Unknown', '', 'failed', RETURNED],
  ] as const) {
    answer = { status, results: { order_id } };
    const { results } = await apply('00');
    assert.deepEqual([results.state, await moved_by(results.order_id)], [state, money], status);
  }
  Object.assign(local_config(), { addresses });
  close();
});
