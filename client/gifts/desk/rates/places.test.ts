/*
 * Checks which saved rule a place falls back to when a plan has none of its own there.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { RatesState } from '../../../../contract/gift-desk.ts';
import type { Place } from '../../../../contract/gift-rules.ts';
import { inheritedRule } from './places.ts';

test('an empty box follows the first category that has a rule, then all gift cards, and never itself', () => {
  // Saves one rule for each given key, an empty one standing for all gift cards, and returns the
  // key of the rule that was found.
  const from = (place: Place, ...saved: string[]) => {
    const rules = saved.map((skey) => ({ scope: skey ? 'cat' : 'all', skey, plan: 'Retailer' }));
    const state = { brands: [{ id: 'REELBOX', cats: ['OTT', 'GAMING'] }], rules } as RatesState;
    return inheritedRule(state, place, 'Retailer')?.skey;
  };
  const brand: Place = { scope: 'brand', skey: 'REELBOX' };
  assert.equal(from(brand, '', 'GAMING'), 'GAMING');
  // OTT wins though it was saved last: the brand's own order of categories decides.
  assert.equal(from(brand, '', 'GAMING', 'OTT'), 'OTT');
  assert.equal(from({ scope: 'cat', skey: 'OTT' }, '', 'GAMING', 'OTT'), '');
  assert.equal(from({ scope: 'all', skey: '' }, ''), undefined);
});
