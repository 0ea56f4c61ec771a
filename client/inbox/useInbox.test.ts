/*
 * Checks, on bare ids, how a fetched page is merged into the messages already shown.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { InboxMessage } from './notifications.ts';
import { joined } from './useInbox.ts';

/** Messages from one id down to another. */
const down = (from: number, to: number) =>
  Array.from({ length: from - to + 1 }, (_, at) => ({ id: from - at }) as InboxMessage);

test('a fresh first page leaves older messages where they are, and a gap nowhere', () => {
  // A full page is 30 messages. In the first case 62 to 33 meets the shown list, so 32 to 1 stay
  // below it; 99 to 70 meets nothing and replaces it; three messages are less than a page, so
  // nothing older is left.
  const cases: [name: string, ...Parameters<typeof joined>, expected: InboxMessage[]][] = [
    ['news on top', down(60, 1), down(62, 33), 0, down(62, 1)],
    [
      'one was removed elsewhere',
      down(60, 1),
      [...down(60, 41), ...down(39, 30)],
      0,
      [...down(60, 41), ...down(39, 1)],
    ],
    ['more news than a page', down(60, 1), down(99, 70), 0, down(99, 70)],
    ['all others are gone', down(60, 1), down(60, 58), 0, down(60, 58)],
    ['a later page after news', down(60, 31), down(32, 3), 30, down(60, 3)],
  ];
  for (const [name, shown, page, offset, expected] of cases)
    assert.deepEqual(joined(shown, page, offset), expected, name);
});
