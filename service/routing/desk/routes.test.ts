/*
 * Exercises the office's administration of providers, operators and plans through the actions of a
 * running test world, then checks both the answers and the rows left in its database. The tests
 * share that world and its tables, so what one leaves behind is there for the next: the plan name
 * Metro_Mobile, first added with the operator Metro, is used again by the last test. Changes go in
 * through admin calls where the action itself is under test, and through direct SQL where a state
 * has to be forced. The last test also drops unique keys and does not restore them, so a test
 * placed after it would run without them.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { DeskOperator, DeskProvider } from '../../../contract/routing-desk.ts';
import { start_world } from '../../../test/world.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { mainadmin, retailer } = world.accounts;

const admin = (action: string, fields: Record<string, unknown> = {}) =>
  world.call('admin', action, fields, mainadmin);

const operators = async (): Promise<DeskOperator[]> => (await admin('operators_full')).results;

/**
 * The amount is fixed at 500 because the ledger figures expected of a sale are worked out from it.
 */
const sell = (operator: string, number: string) =>
  world.call('recharge', 'submit', { number, operator, amount: 500, t_pin: retailer.t_pin }, retailer);

test('200 operators go to another provider in one action, which names those that it has no code for', async () => {
  // Ids 100 to 299, so the boards are named Board 100 to Board 299. A template literal joins an
  // array with commas, which turns the mapped rows into one VALUES list.
  const numbers = Array.from({ length: 200 }, (_, at) => at + 100);
  await execute(
    `INSERT INTO operator_code (operator_id, operator_name, operator_type) VALUES ${numbers.map((id) => `('${id}', 'Board ${id}', 'ELECTRICITY')`)}`,
  );
  const { api_id } = (await admin('api_add', { api_name: 'Third', api_type: 'billpay' })).results;
  const codes: Array<Record<'api_operator_id' | 'operator_name', string>> = (
    await admin('api_operators', { id: api_id })
  ).results;
  // Two ways of having no code: Board 250 keeps its row with a code of one space, while the row of
  // Board 107 is deleted below. The bulk action has to tell them apart as "no code" and "not
  // listed", and the other 200 - 2 = 198 must move regardless.
  const without = ['Board 107', 'Board 250'];
  const map = codes.map((row) => [row.api_operator_id, without.includes(row.operator_name) ? ' ' : 'EL']);
  await admin('api_operator_save', { id: api_id, map: Object.fromEntries(map) });
  await execute("DELETE FROM api_operator WHERE api_id = ? AND operator_name = 'Board 107'", [api_id]);

  const ids = (await operators())
    .filter(({ operator_name }) => /^Board/.test(operator_name))
    .map(({ id }) => id);
  const bulk = await admin('operators_bulk', { ids, op: 'main_api', value: String(api_id) });
  assert.deepEqual(bulk.results, { done: 198, skipped: ['Board 107 (not listed)', 'Board 250 (no code)'] });
  // Reads the operators back instead of relying on the reported count; the Set shows that all the
  // moved ones carry the one name Third.
  const moved = (await operators()).filter((operator) => operator.api_id === api_id);
  assert.deepEqual([moved.length, new Set(moved.map(({ api_name }) => api_name))], [198, new Set(['Third'])]);

  // A provider cannot be deleted while operators still point to it. Once their api_id is cleared
  // the same call succeeds, and it takes the provider's rows in api_operator with it.
  assert.equal((await admin('api_delete', { id: api_id })).code, 'NOT_ALLOWED');
  await execute('UPDATE operator_code SET api_id = NULL WHERE api_id = ?', [api_id]);
  assert.equal((await admin('api_delete', { id: api_id })).status, true);
  assert.equal(await fetch_value('SELECT COUNT(*) FROM api_operator WHERE api_id = ?', [api_id]), 0);
});

