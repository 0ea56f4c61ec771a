/*
 * Plays the provider's hooks, the members and the desk against one started world, and checks what
 * cards, premiums, payouts and activation fees do to the ledger. Most tests wrap their calls in
 * gained and compare the net sum of each user with the expected shares, or with their negation
 * after a refund. The tests run in order and build on each other: the books test needs the orders
 * of the first one, and the lost fees need the agent made by the onboarding test. A test that
 * lends out an agent id, a mobile number or a status therefore puts it back, while changed plan
 * rates stay.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { paise } from '../../../contract/money.ts';
import { uti_helpers } from '../../../test/uti.ts';
import { type Envelope, start_world } from '../../../test/world.ts';
import { broken_rules } from '../../books.ts';
import { database } from '../../database/connection.ts';
import { account_by_username } from '../../frame/account.ts';
import { as_request } from '../../frame/request.ts';
import { take_fee } from '../fees.ts';
import { return_insurance_fee } from './lost-fees.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { retailer, second_retailer, distributor } = world.accounts;
/**
 * gained leaves out whoever ends at zero, so a fee that was taken and returned shows as an empty
 * object, just like no movement at all.
 */
const { desk, gained, paying } = uti_helpers(world);

/**
 * The uti_ events carry a token and a secret, the others a token alone. The given fields are
 * spread last, so a test can replace a key or the agent id.
 */
function hook(e: string, fields: object) {
  const keys = e.startsWith('uti_') ? { token: 'demo-hook', secret: 'demo-secret' } : { token: 'demo' };
  return world.call('hooks', '', { e, agent_id: 'AG9820010005', ...keys, ...fields });
}

/**
 * Starts all the calls before waiting for any, to make them race. Array.from passes undefined as
 * the first argument, so a default parameter such as the one of debit further down still applies.
 */
const times = (count: number, call: () => Promise<Envelope>) =>
  Promise.all(Array.from({ length: count }, call));
const card = (order_id: string, more = {}) =>
  hook('uti_debit', { order_id, results: { PANCardType: 'P', appName: 'A B', applicationNo: '1' }, ...more });
const negated = (moves: object) =>
  Object.fromEntries(Object.entries(moves).map(([user, net]) => [user, -net]));
/**
 * An order id that the ledger held before any test ran. It shows that a card is recognised by more
 * than its order id.
 */
const TAKEN = (await fetch_value<string>(
  'SELECT orderid FROM paymentreq WHERE orderid IS NOT NULL LIMIT 1',
))!;
/**
 * The retailer pays 107, and 3 + 2 + 2 + 3 = 10 of it goes to those above him. The sum of all five
 * is -97, which is what leaves the wallets.
 */
const CARD = { RT1000001: -107, DT1000001: 3, SD1000001: 2, WL1000001: 2, ADMIN: 3 };

test('a card is charged once and refunded once, also when another row has its order id', async () => {
  for (const order_id of ['U1', TAKEN]) {
    const charged = await gained(async () => {
      // Each of the five deliveries must hear Success, or the provider would take a charged card
      // for a failed one; the ledger shows that one of them charged.
      for (const { status } of await times(5, () => card(order_id))) assert.equal(status, 'Success');
    });
    assert.deepEqual(charged, CARD);
    const { id } = (await desk('uti_wallet_list', { search_input: order_id })).results[0];
    // Two hooks and the desk refund the same card at once. Their replies are not checked, since it
    // is open which comes first; the net sum must be one refund.
    const back = () =>
      Promise.all([
        hook('uti_refund', { order_id }),
        hook('uti_revarsal', { order_id }),
        desk('uti_wallet_refund', { id }),
      ]);
    assert.deepEqual(await gained(back), negated(CARD));
    assert.equal((await desk('uti_wallet_refund', { id })).code, 'CHANGED');
    const [row] = (await world.call('utiagent', 'history', {}, retailer)).results;
    assert.deepEqual([row.order_id, row.status], [order_id, 'refunded']);
  }
  // Both cards of the loop were refunded: 2 × 107 = 214.00 counts as failed and nothing is left as
  // success.
  assert.deepEqual((await desk('uti_wallet_list')).sum, { success: '0.00', failed: '214.00' });
  assert.equal((await hook('uti_revarsal', { order_id: 'U0' })).message, 'Revarsal Failed');
  // A refunded order is closed: its id cannot be charged a second time.
  assert.equal((await card('U1')).message, 'Agent Wallet Debit Failed');
});

