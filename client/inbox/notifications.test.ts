/*
 * Runs the notification store against a mocked fetch and mocked timeouts. Each test puts ids into
 * a fake inbox, polls, then reads the toasts or the unread count back. A first poll only sets the
 * count and the highest id seen, so tests that expect a toast poll once before its message
 * arrives. The store is module state that outlives a test, hence the reset in each fake inbox.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import {
  dismissToast,
  dropPoll,
  pollNotifications,
  resetNotifications,
  shownToasts,
  toldOnScreen,
  unreadCount,
} from './notifications.ts';

/** An inbox that answers like the service: newest first, at most five, nothing for a first poll. */
function inbox(t: test.TestContext) {
  const ids: number[] = [];
  let hold: Promise<void> | undefined;
  t.mock.method(globalThis, 'fetch', async (_url: string, request: RequestInit) => {
    const { after_id } = JSON.parse(String(request.body));
    const items = ids
      .filter((id) => after_id > 0 && id > after_id)
      .toReversed()
      .slice(0, 5);
    // Built before the wait, so a held answer keeps the ids of the moment it was asked for.
    const results = {
      unread: ids.length,
      latest_id: Math.max(0, ...ids),
      items: items.map((id) => ({
        id,
        read: false,
        title: 'Recharge successful',
        body: `Order ${id} is done`,
        created_at: id < 20 ? '2026-01-01 10:00:00' : '2099-01-01 10:00:00',
      })),
    };
    await hold;
    return Response.json({ status: true, message: 'Successfully', results });
  });
  t.mock.timers.enable({ apis: ['setTimeout'] });
  resetNotifications();
  return {
    receive: (...more: number[]) => ids.push(...more),
    clear: () => ids.splice(0),
    /** A poll whose answer comes only after something else has happened. */
    async pollDuring(event: () => void) {
      const held = Promise.withResolvers<void>();
      hold = held.promise;
      const late = pollNotifications();
      // Runs while the poll is unanswered: the store then finds that `running` no longer holds
      // that poll's symbol and drops the answer.
      event();
      held.resolve();
      await late;
    },
  };
}

const toastIds = () => shownToasts().map((toast) => toast.id);

test('only what arrives after sign-in is shown as a toast, each for eight seconds of its own', async (t) => {
  const { receive } = inbox(t);
  receive(1, 2, 3, 4);
  await pollNotifications();
  assert.deepEqual([toastIds(), unreadCount()], [[], 4]);

  receive(5, 6, 7, 8, 9);
  await pollNotifications();
  // The answer lists 9 down to 5; the store sorts it upwards and keeps three, so 8 and 9 are
  // counted but get no toast.
  assert.deepEqual([toastIds(), unreadCount()], [[5, 6, 7], 9]);
  // Leaves 5 on top with its timer untouched; 7 starts its own 8,000 ms only when 5 goes.
  dismissToast(6);
  t.mock.timers.tick(7_999);
  assert.deepEqual(toastIds(), [5, 7]);
  t.mock.timers.tick(1);
  assert.deepEqual(toastIds(), [7]);
  t.mock.timers.tick(7_999);
  assert.deepEqual(toastIds(), [7]);
  t.mock.timers.tick(1);
  assert.deepEqual(toastIds(), []);
});

test('what a screen has told already comes as read and without a toast, once', async (t) => {
  const { receive } = inbox(t);
  receive(1);
  await pollNotifications();
  toldOnScreen('Recharge successful', 'Order 2');
  // Nobody polls while the app is away.
  t.mock.timers.tick(600_000);
  toldOnScreen('Recharge successful', 'Order 20');
  receive(2, 3);
  await pollNotifications();
  // The answer says 3 unread, and message 2, already told, takes one off.
  assert.deepEqual([toastIds(), unreadCount()], [[3], 2]);

  toldOnScreen('Recharge successful', 'Order 3');
  assert.deepEqual([toastIds(), unreadCount()], [[], 1]);
  receive(20);
  await pollNotifications();
  // Dated 2099, message 20 is far beyond the two minutes for which a told text counts.
  assert.deepEqual(toastIds(), [20]);
});

test('the first message after an emptied inbox is new', async (t) => {
  const { receive } = inbox(t);
  await pollNotifications();
  // The empty answer has latest_id 0, but the store goes on from 1, so 31 isn't taken for part of
  // a first poll.
  receive(31);
  await pollNotifications();
  assert.deepEqual(toastIds(), [31]);
});

test('an answer that was asked for the last person does not reach the next one', async (t) => {
  const { receive, pollDuring } = inbox(t);
  receive(1, 2);
  await pollDuring(resetNotifications);
  assert.equal(unreadCount(), 0);
  await pollNotifications();
  assert.equal(unreadCount(), 2);
});

test('what a dropped poll would have told is told by the next one', async (t) => {
  const { receive, pollDuring } = inbox(t);
  await pollNotifications();
  receive(7);
  // Leaves highestId at 1, so the next poll asks after the same id and gets 7 again.
  await pollDuring(dropPoll);
  assert.deepEqual(toastIds(), []);
  await pollNotifications();
  assert.deepEqual(toastIds(), [7]);
});
