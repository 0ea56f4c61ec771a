/*
 * Checks when a provider's "failed" may end an order, both at the moment of sale and when the
 * scheduled run asks later. For each case a small company with one fixed answer is started, the
 * provider's addresses are pointed at it, the sale or the run takes place, and the company is
 * closed again. The later cases are tables of sentence, HTTP status and age, tried on a waiting
 * order and, where an end is given, on a delivered one. Sales go through the first provider unless
 * a test reroutes them, so a test that does so must route them back.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { company_that_says } from '../../test/own-company.ts';
import { recharge_helpers } from '../../test/recharges.ts';
import { start_world } from '../../test/world.ts';
import { local_config } from '../frame/config.ts';
import { NO_SUCH_PAYMENT } from './mobikwik/wire.ts';

const world = await start_world();
const { execute, fetch_value } = world.sql;
const { cron, make_older, order_by_id, state_and_money, submit } = await recharge_helpers(world);

const [ONE, TEZ, MOBIKWIK] = await Promise.all(
  ['Simulated One', 'TezExchange', 'MobiKwik'].map((name) =>
    fetch_value<number>('SELECT api_id FROM apis WHERE api_name = ?', [name]),
  ),
);

// The provider's words for success and failure are set here, so any other status, such as
// PROCHANE, is neither and leaves the order pending.
await execute("UPDATE apis SET success_value = 'SAFAL', failed_value = 'ASAFAL' WHERE api_id = ?", [ONE!]);
// With a backup, a refusal by the main provider would send the order on, and its end would be that
// of the second attempt.
await execute('UPDATE operator_code SET backup_api_id = NULL');

const addresses = local_config().addresses as Record<string, string>;

/** Leads a provider's calls to a company that says this. */
async function lead(api_id: number, answer: object, http: number): Promise<() => void> {
  const company = await company_that_says(() => JSON.stringify(answer), http);
  // TezExchange is redirected in the local configuration as well as in its row, where its address
  // also carries a path.
  if (api_id === TEZ) addresses.tezexchange = company.address;
  await execute('UPDATE apis SET api_url = ?, status_check_url = ? WHERE api_id = ?', [
    `${company.address}${api_id === TEZ ? '/api/v1' : ''}`,
    company.address,
    api_id,
  ]);
  // Closing stops the company but leaves the addresses pointing at it, so lead has to be called
  // again before the next exchange.
  return company.close;
}

/**
 * Counts across all tests and gives each sale its own number: the first is 9820000001, the second
 * 9820000002.
 */
let sold = 0;

/** An order that waits at this provider, or was delivered by it. */
async function order_at(api_id: number, state: 'pending' | 'success', minutes: number): Promise<string> {
  // The order is sold at the first provider whichever one is being tested, and only then assigned
  // to api_id by SQL. PROCHANE leaves it pending, SAFAL delivers it.
  const close = await lead(ONE!, { status: state === 'pending' ? 'PROCHANE' : 'SAFAL' }, 200);
  const { order_id } = (await submit(`98${20_000_000 + ++sold}`)).results;
  close();
  await execute("UPDATE recharges SET api_id = ?, txn_id = 'THEIRS-1' WHERE order_id = ?", [
    api_id,
    order_id,
  ]);
  // Somebody denies it.
  await execute(
    `INSERT INTO callback_claims (order_id, api_id, state, opid, message, said, received_at)
     VALUES (?, ?, 'failed', '', '', '', NOW() + INTERVAL ? MINUTE)`,
    [order_id, api_id, minutes],
  );
  await make_older(order_id, minutes);
  return order_id;
}

const DAY = 1440;

test('a refusal ends an order at once, whatever HTTP status stands beside it, unless nobody waited for the end', async () => {
  // The word decides, even beside a 500, in both directions. Only 408 and 504 keep a refusal from
  // counting: they say that the waiting was given up, so the order may still go through.
  for (const [http, status, end] of [
    [200, 'ASAFAL', 'failed'],
    [401, 'ASAFAL', 'failed'],
    [500, 'ASAFAL', 'failed'],
    [503, 'ASAFAL', 'failed'],
    [408, 'ASAFAL', 'pending'],
    [504, 'ASAFAL', 'pending'],
    [500, 'SAFAL', 'success'],
    [500, 'PROCHANE', 'pending'],
  ] as const) {
    const close = await lead(ONE!, { status, message: 'Maintenance' }, http);
    const { results } = await submit(`98${20_000_000 + ++sold}`);
    close();
    assert.equal(results.state, end, `${status} ${http}`);
  }
});

