/*
 * Plays the order desk through against one started world. Most tests sell a recharge of their own
 * as the retailer, act on it as administrator or staff, and then check the answer, the money
 * booked and the story told. The database and the rights of the staff member are shared, so each
 * test uses another number and the rights are set anew before they are tried. The last test adds
 * up all recharges, those of the earlier tests included.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { DeskOrder, OrderEvent } from '../../../contract/order-desk.ts';
import { start_world } from '../../../test/world.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { mainadmin, retailer, staff } = world.accounts;
const { t_pin } = mainadmin;

/**
 * Calls go out as the main administrator unless another account is given, as the tests of staff
 * rights do.
 */
const admin = (action: string, fields: Record<string, unknown> = {}, who = mainadmin) =>
  world.call('admin', action, fields, who);

/**
 * The early from_date keeps the range of days from deciding the result, so that only the text and
 * the caller's rights do.
 */
const search = async (search_input: string, who = mainadmin): Promise<DeskOrder[]> =>
  (await admin('recharges', { from_date: '2000-01-01', search_input }, who)).results;

/** A recharge of 199 that was placed some minutes ago. */
async function sell(number: string): Promise<DeskOrder> {
  const fields = { number, operator: '1', amount: 199, t_pin: retailer.t_pin };
  assert.equal((await world.call('recharge', 'submit', fields, retailer)).status, true);
  await execute('UPDATE recharges SET time = time - INTERVAL 6 MINUTE WHERE number = ?', [number]);
  // The list comes newest first, so this is the order just placed even if the number was sold
  // before.
  const [order] = await search(number);
  return order!;
}

/**
 * Debits count up and other entries down, which leaves what the order still costs the retailer:
 * '196.01' for a recharge of 199 that stands, '0.00' once it is refunded.
 */
const paid = async ({ order_id }: DeskOrder) =>
  fetch_value(
    "SELECT SUM(IF(type = 'debit', amount, -amount)) FROM paymentreq WHERE user = ? AND reference = ?",
    [...[retailer.username, `TXN${order_id}`]],
  );

/**
 * Replaces the whole list of rights, so nothing granted by an earlier call is left.
 */
const allow = (...perms: string[]) =>
  execute('UPDATE staff_perms SET perms = ? WHERE user_id = ?', [JSON.stringify(perms), staff.id]);

test('a complaint is followed from the number to the refund, and the story tells all of it', async () => {
  const order = await sell('9830010096');
  // Spaces in the number, the order id, the last digits and plain words must all lead to this one
  // order. A search that found a second order would fail as well, and the text serves as the
  // message that tells which one did.
  for (const text of ['98300 10096', order.order_id, '0010096', 'ravi jad'])
    assert.deepEqual(
      (await search(text)).map(({ id }) => id),
      [order.id],
      text,
    );
  assert.match((await admin('recharge_check', { id: order.id })).message, /^No final answer yet/);

  // Only the second provider is offered, since the first already has the order. As never_sent is
  // false, sending it again carries a risk that has to be confirmed below.
  const { apis, never_sent, reason } = (await admin('recharge_resend_options', { id: order.id })).results;
  assert.deepEqual(
    [apis, never_sent, reason],
    [[{ api_id: 2, name: 'Simulated Two', code: '201' }], false, ''],
  );
  const resend = (fields: object) => admin('recharge_resend', { id: order.id, api_id: 2, t_pin, ...fields });
  // Each refusal leaves out or falsifies one thing: the PIN, the confirmed risk, and the provider
  // the screen believed to hold the order, 3 instead of 1. The call that succeeds must come last,
  // because it moves the order to provider 2.
  assert.equal((await resend({ risk: '1', t_pin: '' })).code, 'BAD_PIN');
  assert.equal((await resend({ risk: '' })).code, 'CONFIRM');
  assert.equal((await resend({ risk: '1', seen_api: 3 })).code, 'BUSY');
  assert.match((await resend({ risk: '1' })).message, /still pending/);
  // It speaks for the order no longer.
  const report = `${world.url}/portal_api/callback.php/1?status=SUCCESS&order_id=${order.order_id}`;
  // A late success from the first provider would otherwise settle an order that the second now
  // holds.
  assert.equal((await fetch(report)).status, 404);

  const force = (status: string, fields: object = {}) =>
    admin('recharge_force', { id: order.id, status, note: 'asked by phone', t_pin, ...fields });
  // Whoever saw it at the first provider does not know that the second may be carrying it out.
  assert.equal((await force('failed', { seen: 'pending', seen_api: 1 })).code, 'CHANGED');
  // What goes back is the 196.01 that was debited, not the face amount of 199.
  assert.equal((await force('failed')).message, 'Pending -> failed: refunded Rs.196.01.');
  assert.equal((await force('failed')).code, 'NO_CHANGE');
  // Somebody still looks at the order as it was before.
  assert.equal((await force('success', { seen: 'pending' })).code, 'CHANGED');
  // Had the repeated 'failed' paid out a second time, this would be '-196.01'.
  assert.equal(await paid(order), '0.00');
  const [notice] = (await world.call('notify', 'list', {}, retailer)).results.items;
  assert.equal(notice.title, 'Recharge failed');

  const { events } = (await admin('recharge_logs', { id: order.id })).results;
  // Each event is cut down to a short text by its kind. One that is neither money nor a decision
  // and names no provider becomes false, which fails the comparison below.
  const told = events.map((event: OrderEvent) => {
    if (event.kind === 'money') return `${event.side} ${event.amount}`;
    if (event.kind === 'decision') return event.words;
    return 'provider' in event && `${event.kind} ${event.provider}`;
  });
  // Once by hand, and before each try to send it again.
  const asked = Array(3).fill('call Simulated One');
  // The order of the entries is part of the test: the debit stands before the first call, and the
  // refund follows the decision that caused it.
  assert.deepEqual(told, [
    ...['debit 196.01', 'call Simulated One', ...asked, 'moved Simulated Two', 'call Simulated Two'],
    ...['failed: asked by phone', 'credit 196.01'],
  ]);
});

