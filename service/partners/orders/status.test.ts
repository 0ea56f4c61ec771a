/*
 * Sends partner requests through the API to one running test world and checks that three accounts
 * of an order agree: the status told, the money moved in the wallet and the callback received. A
 * test places an order whose ending steers the provider, backdates it so that it may be asked
 * about, then lets a status request, a job or the office settle it. All tests share one world and
 * its database and run one after another, so settings, prices, keys and orders left by one are met
 * by the next. A test that changes a shared price or key therefore has to put it back.
 */
import assert from 'node:assert/strict';
import { createHmac } from 'node:crypto';
import test, { beforeEach } from 'node:test';
import { before_late_answers } from '../../../test/late.ts';
import { PARTNERS_PSA_ID, partner_api } from '../../../test/partner.ts';
import { free_port, start_world } from '../../../test/world.ts';
import { local_config } from '../../frame/config.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { apipartner, mainadmin } = world.accounts;
const { api, order, callback, callbacks, our_id } = partner_api(world);

// Limits are counted across requests. Without this, calls made by one test could use up what the
// next one is allowed.
beforeEach(() => execute('DELETE FROM api_throttle'));

// The providers say nothing by themselves here.
for (const provider of ['one', 'two']) await world.control('/settings', { provider, after: 3600 });
// Plans with a coupon price of zero stay as they are. The coupon amounts expected below come to 7
// apiece: 93 × 7 = 651.00 and 96 × 7 = 672.00.
await execute('UPDATE plans SET uti_coupon = uti_coupon - 97 WHERE uti_coupon > 0');

/**
 * The column in each order table that holds the order's date. partner_psa is not among them, so a
 * test that needs an old agent request must backdate that table itself.
 */
const DATES = { recharges: 'time', ekycpancard: 'date_time', couponreq: 'date_time' };
/**
 * Sets every row to the same age, counted from now, and does not add to the age it had: age(0)
 * makes all orders new again. The reservations in partner_orders keep their own dates.
 */
async function age(seconds: number) {
  for (const [table, column] of Object.entries(DATES))
    await execute(`UPDATE ${table} SET ${column} = NOW() - INTERVAL ? SECOND`, [seconds]);
}

/**
 * What the order has cost the partner in the end: debits count up, everything else counts down.
 * With no entries at all the sum is NULL, so '0.00' proves that a debit was made and given back,
 * and a second refund would show as a negative amount.
 */
const cost = async (orderid: string) =>
  fetch_value(
    "SELECT SUM(IF(type = 'debit', amount, -amount)) FROM paymentreq WHERE reference LIKE CONCAT('%', ?) AND user = 'AP1000001'",
    [await our_id(orderid)],
  );

/**
 * Action, service name, the job that settles it, the price of the good order, and the callback's
 * own fields in the exact order in which they must arrive.
 */
const SERVICES = [
  ['recharge', 'recharge', 'recharge', '290.03', 'txid status mobile amount opid rqid bal msg'],
  ['nsdl_new', 'nsdl', 'pan', '102.00', 'status opid msg txid number'],
  ['find_pan', 'findpan', 'pan', '40.00', 'status opid msg txid pan_no'],
  ['coupon_buy', 'coupon', 'tokens', '651.00', 'status opid msg txid qty'],
  ['psa_create', 'psa', 'tokens', '149.00', 'status opid msg txid vle_mob'],
] as const;

