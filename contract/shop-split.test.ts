/*
 * Runs each row of a table as its own test, passing the buyer's result on to the team's split and
 * comparing all amounts as one text.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { paise, rupees } from './money.ts';
import { buyer_share, cl_upline_shares, type SplitRules } from './shop-split.ts';

/**
 * Nearest first, as the split expects. Retailer and mainadmin have no rate in USUAL, so they get
 * no entry and leave no gap in the result.
 */
const PARENTS = ['distributor', 'retailer', 'supdistributor', 'mainadmin'].map((usertype) => ({ usertype }));
const USUAL = { min_credit: 1, max_credit: 0, up: { distributor: 10, supdistributor: 5 } };

const CASES: Array<
  [what: string, commission: string, pct: number, rules: Partial<SplitRules>, gets: string]
> = [
  ['the usual shares', '100', 50, {}, '50.00 10.00 5.00'],
  ['halves round down', '10.19', 50, {}, '5.09 1.01 0.50'],
  ['what is whole in decimals stays whole', '4.35', 100, {}, '4.35'],
  ['too small for the buyer still pays the team', '1.50', 50, {}, '0.00 0.15 0.07'],
  ['exactly the smallest cashback is paid', '2', 50, {}, '1.00 0.20 0.10'],
  ['the nearest parent takes what is left', '100', 88, {}, '88.00 10.00 2.00'],
  ['the cap comes before the team', '700', 100, { max_credit: 200 }, '200.00 70.00 35.00'],
  ['a cap below the smallest cashback', '100', 50, { max_credit: 0.5 }, '0.00 10.00 5.00'],
];

for (const [what, commission, pct, other, gets] of CASES)
  test(what, () => {
    const rules = { ...USUAL, ...other };
    const buyer = buyer_share(paise(commission), pct, rules);
    // Takes what the buyer really gets, after cap and minimum: 88 of 100 leaves 12, so the
    // distributor gets 10 and the next only 2 of his 5.
    const team = cl_upline_shares(PARENTS, paise(commission), buyer.amount, rules);
    assert.equal([buyer, ...team].map(({ amount }) => rupees(amount)).join(' '), gets);
  });
