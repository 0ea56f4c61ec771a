/*
 * Runs whole routes through pageTitle with the real catalogue, covering titles that depend on a
 * parameter, titles fixed by prefix and the fallback to the product's name.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { pageTitle } from './pageTitle.ts';

test('every page is headed by the closest thing the menu knows', () => {
  const cases: Array<[route: string, title: string]> = [
    ['/user/recharge', 'Mobile'],
    ['/user/recharge?t=DTH', 'DTH'],
    ['/user/bills?c=gas', 'LPG Gas'],
    ['/user/bills?c=water', 'Bill Pay'],
    ['/user/bills?c=constructor', 'Bill Pay'],
    ['/user/bills', 'Bill Pay'],
    ['/user/reports', 'History'],
    ['/user/reports?tab=wallet', 'Wallet Ledger'],
    ['/user/wallet?tab=add', 'Add Money'],
    ['/user/wallet?tab=payout', 'Wallet'],
    ['/user/profile', 'My Profile'],
    ['/user/team?tab=create', 'Create User'],
    ['/user/giftcards/amazon', 'Gift Cards'],
    ['/user/more', 'More'],
    ['/user/nowhere', 'Kavro'],
  ];
  for (const [route, title] of cases) {
    // Splits the route as a router would: the query keeps its question mark, and is an empty
    // string when there is none.
    const [path = '', query = ''] = route.split('?');
    assert.equal(pageTitle(path, query && `?${query}`), title, route);
  }
});