test('a card that was called off for want of money can be paid for later', async () => {
  // Sets the whole balance aside as backup, which leaves nothing to spend although the wallet
  // itself is full.
  await execute('UPDATE loginusers SET backup_balance = balance WHERE id = ?', [retailer.id]);
  assert.equal((await card('U9')).message, 'Insufficient Wallet Balance');
  // The refused card took no money, so there is nothing to give back. The refusal must not use up
  // the order id either, as the last line shows.
  assert.equal((await hook('uti_refund', { order_id: 'U9' })).message, 'Refund Failed');
  await execute('UPDATE loginusers SET backup_balance = 0 WHERE id = ?', [retailer.id]);
  assert.deepEqual(await gained(() => card('U9')), CARD);
});

test('a form tells the same as JSON', async () => {
  // A price other than the 107 of a physical card, so that the sum shows whether the card type was
  // read from the form.
  await execute("UPDATE plans SET uti_ewallet_epan = 90 WHERE name = 'Retailer'");
  const sent = (order_id: string, results: Record<string, string>) =>
    fetch(`${world.url}/portal_api/hooks.php?e=uti_debit`, {
      method: 'POST',
      body: new URLSearchParams({
        ...{ token: 'demo-hook', secret: 'demo-secret', agent_id: 'AG9820010005', order_id },
        ...results,
      }),
    });
  // The results may come as bracketed field names or as one field holding JSON text; both must be
  // read alike.
  for (const [order_id, results] of [
    ['F1', { 'results[PANCardType]': 'E', 'results[appName]': 'A B' }],
    ['F2', { results: '{"PANCardType":"E","appName":"A B"}' }],
  ] as const) {
    const { RT1000001 } = await gained(() => sent(order_id, results));
    assert.equal(RT1000001, -90);
    const remark = await fetch_value('SELECT remark FROM paymentreq WHERE reference = ?', [`UTI${order_id}`]);
    assert.match(String(remark), /e-PAN A B/);
  }
});

test('the books notice a second charge, and a margin that outlives its refund', async () => {
  // Each entry names a row, the false reference it gets for a moment, and the rule that must then
  // speak up. The first makes two charges stand for order U1; the second parts a refunded margin
  // from its refund.
  const faults = [
    [`UTI${TAKEN}`, 'UTIU1', /stands once/],
    ['RVCU1', 'RVCLOST', /leaves no margin/],
  ] as const;
  for (const [reference, wrong, rule] of faults) {
    const id = (await fetch_value<number>('SELECT MIN(id) FROM paymentreq WHERE reference = ?', [
      reference,
    ]))!;
    // Changed and restored by id, because after the renaming the reference UTIU1 would also match
    // the true charge of U1.
    await execute('UPDATE paymentreq SET reference = ? WHERE id = ?', [wrong, id]);
    assert.match((await broken_rules()).join(), rule);
    await execute('UPDATE paymentreq SET reference = ? WHERE id = ?', [reference, id]);
  }
});

test('a wrong token or secret moves nothing, and no key is logged', async () => {
  const policy = { order_id: 'W', ref_id: 'W', amount: 10 };
  const moves = await gained(async () => {
    // Among these are a right token wrapped in a list, and the UTI token used for an insurance
    // event. Neither may pass.
    const replies = [
      await card('W', { token: 'demo' }),
      await card('W', { secret: 'other' }),
      await card('W', { token: ['demo-hook'] }),
      await card('W', { agent_id: '' }),
      await hook('insurance_debit', { ...policy, token: 'demo-hook' }),
    ];
    // The reply is the same in each case, so it does not tell which part was wrong.
    for (const { status, message, response_code } of replies)
      assert.deepEqual([status, message, response_code], ['Failed', 'Unauthorised Request', 0]);
  });
  assert.deepEqual(moves, {});
  // The right keys all contain this word, so one search covers the whole log, the accepted calls
  // of earlier tests included.
  assert.doesNotMatch(JSON.stringify(await fetch_all('SELECT * FROM api_hook_log')), /demo/);
});

