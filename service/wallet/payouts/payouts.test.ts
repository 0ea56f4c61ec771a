/*
 * Takes payouts from request to decision through the wallet and admin actions, in one world that
 * the tests share. Ledger rows and wallet changes stay from test to test, so a wallet is compared
 * with what it held when the test began, and the first test can expect an empty list because no
 * payout has been made before it. Each test begins with 10,000 rupees to spend, which the first
 * two then lower.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { paise } from '../../../contract/money.ts';
import { wallet_of } from '../../../test/money.ts';
import { start_world } from '../../../test/world.ts';
import { broken_rules } from '../../books.ts';
import { account_by_id } from '../../frame/account.ts';
import { as_request } from '../../frame/request.ts';
import { open_payout } from './request.ts';

const world = await start_world();
const { retailer, second_retailer, mainadmin, staff } = world.accounts;
const { execute, fetch_all } = world.sql;

/**
 * What may be spent is the balance less backup_balance, so this sets the sum without touching the
 * ledger or the balance itself.
 */
const leave_spendable = (rupees: number) =>
  execute('UPDATE loginusers SET backup_balance = balance - ? WHERE id = ?', [rupees, retailer.id]);
const request = (amount: number | string, who = retailer, t_pin = who.t_pin) =>
  world.call('wallet', 'payout_request', { amount, t_pin }, who);
const office = (action: string, fields = {}, who = mainadmin) =>
  world.call('admin', action, { t_pin: who.t_pin, ...fields }, who);
const listed = async (status: string) => (await office('payout_list', { status })).results;

// The money must be in the wallet first, since leave_spendable moves the reserve and adds nothing
// to the balance.
await office('wallet_adjust', {
  id: retailer.id,

  type: 'credit',
  amount: 20_000,
  remark: 'Float',
});

beforeEach(async () => {
  await execute('DELETE FROM api_throttle');
  await leave_spendable(10_000);
});

test('a payout that is refused writes nothing', async () => {
  // A payout of 1000 costs 1010 with its charge, so 1009 is one rupee short, and the last case
  // below fails on the balance alone.
  await leave_spendable(1009);
  const before = await wallet_of(retailer);
  for (const [answer, code] of [
    [() => request(1000, mainadmin, '0000'), 'FORBIDDEN'],
    [() => request(1000, retailer, ''), 'BAD_PIN'],
    [() => request(1000, second_retailer), 'NO_BANK'],
    [() => request('999.99'), 'BAD_AMOUNT'],
    [() => request('10000.01'), 'BAD_AMOUNT'],
    [() => request('much'), 'BAD_AMOUNT'],
    [() => request(1000), 'LOW_BALANCE'],
  ] as const)
    assert.equal((await answer()).code, code);
  assert.deepEqual([await wallet_of(retailer), await listed('all')], [before, []]);
});

test('two payouts at once from a balance for one give one, and two rejections return it once', async () => {
  // 1500 covers one debit of 1010 but not two, which take 2020.
  await leave_spendable(1500);
  const before = await wallet_of(retailer);
  const asked = await Promise.all([request(1000), request(1000)]);
  // Either request may win, so the codes are sorted before they are compared.
  assert.deepEqual(asked.map(({ code }) => code ?? 'OK').sort(), ['LOW_BALANCE', 'OK']);
  assert.equal(before - (await wallet_of(retailer)), paise(1010));
  const [{ id, remark, payout_amt }] = await listed('process');
  assert.deepEqual([remark, payout_amt], ['Transfer Rs.1000, charge Rs.10', '1000.00']);
  assert.equal((await office('dashboard')).results.money.payment_pending, payout_amt);

  const reject = (who = mainadmin) => office('payout_decide', { id, decision: 'reject' }, who);
  assert.equal((await reject(staff)).code, 'FORBIDDEN');
  const decided = await Promise.all([reject(), reject()]);
  assert.deepEqual(decided.map(({ code }) => code ?? 'OK').sort(), ['NOT_PENDING', 'OK']);
  assert.equal((await office('payout_decide', { id, decision: 'approve', utr: 'LATE' })).code, 'NOT_PENDING');
  assert.equal(await wallet_of(retailer), before);
  const history = async (who: typeof retailer) =>
    (await world.call('wallet', 'payout_history', {}, who)).results;
  const mine = await history(retailer);
  assert.deepEqual([mine.length, mine[0].status, (await listed('all')).length], [1, 'failed', 1]);
  assert.deepEqual(await history(second_retailer), []);

  // Marked paid by force, the payout still has its returned 1010 where the rule expects 0, so the
  // books must complain. The status is put back afterwards because later tests share this ledger.
  await execute("UPDATE paymentreq SET status = 'success' WHERE id = ?", [id]);
  assert.match((await broken_rules()).join(), /rejected payout came back once/);
  await execute("UPDATE paymentreq SET status = 'failed' WHERE id = ?", [id]);
});

