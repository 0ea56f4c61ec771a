/*
 * Runs the office actions against one world and its database, from the sheet import to
 * commissions, lists and a table upgrade. The tests share their rows and must keep their order:
 * the billers g1 and g2 made by the import test are used by the later ones. Preview sends a sheet
 * and apply stores it, so a test calls them in that order.
 */
import assert from 'node:assert/strict';
import { createHash } from 'node:crypto';
import test from 'node:test';
import { start_world } from '../../../test/world.ts';
import { connect_apart } from '../../database/connection.ts';
import { make_tables } from '../../database/tables.ts';
import { db_credentials } from '../../frame/config.ts';
import { mkb_clean_row } from './sheet-row.ts';

const world = await start_world();
const { execute, fetch_one, fetch_value } = world.sql;
const { retailer, mainadmin } = world.accounts;
const pin = { t_pin: mainadmin.t_pin };

const admin = (action: string, fields = {}) => world.call('admin', action, fields, mainadmin);

/**
 * Sends the parts in turn and returns only the last answer, the one that covers the whole sheet.
 */
async function preview(...parts: unknown[][]) {
  let last: Awaited<ReturnType<typeof admin>> | undefined;
  for (const [part, rows] of parts.entries())
    last = await admin('mkb_import_preview', { rows, part, parts: parts.length });
  return last!.results;
}

/**
 * Starts at offset 0 and makes a single call, which is enough even for the 300 rows used below.
 */
const apply = async (mark_missing = '0') =>
  (await admin('mkb_import_apply', { offset: 0, mark_missing, ...pin })).results;

const gas = (op_id: string, more = {}) => ({
  op_id,
  name: `Gas ${op_id}`,
  category: 'Piped Gas',
  params: [{ n: 'Number' }],
  ...more,
});
/**
 * Asks as a retailer, so it counts what is really offered and not what the table holds.
 */
const on_sale = async () =>
  (await world.call('mkbill', 'billers', { category: 'Piped Gas' }, retailer)).results.length;

test('a row is hashed in the stored form, byte for byte', () => {
  // The id loses its space and exclamation mark, "Yes" becomes 1, and the field without a name is
  // dropped.
  const row = mkb_clean_row({
    op_id: ' 7-a!',
    name: 'जल / Water',
    bbps: 'Yes',
    params: [{ n: 'a/c', opt: '0' }, { n: '' }],
  });
  const params = String.raw`[{"n":"a\/c","fk":"","pk":"","rx":"","opt":0}]`;
  // The params are a JSON string inside JSON, so their quotes and backslash are escaped a second
  // time. Slashes are escaped too, while the Hindi letters stay as they are.
  const hashed = String.raw`{"op_id":"7-a","name":"${'जल'} \/ Water","biller_id":"","category":"","bbps":1,"fetch_req":"","adhoc":0,"exactness":"","channel":"","channel_limits":"","pay_modes":"","mode_limits":"","params":"[{\"n\":\"a\\\/c\",\"fk\":\"\",\"pk\":\"\",\"rx\":\"\",\"opt\":0}]"}`;
  assert.deepEqual([row?.params, row?.sheet_hash], [params, createHash('md5').update(hashed).digest('hex')]);
});

test('a biller from its first sheet to its review, its absence and its return', async () => {
  const first = await preview(
    [gas('g1'), gas('g2'), 'rubbish'],
    [gas('G1', { name: 'Again' }), gas('g2', { variant: 'b' })],
  );
  // New are g1, g2 and g2 with variant b. Bad are the rubbish and G1, which repeats g1 in
  // capitals. The 5 missing were in the database before.
  assert.deepEqual([first.n_new, first.bad, first.n_missing], [3, 2, 5]);
  assert.equal((await admin('mkb_import_apply', { offset: 0 })).code, 'BAD_PIN');
  assert.deepEqual(await apply(), { added: 3, updated: 0, flagged: 0, next: 3, done: true, missing: 0 });

  const id = await fetch_value("SELECT id FROM mkb_billers WHERE op_id = 'g1'");
  for (const [action, fields] of [
    ['mkb_update', { id, active: '1', label: 'Ours', cust_type: 'flat', cust_rate: '5' }],
    ['mkb_bulk', { op: 'on', category: 'Piped Gas' }],
    ['mkb_category_save', { name: 'Piped Gas', active: '1' }],
  ] as const) {
    // Each action is tried without the PIN first, since all three put something on sale.
    assert.equal((await admin(action, fields)).code, 'BAD_PIN');
    assert.equal((await admin(action, { ...fields, ...pin })).status, true);
  }
  assert.equal(await on_sale(), 3);

  const second = await preview([gas('g1', { params: [{ n: 'NUMBER' }] }), gas('g2', { pay_modes: 'Cash' })]);
  assert.deepEqual(
    second.changed.map(({ what }: { what: string }) => what),
    ['input fields', 'limits / modes'],
  );
  // Only g1 is flagged, because its input fields changed; new pay modes just update g2. Missing
  // are the 5 from before and variant b.
  assert.deepEqual(await apply('1'), { added: 0, updated: 2, flagged: 1, next: 2, done: true, missing: 6 });
  // Only g2 is left: g1 waits for review and variant b is missing. The next check shows that g1 is
  // still active in the table and keeps the office's own values.
  assert.equal(await on_sale(), 1);
  const own = await fetch_one('SELECT active, label, cust_rate FROM mkb_billers WHERE id = ?', [id!]);
  assert.deepEqual(own, { active: 1, label: 'Ours', cust_rate: '5.000' });

  await admin('mkb_bulk', { op: 'reviewed', ids: [id] });
  // Both rows match what is stored, and variant b is the one that comes back.
  const { same, n_back } = await preview([gas('g2', { variant: 'b' }), gas('g2', { pay_modes: 'Cash' })]);
  assert.deepEqual([same, n_back], [2, 1]);
  await apply();
  // g1 is absent from this sheet but stays on sale, as it was reviewed and apply ran without
  // mark_missing.
  assert.equal(await on_sale(), 3);
});