for (const [action, service, job, price, fields] of SERVICES)
  test(`${service}: met by status and its job at once, a pending order ends once and is reported once`, async () => {
    // The two orders differ in their ending: 93 must end in success and 94 in failure.
    const [good, bad] = [order(action, '93'), order(action, '94')];
    // An nsdl request already answers Success while its application is still open, so it is the
    // one exception here.
    for (const sent of [good, bad])
      assert.equal((await api(action, sent)).status, service === 'nsdl' ? 'Success' : 'Pending');
    await age(2000);
    // Everything that can settle an order runs at once. A repeated action finds its earlier
    // reservation and goes through partner_state just like a status request, so for each order the
    // job, the status and the repeat all compete to end it.
    await Promise.all([
      world.job(job),
      api('status', good),
      api('status', bad),
      api(action, good),
      api(action, bad),
    ]);

    const [won, lost] = [await callback(good.orderid), await callback(bad.orderid)];
    assert.equal(Object.keys(won).join(' '), `orderid service ${fields} sign`);
    assert.deepEqual([won.service, won.status, lost.status], [service, 'success', 'failed']);
    // The signature covers only the order id, status and opid, joined by "|" in this order and
    // keyed with the partner's secret. Changing any of that breaks the check in each partner's
    // program.
    for (const { orderid, status, opid, sign } of [won, lost])
      assert.equal(
        sign,
        createHmac('sha256', apipartner.secret!).update(`${orderid}|${status}|${opid}`).digest('hex'),
      );

    const [told, refunded] = [await api('status', good), await api('status', bad)];
    assert.deepEqual([told.status, refunded.status, refunded.code], ['Success', 'Failed', undefined]);
    // opid carries whatever the service yields: the operator's id, the PAN or the agent's id.
    // Status tells it under a different name for each service.
    if (service !== 'coupon') assert.equal(won.opid, told.opid ?? told.pan_no ?? told.vle_id);
    // The balance in the callback must already include the refund.
    if (service === 'recharge') assert.equal(lost.bal, (await api('balance')).balance);
    assert.deepEqual([await cost(good.orderid), await cost(bad.orderid)], [price, '0.00']);
    // One delivery, answered with 200. Had two of the competing requests both reported the end,
    // the list would hold two entries.
    for (const { orderid } of [good, bad]) {
      const heard = await world.look(`/partner-callbacks?about=${orderid}`);
      assert.deepEqual(
        heard.map(({ http }: { http: number }) => http),
        [200],
      );
    }
  });

test('a clear refusal is refunded at once; silence refunds only what the customer cannot have', async () => {
  // Action, ending, the status told, what stays debited, and whether a callback follows even
  // though the answer already said Failed.
  const cases = [
    ['recharge', '91', 'Failed', '0.00'],
    ['find_pan', '91', 'Failed', '0.00'],
    ['nsdl_new', '96', 'Failed', '0.00'],
    ['find_pan', '96', 'Pending', '40.00'],
    ['coupon_buy', '96', 'Pending', '672.00'],
    ['psa_create', '96', 'Pending', '149.00'],
    ['coupon_buy', '91', 'Failed', '0.00', 'reported'],
    ['psa_create', '91', 'Failed', '0.00', 'reported'],
  ] as const;
  const unreported: string[] = [];
  for (const [action, ending, word, left, reported] of cases) {
    const sent = order(action, ending);
    const { status, code, balance } = await api(action, sent);
    // The cost is read right after the answer, so a refund must be booked before Failed is told.
    // The code stays undefined because a failed order is not a refused request.
    assert.deepEqual(
      [status, code, await cost(sent.orderid)],
      [word, undefined, left],
      `${action} ${ending}`,
    );
    if (balance) assert.equal(balance, (await api('balance')).balance);
    if (reported) assert.equal((await callback(sent.orderid)).status, 'failed');
    else unreported.push(sent.orderid);
  }
  // Neither an end that the answer itself told nor an order that still waits may be called back.
  assert.deepEqual((await Promise.all(unreported.map(callbacks))).flat(), []);
  await execute("UPDATE couponreq SET web_url = 'gone.example'");
  // The newest comes first, so this relies on the order of the cases: the refused coupon order was
  // placed after the silent one, which is the fifth entry of unreported.
  const [newest, silent] = (await api('coupon_history', { from_date: 'yesterday' })).orders;
  assert.deepEqual([newest.status, silent.remark], ['failed', 'Being confirmed, the amount is on hold']);
  assert.equal(silent.orderid, unreported[4]);

  const [key, sent] = [
    await fetch_value<string>('SELECT api_key FROM api WHERE api_id = 56'),
    order('psa_create'),
  ];
  const set_key = (text = '') => execute('UPDATE api SET api_key = ? WHERE api_id = 56', [text]);
  await set_key('expired');
  await api('psa_create', sent);
  // The key goes back before the callback is awaited, as later tests buy from the same provider.
  // The partner hears a general message and nothing about the key.
  await set_key(key);
  assert.equal((await callback(sent.orderid)).msg, 'The service is not available right now.');
});

