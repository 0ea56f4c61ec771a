/*
 * Makes sales and stores rows in a test world, then checks what the office's global search finds
 * for order numbers, phone numbers, names and references. Results come in sections such as
 * `recharges` and `wallet`, each a list of rows. The tests share one world and leave their rows in
 * it. The first counts exact numbers and so has to run before the others, which look for values of
 * their own.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { every_service } from '../../test/every-service.ts';
import { start_world } from '../../test/world.ts';

const world = await start_world();
const { mainadmin, retailer, staff } = world.accounts;

test('an order, its number and its shop are found from one box', async () => {
  const sale = { number: '9830010091', operator: '1', amount: 199, t_pin: retailer.t_pin };
  await world.call('recharge', 'submit', sale, retailer);
  // Needs no condition, as this is the only recharge so far.
  const order_id = await world.sql.fetch_value<string>('SELECT order_id FROM recharges');

  /** How many rows each section has. */
  const counts = async (q: string, who = mainadmin) => {
    const { results } = await world.call('admin', 'global_search', { q }, who);
    // Sections without rows are dropped, so an expected {} means that nothing at all was found.
    return Object.fromEntries(
      Object.entries<unknown[]>(results ?? {}).flatMap(([section, rows]) =>
        rows.length ? [[section, rows.length]] : [],
      ),
    );
  };
  // A country code and spaces must not matter, and '300100' stands in the middle of 9830010091.
  // Percent signs must not work as wildcards, and '98' finds nothing although the number begins
  // with it.
  const cases: [string, object][] = [
    ['+91 98300 10091', { recharges: 1, wallet: 2 }],
    ['300100', { recharges: 1, wallet: 2 }],
    // Paid and refunded.
    [order_id!, { recharges: 1, wallet: 2 }],
    [retailer.mobile_no, { users: 1, recharges: 1, wallet: 3 }],
    // The transfer to him names him in words, his recharge does not.
    ['ravi jadh', { users: 1, recharges: 1, wallet: 3 }],
    ['%%%', {}],
    ['98', {}],
  ];
  for (const [q, found] of cases) assert.deepEqual(await counts(q), found, q);
  // The same order number shows staff the recharge but not its two wallet entries.
  assert.deepEqual(await counts(order_id!, staff), { recharges: 1 });
});

test('a top-up is found by the order number that stands on its invoice', async () => {
  // The order number and the reference differ, so a hit can only come through `orderid`. A failed
  // top-up must be found too.
  await world.sql.execute(
    `INSERT INTO paymentreq (date_time, user, bank, mode, type, amount, status, orderid, reference)
     VALUES (NOW(), ?, 'Razorpay', 'ONLINE', 'credit', 500, 'failed', '2612280731P5', 'order_77')`,
    [retailer.username],
  );
  const { wallet } = (await world.call('admin', 'global_search', { q: '2612280731P5' }, mainadmin)).results;
  assert.deepEqual([wallet.length, wallet[0].reference], [1, 'order_77']);
});

test('an order of the API is found by the id that its partner gave it', async () => {
  const partner = world.accounts.apipartner;
  const { order_id } = await every_service(world).sales.mobile();
  // The sale was not made through the API; this row alone ties the partner's id to its order.
  await world.sql.execute(
    `INSERT INTO partner_orders (user_id, service, partner_order, order_id, fingerprint, token, created_at)
     VALUES (?, 'recharge', 'SHOPX-7781', ?, '', '', NOW())`,
    [partner.id, order_id],
  );
  const { recharges } = (await world.call('admin', 'global_search', { q: 'SHOPX-7781' }, mainadmin)).results;
  assert.deepEqual(
    recharges.map((row: { order_id: string }) => row.order_id),
    [order_id],
  );
});

test('a bill that is found by the biller’s reference brings its debit', async () => {
  const { order_id } = await every_service(world).sales.bill();
  // The biller's reference is written to the recharge only, so the search has to go through the
  // order to reach its debit in the wallet.
  await world.sql.execute("UPDATE recharges SET ref_id = 'BILLER77' WHERE order_id = ?", [order_id]);
  const { wallet } = (await world.call('admin', 'global_search', { q: 'BILLER77' }, mainadmin)).results;
  assert.deepEqual([wallet.at(-1).type, wallet.at(-1).reference], ['debit', order_id]);
});

test('gift cards, cash withdrawals and paper applications are found by what the caller knows of them', async () => {
  const { sales } = every_service(world);
  await sales.gift();
  await sales.offline();
  await sales.upiatm();
  // The first SELECT names the columns for all four. The paper application comes twice, once with
  // its mobile number and once with its name.
  const rows = await world.sql.fetch_all<Record<string, string>>(
    `SELECT 'gifts' AS section, order_id, hubble_id AS known FROM gift_orders
     UNION ALL SELECT 'upiatm', request_id, customer_mobile FROM p2n_withdrawals
     UNION ALL SELECT 'paper_pan', order_id, mobile FROM paam_apps
     UNION ALL SELECT 'paper_pan', order_id, name FROM paam_apps`,
  );
  // If a sale were missing, the loop below would pass without having searched for it.
  assert.equal(rows.length, 4);
  // Four rows with two texts each make eight searches, and each must find exactly its one order.
  for (const { section, order_id, known } of rows)
    for (const q of [order_id, known]) {
      const { results } = await world.call('admin', 'global_search', { q }, mainadmin);
      assert.deepEqual(
        results[section!].map((row: { order_id: string }) => row.order_id),
        [order_id],
        q,
      );
    }
});
