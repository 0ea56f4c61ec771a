// A sale that succeeds at once is settled by one statement. Here everything goes wrong with that statement, or the answer
// to the payment before it is lost.

import assert from 'node:assert/strict';
import test, { type TestContext } from 'node:test';
import { paise } from '../../contract/money.ts';
import { start_world, until } from '../../test/world.ts';
import { connect_apart, database } from '../database/connection.ts';
import { db_credentials } from '../frame/config.ts';
import { as_request } from '../frame/request.ts';
import { succeed_at_once } from '../money/order-life.ts';
import { paid_recharge } from '../routing/moves.ts';

const world = await start_world();
const { atomic, execute, exists, fetch_all, fetch_value } = world.sql;
const { retailer, distributor, mainadmin } = world.accounts;

/**
 * Each test sells to a number of its own, so that what it later looks up by number can only be its
 * own order.
 */
const submit = async (number: string) => {
  const sale = { number, operator: '1', amount: 199, t_pin: retailer.t_pin };
  return (await world.call('recharge', 'submit', sale, retailer)).results;
};

/** Sells, and tells all that came of it. The wallets are held against the ledger when the world closes. */
async function outcome(number: string, sell = submit) {
  // The newest notice before the sale marks where the sale's own begin. On an empty table MAX
  // gives NULL, and `id > NULL` would find nothing, hence the 0.
  const before = await fetch_value('SELECT COALESCE(MAX(id), 0) FROM app_notif');
  const { state, order_id } = await sell(number);
  const ledger = await fetch_all('SELECT user FROM paymentreq WHERE reference = ? ORDER BY id', [
    `TXN${order_id}`,
  ]);
  const notices = await fetch_all('SELECT title FROM app_notif WHERE id > ? ORDER BY id', [before!]);
  return {
    answer: state,
    row: await fetch_value('SELECT status FROM recharges WHERE order_id = ?', [order_id]),
    ledger: ledger.map(({ user }) => user),
    notices: notices.map(({ title }) => title),
  };
}

/**
 * One ledger row for the shop and one for each of the four above it, with a notice to match each.
 * Since whole lists are compared in order, a settlement that ran twice would show as extra rows.
 */
const SOLD = {
  answer: 'success',
  row: 'success',
  ledger: ['RT1000001', 'DT1000001', 'SD1000001', 'WL1000001', 'ADMIN'],
  notices: ['Recharge successful', ...Array(4).fill('Commission received')],
};

test('a settlement that loses a deadlock halfway up the chain pays and tells everybody once', async (t) => {
  await execute('CREATE TABLE ballast (id INT PRIMARY KEY)');
  // The rival needs a connection of its own, because locks only collide between two transactions.
  const rival = await connect_apart(db_credentials());
  t.after(() => rival.end());
  const WALLET = 'SELECT 1 FROM loginusers WHERE id = ? FOR UPDATE';
  // Builds the deadlock step by step: the rival holds the main admin's wallet, the sale takes the
  // distributor's on its way up, and then each asks for what the other holds. The sale can only
  // succeed if it is tried again after the server has ended it.
  const against_rival = async (number: string) => {
    await rival.beginTransaction();
    // Of the two, the server ends the one that has written less.
    await rival.query('INSERT INTO ballast SELECT seq FROM seq_1_to_1000');
    await rival.query(WALLET, [mainadmin.id]);
    // Not awaited here: the sale stands still at the main admin's wallet until the rival lets go.
    const sale = submit(number);
    // SKIP LOCKED leaves out a locked row, so finding no value means that the sale already holds
    // the distributor's wallet. Were the rival to ask before that, it would simply get the wallet,
    // and no circle would form.
    const paid_below = async () => !(await fetch_value(`${WALLET} SKIP LOCKED`, [distributor.id]));
    await until(async () => (await paid_below()) || undefined);
    await rival.query(WALLET, [distributor.id]);
    // Frees both wallets for the sale's next try and takes the ballast rows back as well.
    await rival.rollback();
    return sale;
  };
  assert.deepEqual(await outcome('9830020001', against_rival), SOLD);
});

test('a notice that cannot be written costs nobody his money, be it the first or the last', async (t) => {
  t.mock.method(console, 'error', () => {});
  // The shop's own notice is of the kind 'recharge' and comes first; the four for commissions are
  // of the kind 'money'. Each case expects the list without the kind that was broken, while
  // answer, row and ledger stay as in any good sale.
  const cases = [
    ['9830020002', 'recharge', SOLD.notices.slice(1)],
    ['9830020003', 'money', SOLD.notices.slice(0, 1)],
  ] as const;
  for (const [number, kind, notices] of cases) {
    await execute(
      `CREATE TRIGGER broken BEFORE INSERT ON app_notif FOR EACH ROW
       IF NEW.kind = '${kind}' THEN SIGNAL SQLSTATE '45000'; END IF`,
    );
    const found = await outcome(number);
    // Dropped before the comparison, so that a mismatch does not leave the trigger to spoil later
    // tests. The next round also creates one of the same name.
    await execute('DROP TRIGGER broken');
    assert.deepEqual(found, { ...SOLD, notices });
  }
});