test('half a sheet cannot be applied, or the other half would be marked as missing', async () => {
  // Part 1 is never sent, so part 2 is refused and so is the apply.
  await admin('mkb_import_preview', { rows: [gas('g1')], part: 0, parts: 3 });
  assert.equal((await admin('mkb_import_preview', { rows: [], part: 2, parts: 3 })).code, 'BAD_INPUT');
  assert.equal((await admin('mkb_import_apply', { mark_missing: '1', ...pin })).code, 'BAD_INPUT');
});

test('a large category must be searched', async () => {
  await preview(Array.from({ length: 300 }, (_, n) => gas(`many${n}`)));
  await apply();
  await admin('mkb_bulk', { op: 'on', category: 'Piped Gas', ...pin });
  const search = (q: string) => world.call('mkbill', 'billers', { category: 'Piped Gas', q }, retailer);
  // Two letters are too few for a search here, three are enough.
  assert.equal((await search('ma')).need_search, true);
  const { results, more, total } = await search('man');
  // 303 is the 300 new billers and the 3 from the import test.
  assert.deepEqual([results.length, more, total], [40, true, 303]);

  // The office's file has what its list finds.
  for (const filter of [{ q: 'many1' }, { active: '0' }, {}])
    assert.equal((await admin('mkb_export', filter)).results.length, (await admin('mkb_list', filter)).total);
});

test('commissions are matched by OpId, and a list is saved in slices', async () => {
  const rows = [
    { op_id: 'g1', comm: '1.25', type: 'Percentage', min_txn: '100' },
    { op_id: 'g2', comm: 3, type: 'Per transaction' },
    { op_id: '31', comm: '2.799/3.93', type: 'Percentage' },
    { op_id: '32', comm: '999999.9999', type: 'flat' },
    { op_id: 'none', comm: '1', type: 'flat' },
    { op_id: '' },
  ];
  const flat = () =>
    fetch_value("SELECT COUNT(*) FROM mkb_billers WHERE comm_type = 'flat' AND comm_rate = 3");
  const { matched, unmatched, circle } = (await admin('mkb_comm_import', { rows, write: '0' })).results;
  // g1 and g2 match and "none" does not. The rows 31, with two rates, and 32 are counted under
  // circle, and the row without an id is in no count. No rate is written yet.
  assert.deepEqual([matched, unmatched, circle, await flat()], [2, 1, 2, 0]);
  await admin('mkb_comm_import', { rows, write: '1', ...pin });
  // One row for g2 sets both of its variants, as they share the OpId.
  assert.equal(await flat(), 2);

  // The blank item is dropped, and an item without t takes its v as the text.
  await admin('mkb_list_import', { name: 'Towns', items: [{ v: 'a' }, { v: ' ' }], append: '0', ...pin });
  await admin('mkb_list_import', { name: 'Towns', items: [{ v: 'b', t: 'B' }], append: '1', ...pin });
  assert.equal(
    await fetch_value("SELECT items FROM mkb_lists WHERE name = 'Towns'"),
    '[{"v":"a","t":"a"},{"v":"b","t":"B"}]',
  );
});

test('an older table gains its variants', async () => {
  // The old key allows one row per op_id, so the second g2 has to go before that key can be added.
  await execute("DELETE FROM mkb_billers WHERE variant <> ''");
  await execute(
    'ALTER TABLE mkb_billers DROP KEY uq_mkb_biller, DROP COLUMN variant, ADD UNIQUE KEY old (op_id)',
  );
  const connection = await connect_apart(db_credentials());
  // The connection is closed even when making the tables fails.
  await make_tables(connection).finally(() => connection.end());
  await preview([gas('g1', { variant: 'second' })]);
  await apply();
  // A second g1 can be stored only once the old key on op_id alone is gone.
  assert.equal(await fetch_value("SELECT COUNT(*) FROM mkb_billers WHERE op_id = 'g1'"), 2);
});
