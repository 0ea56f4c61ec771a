/*
 * Guards the layout of the home screen against the menu: a service entry without `moreOnly` must
 * stand in exactly one of the lists.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { menuCatalogue } from '../../menu.ts';
import { HOME_BLOCKS, NEW_PAN, OTHER_PAN } from './blocks.ts';

/** The first screen has a card of its own for each of these. */
const CARDS = ['/user/shop', '/user/giftcards', '/user/insurance', '/user/upi-atm'];

test('every service has its place on the first screen, and only once', () => {
  // Joined without removing duplicates, since a route listed twice must be found too.
  const shown = [...HOME_BLOCKS.flatMap(({ routes }) => routes), ...NEW_PAN, ...OTHER_PAN, ...CARDS];
  const services = menuCatalogue.filter(({ group, moreOnly }) => group === 'services' && !moreOnly);
  // Compares the offending routes with an empty list, so a failure names them.
  assert.deepEqual(
    services.map(({ to }) => to).filter((to) => shown.filter((route) => route === to).length !== 1),
    [],
  );
});
