/*
 * Runs account opening and agent onboarding in a started world whose bank answers can be spoiled,
 * and judges them mostly by what moved_by finds in the wallets for an order id. The tests share
 * one world and run from top to bottom: agents registered, prices set and customers counted in one
 * are still there in the next. Whoever changes a member's type, number or status, or the local
 * configuration, puts it back before the test ends. The tests that compare with OPENED need the
 * standard prices, so they stand above the two that change prices.
 */
import assert from 'node:assert/strict';
import { statSync } from 'node:fs';
import test from 'node:test';
import { moved_by } from '../../../test/money.ts';
import { office_helpers } from '../../../test/office.ts';
import { start_world, until } from '../../../test/world.ts';
import { local_config } from '../../frame/config.ts';

const world = await start_world();
const { retailer, second_retailer, distributor, supdistributor, apipartner, staff } = world.accounts;
const { execute, fetch_one, fetch_value } = world.sql;

const { admin } = office_helpers(world);
const id_of = (table: string, column: string, value: string) =>
  fetch_value(`SELECT id FROM ${table} WHERE ${column} = ?`, [value]);
const user_id = (who: { username: string }) => id_of('loginusers', 'username', who.username);
const register = (who: typeof retailer) => world.call('bankacc', 'agent_register', { t_pin: who.t_pin }, who);
/**
 * Asking is more than reading: it is this request that makes a finished or rejected account count,
 * with its margins or its refund.
 */
const look = async (order_id: string) =>
  (await world.call('bankacc', 'order_status', { order_id }, retailer)).results;
/**
 * Moves a request into the past, because the job and the check for duplicates both go by its age.
 */
const age = (order_id: string, time: string) =>
  execute(`UPDATE imb_accounts SET date_time = NOW() - INTERVAL ${time} WHERE order_id = ?`, [order_id]);
const resolve = async (order_id: string, decision: string) =>
  admin('bank_resolve', { id: await id_of('imb_accounts', 'order_id', order_id), decision });

/**
 * Gives every application a PAN of its own, since the same customer twice is a DUPLICATE. The
 * first test looks for ABCPD1000E, so no application may come before it.
 */
let customers = 1000;

/**
 * The ending of the phone number goes with the bank's behaviour: the tests expect 91 to be refused
 * with HTTP 422, 93 to open as soon as its status is asked, and 94 to be rejected. Values in
 * fields replace the standard ones.
 */
async function apply(ending: string, fields = {}, who = retailer) {
  await execute('DELETE FROM api_throttle');
  // A Devanagari name, an apostrophe and capitals in the email must all get through, as must the
  // PAN in small letters below.
  const customer = { first_name: 'आशा', last_name: "D'Souza", email: 'Asha@Example.com', pincode: '411030' };
  const own = { phone: `98765432${ending}`, pancard: `abcpd${customers++}e`, t_pin: who.t_pin };
  return world.call('bankacc', 'apply', { ...customer, ...own, ...fields }, who);
}

/**
 * What one opened account moves at standard prices. The retailer pays 249 and the distributor's
 * price is 220, which leaves the distributor 29. The credits add up to 100, so 149 of the 249 goes
 * to nobody's wallet; that is also the lowest price a member can be given further down.
 */
const OPENED = {
  RT1000001: '-249.00',
  DT1000001: '29.00',
  SD1000001: '10.00',
  WL1000001: '10.00',
  ADMIN: '51.00',
};
/**
 * Debit and refund cancel out, and the retailer is still listed because his wallet did move.
 */
const RETURNED = { RT1000001: '0.00' };

