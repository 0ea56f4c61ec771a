/*
 * Checks that each menu address, cut at its query, matches a pattern in the public, member or
 * admin pages.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { matchPath } from 'react-router';
import { adminPages } from './admin-pages.ts';
import { menuCatalogue } from './menu.ts';
import { memberPages, publicPages } from './pages.ts';
import { adminNavItems } from './shell/adminNav.ts';

test('every entry of the menus opens a page', () => {
  const pages = Object.keys({ ...publicPages, ...memberPages, ...adminPages });
  // `matchPath` lets a concrete address fit a pattern such as `/user/giftcards/:id`, which plain
  // equality would not.
  const lost = [...menuCatalogue, ...adminNavItems].filter(
    ({ to }) => !pages.some((page) => matchPath(page, to.replace(/\?.*/, ''))),
  );
  assert.deepEqual(
    lost.map(({ to }) => to),
    [],
  );
});
