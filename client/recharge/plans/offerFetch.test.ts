/*
 * Checks the pure steps between a service's answer and a plan tile: grouping, rounding the price
 * and reading the benefits. None of them needs the network. The tests run through tables of input
 * and expected result, so a new shape or wording needs just one more row.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { planAmount } from '../kinds.ts';
import { normalizePlanOffers, planBenefitChips } from './offerFetch.ts';

/**
 * The strict comparison wants all four fields present, so those that a case does not mention are
 * filled with empty text.
 */
const item = (rs: string, more = {}) => ({ rs, title: '', desc: '', validity: '', ...more });

test('answers of every shape become groups without empty prices', () => {
  // "₹ 1,299.50" loses its sign and comma and becomes "1299.50". "on request" holds no figure, so
  // its price is empty and the record is dropped. A group left without records, such as `Data`,
  // disappears too.
  const cases: Array<[answer: unknown, groups: unknown]> = [
    [null, []],
    ['Not available', []],
    [
      [{ price: '₹ 1,299.50', plan_name: 'Annual' }, { price: 'on request' }],
      { Plans: [item('1299.50', { title: 'Annual' })] },
    ],
    // The point of "Rs." is none of the price.
    [[{ amount: 'Rs.199', Validity: '28 Days' }], { Plans: [item('199', { validity: '28 Days' })] }],
    [
      {
        Popular: { a: { rs: 10, description: 'Talktime' }, b: { rs: '' } },
        Data: [],
        Annual: [{ rs: '3599' }],
      },
      { Popular: [item('10', { desc: 'Talktime' })], Annual: [item('3599')] },
    ],
  ];
  for (const [answer, groups] of cases) {
    const found = normalizePlanOffers(answer, 'Plans');
    // As objects the groups are compared by name, whatever their order. An expected `[]` becomes
    // `{}`, which stands for no group at all.
    assert.deepEqual(
      Object.fromEntries(found.map(({ name, list }) => [name, list])),
      Object.fromEntries(Object.entries(groups as object)),
    );
  }
});

test('a plan that is listed with paise is paid in full', () => {
  // 1457.3 goes up to 1458, not to the nearest rupee. An empty price stays empty and does not
  // become 0.
  assert.deepEqual(['1457.3', '233.50', '199', ''].map(planAmount), ['1458', '234', '199', '']);
});

test('the benefits that customers ask for are read from any text', () => {
  // HD and SD count only in capitals, so "Value sd" gives no chip. The last case matches five
  // benefits, but only four are kept, and SMS, the last in order, falls away.
  const cases: Array<[title: string, desc: string, chips: string[]]> = [
    ['', 'Unlimited calls, 2 GB per day and 100 SMS a day', ['2 GB/day', 'Unlimited calls', 'SMS']],
    ['', '1.5 gb / day, calls: unlimited', ['1.5 GB/day', 'Unlimited calls']],
    ['', 'Data : Unlimited', ['Unlimited data']],
    ['Family 250 + ch HD', 'hd and sd boxes', ['250 channels', 'HD']],
    ['Value sd', '', []],
    [
      '300 channels SD',
      '5 GB, unlimited voice calls, SMS',
      ['300 channels', 'SD', '5 GB', 'Unlimited calls'],
    ],
  ];
  // The text of the case is the failure message, so a broken row can be told from the others.
  for (const [title, desc, chips] of cases)
    assert.deepEqual(planBenefitChips({ title, desc }), chips, title + desc);
});