test('no name from a request becomes part of a statement', async () => {
  // Whole rows of the four tables, read before and after the attempts, so that a write made ahead
  // of a refusal would show as well.
  const everything = () =>
    Promise.all(
      ['apis', 'operator_code', 'plans', 'loginusers'].map((table) => fetch_all(`SELECT * FROM ${table}`)),
    );
  const before = await everything();
  // Some are SQL fragments, such as the one that closes a backtick to slip in a second assignment.
  // Others are plain words that a quoting check alone would let through: api_id is a real column,
  // and constructor is found on every ordinary object by inheritance, so looking a name up in a
  // plain object would seem to succeed.
  const names = ['status = 1 --', 'api_id', 'constructor', 'name', 'id', 'Airtel` = 9, `Jio', 'user_id'];
  for (const name of names) {
    // The last entry ignores the name under test and carries its fragment in the list of ids
    // instead.
    const tries: Array<[string, Record<string, unknown>]> = [
      ['api_save', { id: 1, values: { [name]: '1' } }],
      ['api_toggle', { id: 1, field: name }],
      ['plan_save', { name: 'Retailer', values: { [name]: '1' } }],
      ['operators_bulk', { ids: [1], op: name, value: '1' }],
      ['operators_bulk', { ids: [`1) OR (1`], op: 'active', value: '0' }],
    ];
    // A successful answer has no code; it becomes "done", which the pattern does not match, so an
    // accepted name fails the test with the action and the name in the message.
    for (const [action, fields] of tries)
      assert.match((await admin(action, fields)).code ?? 'done', /BAD_INPUT|NOT_FOUND/, `${action} ${name}`);
  }
  // The name for an operator's plan rate is held to the same rule: a backtick, a space and the
  // well-formed but reserved user_id are all refused.
  for (const plan_operator_name of ['x` INT, ADD COLUMN `y', 'x y', 'user_id'])
    assert.equal(
      (await admin('operator_add', { operator_name: 'X', operator_type: 'DTH', plan_operator_name })).code,
      'BAD_INPUT',
    );
  assert.deepEqual(await everything(), before);
});

test('a provider’s keys go in and never come out', async () => {
  const save = (values: object) => admin('api_save', { id: 2, values });
  await save({ api_key: 'topsecret', api_username: 'shop' });
  // An empty key means "leave it as it is", since the form never shows the stored one: api_key
  // must still be topsecret in the table afterwards. The empty api_password stays unset, and
  // remark_value, which is no secret, is saved and read back as usual.
  await save({ api_key: '', api_password: '', remark_value: 'text' });
  const form = await admin('api_get', { id: 2 });
  assert.deepEqual(form.results.secret_set, { api_key: true, api_password: false });
  assert.deepEqual([form.results.api.api_key, form.results.api.remark_value], ['', 'text']);
  // The form, the list and the audit log are turned into text together, so the key would be found
  // at whatever depth it appeared.
  const told = [form, await admin('apis'), await admin('audit_log')];
  assert.equal(JSON.stringify(told).includes('topsecret'), false);
  assert.equal(await fetch_value('SELECT api_key FROM apis WHERE api_id = 2'), 'topsecret');
  await save({ api_key: 'demo' });
  // These rows are known by their names: none loses it, and no other row takes it.
  for (const api_name of ['ManualApi', 'MobiKwik', 'Hubble']) {
    const id = await fetch_value('SELECT api_id FROM apis WHERE api_name = ?', [api_name]);
    assert.equal(
      (await admin('api_save', { id, values: { api_name: 'Other' } })).code,
      'BAD_INPUT',
      api_name,
    );
    assert.equal((await save({ api_name })).code, 'BAD_INPUT', api_name);
  }
  const list: DeskProvider[] = (await admin('apis')).results;
  // The expected ids are 1 and 2, followed by the providers flagged mk or tez in the order of the
  // list. The comparison is sensitive to order, and each address has to end in the id of its own
  // provider.
  assert.deepEqual(
    list
      .filter(
        ({ callback_verified, callback_url }) => callback_verified && callback_url.includes('callback.php'),
      )
      .map(({ callback_url }) => callback_url),
    [1, 2, ...list.filter(({ mk, tez }) => mk || tez).map(({ api_id }) => api_id)].map(
      (id) => `${world.url}/portal_api/callback.php/${id}`,
    ),
  );
});

