/*
 * Checks that `read_json` keeps the digits of long whole numbers, that `write_json` copes with
 * values JSON cannot hold, and that reading stays fast.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { read_json, write_json } from './json.ts';

test('long numbers keep their digits, and nothing else changes', () => {
  const sent = String.raw`{"id": 12345678901234567890, "ids":[-9007199254740993,9007199254740991],
    "12345678901234567890":"\"12345678901234567890", "rate":0.12345678901234567890, "big":1000000000000000000000e2}`;
  // 9007199254740991 is the largest safe integer and stays a number. Digits inside a text are
  // matched with their quotes, so they stay as sent.
  assert.deepEqual(read_json(sent), {
    id: '12345678901234567890',
    ids: ['-9007199254740993', 9007199254740991],
    '12345678901234567890': '"12345678901234567890',
    rate: 0.12345678901234568,
    big: 1e23,
  });
  assert.equal(read_json('{"id":12345678901234567890'), null);
});

test('whatever an answer holds, others can read it', () => {
  const held = { half: '\u{1f600}'.slice(0, 1), nothing: Number.NaN, long: 2n ** 64n, word: 'ईमेल/₹' };
  assert.equal(
    write_json(held),
    '{"half":"\ufffd","nothing":0,"long":"18446744073709551616","word":"ईमेल/₹"}',
  );
});

test('a long list is read about as fast as JavaScript reads it', () => {
  // It has no run of 16 digits, so `read_json` parses once and skips the replacement.
  const list = `[${'0,'.repeat(4_000_000)}0]`;
  const seconds = (read: (text: string) => unknown) => {
    const before = process.cpuUsage();
    read(list);
    return process.cpuUsage(before).user / 1e6;
  };
  const plain = seconds(JSON.parse);
  assert.ok(seconds(read_json) < 5 * plain + 0.2);
});
