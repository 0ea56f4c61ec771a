/*
 * Runs the catalogue through one shared world: access lists, catalogue reads, announced discounts,
 * brand events, pictures and sandbox orders. The tests change the same tables and count on their
 * order: OLDBRAND, which the third one inserts, comes back in the fifth. Most steps go through the
 * console, a webhook or the job, and direct SQL only sets up what these cannot, such as the
 * passing of a day.
 */
import assert from 'node:assert/strict';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import sharp from 'sharp';
import { gift_counter } from '../../../test/gifts.ts';
import { start_world } from '../../../test/world.ts';
import { today } from '../../frame/clock.ts';
import { read_picture } from '../../frame/picture-bytes.ts';
import { is_picture_host } from './downloads.ts';
import { hbl_logo_dir, store_picture } from './pictures.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const { execute, fetch_one, fetch_value } = world.sql;
const { admin, hook, buy } = gift_counter(world);

const brand = (id: string, who = retailer) => world.call('gift', 'brand', { id }, who);
const discount = (id: string) => fetch_value('SELECT discount_pct FROM hubble_brands WHERE id = ?', [id]);
/**
 * Negative numbers give past days.
 */
const day = (ahead: number) => today(Date.now() + ahead * 86_400_000);

test('a buyer sees his own rate and our own pictures, and nothing that names the provider', async () => {
  const { results } = await brand('MYNTRA');
  assert.deepEqual(
    [results.rate, results.cats, results.denominations],
    [2.4, ['FASHION'], [500, 1000, 2000, 5000]],
  );
  // The whole answer is searched as text, so a name deep inside the terms or steps is found too.
  assert.doesNotMatch(JSON.stringify(results), /hubble|Issuer/i);
  assert.equal(results.description, 'A Myntra gift card pays for anything that Myntra sells.');
  assert.equal((await fetch(results.logo)).headers.get('content-type'), 'image/webp');
  const featured = (await world.call('gift', 'featured', {}, retailer)).results;
  assert.deepEqual(
    [featured.length, featured[0].title, featured[1].title],
    [16, 'Google Play', 'Amazon Pay'],
  );
  assert.equal((await world.call('gift', 'slides', {}, retailer)).results.OTT.count, 3);
});

test('access lists close a brand, or all of them, to everybody else', async () => {
  const list = (brand_id: string, what: string, who = retailer) =>
    admin('hubble_access_set', { brand_id, what, username: who.username });
  await list('DEMOSTORE', 'add');
  // The first retailer is on the list and still sees the brand; the second is not, and his
  // purchase ends in a 404.
  assert.deepEqual(
    [(await brand('DEMOSTORE')).status, (await buy(100, {}, second_retailer)).http],
    [true, 404],
  );
  // Now the list for all brands holds only the second retailer, so the first sees none. The second
  // still lacks DEMOSTORE, whose own list does not name him: 29 of 30.
  await list('*', 'add', second_retailer);
  assert.deepEqual((await world.call('gift', 'brands', {}, retailer)).results, []);
  assert.equal((await world.call('gift', 'brands', {}, second_retailer)).results.length, 29);
  // A list without users admits everybody, so emptying both opens the catalogue again for the
  // tests below.
  await list('*', 'del', second_retailer);
  await list('DEMOSTORE', 'clear');
});

test('a read unlists only what it did not bring, keeps our switch, and changes nothing when it fails', async () => {
  // Its synced_at lies an hour ahead, so the brand is unlisted only if the read goes by the ids
  // that came and not by times.
  await execute(
    "INSERT INTO hubble_brands (id, title, status, enabled, discount_pct, created_at, synced_at) VALUES ('OLDBRAND', 'Old', 'ACTIVE', 1, 4, NOW(), NOW() + INTERVAL 1 HOUR)",
  );
  // The failed picture has another address than the catalogue sends. The read must therefore clear
  // the mark and fetch the picture, while enabled stays 0.
  await execute(
    "UPDATE hubble_brands SET enabled = 0, thumb_src = 'https://old.example/a.png', thumb_file = '-' WHERE id = 'SWIGGY'",
  );
  await world.next('hubble/products', 'refused');
  assert.match(
    (await admin('hubble_sync')).message,
    /^Could not read the brand list. Hubble refused this server \(403\)/,
  );
  assert.equal((await brand('OLDBRAND')).status, true);

  // Both reads bring 30 brands, but only the one that stores first unlists OLDBRAND. The other
  // finds it unlisted already and counts 0; sorting makes the result independent of which was
  // first.
  const reads = await Promise.all([admin('hubble_sync'), admin('hubble_sync')]);
  assert.deepEqual(reads.map(({ results }) => [results.total, results.gone]).sort(), [
    [30, 0],
    [30, 1],
  ]);
  const swiggy = await fetch_one(
    "SELECT enabled, thumb_file LIKE 'SWIGGY-thumb-%' AS fetched FROM hubble_brands WHERE id = 'SWIGGY'",
  );
  assert.deepEqual({ ...swiggy }, { enabled: 0, fetched: 1 });
  // OLDBRAND is no longer listed, so switching on skips it.
  const bulk = await admin('hubble_bulk', { ids: ['SWIGGY', 'OLDBRAND'], op: 'on' });
  assert.deepEqual(bulk.results, { done: 1, skipped: 1 });
  assert.equal((await admin('hubble_brands')).results.counts.active, 30);
});

