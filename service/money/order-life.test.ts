/*
 * Takes an invented kind of order through purchase, forced changes, early shares and spoiled
 * books, and compares its status with the rows of the ledger. `buy` makes the orders, `ledger`
 * lists an order's money in short lines, and `broken` asks the books about the kind as a whole.
 * All tests share one table and the same wallets, so a test that spoils an order removes it again.
 * The last test leaves orders aside and checks how margins are worked out from the plans' prices.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { paise, rupees, short_rupees } from '../../contract/money.ts';
import { start_world } from '../../test/world.ts';
import { now } from '../frame/clock.ts';
import { as_request } from '../frame/request.ts';
import { offences, order_rules } from './books.ts';
import { wallet_move } from './ledger.ts';
import { margin_shares } from './margins.ts';
import { new_order_id } from './order-id.ts';
import {
  type FinalState,
  type OrderKind,
  type OrderState,
  type PaidOrder,
  paid_order,
} from './order-kind.ts';
import { change_order, fail_order, force_order, state_now, succeed_order } from './order-life.ts';
import { pay_for_order } from './pay-order.ts';
import { distribute_commission } from './shares.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one } = world.sql;
const { retailer, distributor, supdistributor, wluser, mainadmin } = world.accounts;
/**
 * From the seller upwards; the margin test matches its prices to these accounts by position.
 */
const chain = [retailer, distributor, supdistributor, wluser, mainadmin];

// The unique key on `order_id` is what makes a purchase under a taken id fail.
await execute(
  `CREATE TABLE trials (id INT AUTO_INCREMENT PRIMARY KEY, order_id VARCHAR(40) UNIQUE, user VARCHAR(100),
     cost DECIMAL(12,2), status VARCHAR(20), remark VARCHAR(100))`,
);

/** Unlike recharges in everything that a kind can say. */
const TRIALS: OrderKind = {
  table: 'trials',
  owner: 'user',
  price: 'cost',
  words: { pending: ['Sending', 'Waiting'], success: ['Done', 'Objection'], failed: ['Rejected'] },
  mode: 'COUPON',
  refund_mode: 'UTITOKEN',
  prefix: { debit: '', shares: '' },
  early_shares: true,
};

/**
 * Passes `new_order_id` itself and not its result, so that another id can be drawn. `more` is
 * spread last and replaces any of the defaults.
 */
const buy = (more: Partial<Parameters<typeof pay_for_order>[2]> = {}) =>
  as_request(() =>
    pay_for_order(TRIALS, retailer, {
      order_id: new_order_id,
      price: paise(10),
      remark: 'Trial',
      row: () => ({ remark: now() }),
      ...more,
    }),
  );

const shares = [{ to: distributor, through: retailer.username, amount: paise(2), remark: 'Share' }];

const force = (order: PaidOrder, from: OrderState, to: FinalState) =>
  as_request(() => force_order(order, { from, to, shares, refund: 'Refund', charge: 'Again' }));

/**
 * This kind writes its debit and shares under the bare id, and refunds and later charges under
 * "TXN" and the id, so both are looked up. The id becomes "#" to make the lines comparable, and
 * they stand in the order of writing.
 */
const ledger = async ({ order_id }: Pick<PaidOrder, 'order_id'>) =>
  (
    await fetch_all('SELECT * FROM paymentreq WHERE reference IN (?, ?) ORDER BY id', [
      order_id,
      `TXN${order_id}`,
    ])
  ).map((row) => `${row.type} ${row.amount} ${row.mode} ${String(row.reference).replace(order_id, '#')}`);

const broken = () => offences(order_rules(TRIALS));

