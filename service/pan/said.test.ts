/*
 * Checks how orders for NSDL, UTI, tokens and Find PAN end or go on waiting by what their provider
 * says. One local server speaks for the providers, and its text and status come from the shared
 * `said` and `http`, so two runs of `answering` must not overlap. To test age, an order's time is
 * moved back in the database before the office or the job looks at it.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { company_that_says } from '../../test/own-company.ts';
import { uti_helpers } from '../../test/uti.ts';
import { start_world } from '../../test/world.ts';
import { local_config } from '../frame/config.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one } = world.sql;
const { retailer } = world.accounts;
const { apply, buy, desk, paying } = uti_helpers(world);

const DAY = 1440;
let [said, http] = ['', 200];
/**
 * The functions read the variables at the time of a request, so a later assignment changes the
 * next answer without a new server.
 */
const company = await company_that_says(
  () => said,
  () => http,
);

/** Has InsPay, PAN Mitra and rechpay give this answer to whatever the work asks them. */
async function answering<T>(answer: object, status: number, work: () => Promise<T>): Promise<T> {
  [said, http] = [JSON.stringify(answer), status];
  const usual = await fetch_all<Record<'api_id' | 'api_url', string>>(
    'SELECT api_id, api_url FROM api WHERE api_id IN (10, 56)',
  );
  const { addresses } = local_config();
  // Rechpay's address comes from the configuration and the other two from the api table, so both
  // have to be redirected and later put back.
  Object.assign(local_config(), { addresses: { ...(addresses as object), rechpay: company.address } });
  await execute('UPDATE api SET api_url = ? WHERE api_id IN (10, 56)', [company.address]);
  try {
    // The await matters: returning the bare promise would run the finally block at once and
    // restore the addresses while the work is still asking.
    return await work();
  } finally {
    Object.assign(local_config(), { addresses });
    for (const { api_id, api_url } of usual)
      await execute('UPDATE api SET api_url = ? WHERE api_id = ?', [api_url, api_id]);
  }
}

const PERSON = { last_name: 'Kale', dob: '1990-01-31', gender: 'Female', email: 'mira@example.com' };

/** Each order waits under a number of its provider. */
const WAITING = {
  nsdl: {
    table: 'ekycpancard',
    time: 'date_time',
    async order() {
      // Emptied each time, so that the many applications in a row are not held up by the throttle.
      await execute('DELETE FROM api_throttle');
      return paying('pan', 'nsdl_apply', { ...PERSON, mobile: '9000000001' }, retailer);
    },
  },
  token: { table: 'couponreq', time: 'date_time', order: () => buy(93) },
  uti: { table: 'pancard', time: 'created_at', order: () => apply('93') },
  find: {
    table: 'findpan',
    time: 'date_time',
    order: () => paying('pan', 'find_pan', { name: 'Mira', dob: '1990-01-31', uid: new_aadhaar() }, retailer),
  },
} as const;

let people = 0;
/**
 * Makes twelve digits with a new middle part for each order, beginning with 500000000193, so that
 * no two orders share a person.
 */
const new_aadhaar = () => `5000${String(++people).padStart(6, '0')}93`;

const failure = (opid: string) => ({ status: 'Failure', opid });

