/*
 * Checks that one order id leads to one order and one debit, through repeats, simultaneous
 * requests, refusals, lost answers and requests that died. Most tests go over HTTP; one calls
 * place_order directly, to make it fail at a chosen moment. The results are read in three places:
 * the answer, the debits in the database and the simulated provider's record of calls. The tests
 * share one partner, and the last one uses an order left by an earlier one.
 */
import assert from 'node:assert/strict';
import test, { beforeEach } from 'node:test';
import { paise } from '../../../contract/money.ts';
import { before_late_answers } from '../../../test/late.ts';
import { partner_api } from '../../../test/partner.ts';
import { start_world, until } from '../../../test/world.ts';
import { account_by_id } from '../../frame/account.ts';
import { bad_input } from '../../frame/errors.ts';
import { as_request } from '../../frame/request.ts';
import { services_store } from '../../frame/switches.ts';
import { buy_coupons } from '../../uti/tokens/purchase.ts';
import { TOKENS } from '../services/tokens.ts';
import { place_order } from './place.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { apipartner } = world.accounts;
const { api, order, our_id } = partner_api(world);

// Without this the orders of one test would use up the limits of the next.
beforeEach(() => execute('DELETE FROM api_throttle'));

const set = (columns: string) => execute(`UPDATE loginusers SET ${columns} WHERE id = ?`, [apipartner.id]);
/**
 * Translates his id into ours, by which the payment is booked. It returns a list and not a sum, so
 * a double charge shows as a second entry.
 */
const debits = async (orderid: string) =>
  (
    await fetch_all("SELECT amount FROM paymentreq WHERE reference LIKE CONCAT('%', ?) AND type = 'debit'", [
      await our_id(orderid),
    ])
  ).map(({ amount }) => amount);

/** Each ordering action with its price, the provider's call, and a field that makes it another request. */
const ACTIONS = [
  ['recharge', '290.03', /^one /, { amount: 199 }],
  ['nsdl_new', '102.00', /new_pan/, { gender: 'M' }],
  ['nsdl_correction', '102.00', /correction.*ESIGN/, { mode: 'EKYC' }],
  ['find_pan', '40.00', /panfind/, { dob: '1990-01-30' }],
  ['coupon_buy', '208.00', /coupon_req/, { qty: 3 }],
  ['psa_create', '149.00', /add_vle/, { vle_pan: 'ABCPK9999Z' }],
] as const;

/**
 * The same record also holds the calls made to the partner himself, which are left out here.
 */
const provider_calls = async (call: RegExp) =>
  (await world.calls('')).filter(
    ({ provider, url }) => provider !== 'partner' && call.test(`${provider} ${url}`),
  ).length;

for (const [action, price, call, changed] of ACTIONS)
  test(`${action}: one id is one order, however often and whenever it comes`, async () => {
    const fields = order(action);
    // Holding back the whole balance leaves nothing to spend. The refused id must stay free,
    // because the same fields are sent again below and have to succeed.
    await set('backup_balance = balance');
    assert.equal((await api(action, fields)).code, 'LOW_BALANCE');
    await set('backup_balance = 0');

    // Empties the provider's record, so that the count below starts from nothing.
    await world.control('/forget');
    // Of five equal requests at once just one may be the first. The others may say Pending or
    // Success, but neither Failed nor a code, which the partner would read as not charged.
    const answers = await Promise.all([1, 2, 3, 4, 5].map(() => api(action, fields)));
    assert.deepEqual(
      answers.filter(({ duplicate }) => !duplicate).map(({ status }) => status),
      ['Success'],
    );
    assert.ok(answers.every(({ code, status }) => !code && status !== 'Failed'));
    assert.equal(await provider_calls(call), 1);
    // The same id with one other field is a different request, so it is refused and not answered
    // with the earlier result.
    assert.equal((await api(action, { ...fields, ...changed })).code, 'DUPLICATE_ORDER_ID');

    // Nothing that has happened since may read as "nothing was charged".
    const switches = (on: boolean) =>
      as_request(() => services_store({ mobile: on, nsdl: on, findpan: on, tokens: on }));
    // With the service off, no money and no KYC, a new order would be refused. A repeat has to be
    // answered before those checks are reached.
    await switches(false);
    await set("backup_balance = balance, kyc_status = ''");
    // Here the id comes as order_id beside an empty orderid, and must still be taken for the same
    // request.
    const again = await api(action, { ...fields, orderid: '', order_id: fields.orderid });
    // Everything is put back before the assertions, so a failure here does not spoil the following
    // tests.
    await set("backup_balance = 0, kyc_status = 'Completed'");
    await switches(true);
    assert.deepEqual([again.duplicate, again.code, again.orderid], [true, undefined, fields.orderid]);
    assert.deepEqual(await debits(fields.orderid), [price]);
  });