test('a partner’s agent of whom the provider never heard is given up, and one that UTI looks at is not', async () => {
  // UTI takes its time over the other one.
  const [lost, taken] = [order('psa_create', '96'), order('psa_create', '98')];
  for (const sent of [lost, taken]) assert.equal((await api('psa_create', sent)).status, 'Pending');
  // Three minutes old is enough for the job to ask about them. This moves every pending agent
  // request, including any left by an earlier test.
  await execute("UPDATE partner_psa SET created_at = NOW() - INTERVAL 3 MINUTE WHERE status = 'pending'");
  // Both orders get the same refusal when asked about, yet only the first may be refunded: a
  // refused status question alone does not prove that no agent will come of it.
  await world.next('panmitra/vle_status', 'refused', 50);
  await world.job('tokens');
  await world.next('panmitra/vle_status', '');
  assert.deepEqual([await cost(lost.orderid), await cost(taken.orderid)], ['0.00', '149.00']);
});

// A word that partner_word does not know, even an empty one, must not be told as an end, because
// the partner acts on what he is told.
test('a state that is none is still pending', async () => {
  const sent = order('recharge', '93');
  await api('recharge', sent);
  for (const [word, told] of [
    ['Processing', 'Pending'],
    ['', 'Pending'],
    ['Refund', 'Failed'],
    ['Approved', 'Success'],
    ['pending', 'Pending'],
  ] as const) {
    await execute('UPDATE recharges SET status = ? WHERE order_id = ?', [word, await our_id(sent.orderid)]);
    assert.equal((await api('status', sent)).status, told, word);
  }
});

test('a recharge is asked about once in a while, however often its partner asks', async () => {
  const sent = order('recharge', '94');
  await api('recharge', sent);
  // The first call is the sale itself, so only the later questions count.
  const asked = async () => (await world.calls(await our_id(sent.orderid))).length - 1;
  await age(200);
  await world.next('one/status', 'pending');
  // The first request asks the provider. The second comes within the 30 seconds that partner_state
  // allows for one question per order, and is answered from the row alone.
  for (const _ of [1, 2]) assert.equal((await api('status', sent)).status, 'Pending');
  assert.equal(await asked(), 1);

  const id = await fetch_value('SELECT id FROM recharges WHERE order_id = ?', [await our_id(sent.orderid)]);
  await world.call(
    'admin',
    'recharge_force',
    { id, status: 'failed', note: 'Asked', t_pin: mainadmin.t_pin },
    mainadmin,
  );
  assert.equal((await callback(sent.orderid)).msg, 'Recharge Failed (set by admin): Asked');
});

test('a status answers while its provider still thinks, and what that brings is called back', async () => {
  const sent = order('recharge', '93');
  await api('recharge', sent);
  await age(200);
  // The provider has ended it; its report is too early to be acted on.
  await world.control('/callback', { provider: 'one', order: await our_id(sent.orderid), status: 'success' });
  await world.next('one/status', 'late');
  // partner_state waits at most 4 seconds for the provider and then tells what the row says, which
  // is still Pending. The question goes on after the response, settles the order and causes the
  // callback.
  const { status } = await before_late_answers(() => api('status', sent));
  assert.equal(status, 'Pending');
  assert.equal((await callback(sent.orderid)).status, 'success');
});

test('an office that ends a waiting order tells the partner, who was told to wait', async () => {
  const sent = order('find_pan', '93');
  await api('find_pan', sent);
  const id = await fetch_value('SELECT id FROM findpan WHERE order_id = ?', [await our_id(sent.orderid)]);
  const refund = { type: 'find', id, t_pin: mainadmin.t_pin };
  assert.equal((await world.call('admin', 'service_refund', refund, mainadmin)).status, true);
  assert.equal((await callback(sent.orderid)).status, 'failed');

  const found = order('find_pan', '93');
  await api('find_pan', found);
  const by_hand = await fetch_value('SELECT id FROM findpan WHERE order_id = ?', [
    await our_id(found.orderid),
  ]);
  const decision = {
    service: 'find',
    id: by_hand,
    status: 'success',
    note: 'ABCPK1234F',
    t_pin: mainadmin.t_pin,
  };
  assert.equal((await world.call('admin', 'svc_force', decision, mainadmin)).status, true);
  // Without a PAN in its field nobody can say that it was found.
  const { status, msg } = await callback(found.orderid);
  assert.deepEqual([status, msg], ['success', 'Success (set by admin): ABCPK1234F']);
});