test('an order and its debit exist together or not at all, and a taken id is drawn again', async () => {
  const first = await buy();
  // The first id is taken already, so the purchase has to call the function a second time to get
  // "FRESH".
  const ids = [first.order_id, 'FRESH'];
  assert.equal((await buy({ order_id: () => ids.shift()! })).order_id, 'FRESH');
  // A fixed id leaves nothing to draw, and the database's duplicate error reaches the caller.
  await assert.rejects(buy({ order_id: first.order_id }), { errno: 1062 });
  // Neither of the two clashes has left a second debit under this id.
  assert.deepEqual(await ledger(first), ['debit 10.00 COUPON #']);

  // `also` fails on a table that does not exist, and must take the order and its debit down with
  // it.
  await assert.rejects(buy({ order_id: 'HALF', also: () => execute('INSERT INTO nowhere VALUES (1)') }));
  assert.deepEqual(await ledger({ order_id: 'HALF' }), []);
  assert.deepEqual(await broken(), []);
});

test('of several purchases at once only one passes a limit of one', async () => {
  // Looks for a row that an earlier purchase has written. Four at once would all find none, unless
  // each check waits for the purchase before it to be complete.
  const check = async () => assert.ok(!(await fetch_one("SELECT 1 FROM trials WHERE remark = 'limited'")));
  // Three of the four are meant to be rejected, which `Promise.all` would turn into a failure of
  // the test.
  const tries = await Promise.allSettled(
    [1, 2, 3, 4].map(() => buy({ check, row: () => ({ remark: 'limited' }) })),
  );
  assert.equal(tries.filter(({ status }) => status === 'fulfilled').length, 1);
});

test('an order that is forced back and forth moves what the ledger says, once for each step', async () => {
  const { id } = await buy();
  // Read back from the table, so the buyer is found by his user name in `user` and the price in
  // `cost`, as the kind says.
  const order = (await paid_order(TRIALS, (await fetch_one('SELECT * FROM trials WHERE id = ?', [id]))!))!;
  // Forces the same step twice at once and keeps the answers that are not empty: one text means
  // that only one call moved the order.
  const twice = async (from: OrderState, to: FinalState) =>
    (await Promise.all([force(order, from, to), force(order, from, to)])).filter(Boolean);
  assert.deepEqual(await twice('pending', 'success'), ['Pending -> success: commissions paid.']);
  // "Objection" is another word for success. The state stays the same, so the next step can still
  // start from success.
  assert.ok(await change_order(order, 'success', { set: { status: 'Objection' } }));
  assert.deepEqual(await twice('success', 'failed'), [
    'Success -> failed: refunded Rs.10, commissions taken back.',
  ]);

  // Holds back the whole balance, so that nothing is left to charge the order again with.
  await execute('UPDATE loginusers SET backup_balance = balance WHERE id = ?', [retailer.id]);
  await assert.rejects(force(order, 'failed', 'success'), { errorCode: 'LOW_BALANCE' });
  await execute('UPDATE loginusers SET backup_balance = 0 WHERE id = ?', [retailer.id]);
  // The refused charge must not leave the order successful: state and money change together.
  assert.equal(await state_now(order), 'failed');

  assert.deepEqual(await twice('failed', 'success'), ['Failed -> success: charged Rs.10, commissions paid.']);
  // The buyer ends at -10 + 10 - 10, paid once; the distributor at 2 - 2 + 2, one share. Only the
  // first debit has the kind's own mode; refund and new charge use `refund_mode`.
  assert.deepEqual(await ledger(order), [
    'debit 10.00 COUPON #',
    'credit 2.00 COMMISSION #',
    'credit 10.00 UTITOKEN TXN#',
    'debit 2.00 COMMISSION #',
    'debit 10.00 UTITOKEN TXN#',
    'credit 2.00 COMMISSION #',
  ]);
});

test('shares that were paid early stand once on success and go back with a failure, whoever comes first', async () => {
  // Even turns start with a success, odd ones with a failure, so each end gets its chance to come
  // first.
  for (const turn of [0, 1, 2, 3]) {
    const order = await buy();
    await change_order(order, 'pending', { set: { status: 'Waiting' } });
    // The order still waits here; `early_shares` is what allows its chain to be paid already.
    await as_request(() => distribute_commission(order, shares));
    const ends = [() => succeed_order(order, { shares }), () => fail_order(order, { refund: 'Refund' })];
    const moved = await Promise.all([0, 1, 2, 3].map((at) => as_request(ends[(at + turn) % 2]!)));
    assert.equal(moved.filter(Boolean).length, 1);
    // Success leaves the debit and the early share, 2 rows, with no second share. Failure adds the
    // refund and the share taken back, which makes 4.
    assert.equal((await ledger(order)).length, (await state_now(order)) === 'success' ? 2 : 4);
    // The order has ended, so a change that expects it pending does nothing and says so.
    assert.equal(await change_order(order, 'pending', { set: { remark: 'late' } }), false);
  }
  assert.deepEqual(await broken(), []);
});