test('a refusal charges nothing and leaves the id free', async () => {
  // Two orders that really were placed. Their id, mobile number and uid serve below as values
  // already in use.
  const taken = { nsdl: order('nsdl_new'), search: order('find_pan') };
  await api('nsdl_new', taken.nsdl);
  await api('find_pan', taken.search);
  // Each case spoils one field of an otherwise good order. The second shows that ids are shared
  // between services: an id used for nsdl_new is refused for a recharge.
  const cases = [
    ['recharge', { orderid: 'short' }, 'BAD_ORDERID'],
    ['recharge', { orderid: taken.nsdl.orderid }, 'DUPLICATE_ORDER_ID'],
    ['recharge', { amount: 'abc' }, 'BAD_INPUT'],
    ['recharge', { opt: '999' }, 'BAD_OPERATOR'],
    ['nsdl_new', { mode: 'PHOTO' }, 'BAD_INPUT'],
    ['nsdl_new', { redirectionurl: 'javascript:alert(1)' }, 'BAD_INPUT'],
    ['nsdl_new', { mobile: taken.nsdl.mobile }, 'PENDING_EXISTS'],
    ['find_pan', { dob: '1990-02-31' }, 'BAD_INPUT'],
    ['find_pan', { dob: '2999-01-01' }, 'BAD_INPUT'],
    ['find_pan', { uid: taken.search.uid }, 'DUPLICATE'],
    ['coupon_buy', { qty: 2.5 }, 'BAD_INPUT'],
    ['coupon_buy', { qty: 5001 }, 'BAD_INPUT'],
    ['coupon_buy', { vle_id: 'PANM-KAVRO9820010005' }, 'NOT_FOUND'],
    ['psa_create', { vle_uid: '222222222222' }, 'BAD_INPUT'],
    ['psa_create', { vle_mob: '9820010005' }, 'DUPLICATE'],
  ] as const;
  // The balance shows a charge, and the number of rows shows an id that was kept. Both must be the
  // same after all the refusals.
  const traces = async () => [
    (await api('balance')).balance,
    await fetch_value('SELECT COUNT(*) FROM partner_orders'),
  ];
  const before = await traces();
  for (const [action, wrong, code] of cases)
    assert.equal((await api(action, { ...order(action), ...wrong })).code, code, JSON.stringify(wrong));
  // A provider that is not set up must refuse before anything is written, just like a bad field.
  await execute("UPDATE api SET api_key = '' WHERE api_id IN (10, 56)");
  for (const action of ['nsdl_new', 'coupon_buy', 'psa_create'])
    assert.equal((await api(action, order(action))).code, 'CONFIG');
  await execute("UPDATE api SET api_key = 'demo' WHERE api_id IN (10, 56)");
  assert.deepEqual(await traces(), before);
  // A shop that never was an agent can become one through its partner.
  assert.equal(
    (await api('psa_create', { ...order('psa_create'), vle_mob: '9820010009' })).status,
    'Success',
  );
});

test('only orders without a mistake use up the limit of the hour', async () => {
  // Twenty-one mistakes are one more than the limit, so if they counted, the first good order
  // below would already be refused.
  for (let mistyped = 0; mistyped < 21; mistyped++)
    assert.equal((await api('psa_create', { ...order('psa_create'), vle_uid: '1' })).code, 'BAD_INPUT');
  for (let sent = 1; sent <= 21; sent++)
    assert.equal((await api('psa_create', order('psa_create'))).code, sent > 20 ? 'RATE_LIMIT' : undefined);
});

