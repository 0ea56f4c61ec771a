/*
 * Runs the search, the two rankings and the letter groups over four invented brands. Each check
 * compares joined titles, so it covers both which brands remain and the order they come in.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { GiftBrandSummary } from '../../../contract/gifts.ts';
import { bestEarnings, byLetter, filterBrands, topBrands } from './arrange.ts';

/**
 * The cast lets these entries carry just the five fields that the tested functions read.
 */
const brands = [
  { title: 'boAt', cats: ['HOME_AUDIO'], effect: 'commission', mode: 'flat', rate: 50 },
  { title: '8 Ball', cats: ['GAMING'], effect: 'charge', mode: 'percent', rate: 9 },
  { title: 'Book My Show', cats: [], effect: 'none', mode: 'none', rate: 0 },
  { title: "Levi's", cats: ['FASHION'], effect: 'commission', mode: 'percent', rate: 3 },
] as unknown as GiftBrandSummary[];

const titles = (some: readonly GiftBrandSummary[]) => some.map(({ title }) => title).join();

test('a search ignores case, gaps and signs, and reads the categories too', () => {
  assert.equal(titles(filterBrands(brands, '', 'LEVIS')), "Levi's");
  assert.equal(titles(filterBrands(brands, '', 'home audio')), 'boAt');
  assert.equal(titles(filterBrands(brands, 'GAMING', 'b')), '8 Ball');
});

test('a charge or a flat amount never passes for a high commission', () => {
  // "Book My Show" earns nothing but is on the list of known names. The others follow by score: 3,
  // then 0.4 for the flat amount, then -1 for the charge.
  assert.equal(titles(topBrands(brands)), "Book My Show,Levi's,boAt,8 Ball");
  assert.equal(titles(bestEarnings(brands)), "Levi's");
});

test('the alphabet is blind to case and begins with what is no letter', () => {
  const groups = byLetter(brands).map(([letter, members]) => `${letter} ${titles(members)}`);
  assert.deepEqual(groups, ['# 8 Ball', 'B boAt,Book My Show', "L Levi's"]);
});