test('a premium is debited once and its payout shared once', async () => {
  const policy = { order_id: 'P1', ref_id: 'R1' };
  // The space in leadId shows that the receipt link is encoded, and commission stands for what a
  // member must not get to see.
  const record = { policyNumber: 'N1', leadId: 'a b', commission: 1000 };
  const payout = () => hook('insurance_payout', { ...policy, payout_amount: 1000, results: record });
  assert.equal((await payout()).message, 'OrderID Not Found');
  // This refusal must not block the order: the same ids are debited with a smaller amount just
  // below.
  assert.equal((await hook('insurance_debit', { ...policy, amount: 1e6 })).message, 'Insufficient Balance');
  const debit = (other = {}) => hook('insurance_debit', { ...policy, amount: '2360.50', ...other });
  // A repeat with the same amount and ref_id is answered as a success without a second debit. One
  // that differs in either is refused, as it cannot be the same premium.
  const debits = async () => {
    for (const { message } of await times(3, debit)) assert.equal(message, 'Transaction Successful');
    for (const other of [{ amount: 2360 }, { ref_id: 'R2' }])
      assert.equal((await debit(other)).message, 'Transaction Unsuccessful');
  };
  assert.deepEqual(await gained(debits), { RT1000001: -2360.5 });
  // Of a payout of 1000 the retailer gets 100, and 10 + 10 + 10 + 20 goes to those above him, once
  // for the three deliveries together.
  assert.deepEqual(await gained(() => times(3, payout)), {
    RT1000001: 100,
    DT1000001: 10,
    SD1000001: 10,
    WL1000001: 10,
    ADMIN: 20,
  });
  const [earned] = (await world.call('reports', 'commission_history', {}, distributor)).results;
  assert.deepEqual([earned.amount, earned.from_user], ['10.00', retailer.username]);
  const { results } = await world.call('insurance', 'history', {}, retailer);
  // Of the record only the policy number is shown as it came; leadId reappears inside the receipt
  // link.
  assert.deepEqual(results[0].policy, { policyNumber: 'N1' });
  assert.match(results[0].receipt_url, /payment_success\?leadId=a%20b$/);
  assert.doesNotMatch(JSON.stringify(results), /commission/);
  assert.equal((await world.call('insurance', 'history', {}, second_retailer)).count, 0);
});

test('an order stays with the agent who paid for it, though he is blocked and another has his agent id', async () => {
  const policy = { order_id: 'P3', ref_id: 'R3' };
  const premium = () => hook('insurance_debit', { ...policy, amount: 50 });
  await card('U3');
  await premium();
  const set = (columns: string, { id }: { id: number }) =>
    execute(`UPDATE loginusers SET ${columns} WHERE id = ?`, [id]);
  await set("status = 'blocked'", retailer);
  assert.equal((await card('U4')).message, 'Unauthorised Request');
  await set("insurance_active = 'YES', insurance_id = 'AG9820010005'", second_retailer);
  // The repeat now arrives under an agent id that belongs to somebody else. It must not be
  // confirmed, nor charged to the new holder.
  assert.equal((await card('U3')).message, 'Agent Wallet Debit Failed');
  // The refund follows the paid order and not the agent id, so it reaches the blocked retailer.
  assert.deepEqual(await gained(() => hook('uti_refund', { order_id: 'U3' })), negated(CARD));
  const shared = await gained(() => hook('insurance_payout', { ...policy, payout_amount: 1000 }));
  assert.deepEqual([shared.RT1000001, shared.DT1000001], [100, 10]);
  // The id is taken from the second retailer before the first is approved again, so that two
  // approved agents do not hold it at once.
  await set('insurance_active = DEFAULT, insurance_id = DEFAULT', second_retailer);
  await set("status = 'approved'", retailer);
});