test('a payout counts in the wallet’s sums once it is paid, and its return never', async () => {
  const paid_out = async () => {
    const { by_mode } = (await world.call('wallet', 'summary', {}, retailer)).results;
    return by_mode
      .filter(({ mode }: { mode: string }) => mode === 'PAYOUT')
      .map(({ total }: { total: string }) => total);
  };
  // The rejection goes first: an approved payout stays in the sums, and its 2010.00, which is 2000
  // with a charge of 10, would spoil the empty list expected after a rejection.
  for (const [decision, total] of [
    ['reject', []],
    ['approve', ['2010.00']],
  ] as const) {
    await request(2000);
    const [{ id }] = await listed('process');
    assert.deepEqual(await paid_out(), []);
    const [row] = (await world.call('wallet', 'history', {}, retailer)).results;
    assert.deepEqual([row.opening_balance, row.closing_balance], [null, null]);
    await office('payout_decide', { id, decision, utr: `UTR${id}` });
    assert.deepEqual(await paid_out(), total);
  }
});

test('a reference that is taken is drawn again, also when its payout is paid by now', async () => {
  const member = (await account_by_id(retailer.id))!;
  const asked = { transfer: paise(1000), fee: paise(0), bank: { account_no: '123' } };
  // The first opening takes PO1. The second meets PO1 again and takes PO2. The third meets PO1
  // once more, paid by then, and takes PO3.
  const drawn = ['PO1', 'PO1', 'PO2', 'PO1', 'PO3'];
  const open = () => as_request(() => open_payout(member, asked, () => drawn.shift()!));
  const before = await wallet_of(retailer);
  assert.deepEqual([await open(), await open()], ['PO1', 'PO2']);

  // The list runs from the newest id down, so its last row is the oldest open payout, PO1.
  const { id } = (await listed('process')).at(-1);
  assert.equal((await office('payout_decide', { id, decision: 'approve' })).code, 'BAD_INPUT');
  await office('payout_decide', { id, decision: 'approve', utr: 'UTR77' });
  const told = await fetch_all(
    'SELECT title, body FROM app_notif WHERE user_id = ? ORDER BY id DESC LIMIT 2',
    [retailer.id],
  );
  assert.deepEqual(
    told.map(({ title }) => title),
    ['Payout sent', 'Payout requested'],
  );
  assert.equal(told[0]!.body, '₹1000.00 sent to your bank account. UTR: UTR77');
  // The approval has put UTR77 in place of the reference PO1, yet PO1 must still count as taken.
  assert.equal(await open(), 'PO3');
  const references = async (status: string) =>
    (await listed(status)).map((row: { reference: string }) => row.reference);
  assert.deepEqual(
    [(await references('success'))[0], await references('process')],
    ['UTR77', ['PO3', 'PO2']],
  );
  // Three openings of 1000 without a fee; the approval itself moves no money.
  assert.equal(before - (await wallet_of(retailer)), paise(3000));

  const again = await office('payout_decide', { id, decision: 'approve', utr: 'UTR78' });
  assert.equal(again.code, 'NOT_PENDING');
});
