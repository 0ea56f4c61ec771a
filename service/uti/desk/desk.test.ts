/*
 * Runs the office's desk actions against one started test world and compares what each decision
 * does to wallets, order rows and answer codes. `STUCK` makes one waiting order for each service,
 * and the loop takes each through success, failed and success. The later tests pick up those same
 * orders with `newest` or from a list, so they need the loop to have run first and to have left
 * its orders successful.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { uti_helpers } from '../../../test/uti.ts';
import { start_world } from '../../../test/world.ts';

const world = await start_world();
const { execute, fetch_value } = world.sql;
const { retailer, staff } = world.accounts;
const { apply, buy, desk, gained, paying, row_of } = uti_helpers(world);

const NUMBERS = { txn_id: 'PAY1', ref_id: 'U-1' };
const PERSON = {
  first_name: 'Mira',
  last_name: 'Kale',
  dob: '1990-01-31',
  gender: 'Female',
  email: 'a@example.in',
};

/** A pending order of each kind. */
const STUCK = {
  uti: () => apply('96'),
  token: async () => {
    await world.next('panmitra/coupon_req', 'pending');
    return buy(2);
  },
  find: () =>
    paying('pan', 'find_pan', { name: 'Mira Kale', dob: '1990-01-31', uid: '500011112293' }, retailer),
  nsdl: () =>
    paying(
      'pan',
      'nsdl_apply',
      { ...PERSON, mobile: '9822001100', application_mode: 'EKYC', application_type: 'new_pan' },
      retailer,
    ),
};

const newest = async (service: string) => (await desk('svc_history', { service })).results[0];

for (const [service, order] of Object.entries(STUCK))
  test(`${service}: success, failed and success again leave every wallet right, each decided twice at once`, async () => {
    // What placing the order did to the wallets, as the net change for each user. The buyer has
    // paid by now, so the first success has just the shares left to hand out.
    const debit = await gained(order);
    const { id } = await newest(service);
    const decide = (status: string, fields = {}) =>
      gained(async () => {
        // Both requests start before either is awaited. The loser is refused either at once, when
        // it already reads the new status ("already failed"), or later, when `force_order` finds
        // the order changed ("has failed").
        const both = await Promise.all(
          [1, 2].map(() => desk('svc_force', { service, id, status, ...fields })),
        );
        assert.equal(both.filter((answer) => answer.status).length, 1);
        // Who came second reads how the order ended.
        const { message } = both.find((answer) => !answer.status)!;
        assert.match(
          message,
          status === 'failed' ? /already failed|has failed/ : /already success|is successful/,
        );
      });
    // A pending uti order cannot succeed without its payment and application numbers; the other
    // kinds are decided without them.
    const shares = await decide('success', service === 'uti' ? NUMBERS : {});
    assert.ok(Object.keys(shares).length >= 3);
    // A user in both maps would keep just the share, since a spread replaces and does not add. The
    // sum works because the buyer's debit and the shares concern different users.
    const sale = { ...debit, ...shares };
    const undone = Object.fromEntries(Object.entries(sale).map(([user, net]) => [user, -net]));
    assert.deepEqual(await decide('failed'), undone);
    // The failure gave the price back as well, so this second success must charge the buyer again
    // and pay the shares: the whole sale, not `shares` alone.
    assert.deepEqual(await decide('success'), sale);
    assert.equal((await desk('svc_history', { service, username: 'RT1000001' })).sum.success_n, 1);
  });

test('a stale list reverses nothing, and a short wallet changes nothing', async () => {
  const { id, order_id } = await newest('uti');
  const force = async (fields: object) => (await desk('svc_force', { service: 'uti', id, ...fields })).code;
  assert.equal((await row_of('pancard', order_id)).application_no, 'U-1');
  // The order is successful since the loop. Both requests act on a list that still showed it as
  // pending, and must leave the money alone.
  assert.equal((await desk('service_refund', { type: 'uti', id })).code, 'CHANGED');
  assert.equal(await force({ status: 'failed', seen: 'Pending' }), 'CHANGED');
  // An objection is neither success, pending nor failed, so the order moves to `other_n`, which is
  // the 1 added below.
  await desk('uti_objection', { id, on: '1' });
  const { sum } = await desk('svc_history', { service: 'uti' });
  // Every order stands in one of the sums.
  assert.deepEqual([sum.other_n, sum.success_n + sum.pending_n + sum.failed_n + 1], [1, sum.orders]);
  assert.equal(await force({ status: 'success' }), 'BAD_STATE');
  // From an objection the way to failed stays open, while success has to go through clearing it.
  // No code means that the decision was carried out.
  assert.equal(await force({ status: 'failed' }), undefined);
  assert.equal(await force({ status: 'success', ...NUMBERS }), 'CHANGED');
  // Holds back the whole balance, so nothing is left to charge the order again with. The refused
  // charge must also leave the status as it was.
  await execute("UPDATE loginusers SET backup_balance = balance WHERE username = 'RT1000001'");
  assert.equal(await force({ status: 'success' }), 'LOW_BALANCE');
  assert.equal((await row_of('pancard', order_id)).status, 'Failed');
  await execute('UPDATE loginusers SET backup_balance = 0');
});

test('a member reads the office’s reason without the names of the companies behind us', async () => {
  for (const [service, module, action] of [
    ['nsdl', 'pan', 'nsdl_history'],
    ['find', 'pan', 'find_pan_history'],
    ['token', 'tokens', 'history'],
  ] as const) {
    // These orders are successful after the loop, so the note arrives with a reversal.
    const { id } = await newest(service);
    await desk('svc_force', { service, id, status: 'failed', note: 'RechPay is down' });
    const [{ remark }] = (await world.call(module, action, {}, retailer)).results;
    assert.equal(remark, 'Failed (set by admin): the service is down', service);
  }
});

test('staff see and check, without whole identity numbers, and decide nothing', async () => {
  const { id } = (await apply('93')).results;
  assert.equal((await desk('svc_force', { service: 'uti', id, status: 'success' })).code, 'BAD_INPUT');
  const listed = async () => (await desk('pending_services', {}, staff)).results.uti[0];
  // `by_hand` is 0 while the order has a `txn_id`, and turns 1 once that is blank.
  assert.deepEqual([(await listed()).id, (await listed()).by_hand], [id, 0]);
  // Without the provider's number no job can ask about it.
  const number = await fetch_value('SELECT txn_id FROM pancard WHERE id = ?', [id]);
  await execute("UPDATE pancard SET txn_id = '' WHERE id = ?", [id]);
  assert.equal((await listed()).by_hand, 1);
  // Puts the number back, because the check at the end asks the provider by it.
  await execute('UPDATE pancard SET txn_id = ? WHERE id = ?', [number!, id]);
  const searches = await desk('svc_history', { service: 'find' }, staff);
  assert.equal(searches.results[0].number, 'XXXXXXXX2293');
  // One set of fields serves all these actions, since staff must be refused whatever the fields
  // say.
  for (const action of [
    'svc_force',
    'service_refund',
    'coupon_resolve',
    'psa_reset',
    'uti_wallet_refund',
    'uti_detail',
  ])
    assert.equal(
      (await desk(action, { service: 'uti', type: 'uti', id, status: 'failed' }, staff)).code,
      'FORBIDDEN',
    );
  assert.equal((await desk('svc_check', { service: 'uti', id }, staff)).message, 'Success.');
});