test('a discount follows its periods, and its end changes neither a later one nor another brand', async () => {
  const announce = (subventionPercentage: number, validFrom: string, validTo?: string) =>
    hook({ brandId: 'ZOMATO', subventionPercentage, validFrom, validTo });
  // This period begins in two days, so the discount of today stays at 4.50.
  await announce(9, day(2));
  assert.equal(await discount('ZOMATO'), '4.50');
  // The last day of a period still counts.
  await announce(7, day(-3), day(0));
  assert.equal(await discount('ZOMATO'), '7.00');
  // It has the form of a date but is no day of the calendar, so nothing is stored.
  assert.equal(await announce(7, '2026-02-31'), '200 bad discount data');
  // The same first day replaces the period above, which now ended yesterday. The discount becomes
  // NULL and the brand leaves the sale.
  await announce(7, day(-3), day(-1));
  assert.equal((await brand('ZOMATO')).http, 404);
  // The office types 3 before the job runs. The job then finds a discount in place and keeps it,
  // though the catalogue says 4.50.
  await admin('hubble_brand_set', { id: 'ZOMATO', discount_pct: '3', enabled: '1' });
  const job = async () => (await world.job('gift')).results.gift.join(', ');
  assert.match(await job(), /^discounts changed: 0, usual discounts read: 1,/);
  assert.equal(await discount('ZOMATO'), '3.00');

  await announce(7, day(-3), day(0));
  // Stands for a day going by: the period that ended today now ended yesterday. The open period of
  // the future has no end and stays as it is.
  await execute('UPDATE hubble_discounts SET valid_to = valid_to - INTERVAL 1 DAY');
  // MYNTRA has no announced period, so its typed 1.00 must outlive the jobs that follow.
  await admin('hubble_brand_set', { id: 'MYNTRA', discount_pct: '1', enabled: '1' });
  // The job can end the period but cannot read the usual discount, so ZOMATO stays off sale until
  // the next job gets 4.50 from the catalogue.
  await world.next('hubble/products', 'refused');
  await job();
  assert.equal((await brand('ZOMATO')).http, 404);
  assert.match(await job(), /usual discounts read: 1/);
  assert.deepEqual([await discount('ZOMATO'), await discount('MYNTRA')], ['4.50', '1.00']);
  assert.equal(await job(), 'discounts changed: 0, wallet: 5,000,000.00');
});

test('a brand without a discount in the catalogue goes back to the one that the office had typed', async () => {
  // Both periods cover today, and the one that began later wins, hence 8.00. The first
  // announcement keeps the typed 4 in usual_pct, and the second does not overwrite it with 9.
  // After both have ended the catalogue has nothing for this brand, so the 4 returns.
  for (const [percent, from] of [
    [9, -2],
    [8, -1],
  ] as const)
    await hook({
      brandId: 'OLDBRAND',
      subventionPercentage: percent,
      validFrom: day(from),
      validTo: day(0),
    });
  assert.equal(await discount('OLDBRAND'), '8.00');
  await execute('UPDATE hubble_discounts SET valid_to = valid_to - INTERVAL 1 DAY');
  await world.job('gift');
  assert.equal(await discount('OLDBRAND'), '4.00');
});

test('a brand event changes only what it names', async () => {
  // The smallest amount is no number and is dropped, so the stored 250 stays beside the new 3000.
  await hook({ id: 'NYKAA0', amountRestrictions: { maxVoucherAmount: 3000, minVoucherAmount: 'soon' } });
  const { min, max } = (await brand('NYKAA0')).results;
  assert.deepEqual([min, max], [250, 3000]);
  await world.control('/hubble-brand', { brand: 'NYKAA0', status: 'INACTIVE' });
  assert.equal((await brand('NYKAA0')).http, 404);
});

test('pictures come only from the picture host, are shrunk, and replace their predecessors', async () => {
  // The third has another protocol, the fourth only ends in the same letters without a dot before
  // them, and in the last the host is what follows the @ sign.
  const addresses = [
    'https://pics.example/a',
    'https://a.pics.example/a',
    'http://pics.example/a',
    'https://evilpics.example/a',
    'https://pics.example@evil.example/a',
  ];
  const allowed = addresses.map((address) =>
    is_picture_host(new URL(address), new URL('https://pics.example')),
  );
  assert.deepEqual(allowed, [true, true, false, false, false]);

  const wide = await sharp({ create: { width: 1200, height: 600, channels: 4, background: '#0008' } })
    .png()
    .toBuffer();
  await store_picture('MYNTRA', 'thumb', (await read_picture(wide))!);
  const files = readdirSync(hbl_logo_dir()).filter((name) => name.startsWith('MYNTRA-thumb-'));
  // Sorted by name the small copy comes first, since "-m.webp" stands before the dot of the whole
  // picture. The 1200 by 600 original shrinks to 640 by 320 and to 360 by 180. Just two files also
  // show that the earlier thumb is gone.
  const sizes = await Promise.all(files.sort().map((name) => sharp(join(hbl_logo_dir(), name)).metadata()));
  assert.deepEqual(
    sizes.map(({ width, height, hasAlpha }) => [width, height, hasAlpha]),
    [
      [360, 180, true],
      [640, 320, true],
    ],
  );
});

test('sandbox orders go to staging, and new keys do not live on the old token', async () => {
  const run = async (what: string, fields = {}) => (await admin('hubble_run', { what, ...fields })).message;
  assert.equal(await run('myntra'), 'PROCESSING');
  const [{ reference_id }] = (await admin('hubble_state')).results.orders;
  assert.match(await run('check', { reference_id }), /^FAILED: /);
  // Every recorded call for this order must have gone to staging, the check included.
  assert.deepEqual(
    new Set((await world.calls(reference_id)).map(({ provider }) => provider)),
    new Set(['hubble_staging']),
  );
  // The runs above had already logged in, so the next one fails only if the changed client_id
  // forces a new login.
  await admin('hubble_save', { client_id: 'another' });
  assert.equal(await run('flipkart'), 'Hubble login failed. Invalid client credentials (E101)');
  assert.match(await run('live_wallet'), /^Balance Rs\./);
});
