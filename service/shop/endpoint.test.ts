/*
 * Runs the member's and the office's shop actions against one started world, with a real set of
 * tables and networks whose calls can be counted or made to fail. The tests share that world and
 * run one after another, so rules, payouts and clicks that one leaves behind are still there for
 * the next. Some change rows directly by SQL to reach a state that no action gives quickly.
 * Whoever adds or moves a test has to check what the later ones expect.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Store } from '../../contract/shop.ts';
import { DEMOMART, SHOEBOX, shop_helpers } from '../../test/shop.ts';
import { start_world } from '../../test/world.ts';
import { shop_admin } from './desk/admin.ts';

const world = await start_world();
const { office, member, visit, rules } = shop_helpers(world);
const { mainadmin, staff, second_retailer, distributor } = world.accounts;
const { execute } = world.sql;

/**
 * Keeps the order of the answer, so the comparisons below check the sorting as well as the choice.
 */
const names = (stores: Store[]) => stores.map(({ name }) => name);

test('a member sees known stores first, his cashback in words, and never what a store pays', async () => {
  const [home, services, deals, shops] = await Promise.all(
    ['home', 'services', 'deals', 'shops'].map((one) => member(one)),
  );
  assert.deepEqual(names(home!.results.featured), [
    'Flipkart',
    'Amazon',
    'Myntra',
    'Ajio',
    'Nykaa',
    'Meesho',
    'Croma',
  ]);
  assert.deepEqual(names(home!.results.categories[0].items), [
    'Myntra',
    'Ajio',
    'Kurta House',
    'Saree Bazaar',
    'Shoebox',
  ]);
  assert.deepEqual(
    services!.results.services.map(({ key, count }: { key: string; count: number }) => `${key} ${count}`),
    ['cards 2', 'loans 1', 'travel 3'],
  );
  assert.deepEqual(
    deals!.results.slice(0, 2).map(({ title }: { title: string }) => title),
    ['Flat 40% off on Men’s running shoes', 'Sandals & slippers from ₹499'],
  );
  // The four stores cover a percentage, an amount per order, an amount per signup, and a store
  // that promises nothing and so has an empty text.
  const text_of = (wanted: string) => shops!.results.find(({ name }: Store) => name === wanted).cb_text;
  assert.deepEqual(['Demomart', 'Sky Tickets', 'Peacock Card', 'Learnly'].map(text_of), [
    'Up to 4% cashback',
    'Up to Rs 125 cashback per order',
    'Up to Rs 450 cashback per signup',
    '',
  ]);
  // Searches the raw JSON of all four answers for keys that start with payout or end in pct, so a
  // field added deep inside an answer is caught too.
  assert.doesNotMatch(JSON.stringify([home, services, deals, shops]), /"(payout\w*|\w*pct)":/);
  // The page 'x' is no number and must still give the first page.
  assert.deepEqual(names((await member('shops', { svc: 'loans', page: 'x' })).results), ['Quick Rupee']);
  // Every plain object inherits a `constructor`, so a bare lookup by this word would find
  // something.
  assert.equal((await member('shops', { svc: 'constructor' })).message, 'Unknown service.');
});

test('the home page’s shelves are a minute old at most, and new rules count at once', async (t) => {
  const home = async () => (await member('home')).results;
  const { total } = await home();
  // Changes the table behind the back of the shop, so nothing tells the kept shelves that they are
  // old.
  const show = (active: number) =>
    execute('UPDATE cl_campaigns SET active = ? WHERE id = ?', [active, DEMOMART]);
  await show(0);
  // The store is off by now, but the kept shelves still count it.
  assert.equal((await home()).total, total);
  // Saving rules makes the shelves be read anew, so the total drops by one without any waiting.
  await rules({ note: 'Sale today' });
  assert.partialDeepStrictEqual(await home(), { total: total - 1, note: 'Sale today' });
  await show(1);
  // 61 seconds is just past the minute. Only Date is faked, so real timers go on working, and the
  // runner restores it when the test ends.
  t.mock.timers.enable({ apis: ['Date'], now: Date.now() + 61_000 });
  assert.equal((await home()).total, total);
});

test('of twins the better one is shown, and only a usable store beats another', async () => {
  // Each row changes Shoebox on top of the rows before it, so their order matters. '10' would sort
  // below '5.00' as text, so that row shows that payouts are compared as numbers. The 100 'Per
  // Sale' loses to a percentage, and the row with active = 0 loses in spite of its better payout,
  // until the last row switches it on again.
  for (const [change, shown] of [
    ["payout = '7'", SHOEBOX],
    ["payout = '10'", SHOEBOX],
    ["payout = '5.00'", 107],
    ["payout = ''", 107],
    ["payout = '100', payout_type = 'Per Sale'", 107],
    ["payout = '7', payout_type = '%', active = 0", 107],
    ['active = 1', SHOEBOX],
  ] as const) {
    await execute(`UPDATE cl_campaigns SET ${change} WHERE id = ?`, [SHOEBOX]);
    const { results } = await member('shops', { q: 'shoebox' });
    // The third argument names the change, so a failure tells which row broke.
    assert.deepEqual(
      results.map(({ id }: Store) => id),
      [shown],
      change,
    );
  }
  const twins = (await office('shop_campaigns', { q: 'shoebox' })).results;
  // Both are marked as having a twin in the other network, but only store 107 as beaten, since
  // Shoebox won the last round above.
  assert.deepEqual(
    twins.map(({ dup, beaten }: Record<string, number>) => [dup, beaten]),
    [
      [1, 1],
      [1, 0],
    ],
  );
});

