/*
 * Submits recharges, lets a provider report their ends, and checks what becomes of the order and
 * the money. Most cases follow one path: submit, report, make_older, cron; a report on a young
 * order is only queued, and one on an older order can take effect at once. ask_at('') leaves
 * nobody to ask, so that the report's key has to prove it, while ask_at() lets the provider be
 * asked again. The cases share one database, one provider row and one throttle, so what a case
 * changes there has to be put back for the next.
 */
import assert from 'node:assert/strict';
import { renameSync } from 'node:fs';
import { beforeEach, test } from 'node:test';
import { company_that_says } from '../../test/own-company.ts';
import { recharge_helpers } from '../../test/recharges.ts';
import { start_world, until } from '../../test/world.ts';
import { home_folder } from '../frame/config.ts';
import { as_request } from '../frame/request.ts';
import { callback_key_for } from '../frame/secrets.ts';
import { count_report } from './claims.ts';
import { recharge_status_from_provider } from './status.ts';

const world = await start_world();
const { execute } = world.sql;
const { retailer } = world.accounts;
const { ask_at, cron, force, make_older, order_by_id, report, state_and_money, submit } =
  await recharge_helpers(world);

// What the provider refuses is offered to it once more, under another code.
await execute('UPDATE operator_code SET backup_api_id = api_id, backup_api_operator_id = api_operator_id');

// Many cases end with a provider that cannot be asked; each one starts with one that can.
beforeEach(() => ask_at());

test('a recharge that was reported as done and fails minutes later is given back', async () => {
  // Takes an order from success to given back and returns its id. The first check of the money
  // shows that the report alone moves nothing; only cron does, once the order is old enough.
  const fail = async (number: string, minutes?: number) => {
    const { order_id, state } = (await submit(number)).results;
    assert.equal(state, 'success');
    const answer = await world.control('/callback', { provider: 'one', order: order_id, status: 'failed' });
    assert.equal(JSON.parse(answer.body).results.state, 'queued');
    assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
    await make_older(order_id, minutes);
    await cron();
    assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
    return order_id;
  };
  await fail('9820026100');
  const told = await until(async () =>
    (await world.messages(retailer.mobile_no!)).find(({ text }) => text.includes('9820026100')),
  );
  // Not "Airtel Small", the rate that it was sold under.
  assert.match(told.text, /your Airtel recharge of Rs\.199\.00 for 9820026100: failed/);
  // Reported while the provider can still be asked, so it is taken without a key. The next line
  // removes the one way to confirm it.
  const denied = (await submit('9820026300')).results.order_id;
  await report(denied, 'failed');
  await ask_at('');
  // Nobody was given a key yet.
  for (const path of ['1', '1/made-up'])
    assert.equal((await fetch(`${world.url}/portal_api/callback.php/${path}`)).status, 403);
  const key = await as_request(() => callback_key_for(1));
  // From here on the provider itself reports with the key, so the next order can fail although
  // nobody can be asked.
  await world.control('/settings', { provider: 'one', callback: `/portal_api/callback.php/1/${key}` });
  await make_older(denied);
  // It says so only once, also when the scheduler stands still for a day.
  const order_id = await fail('9820026200', 24 * 60);
  // Anybody could have said that, and now there is nobody to ask.
  assert.deepEqual(await state_and_money(denied), ['success', '-196.01', '0.60']);
  // What an administrator decides after the news is not undone by it.
  await force((await order_by_id(order_id))!, 'success');
  await cron();
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
});