test('an account that the customer completes pays every level its margin, from the price that was paid', async () => {
  const { order_id, redirect } = (await apply('10')).results;
  assert.equal((await look(order_id)).state, 'pending');
  assert.equal((await world.call('bankacc', 'resume', { order_id }, retailer)).results.redirect, redirect);
  assert.equal(
    (await world.call('bankacc', 'order_status', { order_id }, second_retailer)).code,
    'NOT_FOUND',
  );

  // Plays the customer who finishes at the bank. With redirect set to manual, fetch does not
  // follow the answer, so its location header can be read.
  const back = await fetch(redirect, { method: 'POST', body: 'result=success', redirect: 'manual' });
  assert.match(back.headers.get('location')!, new RegExp(`pay_return.php\\?to=bank&o=${order_id}`));
  // The retailer has another type at the moment the account succeeds. If margins were worked out
  // from the present type instead of the price he paid, OPENED would not come out.
  await execute("UPDATE loginusers SET usertype = 'apipartner' WHERE username = 'RT1000001'");
  const opened = await look(order_id);
  await execute("UPDATE loginusers SET usertype = 'retailer' WHERE username = 'RT1000001'");
  assert.deepEqual([opened.state, opened.ifsc, opened.pancard], ['success', 'NSPB0000002', 'ABXXXXX00E']);
  assert.deepEqual(await moved_by(order_id), OPENED);
  assert.equal((await world.call('bankacc', 'resume', { order_id }, retailer)).code, 'NOT_PENDING');

  const history = await world.call(
    'bankacc',
    'history',
    { search_input: opened.account_no, status: 'success' },
    retailer,
  );
  assert.deepEqual(
    [history.count, history.results[0].opening_balance - history.results[0].closing_balance],
    [1, 249],
  );
  assert.equal((await admin('global_search', { q: opened.account_no })).results.bank[0].order_id, order_id);
  assert.doesNotMatch(JSON.stringify(await admin('bank_debug')), /ABCPD1000E|imb-demo-secret/);
});

test('a request without a link is refunded at once, and a rejected one when it is asked about', async () => {
  // Spoils one answer only: the first application with 10 meets the HTML page, and the later ones
  // get the bank's usual answer for their ending.
  await world.next('imb/create', 'html');
  const silence = 'Bank service did not answer. Please try again in a moment.';
  for (const [ending, why] of [
    ['10', silence],
    ['96', silence],
    ['91', 'PAN blocked (IMB HTTP 422)'],
  ] as const) {
    const { message, results } = await apply(ending);
    assert.deepEqual(
      [message, await moved_by(results.order_id)],
      [`Account request failed. ${why}`, RETURNED],
    );
  }
  const { imb_client_secret } = local_config();
  // The service reads this same object, so the old secret has to go back before the next
  // application.
  local_config().imb_client_secret = 'expired';
  assert.match((await apply('10')).message, /The bank service is not available right now\./);
  Object.assign(local_config(), { imb_client_secret });
  const { order_id } = (await apply('94')).results;
  // An unreadable status says nothing about the account, so the request stays pending; the second
  // look gets the real rejection and brings the refund.
  await world.next('imb/status', 'rubbish');
  assert.equal((await look(order_id)).state, 'pending');
  assert.equal((await look(order_id)).remark, 'Account opening rejected');
  assert.deepEqual(await moved_by(order_id), RETURNED);
});

test('what is not right is refused before any debit', async () => {
  // The count is compared at the very end, so it also covers the wrong PIN and the member who is
  // no agent.
  const before = await fetch_value('SELECT COUNT(*) FROM paymentreq');
  // The word constructor is there because every plain JavaScript object answers to that key, so a
  // careless lookup of account types would find something. The phone starts with 5, which no
  // Indian mobile number does, and the PAN ends in a digit instead of a letter.
  const wrong = [
    { account_type: 'constructor' },
    { last_name: '' },
    { first_name: 'R2D2' },
    { middle_name: 'a'.repeat(121) },
    { phone: '5876543210' },
    { email: 'asha' },
    { pancard: 'ABCPD12345' },
  ];
  for (const fields of wrong)
    assert.equal((await apply('10', fields)).code, 'BAD_INPUT', JSON.stringify(fields));
  assert.equal((await apply('10', { t_pin: '9999' })).code, 'BAD_PIN');
  assert.equal((await apply('10', {}, distributor)).code, 'NO_AGENT');
  assert.equal(await fetch_value('SELECT COUNT(*) FROM paymentreq'), before);
});

test('an agent pays once however often he taps, and has his fee back after a refusal', async () => {
  // The row keeps only the latest attempt, so the refund is looked up before the next registration
  // replaces the order id.
  const attempt = () => fetch_value<string>("SELECT order_id FROM imb_agents WHERE username = 'RT1000002'");
  await world.next('imb/onboarding', 'refused');
  assert.deepEqual((await register(second_retailer)).results, { state: 'failed', refunded: true });
  assert.equal(
    await fetch_value('SELECT amount FROM paymentreq WHERE reference = ?', [`REF${await attempt()}`]),
    '50.00',
  );

  // Whichever tap comes second finds the attempt pending or already successful, and both give
  // DUPLICATE. Sorting makes the order of the two irrelevant.
  const taps = await Promise.all([register(second_retailer), register(second_retailer)]);
  assert.deepEqual(taps.map(({ code, results }) => code ?? results.state).sort(), ['DUPLICATE', 'success']);
  assert.deepEqual(await moved_by((await attempt())!), { RT1000002: '-50.00', ADMIN: '50.00' });
});