test('a dispute is decided once, and nothing else can be refunded by it', async () => {
  const order = await sell('9830011000');
  const decide = (decision: string) => admin('recharge_dispute', { id: order.id, decision });
  // No dispute is open yet and the order already has its final status, so there is nothing to
  // decide and nothing to ask.
  assert.equal((await decide('accept')).code, 'NO_CHANGE');
  assert.equal((await admin('recharge_check', { id: order.id })).code, 'NO_CHANGE');
  // Who complains can also report it in the provider's name; whoever decides must not take that for proven.
  const another = '\u2028[2026-01-01 10:00:00][Simulated Two] callback received: {"status":"FAILED"}';
  // The extra field opens with U+2028, a line separator, and goes on like a log entry of the other
  // provider. If the story were split there, the list below would hold two callbacks instead of
  // the single unproven one.
  const report = new URLSearchParams({ status: 'FAILED', order_id: order.order_id, another });
  await fetch(`${world.url}/portal_api/callback.php/1?${report}`);
  const story: OrderEvent[] = (await admin('recharge_logs', { id: order.id })).results.events;
  assert.deepEqual(
    story.flatMap((event) => (event.kind === 'callback' ? [event.proven] : [])),
    [false],
  );
  await execute("UPDATE recharges SET is_dispute = 'Yes' WHERE id = ?", [order.id]);
  // Four decisions are sent at once and exactly one may win. Which one is left to chance, so the
  // end accepts either outcome: accepted means failed and '0.00', rejected means success and
  // '196.01'.
  const answers = await Promise.all(['accept', 'reject', 'accept', 'reject'].map(decide));
  assert.equal(answers.filter(({ status }) => status).length, 1);
  const [now] = await search(order.order_id);
  const accepted = now?.is_dispute === 'Success';
  assert.deepEqual([now?.status, await paid(order)], accepted ? ['failed', '0.00'] : ['success', '196.01']);
});

test('staff see and do exactly what their rights say', async () => {
  const order = await sell('9830012093');
  const { id } = order;
  // The order matters: each set of rights below opens the first so many tries and no others. With
  // most = 2 the list and the check are allowed, and everything from index 2 on must be FORBIDDEN.
  const tries: Array<[action: string, fields: object]> = [
    ['recharges', {}],
    ['recharge_check', { id }],
    ['recharge_dispute', { id, decision: 'reject' }],
    ['recharge_force', { id, status: 'failed', t_pin: staff.t_pin }],
    ['recharge_resend', { id, api_id: 2, t_pin: staff.t_pin }],
    ['recharge_logs', { id }],
    ['apis', {}],
    ['operators_bulk', { ids: [1], op: 'active', value: '0' }],
    ['plan_get', { name: 'Retailer' }],
  ];
  // The right to decide disputes stands alone here and still opens three tries, so it brings
  // viewing and checking with it.
  for (const [rights, most] of [
    [['support'], 0],
    [['view_orders'], 1],
    [['view_orders', 'check_status'], 2],
    [['dispute_decide'], 3],
  ] as const) {
    await allow(...rights);
    const codes: unknown[] = [];
    // Only FORBIDDEN counts as a refusal by rights; an allowed call may still fail for another
    // reason, such as a dispute that is not open.
    for (const [action, fields] of tries)
      codes.push((await admin(action, { ...fields }, staff)).code === 'FORBIDDEN');
    assert.deepEqual(
      codes,
      tries.map((_, at) => at >= most),
      rights.join(),
    );
  }
  const list = await admin('recharges', { search_input: order.number }, staff);
  // The words are looked for in the JSON text of the whole answer, so a total beside the rows or a
  // provider's name inside a remark would be found too.
  const hidden = ['api_name', 'balance', 'debit_amt', 'profit', 'total_amount', 'Simulated'];
  assert.deepEqual(
    hidden.filter((word) => JSON.stringify(list).includes(word)),
    [],
  );
  assert.equal(list.results[0].amount, '199.00');

  // Of a code that came as the reference he reads the end, and could ask for one more letter after the other.
  await execute("UPDATE recharges SET ref_id = '7K2MXQ4T9' WHERE id = ?", [id]);
  const found = async (text: string) => [(await search(text)).length, (await search(text, staff)).length];
  // Each pair is administrator, then staff: the last five letters find the order for the
  // administrator alone, the whole code finds it for both.
  assert.deepEqual(
    [await found('XQ4T9'), await found('7K2MXQ4T9')],
    [
      [1, 0],
      [1, 1],
    ],
  );
});

test('the list adds up everything that its filter finds', async () => {
  // Whose orders, the shop tells by its number.
  const all = await admin('recharges', { username: retailer.mobile_no, limit: 1 });
  // This counts the whole table without a condition, so the comparison holds only while every
  // recharge belongs to this retailer and falls within the default days. The limit of 1 above
  // shows that the totals do not come from the page.
  const [row] = await fetch_all('SELECT COUNT(*) AS n, SUM(amount) AS amount FROM recharges');
  assert.deepEqual([all.results.length, all.total_txns, all.total_amount], [1, row!.n, row!.amount]);
  const failed = await admin('recharges', { status: 'failed', api_id: '2', operator: '1' });
  assert.equal(failed.sum.success, '0.00');
  // With one status asked for, its sum must be the whole total and the other states must be zero.
  assert.equal(failed.sum.failed, failed.total_amount);
  assert.deepEqual(failed.counts, { success: 0, pending: 0, failed: failed.total_txns });
});