test('a debit whose commit got no answer is not denied, and stands once when it is repeated', async (t) => {
  t.mock.method(console, 'error', () => {});
  const pool = database().pools.transactions;
  // Bound before the method is mocked, so that deaf can still get a real connection.
  const take = pool.getConnection.bind(pool);
  const { mock } = t.mock.method(pool, 'getConnection');
  // Hands out a connection whose next commit takes effect in the database but then reports an
  // error. The mock works once, because the connection goes back to the pool and must commit
  // normally afterwards.
  const deaf = async () => {
    const connection = await take();
    const commit = connection.commit.bind(connection);
    const unheard = () => commit().then(() => Promise.reject(new Error('Socket closed')));
    t.mock.method(connection, 'commit', unheard, { times: 1 });
    return connection;
  };
  const calls = [
    [() => hook('insurance_debit', { order_id: 'L1', ref_id: 'L1', amount: 50 }), 50],
    [() => card('L2'), 107],
  ] as const;
  for (const [call, price] of calls) {
    // Calls are counted from zero, so the count so far is the number of the next call: only that
    // one gets the deaf connection.
    mock.mockImplementationOnce(deaf, mock.callCount());
    const moves = await gained(async () => {
      // The first call must say 500 and not a refusal, as the money may have moved. The repeat
      // finds the debit standing and reports success.
      assert.deepEqual([(await call()).http, (await call()).status], [500, 'Success']);
    });
    assert.equal(moves.RT1000001, -price);
  }
});

test('both walks pass over an account without a rate, and count from the last that has one', async () => {
  // Each pair is the price of a physical card and the insurance percentage. Zero means no rate.
  const plans = {
    Distributor: [110, 8],
    'Super Distributor': [0, 0],
    'White Label': [100, 15],
    Administrator: [97, 15],
  };
  for (const [name, rates] of Object.entries(plans))
    await execute('UPDATE plans SET uti_ewallet_physical = ?, insurance = ? WHERE name = ?', [
      ...rates,
      name,
    ]);
  // The distributor's 110 is above the retailer's 107, so he earns nothing, but the count goes on
  // from him: 110 - 100 = 10 for the white label, then 100 - 97 = 3 for the administrator.
  assert.deepEqual(await gained(() => card('U2')), { RT1000001: -107, WL1000001: 10, ADMIN: 3 });
  const policy = { order_id: 'P2', ref_id: 'R2' };
  await hook('insurance_debit', { ...policy, amount: 1 });
  const payout = () => hook('insurance_payout', { ...policy, payout_amount: 1000 });
  // The retailer has 10 percent of 1000. The distributor's 8 earns nothing but is the new base, so
  // the white label gets 15 - 8 = 7 percent, or 70, and the administrator 15 - 15 = 0.
  assert.deepEqual(await gained(payout), { RT1000001: 100, WL1000001: 70 });
});

const HERE = { latitude: '18.520430', longitude: '73.856743' };

test('an onboarding keeps its fee only when it makes the agent', async () => {
  const activate = () => paying('insurance', 'activate', HERE, second_retailer);
  await world.next('rechpay/agent_onboarding', 'refused');
  const refused = async () =>
    assert.match((await activate()).message, /not match\. Your money was returned\.$/);
  assert.deepEqual(await gained(refused), {});
  // Two late answers keep both activations under way together, so both get past the check for an
  // existing agent.
  await world.next('rechpay/agent_onboarding', 'late', 2);
  // Sorting puts undefined last, so the order of the codes does not depend on which call won.
  const both = async () =>
    assert.deepEqual((await times(2, activate)).map(({ code }) => code).sort(), ['ALREADY', undefined]);
  // Both calls paid 199, but the loser's fee came back; the winner's went to the administrator.
  assert.deepEqual(await gained(both), { RT1000002: -199, ADMIN: 199 });
  assert.equal(
    (await world.call('utiagent', 'status', {}, second_retailer)).results.agent_id,
    'AG9820010006',
  );
});