test('a failure after the order was written keeps the id, and is no refusal', async () => {
  const partner = (await account_by_id(apipartner.id))!;
  // Supplies the request fields that place_order reads, since no HTTP request is involved here.
  const send = () =>
    as_request(
      () =>
        place_order(partner, TOKENS, {
          defined_by: [],
          check() {},
          async sell({ order_id }) {
            await buy_coupons(
              partner,
              { vle_id: 'X', vle_name: 'X', qty: 2, rate: paise(104) },
              { order_id },
            );
            // A bad_input normally means a refusal that frees the id. Thrown after the coupons
            // were bought, it must leave the order standing and answer Pending.
            throw bad_input('The answer of the commit was lost');
          },
        }),
      { fields: { orderid: 'LOST-COMMIT' } },
    );
  // Sent one after the other: the second finds the order that the first wrote and reports it
  // without selling again.
  const [first, second] = [await send(), await send()];
  assert.deepEqual([first.status, second.status, second.duplicate], ['Pending', 'Success', true]);
  // Two coupons at 104 make 208.00, debited once although the order was sent twice.
  assert.deepEqual(await debits('LOST-COMMIT'), ['208.00']);
});

test('nobody asks the provider about an order that is still on its way there', async () => {
  for (const [action, sent, asked] of [
    ['nsdl_new', 'new_pan', 'recharge/status'],
    ['psa_create', 'add_vle', 'vle_status'],
  ] as const) {
    const fields = order(action, '97');
    await world.control('/forget');
    const { first } = await before_late_answers(async () => {
      // Not awaited, so that the first request is still open while the others ask about it.
      const first = api(action, fields);
      // Waits until the provider has received the order, because only then is its answer really
      // outstanding.
      await until(async () => (await world.calls(sent))[0]);
      // Four ways to touch the order at once: a repeat, a status question, the regular job and a
      // call of inspay.php. None of them may lead to a status call at the provider.
      const [replay, status] = await Promise.all([
        api(action, fields),
        api('status', fields),
        world.job('tokens'),
        fetch(`${world.url}/portal_api/inspay.php?orderid=${fields.orderid}`),
      ]);
      assert.deepEqual([replay.status, status.status, await world.calls(asked)], ['Pending', 'Pending', []]);
      // Nobody will call him back about a first answer.
      assert.match(replay.message, /Ask for its status/);
      // Wrapped in an object because an async function that returns a bare promise waits for it,
      // and then the slow answer would be over before this block ends.
      return { first };
    });
    assert.equal((await first).status, 'Success');
    // Moves the orders three minutes back, so that the repeat is no longer near the time of the
    // first request and gives the real outcome.
    await execute('UPDATE partner_orders SET created_at = NOW() - INTERVAL 3 MINUTE');
    assert.match((await api(action, fields)).message, /^Application pending|^Onboarding success/);
  }
});

test('the job frees an id whose request died, also behind many that have orders', async () => {
  const [{ orderid }, ours] = [order('recharge'), await our_id('LOST-COMMIT')];
  // Writes 301 rows from a sequence table of MariaDB. Row 0 holds an id whose order "NONE" does
  // not exist, and the other 300 point to an order that does.
  await execute(
    `INSERT INTO partner_orders (user_id, service, partner_order, order_id, fingerprint, token, created_at)
     SELECT ?, 'coupon', IF(seq = 0, ?, CONCAT('SOLD-', seq)), IF(seq = 0, 'NONE', ?), '', '', NOW() FROM seq_0_to_300`,
    [apipartner.id, orderid, ours],
  );
  // The rows are fresh, and the job must leave them alone, since a request might still be at work
  // on the id.
  await world.job('tokens');
  assert.equal(
    (await api('status', { orderid })).message,
    'The order is being created. Ask again in a moment.',
  );
  // Makes all rows about two hours old but keeps them in the order of their ids, so that age alone
  // does not tell the unused one from the rest.
  await execute('UPDATE partner_orders SET created_at = NOW() - INTERVAL 2 HOUR + INTERVAL id SECOND');
  // Gives the unused row the fingerprint of the request sent next, which would otherwise be
  // refused as a different order under the same id.
  await execute('UPDATE partner_orders SET fingerprint = SHA1(?) WHERE partner_order = ?', [
    'coupon|X|2',
    orderid,
  ]);
  // Even after two hours a repeat does not sell on its own; it stays Pending until the job has
  // freed the id.
  const repeat = await api('coupon_buy', { orderid, vle_id: 'X', qty: 2 });
  assert.deepEqual([repeat.status, repeat.duplicate], ['Pending', true]);
  // One freed id out of more than 300 old rows shows that those with an order are kept.
  assert.deepEqual((await world.job('tokens')).results.partner_psa, ['freed 1 unused order ids']);
  assert.equal((await api('status', { orderid })).code, 'NOT_FOUND');
});