test('a shut gate refuses all but the menu’s question and a member’s own records', async () => {
  // Asks six actions as one member and gives back their HTTP codes in the order of the list. Index
  // 3 is `services`, which has to answer with an empty menu.
  const answers = async (who = mainadmin) => {
    const all = await Promise.all(
      ['home', 'go', 'share', 'services', 'history', 'shares'].map((one) => member(one, {}, who)),
    );
    assert.deepEqual(all[3]!.results, { on: false, services: [], featured: [] });
    return all.map(({ http }) => http);
  };
  // The shop is on here, but the main admin is not among those it is open for: 403.
  assert.deepEqual(await answers(), [403, 403, 403, 200, 200, 200]);
  await rules({ on: false });
  // For a distributor the same three actions give 503 when the shop is off, so the two reasons can
  // be told apart.
  assert.deepEqual(await answers(distributor), [503, 503, 503, 200, 200, 200]);
  await rules({ on: true });
});

test('a home page is converted once, and each visitor gets his own number', async () => {
  // Two members make three visits to one store: three different numbers, but only one call to
  // convert the link.
  const numbers = [await visit(), await visit(DEMOMART, second_retailer), await visit()];
  assert.deepEqual([new Set(numbers).size, (await world.calls('/links/convert')).length], [3, 1]);
  // SUBSTRING from 11 drops the first ten characters of the kept value and puts a 1 in their
  // place. The kept link then no longer counts, and the next visit makes a second call.
  await execute("UPDATE cl_kv SET v = CONCAT('1', SUBSTRING(v, 11)) WHERE k LIKE 'lt%'");
  await visit();
  assert.equal((await world.calls('/links/convert')).length, 2);
});

test('a pasted page is judged by its host', async () => {
  // Only the first is accepted: a subdomain, in capitals. The others have the store's name as the
  // end of a longer name, before an @, behind a backslash that URL parsers read as a slash, in the
  // query, or under a scheme that is no web page; the last is simply too long.
  for (const [url, accepted] of [
    ['https://M.Demomart.example/p/1?a=<b>', true],
    ['https://notdemomart.example/', false],
    ['https://demomart.example@evil.example/', false],
    ['https://evil.example\\@demomart.example/', false],
    ['https://evil.example/?demomart.example', false],
    ['javascript://demomart.example/%0aalert(1)', false],
    [`https://demomart.example/${'a'.repeat(500)}`, false],
  ] as const)
    assert.equal((await member('go', { id: DEMOMART, url })).status, accepted, url);
  // This store takes no pasted page at all, not even one of its own host.
  assert.equal((await member('go', { id: SHOEBOX, url: 'https://shoebox.example/a' })).code, 'BAD_INPUT');
});

test('a visit whose link could not be made still counts for the day', async () => {
  // The first visit succeeds and the second fails at the network, yet both count. The third meets
  // the throttle, which is min(30, 2) = 2 here; once its table is emptied, the day's limit itself
  // answers.
  await rules({ day_clicks: 2 });
  await visit(SHOEBOX, distributor);
  await world.next('cuelinks', 'refused');
  assert.equal((await member('go', { id: 106 }, distributor)).code, 'PROVIDER');
  assert.equal((await member('go', { id: 106 }, distributor)).code, 'RATE_LIMIT');
  await execute('DELETE FROM api_throttle');
  assert.equal((await member('go', { id: 106 }, distributor)).code, 'LIMIT');
});

test('the office changes the stores that it names, and switches on only what is usable', async () => {
  const fashion = { scope: 'category', category: 'Fashion' };
  // The first row has no PIN and passes, as switching asks for none, while the share of 60 without
  // one is refused. The last row covers all shops, but only the one that got a share of 0 in the
  // row before is changed, so the count is of rows altered and not of rows matched.
  for (const [fields, told] of [
    [{ ...fashion, active: '0', t_pin: '' }, '6 shops changed.'],
    [{ ...fashion, active: '1' }, '6 shops changed.'],
    [{ scope: 'ids', ids: [], active: '0' }, '0 shops changed.'],
    [{ scope: 'category', active: '0' }, 'Choose the shops to change.'],
    [{ ...fashion, user_pct: '60', t_pin: '' }, /PIN/],
    [{ ...fashion, user_pct: '101' }, 'The share must be a number from 0 to 100.'],
    [{ scope: 'filter', q: 'shoe', src: 'vc', user_pct: '0', sort: '3' }, '1 shop changed.'],
    [{ scope: 'filter', user_pct: 'default' }, '1 shop changed.'],
  ] as const)
    assert.match((await office('shop_bulk', fields)).message, new RegExp(told));
  // The sort of 3 set above brings it to the front.
  assert.equal((await office('shop_campaigns', { order: 'sort' })).results[0].id, SHOEBOX);
});

test('staff are refused every action', async () => {
  // Goes over the keys of shop_admin, so a new action is covered without a change here. The staff
  // member sends his own valid PIN, so the refusal cannot come from a missing one.
  for (const action of Object.keys(shop_admin))
    assert.equal((await world.call('admin', action, { t_pin: staff.t_pin }, staff)).http, 403, action);
});
