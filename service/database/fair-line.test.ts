import assert from 'node:assert/strict';
import test from 'node:test';
import { setImmediate } from 'node:timers/promises';
import { fair_line } from './fair-line.ts';

/** A line of two places, whose work ends when it is told to. */
function slow_line(most_ms?: number) {
  const in_line = fair_line(2, most_ms);
  const begun: string[] = [];
  const ends: (() => void)[] = [];
  const send = (who: string) =>
    in_line(who, () => {
      begun.push(who);
      return new Promise<void>((end) => ends.push(end));
    });
  return {
    begun,
    send,
    async end_first() {
      ends.shift()!();
      await setImmediate();
    },
  };
}

test('whoever comes once waits for one of each other, and nobody takes all places', async () => {
  const { begun, send, end_first } = slow_line();
  for (const who of ['crowd', 'crowd', 'crowd', 'crowd', 'shop', 'distributor', 'shop']) send(who);
  assert.deepEqual(begun, ['crowd', 'shop']);
  while (begun.length < 7) await end_first();
  assert.deepEqual(begun, ['crowd', 'shop', 'crowd', 'distributor', 'shop', 'crowd', 'crowd']);
});

test('whoever waits too long gives up, and his place in the line goes to others', async () => {
  const { begun, send, end_first } = slow_line(30);
  send('crowd');
  await assert.rejects(send('crowd'), /No turn/);
  send('crowd');
  await end_first();
  assert.deepEqual(begun, ['crowd', 'crowd']);
});