test('an agent id belongs to one approved account: its owner takes it along when his old one is closed', async () => {
  const give = ({ id }: { id: number }, mobile_no: string, status = 'approved') =>
    execute('UPDATE loginusers SET mobile_no = ?, status = ? WHERE id = ?', [mobile_no, status, id]);
  await give(second_retailer, '9611100001');
  // With the second retailer's former number, the distributor is given the agent id that shop
  // already holds.
  await give(distributor, second_retailer.mobile_no);
  const { message, results } = await register(distributor);
  assert.deepEqual(
    [message, results],
    [
      'Another shop is a bank agent with your details. Please contact support.',
      { state: 'failed', refunded: true },
    ],
  );
  // Closing the old account frees the agent id. The last two calls restore both numbers, and the
  // default status opens the shop again.
  await give(second_retailer, '9611100001', 'closed');
  assert.equal((await register(distributor)).results.state, 'success');
  await give(distributor, distributor.mobile_no);
  await give(second_retailer, second_retailer.mobile_no);
});

test('of two agents who send the same customer at once one pays, until the request is six hours old', async () => {
  const same = { pancard: 'SAMPE0001E' };
  // Two of the three come from the same shop, so the check must hold within a shop as well as
  // between shops. A success carries no code, hence the undefined.
  const answers = await Promise.all(
    [retailer, second_retailer, retailer].map((who) => apply('10', same, who)),
  );
  assert.deepEqual(answers.map(({ code }) => code).sort(), ['DUPLICATE', 'DUPLICATE', undefined]);
  // Another type of account for the same customer is a request of its own.
  assert.ok((await apply('10', { ...same, account_type: '2' })).status);
  const { order_id } = answers.find(({ status }) => status)!.results;
  await age(order_id, '7 HOUR');
  assert.ok((await apply('10', same)).status);
});

test('the job and a decision by hand at once move money once', async () => {
  // Who wins is left to chance, so it is tried three times. Money comes back only if the decision
  // by hand was failed and got in first; if the job or the look wins, the account opens and OPENED
  // holds. A later decision then meets CHANGED.
  for (const decision of ['failed', 'success', 'failed']) {
    const { order_id } = (await apply('93')).results;
    await age(order_id, '11 MINUTE');
    const [, decided] = await Promise.all([world.job('bank'), resolve(order_id, decision), look(order_id)]);
    assert.deepEqual(await moved_by(order_id), decided.status && decision === 'failed' ? RETURNED : OPENED);
    assert.equal((await resolve(order_id, 'failed')).code, 'CHANGED');
  }
});

test('the job leaves young and old requests alone, and refunds one that never got its link', async () => {
  const [young, old, lost] = [
    (await apply('93')).results,
    (await apply('93')).results,
    (await apply('10')).results,
  ];
  await age(old.order_id, '11 DAY');
  await age(lost.order_id, '11 MINUTE');
  // Leaves the row as it would be if the bank's answer had not been stored: paid for, but with no
  // request id and no link.
  await execute('UPDATE imb_accounts SET request_id = NULL, redirect_url = NULL WHERE order_id = ?', [
    lost.order_id,
  ]);
  assert.ok((await world.job('bank')).results.bank.includes(`${lost.order_id}: pending -> failed, refunded`));
  // Both have the ending that opens when asked, so a bare debit shows that the job did not ask
  // about them.
  for (const { order_id } of [young, old])
    assert.deepEqual(await moved_by(order_id), { RT1000001: '-249.00' });
});

