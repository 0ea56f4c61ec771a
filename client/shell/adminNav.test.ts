/*
 * Checks the admin menu's helpers against the real menu, not a made-up one, so a change to an
 * entry can fail here. Two of the tests compare the menu with lists from the contract, which makes
 * a new waiting key or order service fail until the menu has a place for it.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { WAITING } from '../../contract/console.ts';
import { ORDER_SERVICES } from '../../contract/uti.ts';
import { adminNavFor, adminNavItems, adminTitle, mayOpen, waitingFor } from './adminNav.ts';

const staff = (...perms: string[]) => ({ usertype: 'staff' as const, perms });
/**
 * Flattens each visible group to its title followed by its labels, so one comparison covers order,
 * grouping and filtering.
 */
const labelsOf = (user: Parameters<typeof adminNavFor>[0]) =>
  adminNavFor(user).map((group) => [group.title, ...group.items.map((item) => item.label)]);

test('staff see and open only what their permissions give', () => {
  assert.deepEqual(labelsOf(staff('support', 'kyc_view')), [
    ['Users & team', 'KYC'],
    ['Messages & content', 'Queries'],
  ]);
  // Missing permissions count as none, and groups left without items are dropped, hence the empty
  // list.
  assert.deepEqual(labelsOf({ usertype: 'staff' }), []);

  const cases: Array<[string, boolean]> = [
    ['/admin/kyc', true],
    ['/admin/plans', false],
    ['/admin/orders/nsdl', false],
    ['/admin', false],
  ];
  for (const [path, allowed] of cases) assert.equal(mayOpen(staff('kyc_view'), path), allowed, path);
  assert.ok(mayOpen({ usertype: 'mainadmin' }, '/admin/plans'));
});

test('a page is headed by its menu entry', () => {
  // '/admin/' is not the Dashboard, whose entry demands the exact address '/admin', and no longer
  // entry matches it either.
  const cases = [
    ['/admin', 'Dashboard'],
    ['/admin/', 'Admin'],
    ['/admin/orders/nsdl', 'NSDL PAN history'],
    ['/admin/nowhere', 'Admin'],
  ];
  for (const [path = '', title] of cases) assert.equal(adminTitle(path), title, path);
  // No entry hides behind the beginning of another one's address.
  for (const item of adminNavItems) assert.equal(adminTitle(item.to), item.label);
});

test('whatever waits has a badge in the menu', () => {
  const badges = new Set(adminNavItems.flatMap(({ wait = [] }) => wait));
  assert.deepEqual(
    WAITING.filter((key) => !badges.has(key)),
    [],
  );
});

test('every kind of order that the desk decides has its list in the menu', () => {
  const pages = new Set(adminNavItems.map(({ to }) => to));
  assert.deepEqual(
    Object.keys(ORDER_SERVICES).filter((key) => !pages.has(`/admin/orders/${key}`)),
    [],
  );
});

test('an entry counts everything that waits for it', () => {
  const pending = adminNavItems.filter((item) => item.to === '/admin/pending');
  // The entry waits for nsdl and psa among others, so 60 + 50 = 110; the 7 under kyc belong to
  // another entry.
  assert.equal(waitingFor(pending, { nsdl: 60, psa: 50, kyc: 7 }), 110);
  assert.equal(waitingFor(pending, {}), 0);
});
