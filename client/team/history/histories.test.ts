/*
 * Tests two pure functions, with no server or page. A viewer who is offered everything is changed
 * in a trait or two, and what drops out is compared; then small rows are sifted by status and
 * text, and the ids that stay are compared.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { HISTORY_GROUPS, offeredHistories } from './histories.ts';
import { sift } from './sifting.ts';

test('each history stands in one group, and is missing only for its reason', () => {
  const everything = {
    usertype: 'distributor',
    switches: { giftcards: true },
    shopOn: true,
    shopUsed: false,
    past: [],
  } as const;
  const all = offeredHistories(everything);
  // An id that stood in two groups would come twice on the left and fail as well. The copy made by
  // toSorted leaves `all` in its own order for the cases below.
  assert.deepEqual(HISTORY_GROUPS.flatMap(({ tabs }) => tabs).sort(), all.toSorted());
  // A change replaces whole fields, so `switches: {}` drops the gift card switch too. The missing
  // ids have to be written in the order of `all`.
  const cases = [
    [{ usertype: 'retailer' }, ['commission']],
    [{ switches: {} }, ['giftcards']],
    [{ switches: { giftcards: true, panapi: false, mobile: false } }, ['paampan']],
    [{ switches: { giftcards: false, upiatm: false }, past: ['giftcards'] }, ['upiatm']],
    [{ shopOn: false }, ['shop', 'shares']],
    [{ shopOn: false, shopUsed: true }, ['shares']],
  ] as const;
  for (const [change, missing] of cases) {
    const offered = offeredHistories({ ...everything, ...change });
    assert.deepEqual(
      all.filter((id) => !offered.includes(id)),
      missing,
    );
  }
});

test('rows are sifted by the class of their status and by any of their texts', () => {
  const rows = [
    { id: 1, status: 'process', remark: null },
    { id: 2, status: 'Rejected', policy: { insurer: 'Demo General' } },
    { id: 3, status: 'Completed', name: 'Mira' },
    { id: 4, status: 'refunded', name: 'Mira' },
    { id: 5, amount: '102500.00' },
    { id: 6, number: '9876512397' },
  ];
  const cases = [
    ['pending', '', [1]],
    ['failed', 'general', [2]],
    ['success', '', [3]],
    ['', ' MIRA ', [3, 4]],
    ['', 'null', []],
    ['', '₹1,02,500', [5]],
    // As the same list shows it, and as other phones write it.
    ['', '98765 12397', [6]],
    ['', '+91 ९८७६५ १२३९७', [6]],
  ] as const;
  for (const [status, text, ids] of cases)
    assert.deepEqual(
      sift(rows, status, text).map(({ id }) => id),
      ids,
    );
});
