/*
 * Runs safes in a temporary home and checks both what they return and which key files they leave
 * on disk. The tests share that home, so each uses key names of its own. The first must run before
 * the others, as it expects its key to be alone in the folder. The last covers the strict Base64
 * reading that opening relies on.
 */
import assert from 'node:assert/strict';
import { createDecipheriv } from 'node:crypto';
import {
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, test } from 'node:test';
import { from_base64 } from './base64.ts';
import { choose_home, data_file } from './config.ts';
import { safe } from './sealing.ts';

const home = mkdtempSync(join(tmpdir(), 'kavro-sealing-'));
choose_home(home);
writeFileSync(join(home, 'local.json'), '{}');
after(() => rmSync(home, { recursive: true }));

const CARD = 'कार्ड 1234';

test('twenty first sealings at once agree on one key, and are stored as IV, tag and ciphertext', async () => {
  // Each call builds a safe of its own, so agreement has to come from the key file.
  const sealed = await Promise.all(Array.from({ length: 20 }, () => safe('first.key').seal(CARD)));
  assert.equal(new Set(sealed).size, 20);
  for (const one of sealed) assert.equal(await safe('first.key').open(one), CARD);
  assert.deepEqual(readdirSync(join(home, 'private')), ['first.key']);
  assert.equal(statSync(data_file('first.key')).mode & 0o777, 0o600);

  const bytes = Buffer.from(sealed[0]!, 'base64');
  const key = Buffer.from(readFileSync(data_file('first.key'), 'utf8'), 'hex');
  // Decrypted here without `unseal`: if sealing and opening changed the layout together, the round
  // trip above would still pass.
  const cipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, 12)).setAuthTag(
    bytes.subarray(12, 28),
  );
  assert.equal(cipher.update(bytes.subarray(28), undefined, 'utf8') + cipher.final('utf8'), CARD);
});

test('what was changed, sealed elsewhere or never sealed does not open', async () => {
  const cards = safe('cards.key');
  const sealed = await cards.seal(CARD);
  // The first character holds the top six bits of the IV, so the tag no longer fits.
  const changed = (sealed[0] === 'A' ? 'B' : 'A') + sealed.slice(1);
  for (const text of [changed, `!${sealed}`, await safe('other.key').seal(CARD), 'plain', '', null])
    assert.equal(await cards.open(text), null);
});

test('a damaged key stops its safe and is never replaced', async () => {
  const cards = safe('damaged.key', 'Not ready.');
  const sealed = await cards.seal(CARD);
  // Empty, and 62 hexadecimal digits where a key has 64.
  for (const left of ['', 'ab'.repeat(31)]) {
    writeFileSync(data_file('damaged.key'), left);
    for (const use of [() => cards.seal(CARD), () => cards.open(sealed)])
      await assert.rejects(use, { message: 'Not ready.', errorCode: 'SERVER_ERROR', httpStatus: 500 });
    assert.equal(readFileSync(data_file('damaged.key'), 'utf8'), left);
  }
});

test('no key is drawn while an earlier one is only out of reach', async () => {
  for (const [name, in_use, config] of [
    ['in-use.key', true, 'local.json'],
    ['no-disk.key', false, 'elsewhere.json'],
  ] as const) {
    // For in-use.key this renames local.json to itself, so only `in_use` forbids the key; for
    // no-disk.key the file is really gone.
    renameSync(join(home, 'local.json'), join(home, config));
    await assert.rejects(safe(name, 'Not ready.', async () => in_use).seal(CARD), { message: 'Not ready.' });
    renameSync(join(home, config), join(home, 'local.json'));
    assert.ok(!existsSync(data_file(name)));
  }
});

test('Base64 is read whole or not at all', () => {
  for (const text of ['QUI=', 'QUI', 'QU\r\nI=']) assert.equal(String(from_base64(text)), 'AB');
  // In turn: too few bits for a byte, a foreign character, excess padding, padding in the middle,
  // the other alphabet, padding alone.
  for (const text of ['Q', 'QU!I', 'QUI==', 'QQ==QQ==', 'QU-_', '===='])
    assert.equal(from_base64(text), null, text);
  assert.deepEqual([from_base64('QU-_', 'base64url')?.length, from_base64('QU+/', 'base64url')], [3, null]);
});
