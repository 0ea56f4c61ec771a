/*
 * Calls the pages that a browser or gateway reaches without a session: the return page, the open
 * webhook, and Razorpay's payment page with its callback. All tests share one started world, and
 * the payment test goes through a whole order: create, open the page, pay, return, open the page
 * again.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { top_up_helpers } from '../../../test/top-ups.ts';
import { start_world } from '../../../test/world.ts';

const world = await start_world();
const { retailer } = world.accounts;
const { execute } = world.sql;
const { create, forget_limits, pay, row, visit } = top_up_helpers(world);

// The tests share one world, so calls counted in one would otherwise use up the limits of the
// next.
beforeEach(forget_limits);

test('the return page leads to the named screen with harmless values only', async () => {
  // "constructor" is a property that every object inherits, so the screen must be looked up among
  // own keys only. The opid "<b" does not fit the allowed characters and is dropped, and
  // encrypted_data travels on only as back=docs.
  const cases = [
    ['to=constructor', '/user/wallet?tab=add'],
    ['status=Paid+up', '/user/wallet?tab=add&status=Paid+up'],
    ['to=nsdl&txid=AB12&status=Success&opid=%3Cb', '/user/nsdl-pan?txid=AB12&status=Success'],
    ['to=uti&encrypted_data=x', '/user/uti-pan?back=docs'],
  ];
  for (const [query, route] of cases) {
    const { status, headers } = await visit(`pay_return.php?${query}`);
    assert.deepEqual([status, headers.get('location')], [303, `${world.url}/#${route}&returned=1`]);
  }
});

test('whoever calls the return page or the open webhook without end gets his answer, and no line in the log', async (t) => {
  const written = t.mock.method(console, 'error', () => {});
  // 130 calls are well over the 40 that the return page counts for one network, so many of them
  // are past the limit and must still be answered.
  const calls = Array.from({ length: 130 }, (_, at) => [
    visit(`pay_return.php?order=ORD10000${at}`),
    visit(`tezhook.php?order_id=ORD10000${at}`),
  ]);
  const answers = await Promise.all(calls.flat());
  // The set keeps the order of first appearance, and each pair begins with the return page: 303,
  // then 200.
  assert.deepEqual([...new Set(answers.map(({ status }) => status))], [303, 200]);
  assert.equal(written.mock.callCount(), 0);
});

test('the browser’s payment page needs its token, runs no script of a name, and its return credits', async () => {
  await execute('UPDATE loginusers SET owner_name = ? WHERE id = ?', [
    '</script><script>alert(1)',
    retailer.id,
  ]);
  const { order_id, pay_url } = (await create('razorpay', 300)).results;
  assert.equal((await fetch(pay_url.replace(/k=./, 'k=x'))).status, 404);
  const page = await (await fetch(pay_url)).text();
  assert.doesNotMatch(page, /<script>alert/);
  const { payment_id, signature } = await pay(order_id);
  const proof = {
    razorpay_order_id: order_id,
    razorpay_payment_id: payment_id,
    razorpay_signature: signature,
  };
  // The token covers the order and not the action, so the page's own address serves for the
  // callback once the action is changed.
  await fetch(pay_url.replace('rzp_page', 'rzp_cb'), {
    method: 'POST',
    body: new URLSearchParams(proof),
    redirect: 'manual',
  });
  assert.match(
    (await row(order_id)).remark!,
    /UTR\/RRN:\d{12} .* Date:\d\d-\d\d-\d{4} \d\d:\d\d:\d\d [AP]M$/,
  );
  // The order is credited by now, so its page leads back to the wallet and opens no second
  // checkout.
  assert.equal((await fetch(pay_url, { redirect: 'manual' })).status, 303);
});