test('an answer that comes after the administrator has decided changes nothing', async () => {
  await world.next('imb/onboarding', 'late');
  // Neither is awaited yet: the decisions below have to arrive while the bank is still thinking.
  const [applying, registering] = [apply('97'), register(supdistributor)];
  const order_id = await until(
    async () =>
      (await fetch_value<string>("SELECT order_id FROM imb_accounts WHERE phone LIKE '%97'")) ?? undefined,
  );
  const id = await until(async () => (await id_of('imb_agents', 'username', 'SD1000001')) ?? undefined);
  const [request, agent] = await Promise.all([
    resolve(order_id, 'failed'),
    admin('bank_agent_resolve', { id, decision: 'failed' }),
  ]);
  // On a very slow machine IMB is first, and then its answer holds.
  if (agent.status) assert.equal((await registering).results.state, 'failed');
  const { results } = await applying;
  const row = await fetch_one('SELECT status, redirect_url FROM imb_accounts WHERE order_id = ?', [order_id]);
  // The shop must be told what the row says: a link only if one was stored before the decision.
  assert.deepEqual(
    [request.status, row?.status, results.redirect ?? null],
    [true, 'Failed', row?.redirect_url],
  );
});

test('a silent onboarding holds the fee until the administrator ends it, and IMB is not asked again', async () => {
  const badge = async () => (await admin('dashboard')).results.waiting.bank;
  const before = await badge();
  await world.next('imb/onboarding', 'cut-off');
  assert.equal((await register(apipartner)).results.state, 'pending');
  assert.match((await register(apipartner)).message, /already in progress/);
  await world.job('bank');
  // One call with this mobile number, after a second tap and a run of the job.
  assert.deepEqual([(await world.calls(apipartner.mobile_no)).length, await badge()], [1, before + 1]);

  const [{ id, order_id }] = (await world.call('admin', 'bank_pending', {}, staff)).results.agents;
  const decision = { id, decision: 'success', agent_id: 'BC777' };
  assert.equal(
    (await world.call('admin', 'bank_agent_resolve', { ...decision, t_pin: staff.t_pin }, staff)).http,
    403,
  );
  // An order id from another attempt is turned down, so a decision taken on an outdated screen
  // cannot hit the present one.
  assert.equal(
    (await admin('bank_agent_resolve', { ...decision, order_id: 'IMBAGT-earlier' })).code,
    'CHANGED',
  );
  await Promise.all([admin('bank_agent_resolve', decision), admin('bank_agent_resolve', decision)]);
  assert.deepEqual(
    [await moved_by(order_id), await badge()],
    [{ AP1000001: '-50.00', ADMIN: '50.00' }, before],
  );
});

test('an own price is what a member pays, never below the cost', async () => {
  const id = await user_id(retailer);
  // 100 is lifted to the cost of 149, and an empty price brings back the standard 249. 199 comes
  // last because the application below is paid with it.
  for (const [price, pays] of [
    ['100', '149.00'],
    ['', '249.00'],
    ['199', '199.00'],
  ]) {
    await admin('bank_rate_set', { id, price });
    assert.equal((await admin('bank_rate_get', { id })).results.effective, pays);
  }
  assert.equal((await admin('bank_rate_set', { id, price: '-1' })).code, 'BAD_INPUT');
  const { order_id } = (await apply('93')).results;
  await look(order_id);
  // At 199 the retailer pays less than the distributor's 220, so the distributor earns nothing
  // while the levels above keep their amounts.
  const { DT1000001: _, ...others } = OPENED;
  assert.deepEqual(await moved_by(order_id), { ...others, RT1000001: '-199.00' });
});

test('a save changes only what was sent, and typed keys stay private', async () => {
  // Both saves run at once, and neither may overwrite the other's price with an old one.
  await Promise.all([
    admin('bank_settings_set', { price_retailer: '260' }),
    admin('bank_settings_set', { price_wluser: 190 }),
  ]);
  await admin('bank_keys_set', { client_id: 'typed', client_secret: 'typed-secret' });
  const { prices, agent_fee, keys_source } = (await admin('bank_settings_get')).results;
  assert.deepEqual(
    [prices.retailer, prices.wluser, prices.distributor, agent_fee, keys_source],
    [260, 190, 220, 50, 'server file'],
  );
  // The mask drops the file type bits; 0o600 lets only the owner read and write.
  assert.equal(statSync(`${world.home}/private/imb_keys.json`).mode & 0o777, 0o600);
  assert.doesNotMatch(JSON.stringify(await admin('audit_log')), /typed-secret/);
  await world.next('imb', 'html');
  assert.deepEqual(
    [(await admin('bank_test')).results.verdict, (await admin('bank_test')).results.verdict],
    ['no answer', 'ok'],
  );
});
