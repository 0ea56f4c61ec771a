/*
 * Checks that matches measures its limit in processor time: a shell stops and continues this very
 * process while a slow pattern is being tried, and the right value must still match.
 */
import assert from 'node:assert/strict';
import { spawn } from 'node:child_process';
import test from 'node:test';
import { setImmediate } from 'node:timers/promises';
import { matches } from './values.ts';

/** Tries the first half in every way before the second one fits. */
const SLOW = '(a+)+b|a+c';

test('a pattern gets its time of the processor, not of a machine that is busy with others', async () => {
  const took = (length: number) => {
    const begun = process.threadCpuUsage().user;
    matches(SLOW, `${'a'.repeat(length)}c`);
    return process.threadCpuUsage().user - begun;
  };
  let length = 10;
  // Finds a length that costs about 5 ms of processor time, since threadCpuUsage counts in
  // microseconds. That is far below the limit of matches on any speed of machine.
  while (took(length) < 5_000) length++;

  // Each stop of 0.15 s is longer than the 100 ms of a single try in matches, so a try can run out
  // without having used the processor.
  const others = spawn('sh', [
    '-c',
    `for turn in 1 2 3 4 5 6 7 8; do kill -STOP ${process.pid}; sleep 0.15; kill -CONT ${process.pid}; sleep 0.05; done`,
  ]);
  while (others.exitCode === null) {
    assert.ok(matches(SLOW, `${'a'.repeat(length)}c`));
    // Gives the event loop a turn; without it the shell's exit would not be noticed and the loop
    // would not end.
    await setImmediate();
  }
  assert.equal(matches(SLOW, `${'a'.repeat(99)}c`), false);
});