test('an order ends by its provider’s word, whatever else is said; what may be about our key ends none, however old', async () => {
  // The columns are service, answer, HTTP status, age in minutes and expected state. "Failure"
  // with an opid ends an order even when the text speaks of an expired session. With a mere
  // message about username or token it ends nothing, even after two days. Neither does a 401, 500
  // or 504. For Find PAN the inner "Failed" counts over the outer "Success".
  for (const [service, answer, status, minutes, state] of [
    ['nsdl', failure('Session token expired'), 200, 30, 'failed'],
    ['nsdl', failure('Application status expired after 7 days'), 200, 30, 'failed'],
    ['nsdl', failure('Invalid client name'), 200, 30, 'failed'],
    ['nsdl', failure('No data found'), 200, 30, 'failed'],
    ['nsdl', { status: 'Failed' }, 200, 30, 'failed'],
    ['nsdl', { status: ' Refund ', opid: '' }, 200, 30, 'failed'],
    ['nsdl', { status: 'Failure', message: 'Invalid username or token' }, 200, 2 * DAY, 'pending'],
    ['nsdl', { status: 'Success', message: 'OK' }, 200, 2 * DAY, 'pending'],
    ['nsdl', failure('Closed'), 401, 2 * DAY, 'pending'],
    ['nsdl', failure('Closed'), 500, 2 * DAY, 'pending'],
    ['nsdl', failure('Request timed out'), 504, 2 * DAY, 'pending'],
    ['token', { Status: 'Cancelled', order_id: 'PM1', message: 'Record not found' }, 200, 10, 'failed'],
    ['token', { status: 'FAILED', message: 'Invalid Api Key' }, 200, 2 * DAY, 'pending'],
    ['uti', { status: true, results: { status: 'FAILED' } }, 200, 1, 'failed'],
    ['uti', { status: 'Failed', message: 'Application not found' }, 200, 2 * DAY, 'pending'],
    ['uti', { message: 'We are back at 6' }, 200, 2 * DAY, 'pending'],
    ['find', { status: 'Success', results: { status: 'Failed' } }, 200, 1, 'failed'],
    ['find', { status: false, message: 'Transaction not found' }, 200, 2 * DAY, 'pending'],
  ] as const) {
    const { table, time, order } = WAITING[service];
    // Placed outside `answering`, so the order first comes to wait in the usual way and the chosen
    // answer meets the check alone.
    const { order_id } = (await order()).results;
    const row = () =>
      fetch_one<{ id: number; status: string }>(`SELECT id, status FROM ${table} WHERE order_id = ?`, [
        order_id,
      ]);
    await execute(`UPDATE ${table} SET ${time} = NOW() - INTERVAL ? MINUTE WHERE order_id = ?`, [
      minutes,
      order_id,
    ]);
    const { id } = (await row())!;
    await answering(answer, status, () => desk('svc_check', { service, id }));
    // The tables differ in capitals and in their word for a refusal, so "rejected" is read as
    // failed.
    const now = (await row())!.status.toLowerCase().replace('rejected', 'failed');
    assert.equal(now, state, `${service} ${said} ${status} after ${minutes} minutes`);
  }
});

test('a first answer without a yes, and without a number, is a refusal, and its reason reaches the counter', async () => {
  const OURS = 'The service is not available right now.';
  // Reasons that concern our own account, such as a key or a balance, reach the counter as one
  // neutral sentence, while a blocked VLE is named. An order number of 0 counts as none, so that
  // answer is a refusal; "Submitted" with a real number waits. With status 500, "FAILED" ends the
  // order, but a message alone leaves it open.
  for (const [answer, status, state, reason] of [
    [{ error: 'Invalid Api Key' }, 200, 'failed', OURS],
    [{ status: 'FAILED', message: 'Insufficient balance' }, 200, 'failed', OURS],
    [{ message: 'VLE is blocked' }, 200, 'failed', 'VLE is blocked'],
    [{ status: 'FAILED', message: 'Blocked for "demo"' }, 200, 'failed', 'Blocked for "***"'],
    [{ status: 'FAILED', message: 'Invalid token quantity' }, 500, 'failed', 'Invalid token quantity'],
    [
      { status: 'Sorry', message: 'User name is wrong', order_id: '0', results: { order_id: 0 } },
      200,
      'failed',
      'User name is wrong',
    ],
    [{ status: 'Submitted', order_id: 'A1', results: { order_id: 'A1' } }, 200, 'pending', ''],
    [{ message: 'Out of memory' }, 500, 'pending', ''],
    [{ status: 'FAILED', message: 'Endpoint request timed out' }, 504, 'pending', ''],
    [{}, 200, 'pending', ''],
  ] as const)
    for (const order of [() => buy(5), () => apply('00')]) {
      const { message, results } = await answering(answer, status, order);
      assert.equal(results.state, state, `${said} ${status}`);
      // Strips the opening words that a purchase may put before the reason, so both kinds of order
      // compare with the same text.
      if (state === 'failed') assert.equal(message.replace('Purchase Failed! ', ''), reason);
    }
});

test('tokens without an answer are shown to the office for a day, and then paid back', async () => {
  const { order_id } = (await buy(96)).results;
  // One order is aged twice, and the younger age must come first: 1,435 minutes still waits, 1,441
  // is over the day and ends it.
  for (const [minutes, status] of [
    [DAY - 5, 'pending'],
    [DAY + 1, 'failed'],
  ] as const) {
    await execute('UPDATE couponreq SET date_time = NOW() - INTERVAL ? MINUTE WHERE order_id = ?', [
      minutes,
      order_id,
    ]);
    await world.job('tokens');
    const row = await fetch_one('SELECT status FROM couponreq WHERE order_id = ?', [order_id]);
    assert.equal(row?.status, status);
  }
});
