/*
 * Checks the sorting of menu entries onto cards, and the search, against the real menu catalogue
 * instead of made-up entries, so a change to the menu can fail here too.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { menuCatalogue } from '../../menu.ts';
import { MORE_CATEGORIES, matches, moreCategoryOf } from './categories.ts';

// `moreCategoryOf` returns a plain string, so the compiler can't tell whether a card with that id
// exists in the tab.
test('every entry of the menu stands on a card of its own tab', () => {
  for (const entry of menuCatalogue) {
    const id = moreCategoryOf(entry);
    assert.ok(
      MORE_CATEGORIES[entry.group].some((card) => card.id === id),
      `${entry.n} is lost: ${entry.group} has no card "${id}"`,
    );
  }
  // Of entries with the same label the last one wins here.
  const cards = Object.fromEntries(menuCatalogue.map((entry) => [entry.n, moreCategoryOf(entry)]));
  assert.deepEqual(
    ['Team Reports', 'Commission', 'My shop QR', 'All Reports', 'PAN 2.0', 'API Access'].map((n) => cards[n]),
    ['team', 'money', 'earn', 'wallet', 'pan', 'help'],
  );
});

// Queries are in lower case because `matches` lowers only the entry's words; "emi" also stands
// inside "Premium".
test('the search knows other words, and parts of words', () => {
  const found = (query: string) => menuCatalogue.filter((entry) => matches(entry, query)).map(({ n }) => n);
  assert.ok(found('wifi').includes('Broadband'));
  assert.ok(found('emi').includes('Insurance Premium'));
  assert.deepEqual(found('no such thing'), []);
});