test('a new operator earns what its plans say', async () => {
  const add = (operator_name: string, plan_operator_name: string) =>
    admin('operator_add', { operator_name, operator_type: 'MOBILE', plan_operator_name });
  // Metro does not exist yet, so it is the plan name insurance that is taken. Two lines further on
  // the whole pair is repeated and refused.
  assert.equal((await add('Metro', 'insurance')).code, 'DUPLICATE');
  assert.equal((await add('Metro', 'Metro_Mobile')).status, true);
  assert.equal((await add('Metro', 'Metro_Mobile')).code, 'DUPLICATE');
  // Without a plan name one is made from the operator's name, with the space replaced: "Naya Tel"
  // becomes Naya_Tel, which the plan then accepts as a rate.
  const unnamed = { operator_name: 'Naya Tel', operator_type: 'MOBILE' };
  assert.equal((await admin('operator_add', unnamed)).status, true);
  assert.equal((await admin('plan_save', { name: 'Retailer', values: { Naya_Tel: '2' } })).status, true);
  const metro = (await operators()).find(({ operator_name }) => operator_name === 'Metro')!;

  const switched = (api_id: number) => admin('operator_switch', { id: metro.id, api_id });
  // Provider 1 cannot take over Metro until it has a code for it. The UPDATE relies on
  // api_operator already having a row for Metro; it only fills in the code.
  assert.match((await switched(1)).message, /no code for Metro/);
  await execute("UPDATE api_operator SET operator_id = 'MT' WHERE operator_name = 'Metro'");
  await switched(1);
  await admin('operator_amount_type', { id: metro.id, amount_type: 'commission_percent' });
  await admin('plan_save', { name: 'Retailer', values: { Metro_Mobile: '2' } });
  await admin('plan_save', { name: 'Distributor', values: { Metro_Mobile: '2.5' } });
  assert.equal((await admin('plan_get', { name: 'Distributor' })).results.Metro_Mobile, '2.5');
  // The unit follows the operator's amount type, not the rate: commission_percent gives
  // Metro_Mobile a percent sign, and charge_flat at the end of this test turns it into rupees with
  // the rate untouched.
  const { Metro_Mobile, Jio_Small, panfind } = (await admin('plan_units')).results;
  assert.deepEqual([Metro_Mobile, Jio_Small, panfind], ['%', '%', '₹']);

  const { order_id } = (await sell(metro.operator_id, '9830020000')).results;
  // In order of id, the seller's debit comes first: 500 less 2 % (10) is 490.00. The next row is
  // the difference between the two plans, 2.5 % - 2 % = 0.5 % of 500, which is 2.50.
  const moved = await fetch_all('SELECT user, amount FROM paymentreq WHERE reference = ? ORDER BY id', [
    `TXN${order_id}`,
  ]);
  assert.deepEqual(
    moved.map(({ amount }) => amount),
    ['490.00', '2.50'],
  );

  await admin('operator_amount_type', { id: metro.id, amount_type: 'charge_flat' });
  assert.equal((await admin('plan_units')).results.Metro_Mobile, '₹');
});

test('plans are copied, their rates are numbers, and one that is used stays', async () => {
  // The spaces around the name are dropped, as the later reading of "Gold" shows, and "gold"
  // counts as the same name.
  assert.equal((await admin('plan_add', { name: ' Gold ', copy_from: 'Retailer' })).status, true);
  assert.equal((await admin('plan_add', { name: 'gold' })).code, 'DUPLICATE');
  const [gold, model] = await Promise.all(
    ['Gold', 'Retailer'].map(async (name) => (await admin('plan_get', { name })).results),
  );
  // Id and name must differ between a plan and its copy, so both are levelled here and everything
  // else has to be equal.
  assert.deepEqual({ ...gold, id: 0, name: '' }, { ...model, id: 0, name: '' });
  // Number() would turn "1e3" into 1000 and the empty string into 0, so a rate needs a stricter
  // check than conversion. A sign, a seventh digit and trailing text are refused too.
  for (const rate of ['', 'x', '-1', '1e3', '1234567', '1; DROP'])
    assert.equal((await admin('plan_save', { name: 'Gold', values: { Jio: rate } })).code, 'BAD_INPUT', rate);

  // One account on the plan is enough to block its deletion, and the message starts with how many
  // there are. Moving the account back to Retailer frees Gold.
  await execute("UPDATE loginusers SET plan_name = 'Gold' WHERE id = ?", [retailer.id]);
  assert.match((await admin('plan_delete', { id: gold.id })).message, /^1 account/);
  await execute("UPDATE loginusers SET plan_name = 'Retailer' WHERE id = ?", [retailer.id]);
  assert.equal((await admin('plan_delete', { id: gold.id })).status, true);
  assert.equal((await admin('plan_delete', { id: model.id })).code, 'NOT_ALLOWED');
});

test('of several who add the same plan or operator at once only one does, also where an older portal wants no key for that', async () => {
  // Without these keys the database no longer rejects a second row of the same name, so the
  // refusals below have to come from the service itself.
  await execute('ALTER TABLE plans DROP KEY uq_pl_name');
  await execute('ALTER TABLE operator_code DROP KEY uq_oc_name, DROP KEY uq_oc_operator');
  const operator = { operator_name: 'Twice', operator_type: 'MOBILE', plan_operator_name: 'Metro_Mobile' };
  for (const add of [() => admin('plan_add', { name: 'Twice' }), () => admin('operator_add', operator)]) {
    const answers = await Promise.all([add(), add(), add()]);
    // The one success has no code, and sorting puts undefined last, so it does not matter which of
    // the three calls won.
    assert.deepEqual(answers.map(({ code }) => code).toSorted(), ['DUPLICATE', 'DUPLICATE', undefined]);
  }
});