test('a recharge is disputed once, after three minutes, and only by whose it is', async () => {
  const sent = order('recharge');
  await api('recharge', sent);
  assert.equal((await api('dispute', sent)).code, 'NOT_ELIGIBLE');
  // 200 seconds is just past the three minutes that a dispute has to wait.
  await age(200);
  const raised = await api('dispute', sent);
  assert.deepEqual([raised.status, raised.code], ['Pending', undefined]);
  assert.equal((await api('status', sent)).dispute, 'Yes');
  assert.equal((await api('dispute', sent)).code, 'ALREADY_DISPUTED');
  // The id exists, but for a recharge: partner_find also compares the service and treats a
  // mismatch as not found.
  assert.equal((await api('nsdl_status', sent)).code, 'NOT_FOUND');

  const admin = (action: string, fields: object) => world.call('account', action, { ...fields }, mainadmin);
  await admin('ip_add', { ip: '127.0.0.1' });
  const key = (await admin('api_generate', { t_pin: mainadmin.t_pin })).results.api_key;
  // Reservations are looked up by account and order id together, so another account that names the
  // same id learns nothing about this order.
  for (const action of ['status', 'dispute'])
    assert.equal((await api(action, sent, { key })).code, 'NOT_FOUND');
});

test('the customer’s link needs no key, and leads on only while the application is open', async () => {
  await execute(
    "UPDATE loginusers SET nsdl_callback_url = 'https://partner.example/nsdl?shop=7' WHERE id = ?",
    [apipartner.id],
  );
  const sent = order('nsdl_new', '93');
  const { url } = await api('nsdl_new', sent);
  // Redirects are not followed, so that the 302 and its target can be looked at.
  const open = (link: string) =>
    fetch(link, { headers: { 'x-forwarded-proto': 'https' }, redirect: 'manual' });
  assert.match((await open(url)).headers.get('location') ?? '', /\/nsdl\/protean\//);
  // A token of the right form that is not this order's gives 404. One more digit spoils the form
  // itself and gives 400.
  assert.equal((await open(url.replace(/t=\w+$/, `t=${'0'.repeat(32)}`))).status, 404);
  assert.equal((await open(`${url}0`)).status, 400);

  await execute("UPDATE ekycpancard SET redirect_url = 'javascript:alert(1)'");
  assert.equal((await open(url)).status, 409);
  assert.equal((await api('nsdl_incomplete', sent)).url, url);
  assert.equal((await open(url)).status, 302);
  // 86,500 seconds is a day and 100 seconds. Both the order's date and page_at have to move, since
  // a fresh link sets page_at anew and would otherwise still count as young.
  const day_passes = async () => {
    await age(86_500);
    await execute('DELETE FROM api_throttle');
    await execute('UPDATE partner_orders SET page_at = page_at - INTERVAL 86500 SECOND');
  };
  await day_passes();
  assert.equal((await open(url)).status, 410);
  // The first answer again, which makes no page.
  await world.next('inspay/status', 'pending');
  assert.equal((await api('nsdl_new', sent)).url, undefined);
  assert.equal((await open(url)).status, 410);
  // Only this request renews the page. The address stays the same, so a link that the customer
  // already has works again.
  assert.equal((await api('nsdl_incomplete', sent)).url, url);
  assert.equal((await open(url)).status, 302);
  assert.equal((await api('status', sent)).url, url);

  await day_passes();
  assert.equal((await open(url)).status, 410);
  await age(0);
  assert.equal((await api('nsdl_status', sent)).status, 'Success');
  assert.deepEqual(
    [(await open(url)).status, (await api('nsdl_incomplete', sent)).code],
    [410, 'NOT_PENDING'],
  );
  // The query that the partner put into his own callback address comes back with the report.
  assert.equal((await callback(sent.orderid)).shop, '7');
});

test('a new agent can be bought for, his fee is the owner’s, and his Aadhaar number is kept nowhere', async () => {
  const sent = order('psa_create');
  const { vle_id } = await api('psa_create', sent);
  const { registration_code, orderid } = await api('psa_status', { vle_mob: sent.vle_mob });
  assert.match(`${orderid} ${registration_code}`, new RegExp(`^${sent.orderid} \\d{6}$`));
  // Both entries end in the same order id: the partner's debit and the owner's income from it.
  const moved = await fetch_all(
    "SELECT user, LEFT(reference, 3) AS under, amount FROM paymentreq WHERE reference LIKE CONCAT('%', ?) ORDER BY id",
    [await our_id(orderid)],
  );
  assert.deepEqual(moved.map(Object.values), [
    ['AP1000001', 'INS', '149.00'],
    ['ADMIN', 'TXN', '149.00'],
  ]);
  assert.doesNotMatch(
    JSON.stringify(await fetch_all('SELECT * FROM partner_psa')),
    new RegExp(`${sent.vle_uid}|${sent.vle_pan}`),
  );

  const { agents } = await api('psa_list');
  assert.deepEqual([agents[0].vle_id, agents.at(-1)], [PARTNERS_PSA_ID, { vle_id, name: 'Mira Kale' }]);
  assert.equal((await api('coupon_buy', { ...order('coupon_buy'), vle_id })).status, 'Success');
  assert.equal((await api('psa_password_reset', { vle_id })).message, 'The password is the VLE id again');
  assert.equal((await api('psa_password_reset', { vle_id: 'PANM-KAVRO9820010005' })).code, 'NOT_FOUND');
  // A new order id gets past the check for repeats, so the agent himself has to be recognised as
  // already requested.
  assert.equal((await api('psa_create', { ...sent, orderid: 'ONCE-MORE' })).code, 'DUPLICATE');

  await execute('UPDATE settings SET psanew_vle_id_charge = 0');
  for (const [ending, word] of [
    ['00', 'Success'],
    ['91', 'Failed'],
  ])
    assert.equal((await api('psa_create', order('psa_create', ending))).status, word);
  // Later tests expect a fee of 149.00 again.
  await execute('UPDATE settings SET psanew_vle_id_charge = 149');
});

test('the office sees a request that its provider never ends, and gives its fee back once', async () => {
  const office = (action: string, fields = {}) =>
    world.call('admin', action, { t_pin: mainadmin.t_pin, ...fields }, mainadmin);
  const sent = order('psa_create', '96');
  await api('psa_create', sent);
  const waiting = async () =>
    (await office('pending_services')).results.psa.find(
      ({ mobile_no }: { mobile_no: string }) => mobile_no === sent.vle_mob,
    );
  const { id, of_partner, username } = await waiting();
  assert.deepEqual([username, await cost(sent.orderid)], ['AP1000001', '149.00']);
  const counted = async () => (await office('dashboard')).results.waiting.psa;
  const before = await counted();
  const clears = await Promise.all([1, 2].map(() => office('psa_reset', { id, of_partner })));
  // Either call may win. Sorting puts undefined last, so the result is the same whichever one was
  // told CHANGED.
  assert.deepEqual(clears.map(({ code }) => code).sort(), ['CHANGED', undefined]);
  assert.deepEqual(
    [await waiting(), await counted(), await cost(sent.orderid)],
    [undefined, before - 1, '0.00'],
  );
  assert.equal((await callback(sent.orderid)).msg, 'Cleared by the office');
});

test('a request for an agent that never left gives the fee back', async () => {
  const nobody = `http://localhost:${await free_port()}/`;
  // The address has to be on the list of those that may be reached, so that the request fails
  // because nobody listens there. Unlike a silent provider, which leaves the order Pending with
  // 149.00 held, a connection that was never made allows an immediate refund.
  (local_config().reach_only as string[]).push(nobody);
  await execute('UPDATE api SET api_url = ? WHERE api_id = 56', [nobody]);
  const sent = order('psa_create');
  assert.deepEqual([(await api('psa_create', sent)).status, await cost(sent.orderid)], ['Failed', '0.00']);
});
