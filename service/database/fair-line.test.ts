/*
 * Drives `fair_line` on a clock moved by hand, so that the order of turns follows from exact
 * numbers and not from the speed of the machine. `slow_line` notes who begins; its `end_first`
 * moves the clock, ends the oldest work and lets the line pass the place on. The tests compare the
 * noted order with the one that fair shares give.
 */
import assert from 'node:assert/strict';
import test, { mock } from 'node:test';
import { setImmediate } from 'node:timers/promises';
import { fair_line } from './fair-line.ts';

let clock = 0;
// The line only uses differences, so the clock may run on from test to test. Timers stay real:
// `most_ms` still counts true milliseconds.
mock.method(performance, 'now', () => clock);

/** A line whose work ends when it is told to, and has taken ten milliseconds then, or as many as are said. */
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
    async end_first(took = 10) {
      clock += took;
      ends.shift()!();
      // The line frees the place and calls the next one in microtasks; by the next immediate,
      // whoever is next stands in `begun`.
      await setImmediate();
    },
  };
}

const LINES = {
  'whoever comes once waits for one of each other': {
    line: fair_line(2),
    order: ['crowd', 'crowd', 'shop', 'distributor', 'shop', 'crowd', 'crowd'],
  },
  'where work may take long, nobody gets all places': {
    line: fair_line(2, { keep_one: true }),
    order: ['crowd', 'shop', 'distributor', 'crowd', 'shop', 'crowd', 'crowd'],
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

test('whoever wants little waits for nobody in a crowd that comes again and again', async () => {
  const { begun, send, end_first } = slow_line(fair_line(1));
  const crowd = Array.from({ length: 20 }, (_, at) => `one of many ${at}`);
  for (const one of [...crowd, ...crowd, ...crowd, ...crowd]) send(one);
  // Now 41 works have ended and each of the twenty has used at least 20 ms. The shop starts at 0
  // and uses 14 ms at most below, so it stays ahead of them.
  while (begun.length < 42) await end_first();
  // A sale is many short statements, and each is sent once the one before is answered.
  for (let statement = 0; statement < 15; statement++) {
    send('shop');
    await end_first(statement === 0 ? 10 : 1);
    assert.equal(begun.at(-1), 'shop');
  }
});

test('one long work puts nobody behind all others for as long', async () => {
  const { begun, send, end_first } = slow_line(fair_line(1));
  send('shop');
  for (let work = 0; work < 100; work++) for (const one of ['one', 'two']) send(one);
  send('shop');
  await end_first(5_000);
  while (begun.length < 202) await end_first();
  // Three callers wait, so 5000 ms raise the level to 5000 / 3 = 1667, and the shop is held to 20
  // above it, 1687. The others begin 500 below the level, at about 1167, and need some 52 works of
  // 10 ms each to catch up. So the shop's second turn comes after about 104 works, not after all
  // 200.
  assert.ok(begun.lastIndexOf('shop') < 150);
});

test('whoever waits too long gives up, and his place in the line goes to others', async () => {
  const { begun, send, end_first } = slow_line(fair_line(1, { most_ms: 30 }));
  send('crowd');
  await assert.rejects(send('crowd'), /No turn/);
  send('shop');
  await end_first();
  assert.deepEqual(begun, ['crowd', 'shop']);
});
