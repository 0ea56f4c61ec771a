/*
 * Tests shared links from end to end: a member makes a link, visitors open it over HTTP, sales
 * come back with the sub ids of their clicks, and the sums are compared. All tests use one world
 * and its database, so their order matters: the links made in the first two tests are counted in
 * the third.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { DEMOMART, SHOEBOX, shop_helpers } from '../../../test/shop.ts';
import { start_world } from '../../../test/world.ts';

const world = await start_world();
const { office, member, sale, sub_id_in, rules } = shop_helpers(world);
const { retailer } = world.accounts;
const { execute } = world.sql;

/**
 * Redirects are not followed, so that a test can read the 302 and its location instead of the
 * store's page.
 */
const open = (address: string, agent = 'Mozilla/5.0 (Linux; Android 12)', method = 'GET') =>
  fetch(new URL(address, world.url), { method, redirect: 'manual', headers: { 'user-agent': agent } });
const shared = async (id = DEMOMART): Promise<string> => (await member('share', { id })).results.url;

test('many shares at once make one link', async () => {
  // Eight requests race for the same member and store; the losers must return the winner's link.
  const links = await Promise.all(Array.from({ length: 8 }, () => shared()));
  assert.deepEqual([new Set(links).size, (await member('shares')).totals.links], [1, 1]);
});

test('the message names the chosen deal once, two others, and none of the trade’s words', async () => {
  const { text, url } = (await member('share', { id: SHOEBOX, deal: 'deal2' })).results;
  // The chosen deal comes first although it is not the newest rule that puts it there but the
  // request. Shoebox fits no known name, so its first line comes from the category.
  assert.deepEqual(text.split('\n'), [
    '🛍️ Shoebox - Fashion, footwear & accessories',
    '✅ Sandals & slippers from ₹499',
    '✅ Flat 40% off on Men’s running shoes',
    '✅ Buy 2 pairs, get socks free',
    '',
    `Shop here: ${url.replace('http://', '')}`,
  ]);
});

test('every form of a link makes a click of its own, a preview none, and the sender earns', async () => {
  const link = await shared();
  // A code is three random bytes in hex, hence six characters.
  const code = link.slice(-6);
  for (const preview of ['WhatsApp/2.23', 'TelegramBot (like TwitterBot)'])
    assert.match(await (await open(link, preview)).text(), /og:title" content="Shop at Demomart"/);
  assert.equal((await open(link, undefined, 'HEAD')).status, 200);
  assert.equal((await open('/s.php?ABCDEF')).status, 404);

  // With a limit of one click a day, all six visits below must still get a click of their own.
  await rules({ day_clicks: 1 });
  const numbers = [];
  // The first two agents are people's browsers, though they contain "BOT" and "Telegram" much as
  // previews do.
  for (const [form, agent] of [
    [`${link}?from=chat`, 'Mozilla/5.0 (Linux; Android 12; CUBOT P50) Chrome/107'],
    [`${link}/`, 'Mozilla/5.0 (Linux; Android 14) Chrome/131 Telegram-Android/11.5'],
    [`/S/${code.toUpperCase()}`],
    [`/s.php?${code}`],
    [`/s.php?c=${code}`],
    [`/portal_api/s.php?${code}`],
  ] as const)
    numbers.push(sub_id_in((await open(form, agent)).headers.get('location')!));
  assert.equal(new Set(numbers).size, 6);
  assert.ok((await member('go', { id: DEMOMART })).status, 'his own visits are counted apart');

  // Of the four sales one is paid, one waits and two count as rejected: the one with that status,
  // and the one whose commission of 1 leaves too small a share.
  for (const other of [
    { status: 'payable' },
    { status: 'paid', commission: '1' },
    { status: 'rejected' },
    {},
  ])
    await sale({ sub_id: numbers.pop(), ...other });
  await world.job('shop');
  const { results, totals } = await member('shares');
  // The second link is the Shoebox one from the test before. Previews, the HEAD request and the
  // member's own visit are missing from the six clicks.
  assert.deepEqual(totals, { links: 2, clicks: 6, today: 6, sales: 4, waiting: 1, paid: 1, earned: '50.00' });
  assert.equal(results.find(({ url }: { url: string }) => url === link).rejected, 2);
  const [{ links, clicks, sales, earned }] = (await office('shop_shares')).results.top;
  assert.deepEqual([links, clicks, sales, earned], [1, 6, 4, '50.00']);
  assert.ok(await world.sql.exists("app_notif WHERE title = 'A purchase through your link'"));

  // With two hundred later ones it is no longer listed, and counts as before.
  await world.sql.execute(
    `INSERT INTO cl_shares (code, user_id, campaign_id, target, created_at)
     SELECT CONCAT('later', seq), s.user_id, s.campaign_id, seq, NOW() + INTERVAL 1 DAY FROM cl_shares s, seq_1_to_200 WHERE s.code = ?`,
    [code],
  );
  // The added links are dated a day ahead, so they fill all 200 places, while the sums still cover
  // 200 + 2 links.
  const later = await member('shares');
  assert.deepEqual([later.results.length, later.totals], [200, { ...totals, links: 202 }]);
});

test('a link says why it leads nowhere, and works again when the reason is gone', async () => {
  const link = await shared();
  const store = (field: string) => (on: boolean) =>
    office('shop_campaign_set', { ids: [DEMOMART], [field]: Number(on) });
  // Each entry has a switch that spoils one thing on false and mends it on true, then the answer
  // expected while it is spoilt. Trouble with the sharing or the sharer gives 410, a closed store
  // or shop 503.
  const reasons: Array<[set: (well: boolean) => Promise<unknown>, http: number, words: string]> = [
    [
      (well) => office('shop_share_block', { user_id: retailer.id, block: Number(!well) }),
      410,
      'not active now',
    ],
    [(share_on) => rules({ share_on }), 410, 'not active now'],
    [store('share'), 410, 'not active now'],
    [
      (well) =>
        execute('UPDATE loginusers SET status = ? WHERE id = ?', [
          well ? 'approved' : 'blocked',
          retailer.id,
        ]),
      410,
      'not active now',
    ],
    [store('active'), 503, 'This shop is not available now.'],
    [(on) => rules({ on }), 503, 'Shop &amp; Earn is not open yet.'],
  ];
  for (const [set, http, words] of reasons) {
    await set(false);
    const page = await open(link);
    assert.deepEqual([page.status, (await page.text()).includes(words)], [http, true]);
    assert.equal((await member('share', { id: DEMOMART })).status, false);
    // Mended before the next round, so that each reason is tested alone.
    await set(true);
    assert.equal((await open(link)).status, 302);
  }
});
