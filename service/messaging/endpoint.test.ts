/*
 * Checks the inbox from the member's side: wallet movements and sales put messages into it, and
 * the notify actions poll, list, mark and remove them. Long inboxes are written by SQL. The tests
 * share one world and its accounts, so those that compare totals clear the inbox first or follow
 * one that has.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { type InboxMessage, MOST_COUNTED } from '../../contract/inbox.ts';
import { paise } from '../../contract/money.ts';
import { partner_api } from '../../test/partner.ts';
import { start_world } from '../../test/world.ts';
import { as_request } from '../frame/request.ts';
import { wallet_move } from '../money/ledger.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;

/**
 * Moves money in the ledger itself, which is what writes the message. Mode and amount make up the
 * reference, such as "OFFER7".
 */
const credit = (rupees: number, mode: string, remark: string) =>
  as_request(() =>
    wallet_move(retailer, {
      type: 'credit',
      amount: paise(rupees),
      mode,
      reference: `${mode}${rupees}`,
      remark,
    }),
  );
const refund = (rupees: number) => credit(rupees, 'OFFER', 'Refund of a trial');

test('the inbox brings what is new, and what was removed stays away', async () => {
  await world.call('notify', 'clear', {}, retailer);
  const first = (await world.call('notify', 'poll', { after_id: 0 }, retailer)).results;
  // Removed messages do not count for the latest id either, so it falls back to 0.
  assert.deepEqual(first, { unread: 0, latest_id: 0, items: [] });
  for (let n = 1; n <= 7; n++) await refund(n);
  // Asks after id 1 because a poll after 0 brings counts but no items.
  const { unread, items, latest_id } = (await world.call('notify', 'poll', { after_id: 1 }, retailer))
    .results;
  // Seven are unread, but a poll hands out five at most, beginning with the newest, the one of ₹7.
  assert.deepEqual([unread, items.length, items[0].id, items[0].title], [7, 5, latest_id, 'Refund received']);
  assert.match(items[0].body, /^₹7\.00 refunded to your wallet \(offer\)\. Wallet balance ₹[\d.]+\.$/);

  // Another member's calls with this id must leave the message unread and in its place; the total
  // of 6 below depends on it.
  for (const action of ['read', 'delete'])
    await world.call('notify', action, { id: items[1].id }, second_retailer);
  await world.call('notify', 'read', { id: latest_id }, retailer);
  await world.call('notify', 'delete', { id: latest_id }, retailer);
  const list = (await world.call('notify', 'list', { kind: 'activity' }, retailer)).results;
  // The newest was read and then removed: 7 − 1 = 6, all of them unread.
  assert.deepEqual([list.total, list.unread], [6, 6]);
  assert.equal((await world.call('notify', 'list', { kind: 'admin' }, retailer)).results.total, 0);
});

test('a movement of a wallet reads as a payment or a transfer only when it was one', async () => {
  const cases = [
    ['debit', 'COUPON', 'TXN1', 'Payment successful', '₹3.00 debited for UTI token'],
    [
      'debit',
      'COMMISSION',
      'TXN1',
      'Commission taken back',
      '₹3.00 of commission taken back: its order failed',
    ],
    ['debit', 'PORTAL', 'ADJ1', 'Wallet corrected', '₹3.00 debited by the office'],
    ['credit', 'PORTAL', 'ADJ2', 'Refund received', '₹3.00 refunded to your wallet by the office'],
  ] as const;
  for (const [type, mode, reference, title, body] of cases) {
    // The remark is the same in all cases, so the differences in wording must come from type, mode
    // and reference.
    const movement = { type, amount: paise(3), mode, reference, remark: 'Refund' };
    await as_request(() => wallet_move(retailer, movement));
    const [item] = (await world.call('notify', 'list', {}, retailer)).results.items;
    // Only the first sentence is compared, as the balance after it changes. The point in "3.00"
    // has no space behind it and does not split.
    assert.deepEqual([item.title, item.body.split('. ')[0]], [title, body]);
  }
});

test('a leader’s commissions stand in his inbox, but neither count nor hide what he must hear of', async () => {
  await world.call('notify', 'clear', {}, retailer);
  await refund(8);
  // Six newer messages would fill the five places of a poll, if the unread one did not come first.
  for (let n = 1; n <= 6; n++) await credit(n, 'COMMISSION', 'A sale');
  const { unread, items } = (await world.call('notify', 'poll', { after_id: 1 }, retailer)).results;
  const told = items.map(({ title, read }: InboxMessage) => [title, read]);
  assert.deepEqual(
    [unread, told[0], told[1]],
    [1, ['Refund received', false], ['Commission received', true]],
  );
  assert.equal((await world.call('notify', 'list', {}, retailer)).results.total, 7);
});

test('what a partner’s program sells stands in his inbox, and rings nowhere', async () => {
  const { apipartner } = world.accounts;
  await world.call('notify', 'clear', {}, apipartner);
  const { api, order } = partner_api(world);
  for (const action of ['recharge', 'find_pan'])
    assert.equal((await api(action, order(action))).status, 'Success');
  // Two sales make two messages, both already read.
  const { unread, total } = (await world.call('notify', 'list', {}, apipartner)).results;
  assert.deepEqual([unread, total], [0, 2]);
});

test('a long inbox is read and cleared to its end', async () => {
  await world.call('notify', 'clear', {}, retailer);
  // More than two steps of 500, so marking has to go round three times: 500, 500 and 200.
  await world.sql.execute(
    "INSERT INTO app_notif (user_id, title, body, created_at) SELECT ?, 'Old', '', NOW() FROM seq_1_to_1200",
    [retailer.id],
  );
  await world.call('notify', 'read', { all: '1' }, retailer);
  assert.equal((await world.call('notify', 'poll', {}, retailer)).results.unread, 0);
  assert.equal((await world.call('notify', 'clear', {}, retailer)).results.removed, 1200);
});

test('an inbox too long to count still offers its next page', async () => {
  await world.sql.execute(
    `INSERT INTO app_notif (user_id, title, body, created_at) SELECT ?, 'Sold', '', NOW() FROM seq_1_to_${MOST_COUNTED + 50}`,
    [retailer.id],
  );
  const counts = async (offset: number) => {
    const { unread, total } = (await world.call('notify', 'list', { limit: 20, offset }, retailer)).results;
    return [unread, total];
  };
  // The inbox was cleared above and now holds 50 more than are counted, so the first page reports
  // the limit.
  assert.deepEqual(await counts(0), [MOST_COUNTED, MOST_COUNTED]);
  // The count reaches further as the offset grows, so near the limit the total shows that more
  // pages follow.
  assert.deepEqual(await counts(MOST_COUNTED - 20), [MOST_COUNTED, MOST_COUNTED + 50]);
});
