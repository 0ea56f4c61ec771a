/*
 * Runs the reads of both networks against a started world, whose controls shape the lists and make
 * chosen calls fail. The checks then look at what the shop shows, what its tables hold and which
 * calls were made. All tests share one world and its database, so rows and times left by one are
 * there for the next; only the lists are put back after each.
 */
import assert from 'node:assert/strict';
import test, { afterEach } from 'node:test';
import { CUELINKS_KEY } from '../../../simulators/shop/cuelinks.ts';
import { DEMOMART, SHOEBOX, shop_helpers } from '../../../test/shop.ts';
import { start_world } from '../../../test/world.ts';
import { today } from '../../frame/clock.ts';
import { cl_get, cl_put } from '../kept.ts';
import { entries_of } from './call.ts';
import { vc_names, vc_payout, with_sub_id } from './vcommission-words.ts';

const world = await start_world();
const { office, member, sale, visit } = shop_helpers(world);
const { execute, fetch_value } = world.sql;

const lists = (fields = {}) => world.control('/shop-lists', fields);
const read = (what: string) => office('shop_sync', { what });
const shown = async () => (await member('shops')).results.length;
const state = async () => (await office('shop_state')).results;

afterEach(() => lists());

test('a network that fails in the middle leaves the shop as it was, and the office sees why', async () => {
  const before = await shown();
  // With small pages the failure comes after some stores were read, and two stores are left out,
  // so a removal made too early would lower the count.
  await lists({ page_size: 5, more: 500, without: `${DEMOMART},${SHOEBOX}` });
  // The pattern takes the read times of both networks, so both are due again.
  await execute("DELETE FROM cl_kv WHERE k LIKE '%campaigns_at'");
  await world.next('cuelinks/later', 'cut-off');
  await world.next('vcommission/later', 'refused');
  const { shop, vc } = (await world.job('shop')).results;
  assert.deepEqual([shop.slice(0, 6), vc], ['error ', 'error Too many requests']);
  assert.equal(await shown(), before);
  assert.match((await state()).errors.vc, /^\d{4}-.* Too many requests$/);

  // No times are deleted before this run: a failed read does not write its time, so it is still
  // due. One store is now missing from a complete read and goes, and both errors are cleared.
  await lists({ without: DEMOMART });
  await world.job('shop');
  assert.deepEqual([await shown(), (await state()).errors], [before - 1, { cl: '', vc: '' }]);
  await lists();
  await read('campaigns');
  assert.equal(await shown(), before);
  // Even an answer with code 200 counts as failed when its list is missing.
  assert.throws(
    () => entries_of({ ok: true, code: 200, data: {}, message: '' }, undefined, 'It'),
    /did not answer/,
  );
});

test('a failed read of deals deletes none and is tried again on the next run', async () => {
  const deals = () => fetch_value('SELECT COUNT(*) FROM vc_deals');
  await execute("DELETE FROM cl_kv WHERE k IN ('vc_deals_at', 'vc_campaigns_at')");
  await lists({ without: 'deal1' });
  await world.next('vcommission/deals', 'html');
  await world.job('shop');
  // All seven stay although deal1 is already off the list; only the complete read of the next run
  // takes it away.
  assert.equal(await deals(), 7);
  await world.job('shop');
  assert.equal(await deals(), 6);
});

test('sales are read to the end of their list, and the mark moves only then', async () => {
  // Five sales in pages of two make three pages, so the cut-off meets a read that has already
  // stored some.
  for (let made = 0; made < 5; made++) await sale({});
  await lists({ page_size: 2 });
  await cl_put('txn_since', '2020-01-01T00:00:00Z');
  await world.next('cuelinks/later', 'cut-off');
  await read('txns');
  assert.equal(await cl_get('txn_since'), '2020-01-01T00:00:00Z');
  assert.equal((await read('txns')).message, 'Cuelinks: 5 sales read, 0 paid.');
  assert.notEqual(await cl_get('txn_since'), '2020-01-01T00:00:00Z');
  // The query starts ten minutes before the mark, hence 23:50 on the day before.
  assert.match((await world.calls('/transactions'))[0]!.url, /updated_since=2019-12-31T23%3A50%3A00Z/);
});

test('the postback needs its secret, and asks to be sent again when the read fails', async () => {
  const hook = world.demo.shop_hook!;
  // One address has a character too many in its secret, the other has no query at all.
  for (const wrong of [`${hook}0`, hook.replace(/\?.*/, '')]) assert.equal((await fetch(wrong)).status, 401);
  await world.next('cuelinks', 'rubbish');
  // The same address is called twice: the first call meets the bad answer, the second a good one.
  assert.deepEqual([(await fetch(hook)).status, (await fetch(hook)).status], [500, 200]);
});

