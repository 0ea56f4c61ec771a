/*
 * Starts 24 password comparisons for two callers, then a name look-up and two fresh callers, and
 * judges by one shared list who finished first.
 */
import assert from 'node:assert/strict';
import { lookup } from 'node:dns/promises';
import test from 'node:test';
import { hash_password, password_matches } from './passwords.ts';
import { as_request, type PortalRequest } from './request.ts';

test('who has passwords compared without end keeps neither other owners waiting nor the threads that read files', async () => {
  const stored = await hash_password('right');
  const ended: string[] = [];
  const compare = (who: string, caller: Partial<PortalRequest>) =>
    as_request(async () => {
      assert.equal(await password_matches('right', stored), true);
      ended.push(who);
    }, caller);
  const crowd = [
    ...Array.from({ length: 12 }, () => compare('one member', { known_as: { id: 1, status: 'approved' } })),
    ...Array.from({ length: 12 }, () => compare('a network', { remote: '198.51.100.1' })),
  ];
  // The look-up runs on the same Node thread pool as file reads, so it stands in for them.
  const file = lookup('localhost').then(() => ended.push('a name'));
  await Promise.all([
    compare('owner', { known_as: { id: 2, status: 'approved' } }),
    compare('newcomer', { remote: '192.0.2.1' }),
    file,
  ]);
  // The three awaited are in the list already, so at most 6 of the crowd's 24 may be.
  assert.ok(ended.length <= 9, `${ended.length} came first: ${ended}`);
  assert.equal(ended[0], 'a name');
  await Promise.all(crowd);
});