test('MobiKwik may have paid a bill over which its server broke down, unless it says how that ended', async () => {
  // The provider and its code row have to change together. The join finds the new provider's row
  // by operator name and type; api_id alone would leave the operator with a code row of the former
  // provider.
  const route_to = (api_id: number) =>
    execute(
      `UPDATE operator_code o JOIN api_operator c USING (operator_name, operator_type)
       SET o.api_id = c.api_id, o.api_operator_id = c.api_operator_id WHERE o.operator_id = '1' AND c.api_id = ?`,
      [api_id],
    );
  await route_to(MOBIKWIK!);
  // An unsuccessful answer without a status word is a refusal at 200 but leaves the order open at
  // 500 or 503. RECHARGEFAILURE ends it even at 503.
  for (const [http, word, end] of [
    [200, '', 'failed'],
    [500, '', 'pending'],
    [503, '', 'pending'],
    [503, 'RECHARGEFAILURE', 'failed'],
  ] as const) {
    const answer = { success: false, data: { token: 'x', status: word }, message: { text: 'Server error' } };
    const close = await lead(MOBIKWIK!, answer, http);
    const { results } = await submit(`98${20_000_000 + ++sold}`);
    close();
    assert.equal(results.state, end, `${word} ${http}`);
  }
  // order_at sells through the first provider, so the tests below need operator 1 back there.
  await route_to(ONE!);
});

/** How a company says "failed" when it is asked, with this sentence. */
const FAILED = {
  // The transaction number is taken from the sentence when it is there: "THEIRS-1 failed" gives
  // THEIRS-1, while "Failed" gives 0. TezExchange's answer names the order whatever the sentence.
  [ONE!]: (message: string) => ({ status: 'ASAFAL', message, txid: /THEIRS-1/.exec(message)?.[0] ?? '0' }),
  [TEZ!]: (message: string) => ({ success: true, order_id: 'THEIRS-1', status: 'failed', message }),
  // Its sentence for an unknown payment stands alone.
  [MOBIKWIK!]: (text: string) =>
    text === NO_SUCH_PAYMENT
      ? { success: false, data: { token: 'x' }, message: { code: '1', text } }
      : { success: true, data: { token: 'x', status: 'RECHARGEFAILURE' }, message: { text } },
};

/**
 * The last two entries are the ends of a waiting and of a delivered order; without the last, only
 * the waiting one is tried. ['Failed', 200, 11 * DAY, 'pending', 'success'] means that after 11
 * days a plain "Failed" changes neither. Sentences with "Invalid" or "try after some time" are
 * here to show that such words alone do not keep a refusal from counting.
 */
const CASES: Array<[sentence: string, http: number, minutes: number, waits: string, delivered?: string]> = [
  ['', 200, 16, 'failed', 'failed'],
  ['Merchant not allowed by operator', 200, 16, 'failed', 'failed'],
  ['Invalid username or VC number', 200, 16, 'failed'],
  ['Operator rate limit, amount refunded', 200, 16, 'failed'],
  ['Failed. Please try after some time', 200, 16, 'failed'],
  ['Failed', 500, 16, 'pending', 'success'],
  ['Failed', 408, 16, 'pending', 'success'],
  ['Failed', 403, 9 * DAY, 'pending'],
  ['Failed', 200, 11 * DAY, 'pending', 'success'],
];

/** Where the company's own sentence is read. */
const IN_WORDS: typeof CASES = [
  ['No such transaction', 200, 16, 'failed', 'success'],
  ['Record not found at operator', 200, 16, 'failed', 'success'],
  ['Invalid API key', 200, 9 * DAY, 'pending', 'success'],
  ['Invalid token', 200, 9 * DAY, 'pending', 'success'],
];

/** Where it gives its number of the order. */
const WITH_NUMBER: typeof CASES = [
  ['THEIRS-1 failed', 500, 16, 'failed', 'failed'],
  ['Invalid API key for THEIRS-1', 500, 9 * DAY, 'pending', 'success'],
];

/**
 * Not knowing the payment ends an order that still waits, but does not take back one that was
 * delivered; the HTTP status makes no difference.
 */
const FORGOTTEN: typeof CASES = [
  [NO_SUCH_PAYMENT, 200, 16, 'failed', 'success'],
  [NO_SUCH_PAYMENT, 500, 16, 'failed', 'success'],
];

for (const [name, api_id, cases] of [
  ['a provider by form', ONE!, [...CASES, ...IN_WORDS, ...WITH_NUMBER]],
  ['TezExchange', TEZ!, CASES],
  ['MobiKwik', MOBIKWIK!, [...CASES, ...IN_WORDS, ...FORGOTTEN]],
] as const)
  test(`the later "failed" of ${name} ends an order in its time`, async () => {
    for (const [sentence, http, minutes, waits, delivered] of cases)
      for (const [state, end] of [
        ['pending', waits],
        ['success', delivered],
      ] as const) {
        if (!end) continue;
        const order_id = await order_at(api_id, state, minutes);
        // Must come after order_at, which points the first provider at a company of its own and
        // closes it.
        const close = await lead(api_id, FAILED[api_id]!(sentence), http);
        // Clears the throttle left by earlier rounds, so that it cannot keep this run from asking.
        await execute('DELETE FROM api_throttle');
        await cron();
        close();
        const told = `${state}: "${sentence}" ${http} after ${minutes} minutes`;
        assert.equal((await order_by_id(order_id))?.status, end, told);
        // A failed order must also have its money back: debits and refunds add up to nothing.
        if (end === 'failed') assert.equal((await state_and_money(order_id))[1], '0.00', told);
        // No later run asks about it.
        await make_older(order_id, 20 * DAY);
      }
  });
