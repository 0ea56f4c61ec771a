import assert from 'node:assert/strict';
import test from 'node:test';
import { setImmediate } from 'node:timers/promises';
import { fair_line } from './fair-line.ts';

/** A line whose work ends when it is told to. */
function slow_line(in_line: ReturnType<typeof fair_line>) {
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

const LINES = {
  'whoever comes once waits for one of each other': {
    line: fair_line(2),
    order: ['crowd', 'crowd', 'crowd', 'shop', 'distributor', 'crowd', 'shop'],
  },
  'where work may take long, nobody gets all places': {
    line: fair_line(2, { keep_one: true }),
    order: ['crowd', 'shop', 'crowd', 'distributor', 'shop', 'crowd', 'crowd'],
  },
};

for (const [what, { line, order }] of Object.entries(LINES))
  test(what, async () => {
    const { begun, send, end_first } = slow_line(line);
    for (const who of ['crowd', 'crowd', 'crowd', 'crowd', 'shop', 'distributor', 'shop']) send(who);
    assert.deepEqual(begun, order.slice(0, 2));
    while (begun.length < 7) await end_first();
    assert.deepEqual(begun, order);
  });

test('whoever comes once goes before a crowd that comes again and again', async () => {
  const { begun, send, end_first } = slow_line(fair_line(1));
  const crowd = Array.from({ length: 20 }, (_, at) => `one of many ${at}`);
  for (const one of [...crowd, ...crowd, ...crowd]) send(one);
  while (begun.length < 22) await end_first();
  send('shop');
  await end_first();
  assert.equal(begun.at(-1), 'shop');
});

test('whoever waits too long gives up, and his place in the line goes to others', async () => {
  const { begun, send, end_first } = slow_line(fair_line(1, { most_ms: 30 }));
  send('crowd');
  await assert.rejects(send('crowd'), /No turn/);
  send('shop');
  await end_first();
  assert.deepEqual(begun, ['crowd', 'shop']);
});