test('a fee whose activation broke off comes back once, unless it is the only one of an agent', async () => {
  // No agent; an agent who has paid again; an agent who has not.
  for (const user of ['DT1000001', 'RT1000002', 'RT1000001']) {
    // Takes the fee and does nothing more, which is the state left behind when an activation stops
    // right after the payment.
    const buyer = (await account_by_username(user))!;
    await as_request(() =>
      take_fee({ buyer, amount: paise(199), order_id: `LOST${user}` }, 'INSURANCE', 'Purchase'),
    );
  }
  const job = () => gained(() => world.job('insurance'));
  // The fees are still fresh, and their activations might be running, so the job leaves them
  // alone.
  assert.deepEqual(await job(), {});
  await execute("UPDATE paymentreq SET date_time = NOW() - INTERVAL 11 MINUTE WHERE mode = 'INSURANCE'");
  // The second of two taps may come a moment after the one that made the agent.
  await execute(
    "UPDATE paymentreq SET date_time = date_time + INTERVAL 2 SECOND WHERE reference = 'INSLOSTRT1000002'",
  );
  // RT1000001 is an agent and this is his only fee, so it stays. RT1000002 gets the later of his
  // two back.
  assert.deepEqual(await job(), { DT1000001: 199, RT1000002: 199 });
  assert.deepEqual(await job(), {});
});

test('a fee that the owner has earned does not come back, whatever error followed its commit', async () => {
  // The order id follows a prefix of three letters in the reference. This one belongs to the
  // activation that succeeded above.
  const order_id = await fetch_value<string>(
    "SELECT SUBSTRING(reference, 4) FROM paymentreq WHERE remark LIKE 'Insurance Service Activation Commission%'",
  );
  const fee = { buyer: second_retailer, amount: paise(199), order_id: order_id! };
  assert.deepEqual(await gained(() => as_request(() => return_insurance_fee(fee))), {});
});

test('nobody sells from another shop’s wallet, and who opens a new account can be an agent again', async () => {
  const give = ({ id }: { id: number }, mobile_no: string, status = 'approved') =>
    execute('UPDATE loginusers SET mobile_no = ?, status = ? WHERE id = ?', [mobile_no, status, id]);
  await give(retailer, '9611100001');
  // With the retailer's number the distributor is given the retailer's agent id. The account
  // object was read at the start, so it still holds the old number.
  await give(distributor, retailer.mobile_no);
  const activate = () => paying('insurance', 'activate', HERE, distributor);
  const refused = async () => assert.match((await activate()).message, /^Somebody else is an agent/);
  assert.deepEqual(await gained(refused), {});
  // Once the retailer is no longer approved he does not count as a holder, and make_agent takes
  // the id from his row.
  await give(retailer, '9611100001', 'Rejected');
  assert.equal((await activate()).status, true);
  assert.equal(await fetch_value('SELECT insurance_id FROM loginusers WHERE id = ?', [retailer.id]), null);
  await execute('UPDATE loginusers SET insurance_id = DEFAULT, insurance_active = DEFAULT WHERE id = ?', [
    distributor.id,
  ]);
  await execute(
    "UPDATE loginusers SET insurance_id = 'AG9820010005', insurance_active = 'YES' WHERE id = ?",
    [retailer.id],
  );
  await give(distributor, distributor.mobile_no);
  await give(retailer, retailer.mobile_no);
});

test('an older registration holds, whatever the provider says', async () => {
  await execute("UPDATE loginusers SET ew_active = 'YES', ew_id = 'OLD1' WHERE username = 'DT1000001'");
  await world.next('rechpay/agent_onboarding', 'refused');
  // No digit is left of 'north', so the request fails before the provider is asked, and the queued
  // refusal still waits for the next activation.
  assert.equal(
    (await paying('utiagent', 'activate', { ...HERE, latitude: 'north' }, distributor)).code,
    'BAD_INPUT',
  );
  assert.equal((await paying('utiagent', 'activate', HERE, distributor)).results.agent_id, 'OLD1');
});

test('who keeps guessing is turned away unlogged, and the provider is still heard', async () => {
  // Earlier hooks have left counts and log rows; both numbers below need an empty start.
  await execute('DELETE FROM api_throttle');
  await execute('DELETE FROM api_hook_log');
  const guesses = await times(21, () => hook('insurance_balance', { token: 'guess' }));
  // Of 21 guesses at once one is turned away, and it leaves no row: the log holds 20.
  assert.equal(guesses.filter(({ http }) => http === 429).length, 1);
  assert.equal(await fetch_value('SELECT COUNT(*) FROM api_hook_log'), 20);
  assert.equal((await hook('insurance_balance', {})).status, 'Success');
});
