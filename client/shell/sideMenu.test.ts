/*
 * Checks the menu and notice helpers as plain functions, without rendering anything. The route
 * cases run over the whole real catalogue, so a new entry that also claims one of these pages
 * breaks the test.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { menuCatalogue } from '../menu.ts';
import { noticeLine, tickerSeconds } from './notice.ts';
import { isCurrent, sideMenuGroups } from './sideMenu.ts';

test('one entry is marked, also where several share a page', () => {
  // A route with c=WATER marks nothing: no entry asks for that value, and the plain Bill Pay entry
  // stands back as soon as t, c or tab is given.
  const cases: Array<[route: string, marked: string[]]> = [
    ['/user/recharge?t=DTH', ['DTH']],
    ['/user/bills?c=FASTAG&from=home', ['FASTag']],
    ['/user/bills', ['Bill Pay']],
    ['/user/bills?c=WATER', []],
    ['/user/reports?tab=wallet', ['Wallet Ledger']],
  ];
  for (const [route, marked] of cases) {
    // The base is there because URL refuses a bare path.
    const { pathname, search } = new URL(route, 'app:/');
    const current = menuCatalogue.filter((entry) => isCurrent(entry, { pathname, search }));
    assert.deepEqual(
      current.map((entry) => entry.n),
      marked,
      route,
    );
  }
});

test('what stands in the menu by itself is not listed again', () => {
  const listed = sideMenuGroups({ usertype: 'mainadmin' }).flatMap((group) => group.items);
  const names = listed.map((entry) => entry.n);
  for (const name of ['Wallet', 'Add Money', 'Notifications', 'Admin Panel'])
    assert.ok(!names.includes(name));
  // Without this an empty list would pass too.
  assert.ok(names.includes('My Team'));
});

test('the notice runs as one line, slowly enough to be read', () => {
  assert.equal(noticeLine('Slow today\r\n\n  10 am to 7 pm  \n'), 'Slow today   •   10 am to 7 pm');
  assert.equal(noticeLine(' \n'), '');
  assert.deepEqual(
    [50, 200].map((length) => tickerSeconds('x'.repeat(length))),
    [16, 40],
  );
});
