/*
 * Checks which menu entries a viewer sees by user type, shop state, service switch and gateway
 * flag, and which service entry a route leads to. The menu and the switches keep module state that
 * the tests share, so a test that changes it puts it back at its end. One test holds the menu's
 * history entries against what offeredHistories gives for the same inputs.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { UserType } from '../contract/account.ts';
import { SERVICE_KEYS } from '../contract/services.ts';
import { serviceKeyOfRoute, setServiceSwitches } from './frame/switches.ts';
import {
  findServiceEntry,
  menuCatalogue,
  setPastServices,
  setShopOn,
  setShopUsed,
  visibleMenuEntries,
} from './menu.ts';
import { offeredHistories } from './team/history/histories.ts';

/**
 * The labels go into a set, so the size check in the first test also fails when two visible
 * entries share a label.
 */
const seenBy = (usertype?: UserType) => new Set(visibleMenuEntries({ usertype }).map((entry) => entry.n));

test('who sees the entries that are not for everybody', () => {
  const cases: Array<[UserType | undefined, string[]]> = [
    ['retailer', []],
    ['distributor', ['Commission', 'My Team', 'Create User', 'Team Reports']],
    ['apipartner', ['Commission', 'My Team', 'Team Reports', 'API Access']],
    ['mainadmin', ['Commission', 'My Team', 'Create User', 'Team Reports', 'Admin Panel']],
    [undefined, ['Commission', 'My Team', 'Create User', 'Team Reports']],
  ];
  const limited = menuCatalogue.filter((entry) => entry.only).map((entry) => entry.n);
  for (const [usertype, expected] of cases) {
    const seen = seenBy(usertype);
    assert.deepEqual(
      limited.filter((name) => seen.has(name)),
      expected,
      usertype,
    );
    // The entries without a condition must be there too: a retailer sees the catalogue less the
    // limited ones, a distributor four more than that.
    assert.equal(seen.size, menuCatalogue.length - limited.length + expected.length);
  }
});

test('the history of the shop stays for those who used it while the shop is closed', () => {
  setShopUsed(true);
  assert.ok(seenBy('retailer').has('Shop or Sell History'));
  assert.ok(!seenBy('retailer').has('Shop or Sell & Earn'));
  setShopUsed(false);
  setShopOn(true);
  assert.ok(seenBy('retailer').has('Shop or Sell & Earn'));
  setShopOn(false);
});

test('a service goes from the menu by its switch or by the flag of its gateway', () => {
  const shown = (flags?: object) =>
    visibleMenuEntries({ usertype: 'retailer' }, flags)
      .map((entry) => entry.n)
      .filter((name) => ['Mobile', 'DTH', 'Google Play', 'UPI ATM'].includes(name));

  assert.deepEqual(shown(), ['Mobile', 'DTH', 'Google Play', 'UPI ATM']);
  assert.deepEqual(shown({ recharge_active: false }), ['UPI ATM']);
  setServiceSwitches({ upiatm: false, dth: false });
  // The flag closes nothing here, so only the switches act: DTH and UPI ATM go, the other two
  // stay.
  assert.deepEqual(shown({ recharge_active: true }), ['Mobile', 'Google Play']);
  setServiceSwitches({});
});

test('every service that is switched off goes from the menu', () => {
  const governed = new Set(menuCatalogue.map(({ to }) => serviceKeyOfRoute(to)));
  assert.deepEqual(
    SERVICE_KEYS.filter((key) => !governed.has(key)),
    [],
  );
});

test('the menu names no history that the history page has taken away with its service', () => {
  setShopOn(false);
  setShopUsed(false);
  // Two cases for a key: [key] leaves past empty, while [key, key] makes it a service that was
  // used before.
  const cases = SERVICE_KEYS.flatMap((key) => [[key], [key, key]] as const);
  for (const [key, ...past] of cases) {
    const switches = { giftcards: true, [key]: false };
    setServiceSwitches(switches);
    setPastServices(past);
    // Entries without a report tab, such as All Reports, give an empty array, which flatMap drops.
    const named = visibleMenuEntries({ usertype: 'retailer' }).flatMap(
      ({ to }) => /^\/user\/reports\?tab=(.+)/.exec(to)?.[1] ?? [],
    );
    const offered = offeredHistories({
      usertype: 'retailer',
      switches,
      shopOn: false,
      shopUsed: false,
      past,
    });
    assert.deepEqual(named.sort(), offered.sort(), key);
  }
  setPastServices([]);
  setServiceSwitches({});
});

test('a route leads to its service entry, or to the first one of its page', () => {
  // '/user/bills' has its own entry although FASTag stands before it; WATER has none and falls
  // back to FASTag. The wallet belongs to the money group, so it gives nothing.
  const cases: Array<[string, string | undefined]> = [
    ['/user/recharge?t=DTH', 'DTH'],
    ['/user/recharge', 'Mobile'],
    ['/user/bills', 'Bill Pay'],
    ['/user/bills?c=WATER', 'FASTag'],
    ['/user', undefined],
    ['/user/wallet', undefined],
  ];
  for (const [route, name] of cases) assert.equal(findServiceEntry(route)?.n, name, route);
});
