/*
 * Moves money through `wallet_move` and the guards around it, then holds the balance column
 * against the ledger's rows. The accounts and their balances carry over from one test to the next,
 * so the tests measure from a balance that they have just read. Where an account's status or held
 * amount is changed, the same test sets it back, since later ones debit these wallets again.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout } from 'node:timers/promises';
import { minus, NOTHING, type Paise, paise, plus, rupees } from '../../contract/money.ts';
import { start_world } from '../../test/world.ts';
import { as_request } from '../frame/request.ts';
import { lock_user, type Movement, type Owner, wallet_move } from './ledger.ts';
import { credit_if_net_zero, credit_once, refund_order } from './once.ts';

const world = await start_world();
const { atomic, execute, fetch_all, fetch_one, fetch_value } = world.sql;
const { retailer, second_retailer, distributor } = world.accounts;

const balance_of = async ({ id }: Owner) =>
  paise(await fetch_value('SELECT balance FROM loginusers WHERE id = ?', [id]));

const movement = (type: 'debit' | 'credit', rupees: string, reference: string): Movement => ({
  type,
  amount: paise(rupees),
  mode: 'PORTAL',
  reference,
  remark: 'Trial',
});

/**
 * A debit reads `confirmed_debit` from the request and each row takes its host from there, so a
 * movement needs a request around it.
 */
const move = (who: Owner, ...what: Parameters<typeof movement>) =>
  as_request(() => wallet_move(who, movement(...what)));

test('a movement changes the balance, writes one row and tells the inbox', async () => {
  const before = await balance_of(retailer);
  const after = await move(retailer, 'credit', '12.50', 'FIRST');
  assert.equal(after, plus(before, paise('12.50')));
  const row = await fetch_one("SELECT * FROM paymentreq WHERE reference = 'FIRST'");
  // Without a counterparty, `bank` falls back to the owner's name; without an order id, the
  // reference fills `orderid`, because no earlier row carries it.
  assert.deepEqual(
    [row?.user, row?.bank, row?.amount, row?.balance, row?.orderid, row?.status, row?.web_url],
    [retailer.username, retailer.username, '12.50', rupees(after), 'FIRST', 'success', 'localhost'],
  );
  const notice = await fetch_one('SELECT * FROM app_notif WHERE user_id = ? ORDER BY id DESC', [retailer.id]);
  assert.equal(notice?.body, `₹12.50 credited. Wallet balance ₹${rupees(after)}.`);
});

test('a refused debit leaves nothing behind, also when its caller goes on', async () => {
  const before = await balance_of(retailer);
  // Leaves exactly 10 rupees to spend: balance - (balance - 10). The two debits below stand on
  // either side of that limit.
  await execute('UPDATE loginusers SET backup_balance = balance - 10 WHERE id = ?', [retailer.id]);
  await as_request(() =>
    atomic(async () => {
      // The refusal is caught inside the outer transaction, which then commits. Whatever the
      // refused debit had written by then would be kept with it.
      await assert.rejects(wallet_move(retailer, movement('debit', '10.01', 'HELD')), {
        errorCode: 'LOW_BALANCE',
      });
      // The whole spendable amount may go: only a debit above it is refused.
      await wallet_move(retailer, movement('debit', '10', 'FREE'));
    }),
  );
  await execute('UPDATE loginusers SET backup_balance = 0 WHERE id = ?', [retailer.id]);
  assert.equal(await balance_of(retailer), minus(before, paise(10)));
  assert.equal(await fetch_value("SELECT COUNT(*) FROM paymentreq WHERE reference = 'HELD'"), 0);
});

test('an unpaid activation can be credited and never debited', async () => {
  // Only the debit's check reads the status; a credit goes straight to posting.
  await execute("UPDATE loginusers SET status = 'paywait' WHERE id = ?", [second_retailer.id]);
  await move(second_retailer, 'credit', '1', 'GIFT');
  await assert.rejects(move(second_retailer, 'debit', '1', 'BUY'), { errorCode: 'ACTIVATION_REQUIRED' });
  // The random movements further down debit this account too, and would be refused while it is
  // unpaid.
  await execute("UPDATE loginusers SET status = 'approved' WHERE id = ?", [second_retailer.id]);
});

test('nothing but whole paise above zero moves', async () => {
  // Zero and -100 fail for not being positive, the other three for not being safe integers. The
  // cast hands them to `wallet_move` as they are, without a conversion by `paise`.
  for (const amount of [0, -100, 0.5, Number.NaN, Infinity])
    await assert.rejects(
      as_request(() => wallet_move(retailer, { ...movement('credit', '1', 'BAD'), amount: amount as Paise })),
      { errorCode: 'BAD_AMOUNT' },
    );
});

