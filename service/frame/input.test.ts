/*
 * Checks the escaping and the length of a search pattern.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { like } from './input.ts';

test('a search finds its own signs, and never more of them than anybody types', () => {
  assert.equal(like(String.raw`50%_\ off`), String.raw`%50\%\_\\ off%`);
  // 100 signs stay, each escaped to two, between two outer ones.
  assert.equal(like('%'.repeat(1_000_000)).length, 202);
});
