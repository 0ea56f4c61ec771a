/*
 * Tests the pricing rules from the admin's actions through to what a retailer pays, against one
 * world shared by the whole file. The tests build on each other in order: rules saved by one are
 * still there for the next. The count of brand rules at the end holds only because the first test
 * clears the one it made for Flipkart.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { gift_counter } from '../../../test/gifts.ts';
import { start_world } from '../../../test/world.ts';
import { as_request } from '../../frame/request.ts';
import { gc_user_rates } from '../shelf.ts';

const world = await start_world();
const { retailer } = world.accounts;
const { admin, buy } = gift_counter(world);

/**
 * Saves one rule for the Retailer plan, unforced unless told otherwise, so a losing rule comes
 * back as a warning.
 */
const save = (scope: string, skey: string, rtype: string, val: string, force = '0') =>
  admin('gc_rate_save', { scope, skey, force, rules: [{ plan: 'Retailer', rtype, val }] });

const price = async () =>
  (
    await world.call(
      'gift',
      'quote',
      { brand_id: 'FLIPKART', lines: [{ denomination: 1000, quantity: 1 }] },
      retailer,
    )
  ).results.pay;

// On a Rs.1,000 card the price starts at 990.00. The ELECTRONICS commission of 0.5% makes it
// 995.00, the SHOPPING charge of 1% then wins with 1010.00, as that category comes first for this
// brand, and the brand's own flat charge of 7 beats both with 1007.00.
test('the most specific rule prices an order: the brand, its categories in their order, then all', async () => {
  const prices = [await price()];
  for (const [scope, skey, rtype, val] of [
    ['cat', 'ELECTRONICS', 'commission_percent', '0.5'],
    ['cat', 'SHOPPING', 'charge_percent', '1'],
    ['brand', 'FLIPKART', 'charge_flat', '7'],
  ] as const) {
    await save(scope, skey, rtype, val);
    prices.push(await price());
  }
  assert.deepEqual(prices, ['990.00', '995.00', '1010.00', '1007.00']);
  // The plan is written in small letters here but was saved as "Retailer", so this also proves
  // that case does not matter.
  const rates = await as_request(() => gc_user_rates({ id: retailer.id, plan_name: 'retailer' }));
  const { effect, mode, rate } = rates.find(({ name }) => name === 'Flipkart')!;
  assert.deepEqual([effect, mode, rate], ['charge', 'flat', 7]);
  // With the brand's rule gone, the SHOPPING charge applies again.
  await admin('gc_rate_clear', { scope: 'brand', skey: 'FLIPKART' });
  assert.equal(await price(), '1010.00');
});

test('a value that is no rule is refused', async () => {
  // The first value has too many decimals. The second is a name that plain objects inherit, so it
  // is caught only if the lookup ignores inherited keys. The last two are well formed but just
  // above the limits of 100 percent and Rs.10,000.
  for (const [rtype, val, words] of [
    ['share_pct', '1.234', /^Check the value/],
    ['constructor', '1', /^Check the value/],
    ['share_pct', '100.01', /too big/],
    ['charge_flat', '10001', /too big/],
  ] as const)
    assert.match((await save('all', '', rtype, val)).message, words);
});

test('a rule that loses money needs force, sells nothing at a loss, and is copied everywhere or nowhere', async () => {
  // Six percent of Rs.10 is Rs.0.60, more than the Rs.0.50 that Hubble gives, so the unforced save
  // only warns.
  const warning = await save('brand', 'DEMOSTORE', 'commission_percent', '6');
  assert.match(
    warning.message,
    /: Demo Store \/ Retailer: earns Rs.0.60 on Rs.10 but Hubble gives only Rs.0.50.$/,
  );
  await save('brand', 'DEMOSTORE', 'commission_percent', '6', '1');
  // Force gets the rule stored, but gc_quote still finds the company losing, and the purchase is
  // refused before payment.
  assert.equal((await buy(1000)).code, 'NOT_AVAILABLE');

  const copy = (force: string) =>
    admin('gc_rate_copy', {
      from_scope: 'brand',
      from_key: 'DEMOSTORE',
      to_scope: 'brand',
      to_keys: ['DOMINOS', 'SWIGGY'],
      force,
    });
  const places = () => world.sql.fetch_value("SELECT COUNT(*) FROM hubble_rates WHERE scope = 'brand'");
  // The refused copy leaves only the DEMOSTORE rule; the forced one adds both targets, which makes
  // three.
  assert.deepEqual([(await copy('0')).code, await places()], ['WARN', 1]);
  assert.deepEqual([(await copy('1')).status, await places()], [true, 3]);
});