test('the books notice each way in which an order and its money can part', async () => {
  const credit = (to: typeof retailer, mode: string, reference: string) =>
    as_request(() => wallet_move(to, { type: 'credit', amount: paise(10), mode, reference, remark: '' }));
  // In turn: a failed order whose money went to the distributor and not the buyer, a successful
  // one whose price was given back, one account paid two commissions, and a commission under a
  // status that the kind does not know.
  const cases: Array<[RegExp, string, (order_id: string) => Promise<unknown>]> = [
    [/money back/, 'Rejected', (id) => credit(distributor, 'UTITOKEN', `TXN${id}`)],
    [/paid for/, 'Objection', (id) => credit(retailer, 'UTITOKEN', `TXN${id}`)],
    [/stand once/, 'Done', (id) => Promise.all([1, 2].map(() => credit(wluser, 'COMMISSION', id)))],
    [/No commission/, 'Unheard of', (id) => credit(wluser, 'COMMISSION', id)],
  ];
  for (const [rule, status, spoil] of cases) {
    const { id, order_id } = await buy();
    // Written straight into the table, past `change_order`, so no money follows the status.
    await execute('UPDATE trials SET status = ? WHERE id = ?', [status, id]);
    await spoil(order_id);
    const found = await broken();
    // Exactly one, so a case must break its own rule without setting off another.
    assert.equal(found.length, 1, found.join());
    assert.match(found[0]!, rule);
    // The next case counts offences from zero again.
    await execute('DELETE FROM trials WHERE id = ?', [id]);
  }
});

test('each account earns what the one below pays more, counted from what the seller really paid', async () => {
  // Three accounts above the seller may earn, so the main admin's 90 never counts. The remark
  // shows the margin on one piece, the amount that on two.
  const walk = { parents: 3, price: 'panfind', paid: paise(107), pieces: 2, remark: short_rupees };
  // First case: the distributor's 110 is above the 107 paid and earns nothing, but the next counts
  // from it: (110 - 98) * 2 = 24, then (98 - 95) * 2 = 6. Second: the seller's price is now 120,
  // above what he paid, so 110 is cut to 107 and (107 - 98) * 2 = 18. Third: accounts priced 0 are
  // passed over, so 98 is set directly against the seller's 107.
  const cases: Array<[prices: number[], earned: unknown[]]> = [
    [
      [107, 110, 98, 95, 90],
      [
        [supdistributor.id, distributor.username, '24.00', '12'],
        [wluser.id, supdistributor.username, '6.00', '3'],
      ],
    ],
    // What has been raised since the sale was not paid.
    [
      [120, 110, 98, 95, 90],
      [
        [supdistributor.id, distributor.username, '18.00', '9'],
        [wluser.id, supdistributor.username, '6.00', '3'],
      ],
    ],
    // The office has not priced every plan yet.
    [[107, 0, 98, 0, 90], [[supdistributor.id, retailer.username, '18.00', '9']]],
  ];
  for (const [prices, earned] of cases) {
    // The price belongs to the plan, not the account, so the figures hold only while no two
    // accounts of the chain share a plan.
    for (const [level, price] of prices.entries())
      await execute(
        'UPDATE plans SET panfind = ? WHERE name = (SELECT plan_name FROM loginusers WHERE id = ?)',
        [price, chain[level]!.id],
      );
    assert.deepEqual(
      (await margin_shares(retailer, walk)).map((one) => [
        one.to.id,
        one.through,
        rupees(one.amount),
        one.remark,
      ]),
      earned,
    );
  }
});