test('a movement that had to wait stands in the history after those it waited for', async () => {
  const locked = Promise.withResolvers<void>();
  const first = as_request(() =>
    atomic(async () => {
      await lock_user(retailer);
      // Told only once the row is locked; otherwise the second movement could get in first and
      // there would be nothing to wait for.
      locked.resolve();
      // A full second, so that a time taken when the second movement was called, and not when it
      // got its turn, would sort it before the first.
      await setTimeout(1000);
      await wallet_move(retailer, movement('credit', '1', 'CAME-FIRST'));
    }),
  );
  await locked.promise;
  await Promise.all([first, move(retailer, 'credit', '1', 'WAITED')]);
  // Both rows may fall into the same second; then the id decides, which follows the order of
  // writing.
  const history = await fetch_all(
    "SELECT reference FROM paymentreq WHERE reference IN ('CAME-FIRST', 'WAITED') ORDER BY date_time, id",
  );
  assert.deepEqual(
    history.map(({ reference }) => reference),
    ['CAME-FIRST', 'WAITED'],
  );
});

test('ten calls at once credit and refund once', async () => {
  const credit = { amount: paise(5), mode: 'PORTAL', reference: 'TXNONCE', remark: 'Bonus' };
  // Each call gets a request of its own, and all ten start before the first is awaited.
  const ten = <T>(work: () => Promise<T>) => Promise.all(Array.from({ length: 10 }, () => as_request(work)));
  const before = await balance_of(retailer);
  const paid = await ten(() => credit_once(retailer, credit));
  const refunded = await ten(() => refund_order(retailer, paise(7), 'TWICE', 'PORTAL', 'Refund'));
  assert.deepEqual(
    [paid, refunded].map((answers) => answers.filter(Boolean).length),
    [1, 1],
  );
  // One credit of 5 and one refund of 7 make 12; a second one of either would show here.
  assert.equal(await balance_of(retailer), plus(before, paise(12)));

  // The account still holds 5 under this reference, so nothing is paid. The debit of the same 5
  // brings the net to 0, and the credit goes through again.
  assert.equal(await as_request(() => credit_if_net_zero(retailer, credit)), false);
  await as_request(() => wallet_move(retailer, { ...credit, type: 'debit' }));
  assert.equal(await as_request(() => credit_if_net_zero(retailer, credit)), true);
});

test('random movements from many sides at once agree with a model in memory', async (context) => {
  // Setting SEED repeats the sequence of draws. All clients draw from one state, so which of them
  // gets which number still depends on timing.
  const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 1e9));
  context.diagnostic(`SEED=${seed}`);
  let state = seed;
  const chance = (below: number) => {
    // `| 0` keeps the state a signed 32-bit integer; `>>> 0` makes it non-negative before the
    // remainder, as a negative one would give an index outside `people`.
    state = (Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0;
    return (state >>> 0) % below;
  };
  const people = [retailer, second_retailer, distributor];
  const model = new Map<number, Paise>();
  for (const one of people) model.set(one.id, await balance_of(one));
  // Reads and writes the model without an await between, so clients cannot overwrite each other's
  // change. It is called only after the movement has resolved.
  const count = (who: Owner, change: Paise) => model.set(who.id, plus(model.get(who.id)!, change));

  const client = async (name: number) => {
    for (let turn = 0; turn < 25; turn++) {
      const reference = `R${name}-${turn}`;
      const [from, to] = [people[chance(3)]!, people[chance(3)]!];
      // From 0.01 to 50 rupees. No refusal is caught, so the wallets must hold enough for whatever
      // is drawn.
      const amount = paise((1 + chance(5000)) / 100);
      const credit = { amount, mode: 'PORTAL', reference, remark: 'Model' };
      // A lone credit, a transfer, or a credit under a reference that all twelve clients use in
      // the same turn. Of the last, each account gets the first one to arrive, and only the call
      // that paid is counted.
      const kind = chance(3);
      if (kind === 0) {
        await as_request(() => wallet_move(to, { ...credit, type: 'credit' }));
        count(to, amount);
      } else if (kind === 1) {
        // Opposite transfers at the same moment must neither hang nor lose money.
        await as_request(() =>
          atomic(async () => {
            // Payer and receiver may be the same account; the model then takes the amount off and
            // adds it again, as the wallet does.
            await wallet_move(from, { ...credit, type: 'debit' });
            await wallet_move(to, { ...credit, type: 'credit' });
          }),
        );
        count(from, minus(NOTHING, amount));
        count(to, amount);
      } else if (await as_request(() => credit_once(to, { ...credit, reference: `SHARED${turn}` })))
        count(to, amount);
    }
  };
  await Promise.all(Array.from({ length: 12 }, (_, name) => client(name)));
  for (const one of people) assert.equal(await balance_of(one), model.get(one.id), one.username);
  // The balances alone would not show this: had `credit_once` paid twice and said so twice, the
  // model would have counted both.
  const twice = await fetch_all(
    "SELECT user FROM paymentreq WHERE reference LIKE 'SHARED%' GROUP BY reference, user HAVING COUNT(*) > 1",
  );
  assert.equal(twice.length, 0);
});
