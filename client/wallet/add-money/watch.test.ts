/*
 * Checks that a success which askOrder has told on screen does not return as an inbox toast. The
 * notifications module keeps its state between calls, so it is reset before and after.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { pollNotifications, resetNotifications, shownToasts } from '../../inbox/notifications.ts';
import { askOrder } from './watch.ts';

test('the inbox does not say once more what the screen of a top-up has said', async (t) => {
  t.mock.timers.enable({ apis: ['setTimeout'] });
  const message = (id: number, sum: string) => ({
    id,
    read: false,
    title: 'Money added to wallet',
    created_at: '2026-01-01 10:00:00',
    body: `₹${sum} added to your wallet. Wallet balance ₹2000.00.`,
  });
  t.mock.method(globalThis, 'fetch', async (_url: string, request: RequestInit) => {
    const { action, after_id } = JSON.parse(String(request.body));
    // A poll without after_id gets latest_id 4, one with it gets 6.
    const results = {
      order_status: { state: 'success', amount: '1490.00' },
      poll: { unread: 2, latest_id: after_id ? 6 : 4, items: [message(6, '500.00'), message(5, '1490.00')] },
    }[String(action)];
    return Response.json({ status: true, message: 'Successfully', results });
  });
  resetNotifications();
  await pollNotifications();
  await askOrder('order_1');
  await pollNotifications();
  // Message 5 has the ₹1490.00 that askOrder told of. Message 6 shares its title but not its sum,
  // and must still appear.
  assert.deepEqual(
    shownToasts().map(({ id }) => id),
    [6],
  );
  resetNotifications();
});
