/*
 * Checks the wallet's balance, history and summary through calls to one world that all tests
 * share. Credits are written straight into the ledger, sales go through their own endpoints, and
 * the answers are compared with both. What one test leaves in the ledger is there for the next, so
 * their order matters.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { paise } from '../../contract/money.ts';
import { every_service } from '../../test/every-service.ts';
import { start_world } from '../../test/world.ts';
import { as_request } from '../frame/request.ts';
import { wallet_move } from '../money/ledger.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;

const credit = (rupees: string, reference: string, remark: string) =>
  as_request(() =>
    wallet_move(retailer, { type: 'credit', amount: paise(rupees), mode: 'OFFER', reference, remark }),
  );

test('the wallet tells apart what is there, what is held and what can be spent, and so does each sale', async () => {
  // Held money is set by hand: with 250 held, the spendable balance must be exactly 250 below the
  // wallet balance.
  await world.sql.execute('UPDATE loginusers SET backup_balance = 250 WHERE id = ?', [retailer.id]);
  const wallet = async () => (await world.call('wallet', 'balance', {}, retailer)).results;
  const { locked_balance, balance, wallet_balance } = await wallet();
  assert.equal(locked_balance, '250.00');
  assert.equal(paise(balance), paise(wallet_balance) - paise(250));

  const { mobile, bill, findpan, tokens, offline } = every_service(world).sales;
  const sales = {
    mobile,
    bill,
    findpan,
    tokens: async () => (await tokens()).results,
    offline: async () => (await offline()).answer.results,
  };
  // The sale is awaited before the wallet is read, so both balances are from after the sale.
  for (const [name, sell] of Object.entries(sales))
    assert.equal((await sell()).balance, (await wallet()).balance, name);
  // Nothing may stay held for the tests below, which use the same retailer.
  await world.sql.execute('UPDATE loginusers SET backup_balance = 0 WHERE id = ?', [retailer.id]);
});

test('the ledger page finds texts as they are written and shows the balance around each movement', async () => {
  await credit('5', 'HALF', '50% back');
  // This remark would match too if the % in the search text worked as a wildcard.
  await credit('6', 'OTHER', '500 points');
  const found = await world.call('wallet', 'history', { search_input: '50%', type: 'credit' }, retailer);
  assert.deepEqual(
    found.results.map((row: { reference: string }) => row.reference),
    ['HALF'],
  );
  const [{ opening_balance, closing_balance }] = found.results;
  assert.equal(paise(closing_balance) - paise(opening_balance), paise(5));
  // The same search by another retailer finds nothing: the history shows only the asker's own
  // movements.
  const others = await world.call('wallet', 'history', { search_input: '50%' }, second_retailer);
  assert.equal(others.count, 0);
  const { by_mode } = (await world.call('wallet', 'summary', {}, retailer)).results;
  // 5 and 6 make 11.00. The credit of 7 in the next test has mode OFFER as well, so it must come
  // after this.
  assert.deepEqual(
    by_mode.find(({ mode }: { mode: string }) => mode === 'OFFER'),
    { mode: 'OFFER', type: 'credit', txns: 2, total: '11.00' },
  );
});

test('a movement leads to its sale, also from a refund that came days later', async () => {
  const sale = { operator: '11', number: '3001234591', amount: 300, t_pin: retailer.t_pin };
  const { order_id } = (await world.call('recharge', 'submit', sale, retailer)).results;
  // Only the debit is moved back two days; the refund keeps its date, so the two can be told
  // apart.
  await world.sql.execute(
    "UPDATE paymentreq SET date_time = date_time - INTERVAL 2 DAY WHERE orderid = ? AND type = 'debit'",
    [order_id],
  );
  await credit('7', 'GIFT', 'Not a sale');
  const { results } = await world.call('wallet', 'history', {}, retailer);
  // Newest first: the credit of 7 was made after the refund.
  const [gift, refund] = results as Array<Record<'type' | 'date_time' | 'sale_page', string>>;
  assert.deepEqual([gift!.sale_page, refund!.type], [undefined, 'credit']);
  // The base is there so that a relative address can be parsed; only the query is read.
  const { searchParams } = new URL(refund!.sale_page, 'app:/');
  assert.deepEqual([searchParams.get('tab'), searchParams.get('find')], ['dth', order_id]);
  // The link must carry the day of the sale, not that of the refund.
  const days = Date.parse(refund!.date_time.slice(0, 10)) - Date.parse(searchParams.get('day')!);
  assert.equal(days / 86_400_000, 2);
});
