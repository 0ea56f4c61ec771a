/*
 * Fills all ten places with one caller and checks that another still gets in.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { limited_crowd } from './crowd.ts';

test('whoever asks for too much at once keeps nobody else out', () => {
  const { enter } = limited_crowd(10);
  const crowd = Array.from({ length: 10 }, () => enter('crowd'));
  assert.throws(() => enter('crowd'), /try again/);
  // shop has 0 against 10 / 1, then 1 against 11 / 2, so both pass.
  const shop = [enter('shop'), enter('shop')];
  assert.throws(() => enter('crowd'), /try again/);
  for (const end of [...crowd.slice(2), ...shop]) end();
  assert.doesNotThrow(() => enter('crowd'));
});
