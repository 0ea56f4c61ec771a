/*
 * Checks that names wholly in capitals are recased, while "RK", which has no vowel, and names in
 * mixed case or Devanagari stay unchanged.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { personName } from './people.ts';

test('names in capitals read as people write them', () => {
  const cases = {
    'RAVI JADHAV': 'Ravi Jadhav',
    'A. K. SHARMA': 'A. K. Sharma',
    'RK MENON': 'RK Menon',
    'Asha de Souza': 'Asha de Souza',
    'रवि जाधव': 'रवि जाधव',
    '': '',
  };
  for (const [kept, shown] of Object.entries(cases)) assert.equal(personName(kept), shown);
});