test('a provider that cannot be asked is believed with its key, also when it was too early', async () => {
  await ask_at('');
  const { order_id } = (await submit('9820022093')).results;
  const key = await as_request(() => callback_key_for(1));
  const deny = (proof: string) => report(order_id, 'failed', { key: proof });
  // The disk of the home is away: refused, the provider would not say it again.
  renameSync(home_folder(), `${home_folder()}.away`);
  const unread = await deny(key);
  renameSync(`${home_folder()}.away`, home_folder());
  assert.equal(unread.code, 'SERVER_ERROR');
  // At noon it reports more ends in a minute than a stranger may make up.
  for (let guesses = 0; guesses < 240; guesses++) await deny('wrong');
  // Wrong keys run into a limit, but the right key must still get through within the same minute.
  assert.equal((await deny('wrong')).code, 'RATE_LIMIT');
  assert.equal((await deny(key)).results?.state, 'queued');
  // The guesses would otherwise count against the reports that follow.
  await execute('DELETE FROM api_throttle');
  assert.equal((await order_by_id(order_id))?.status, 'pending');
  await make_older(order_id);
  await cron();
  // The last figure is null for an order that never succeeded; where a success was taken back, it
  // is 0.00.
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', null]);
  assert.match((await order_by_id(order_id))!.response_log, /callback received: \{"status":"FAILED"/);
  // The same report again finds the order ended and must not pay the money back twice.
  assert.equal((await deny(key)).message, 'nothing to change');
});

test('strangers without key or order use up none of the reports that a provider may send', async () => {
  const { order_id } = (await submit('9820022500')).results;
  const key = await as_request(() => callback_key_for(1));
  // Each row holds the address to ask at, a report that has to be turned away, and the code it
  // gets. An undefined address counts as none given, so the first row has a provider that can be
  // asked, and the second does not.
  for (const [asked_at, made_up, refusal] of [
    [undefined, () => report('made-up', 'failed'), 'NOT_FOUND'],
    ['', () => report(order_id, 'failed', { key: 'wrong' }), 'FORBIDDEN'],
  ] as const) {
    await ask_at(asked_at);
    // It has one left in this minute.
    await execute('DELETE FROM api_throttle');
    // Counts 1199 reports for other orders. If the refused report below were counted too, it would
    // take the last place, and the genuine one after it would fail.
    for (let others = 1; others < 1200; others++) await count_report({ order_id: `other ${others}` }, 1);
    assert.equal((await made_up()).code, refusal);
    assert.equal((await report(order_id, 'failed', { key })).results?.state, 'queued');
  }
  await execute('DELETE FROM api_throttle');
});

test('the first attempt does not speak for the second one at the same provider', async () => {
  await ask_at('');
  // The refusal sends the order to its backup, which is the same provider under another code, so
  // the order has two attempts there.
  await world.next('one', 'refused');
  const { order_id, state } = (await submit('9820023093')).results;
  assert.equal(state, 'pending');
  const key = await as_request(() => callback_key_for(1));
  // This failure names no transaction. With an earlier attempt at the same provider it may be that
  // one's, so the order must stay pending even after cron.
  await report(order_id, 'failed', { key });
  await make_older(order_id);
  await cron();
  assert.equal((await order_by_id(order_id))?.status, 'pending');
  // Now the report carries the number of the last attempt. The order is old enough by this time,
  // so it fails without another cron.
  await report(order_id, 'failed', { key, txid: (await order_by_id(order_id))!.txn_id });
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', null]);

  // Of two attempts of which only the second arrived, any failure is that one's.
  const unheard = (await submit('9820023293')).results.order_id;
  // An order whose txn_id equals its order_id has no number from the provider, so no report can
  // name its transaction. What decides is that the earlier attempt is 'unsent' and is left out,
  // which leaves no other one to confuse it with.
  await execute('UPDATE recharges SET txn_id = order_id WHERE order_id = ?', [unheard]);
  await execute("UPDATE order_attempts SET outcome = 'unsent' WHERE order_id = ?", [unheard]);
  await execute('INSERT INTO order_attempts (order_id, api_id, began_at) VALUES (?, 1, NOW())', [unheard]);
  await report(unheard, 'failed', { key });
  await make_older(unheard);
  await cron();
  assert.deepEqual(await state_and_money(unheard), ['failed', '0.00', null]);

  // One that can be asked may answer with the first attempt as well.
  await ask_at();
  await world.next('one', 'refused');
  const delivered = (await submit('9820023100')).results;
  assert.equal(delivered.state, 'success');
  // The provider does not know this made-up number, so its answer about a refusal cannot be taken
  // for the attempt that delivered.
  await execute("UPDATE recharges SET txn_id = 'second' WHERE order_id = ?", [delivered.order_id]);
  await make_older(delivered.order_id);
  await world.next('one/status', 'refused');
  await report(delivered.order_id, 'failed');
  assert.equal((await order_by_id(delivered.order_id))?.status, 'success');

  // Also where the answer to the second one was lost, and nobody here knows its number.
  await world.next('one', 'refused');
  const unanswered = (await submit('9820023196')).results.order_id;
  // The first txid in the log belongs to the refused attempt; the pattern takes it with or without
  // quotes.
  const [, refused] = /"txid":"?(\d+)/.exec((await order_by_id(unanswered))!.response_log)!;
  const answer = { status: 'FAILED', txid: refused, message: 'Refused by the operator' };
  // The answer is written out anew at each question, so changing its txid further down changes
  // what the next cron hears.
  const { address, close } = await company_that_says(() => JSON.stringify(answer));
  await ask_at(address);
  await make_older(unanswered, 70);
  await cron();
  // The txid is that of an earlier attempt, so is_old_news holds and the failure is passed over.
  assert.equal((await order_by_id(unanswered))?.status, 'pending');
  // Whoever calls both by our own id speaks of the last one.
  answer.txid = unanswered;
  await cron();
  close();
  assert.deepEqual(await state_and_money(unanswered), ['failed', '0.00', null]);
});

test('a report may nest its fields, also the number that tells which attempt it speaks of', async () => {
  await ask_at('');
  const name_fields = (state: string, order_id: string) =>
    execute('UPDATE apis SET callback_status_value = ?, callback_order_id_value = ? WHERE api_id = 1', [
      state,
      order_id,
    ]);
  // A digit in the path picks from a list: data.orders.0.id is the id of the first order in the
  // report.
  await name_fields('data.state', 'data.orders.0.id');
  await world.next('one', 'refused');
  const { order_id } = (await submit('9820023393')).results;
  await make_older(order_id);
  const key = await as_request(() => callback_key_for(1));
  // Puts the extra fields beside the id, inside the list, so a txid is not at the top of the
  // report either.
  const told = async (more: object) => {
    const data = { state: 'FAILED', orders: [{ id: order_id, ...more }] };
    const headers = { 'content-type': 'application/json' };
    const sent = { method: 'POST', headers, body: JSON.stringify({ data }) };
    return (await (await fetch(`${world.url}/portal_api/callback.php/1/${key}`, sent)).json()).results?.state;
  };
  // After a refusal there are two attempts, and without a number nobody can tell which one is
  // meant.
  assert.equal(await told({}), 'ignored');
  await execute("UPDATE recharges SET txn_id = '77001' WHERE order_id = ?", [order_id]);
  // The report carries 77001 as a JSON number while the order keeps it as text; the two must still
  // match.
  assert.equal(await told({ txid: 77001 }), 'failed');
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', null]);
  // The cases below report with plain field names through this same row.
  await name_fields('status', 'order_id');
});

test('what a provider says only once is not lost with the process that heard it', async () => {
  await ask_at('');
  const waiting = (await submit('9820027293')).results;
  await make_older(waiting.order_id);
  // Every update that would change an order's status now fails, while others still pass. It stands
  // in for a process that stops just before it settles an order.
  await execute(
    `CREATE TRIGGER nothing_ends BEFORE UPDATE ON recharges FOR EACH ROW
     IF NEW.status <> OLD.status THEN SIGNAL SQLSTATE '45000'; END IF`,
  );
  const done = (await submit('9820027100')).results;
  const refused = (await submit('9820027091')).results;
  const key = await as_request(() => callback_key_for(1));
  // The order is old enough to fail at once, but the trigger prevents it, so the report has to be
  // kept for cron.
  await report(waiting.order_id, 'failed', { key });
  await execute('DROP TRIGGER nothing_ends');
  for (const { order_id, state } of [waiting, done, refused]) {
    assert.equal(state, 'pending');
    await make_older(order_id);
  }
  // Nobody can be asked here, so cron can end all three only by what was stored while the trigger
  // was in place.
  await cron();
  assert.deepEqual(await state_and_money(waiting.order_id), ['failed', '0.00', null]);
  assert.deepEqual(await state_and_money(refused.order_id), ['failed', '0.00', null]);
  assert.deepEqual(await state_and_money(done.order_id), ['success', '-196.01', '0.60']);
  // Its old word is no answer to a complaint.
  const order = (await order_by_id(done.order_id))!;
  assert.equal((await as_request(() => recharge_status_from_provider(order))).status, 'pending');
});

test('a report without a key writes no words into an order, and a plain reference only where the provider has none', async () => {
  // The provider's own answers have no field called 'none', so they give neither reference nor
  // remark. Whatever the order holds in the end must come from the report.
  await execute(
    `UPDATE apis SET operator_id_value = 'none', remark_value = 'none', callback_operator_id_value = 'opid',
       callback_remark = 'words' WHERE api_id = 1`,
  );
  // Each case gives number, reported status, reported reference and the reference that is kept.
  // 'AB-12' stays with a success, a phrase with spaces does not, and a failure that the provider
  // does not confirm leaves nothing behind.
  const cases = [
    ['9820031093', 'success', 'AB-12', 'AB-12'],
    ['9820031193', 'success', 'call 9800000000', ''],
    ['9820031293', 'failed', 'AB-12', ''],
  ] as const;
  for (const [number, status, opid, kept] of cases) {
    const { order_id } = (await submit(number)).results;
    await make_older(order_id);
    await report(order_id, status, { opid, words: 'Send us your PIN' });
    const order = (await order_by_id(order_id))!;
    assert.deepEqual([order.status, order.ref_id, order.remark], ['success', kept, ''], number);
  }
});

test('a provider that moves to another domain goes on reporting under its key, but takes back nothing of long ago', async () => {
  await ask_at('');
  const { mainadmin } = world.accounts;
  const row = async () =>
    (await world.call('admin', 'apis', {}, mainadmin)).results.find(
      ({ api_id }: { api_id: number }) => api_id === 1,
    );
  // Read after ask_at(''), since only a provider that cannot be asked has the key as the last part
  // of its address.
  const { api_url, callback_url } = await row();
  const [lately, long_ago] = [await submit('9820034400'), await submit('9820034500')];
  await make_older(lately.results.order_id);
  // Eleven days, 15840 minutes: too long ago for a failure to take the money back.
  await make_older(long_ago.results.order_id, 11 * 1440);
  const save = (address: string) =>
    world.call('admin', 'api_save', { id: 1, values: { api_url: address } }, mainadmin);
  await save('https://moved.example/order');
  for (const [{ results }, state] of [
    [lately, 'failed'],
    [long_ago, 'success'],
  ] as const) {
    const answer = await report(results.order_id, 'failed', { key: callback_url.split('/').at(-1) });
    // Both reports are accepted, also the one that changes nothing; only the status of the order
    // tells them apart.
    assert.equal(answer.status, true, answer.message);
    assert.equal((await order_by_id(results.order_id))?.status, state);
  }
  // The key outlives the move, so the address that the provider already has stays valid.
  assert.equal((await row()).callback_url, callback_url);
  await save(api_url);
});