/** The transaction that holds such a statement is kept, but nobody hears of it. */
function lose_commit(t: TestContext, statement: string) {
  t.mock.method(console, 'error', () => {});
  const pool = database().pools.transactions;
  // Bound before the mock takes its place; otherwise the mock would call itself. The same holds
  // for `send` and `commit` below.
  const take = pool.getConnection.bind(pool);
  const closed = () => Object.assign(new Error('Socket closed'), { fatal: true });
  t.mock.method(pool, 'getConnection', async () => {
    const connection = await take();
    const [send, commit] = [connection.execute.bind(connection), connection.commit.bind(connection)];
    // Belongs to one taking of a connection, so transactions that never send the statement commit
    // as usual.
    let sent = false;
    t.mock.method(connection, 'execute', async (sql: string, values: unknown) => {
      // The real call comes first and the error after it: the database has done the work, and only
      // the caller is left in doubt.
      const answer = await send(sql, values);
      sent ||= sql.includes(statement);
      // For a statement that carries its own COMMIT. The flag is set just above, so the searched
      // text and the COMMIT may stand in the same statement; a separate commit is dealt with
      // below.
      if (sent && sql.includes('COMMIT')) throw closed();
      return answer;
    });
    t.mock.method(connection, 'commit', async () => {
      await commit();
      if (sent) throw closed();
    });
    return connection;
  });
}

test('when the answer to the payment is lost, nobody says that it cost nothing, and the money comes back', async (t) => {
  lose_commit(t, 'INSERT INTO recharges');
  const sale = { number: '9830020005', operator: '1', amount: 199, t_pin: retailer.t_pin };
  const { code, message } = await world.call('recharge', 'submit', sale, retailer);
  // The job below has to work on connections that answer again.
  t.mock.restoreAll();
  assert.equal(code, 'SERVER_ERROR');
  assert.match(message, /If your wallet was charged, the amount comes back/);
  // Makes the order six minutes older, so that the job takes it up without the test having to
  // wait.
  await execute('UPDATE recharges SET time = time - INTERVAL 6 MINUTE WHERE number = ?', [sale.number]);
  await world.job('recharge');
  const state = "SELECT CONCAT(status, ' ', remark) FROM recharges WHERE number = ?";
  assert.equal(await fetch_value(state, [sale.number]), 'failed Recharge Failed');
});

test('when the answer to the settlement is lost, the shop hears "pending" and nothing is paid again', async (t) => {
  // The settlement writes the notices too, so their table's name picks it out. Its error is caught
  // as "pending", and as nothing says that the shop was told, one more notice follows those
  // already kept.
  lose_commit(t, 'app_notif');
  assert.deepEqual(await outcome('9830020004'), {
    ...SOLD,
    answer: 'pending',
    notices: [...SOLD.notices, 'Recharge in process'],
  });
});

test('the one statement is kept whole or not at all, and for one of those who send it at once', async (t) => {
  const log = t.mock.method(console, 'error', () => {});
  const { order_id, debited } = await submit('9830020093');
  // This number's sale is still pending after `submit`, which leaves the settlement to be called
  // by hand with shares chosen here.
  const order = paid_recharge({ order_id, api_id: null, debit_amt: debited }, retailer);
  const share = { to: distributor, through: retailer.username, amount: paise(1), remark: 'Share' };
  const succeed = (...shares: Array<typeof share>) => succeed_at_once(order, {}, shares, []);

  // No account has this id. The good share goes first, to show that it is taken back along with
  // the bad one.
  const nobody = { ...share, to: { ...distributor, id: 999_999 } };
  assert.equal(await as_request(() => succeed(share, nobody)), false, 'a wallet is gone');
  assert.equal(await as_request(() => atomic(() => succeed(share))), false, 'a transaction is open');
  // Neither refusal may have moved the order, and the race below needs it pending.
  assert.ok(await exists("recharges WHERE order_id = ? AND status = 'pending'", [order_id]));

  const moved = await Promise.all([1, 2, 3, 4].map(() => as_request(() => succeed(share))));
  assert.equal(moved.filter(Boolean).length, 1);
  const paid = "SELECT COUNT(*) FROM paymentreq WHERE reference = ? AND mode = 'COMMISSION'";
  // Counts over the whole test: a share kept from either refused call, or from a second winner of
  // the race, would make it more than 1.
  assert.equal(await fetch_value(paid, [`TXN${order_id}`]), 1);
  assert.equal(log.mock.callCount(), 0, 'each was stopped by its count of rows, not by a later error');
});