test('keys are sealed, shown to nobody, and still read where they are plain', async () => {
  await office('shop_save_key', { api_key: ' another-key ' });
  assert.equal((await office('shop_ping')).message, 'Cuelinks refused the key (HTTP 401): Invalid API key');
  // Gathers each stored value and the office's log, to search both for the keys in plain text.
  const seen = JSON.stringify([
    await world.sql.fetch_all('SELECT v FROM cl_kv'),
    await world.sql.fetch_all('SELECT detail, data FROM api_admin_log'),
  ]);
  for (const secret of ['another-key', 'demo-vcommission', (await state()).hook_secret])
    assert.ok(!seen.includes(secret));
  // Written past `save_secret`, so it lies there unsealed and `secret` has to fall back to the
  // stored text.
  await cl_put('api_key', CUELINKS_KEY);
  // Saving an empty key leaves the old one in place, or the ping below would fail.
  await office('shop_save_key', { api_key: '' });
  assert.ok((await office('shop_ping')).status);
});

test('vCommission is asked for older days than usual while a sale of them waits', async () => {
  const day = (ago: number) => today(Date.now() - ago * 86_400_000);
  async function periods_read() {
    const before = (await world.calls('/conversions')).length;
    await read('vc_txns');
    // The calls come newest first; reversed, the ones made before this read can be sliced off the
    // front.
    const calls = (await world.calls('/conversions')).toReversed().slice(before);
    return calls.map(({ url }) => /start=(.{10})&end=(.{10})/.exec(url)!.slice(1));
  }
  // The first read sets `vc_txn_at`, after which reads go back 45 days and not 90.
  await read('vc_txns');
  await execute(
    `INSERT INTO cl_txn (id, campaign_id, txn_date, status, seen_at) VALUES (4, ?, ?, 'pending', NOW())`,
    [SHOEBOX, day(70)],
  );
  // From 45 days ago to tomorrow in steps of 28: days 45 to 18, then 17 to -1, where -1 is
  // tomorrow.
  const usual = [
    [day(45), day(18)],
    [day(17), day(-1)],
  ];
  // A wait of 70 days adds one window from 71, a day more, to 46, where the usual ones begin.
  assert.deepEqual(await periods_read(), [...usual, [day(71), day(46)]]);
  await execute("UPDATE cl_txn SET status = 'rejected' WHERE id = 4");
  assert.deepEqual(await periods_read(), usual);
});

test('old clicks go, unless a sale came of them', async () => {
  await sale({ sub_id: await visit() });
  await visit();
  await execute('UPDATE cl_clicks SET created_at = NOW() - INTERVAL 401 DAY');
  await execute('INSERT INTO cl_share_clicks SELECT id, 1 FROM cl_clicks');
  await visit();
  await cl_put('clean_at', '');
  await world.job('shop');
  const left = (table: string) => fetch_value(`SELECT COUNT(*) FROM ${table}`);
  // Two clicks are left, the old one with a sale and the fresh one. Of the two share rows only
  // that of the sold click stays.
  assert.deepEqual([await left('cl_clicks'), await left('cl_share_clicks')], [2, 1]);
});

test('vCommission’s titles, payouts and links are read in all their forms', () => {
  // The last text is empty for an app store's address, so the joined names end in a space.
  for (const [title, preview_url, names] of [
    ['Shoebox.co.in Ecommerce CPS - India', '', 'Shoebox shoebox.co.in'],
    ['Quick Rupee Android CPT - India', 'https://play.google.com/x', 'Quick Rupee '],
    ['Mobileworld Store -India', 'https://WWW.Mw.in/a', 'Mobileworld Store mw.in'],
  ])
    assert.equal(vc_names({ title, preview_url }).join(' '), names);
  // A percent is accepted in any currency, while an amount in dollars gives two empty texts. A
  // `fixedPayout` of 0 marks a percent too.
  for (const [campaign, payout] of [
    [{ payouts: [{ payout: '7.50', payout_type: 'Percent' }], currency: 'USD' }, '7.5 Per Sale(%)'],
    [{ payouts: [{ payout: 12, fixedPayout: 0 }] }, '12 Per Sale(%)'],
    [{ payouts: [{ payout: 100, fixedPayout: 100 }], model: 'cpl' }, '100 Per Lead'],
    [{ goals: [{ payouts: [{ payout: 80 }] }], model: 'CPS' }, '80 Per Sale'],
    [{ payouts: [{ payout: 2 }], currency: 'usd' }, ' '],
    [{ payouts: 'none' }, ' '],
  ] as const)
    assert.equal(vc_payout(campaign).join(' '), payout);
  // In the third template `app1` must not be taken for `p1`; in the last the number has to come
  // before the fragment.
  for (const [template, link] of [
    ['/c?p1={your-transaction-id}&s={your-sub-aff-id}', '/c?p1=RC7&s=app'],
    ['/c?p1=&p2=', '/c?p1=RC7&p2='],
    ['/c?app1=', '/c?app1=&p1=RC7'],
    ['/c#top', '/c?p1=RC7#top'],
  ])
    assert.equal(with_sub_id(template!, 'RC7'), link);
});
