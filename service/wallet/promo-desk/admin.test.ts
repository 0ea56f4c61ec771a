/*
 * Runs the console's promotion-code actions against one started world and checks their answers,
 * the stored rows and the log. Most tests save or start a code, act on it through the helpers of
 * promo_counter, and read it back with promo_list or promo_report. The world and its database are
 * shared by all tests, so rows, permissions and log lines of one test are still there for the
 * next. The last test leans on that, so the order matters.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { type PromoForm, promoFormFromRow } from '../../../client/wallet/promo/form.ts';
import { groupsCsv, groupsOf } from '../../../client/wallet/promo/report.ts';
import { type ListedPromo, PROMO_GROUPS } from '../../../contract/promo-desk.ts';
import { promo_counter } from '../../../test/promo.ts';
import { start_world } from '../../../test/world.ts';
import { seconds_since, today } from '../../frame/clock.ts';
import { method_of } from '../top-ups/methods.ts';
import { CHECKS } from '../top-ups/settle.ts';

const world = await start_world();
const { retailer, staff } = world.accounts;
const { execute, fetch_value } = world.sql;
const { admin, form, running, check, sell } = promo_counter(world);

/**
 * Reading goes through promo_list, as the office does it. A deleted code gives undefined in spite
 * of the type, which the last test uses.
 */
const listed = async (id: number): Promise<ListedPromo> =>
  (await admin('promo_list')).results.find((code: ListedPromo) => code.id === id);

test('a rule that cannot work is refused', async () => {
  // Each entry spoils one thing in the form that form() fills in. '100.5', the step of 101 and the
  // bonus limits 6 and 5 are faults only in a percent code, so that form has to be one.
  const faulty: Array<Partial<PromoForm>> = [
    { code: 'welcome50' },
    { code: 'AB' },
    { services: [] },
    { services: ['pan'] },
    { value: '' },
    { value: '1.2.3' },
    { budget: '-1' },
    { value: '100.5' },
    { slabs: [{ min: '1', value: '101' }] },
    { min_bonus: '6', max_bonus: '5' },
    { min_amount: '6', max_amount: '5' },
    { starts_at: '2030-01-02T00:00', ends_at: '2030-01-01T23:59' },
    { ends_at: '2030-02-30T00:00' },
    { hour_from: '24', hour_to: '5' },
    { hour_from: '1', hour_to: '0' },
  ];
  // The rule is the assertion's message, so a failure tells which entry was let through.
  for (const rule of faulty)
    assert.equal((await admin('promo_save', form(rule))).code, 'BAD_INPUT', JSON.stringify(rule));
});

test('a code comes back as it was typed, and saving never switches it', async () => {
  // The values are chosen where a round trip could lose something: hour 0 must not turn into "no
  // hour", the order of the days must stay, and a place in the list may be negative.
  const typed = form({
    value: '5.5',
    slabs: [{ min: '1000', value: '6' }],
    users: 'A, B',
    days: ['6', '0'],
    sort: '-2',
    kyc_only: true,
    hour_from: '0',
    hour_to: '9',
    ends_at: '2030-01-01T23:59',
  });
  // The active: 1 sent here has no effect, because typed_rule does not read such a field. The
  // later save with active: 0 leaves the code on in the same way.
  const { id } = (await admin('promo_save', { ...typed, active: 1 })).results;
  assert.deepEqual([promoFormFromRow(await listed(id)), (await listed(id)).active], [{ ...typed, id }, 0]);
  assert.equal((await admin('promo_toggle', { id, on: '1', t_pin: '' })).code, 'BAD_PIN');
  await admin('promo_toggle', { id, on: '1' });
  await admin('promo_save', { ...typed, id, title: 'New', active: 0 });
  assert.deepEqual([(await listed(id)).title, (await listed(id)).active], ['New', 1]);
  // As the office's lists show them.
  await admin('promo_save', { ...typed, id, exclude_users: '@RT1000001, RT1000002' });
  // The "@" and the space are gone, so the stored names are the bare user names.
  assert.equal((await listed(id)).exclude_users, 'RT1000001,RT1000002');
});

test('days are added to the later of now and the end', async () => {
  const extended = async (ends_at: string, days: string) => {
    const { id } = await running({ ends_at });
    await admin('promo_extend', { id, days });
    return (await listed(id)).ends_at!;
  };
  // The end lies ahead, so two days are added to it. The 59 seconds come from saving, which ends a
  // code with the last second of its minute.
  assert.equal(await extended('2999-01-01T10:00', '2'), '2999-01-03 10:00:59');
  // This end is long past, so the days count from now. The time since a moment 48 hours ahead is
  // -48, and rounding absorbs the time the test itself takes.
  assert.equal(Math.round(seconds_since(await extended('2020-01-01T10:00', '2')) / 3600), -48);
  // 0 removes the end, which the list shows as empty text; 'x' is refused and leaves the end as it
  // was.
  assert.equal(await extended('2999-01-01T10:00', '0'), '');
  assert.equal(await extended('2999-01-01T10:00', 'x'), '2999-01-01 10:00:59');
});

test('the list and the report count every use and how each claim ended', async () => {
  const code = await running();
  // Only the time is moved, not the state. The report must count a claim as expired even while it
  // is still marked live.
  const expire = () => execute('UPDATE promo_claims SET expires_at = NOW() WHERE live = 1');
  // Five checks of this code make four claims: the second one, for 200, renews the first. That
  // claim is used by the sale, the next is dropped when RECHARGE1 is applied, and the last two run
  // out, which gives 4, 1, 1 and 2.
  await check(code);
  await check(code, { amount: 200 });
  const order_id = await sell(200);
  await check(code);
  await check({ code: 'RECHARGE1' });
  await check(code);
  await expire();
  await check(code);
  await expire();

  const { uses, uses_today, given, given_today, customers, applied } = await listed(code.id);
  assert.deepEqual([uses, uses_today, given, given_today, customers, applied], [1, 1, '4.00', '4.00', 1, 4]);
  const report = async (filter: object) =>
    (await admin('promo_report', { id: code.id, from: today(), to: today(), ...filter })).results;
  assert.deepEqual((await report({})).funnel, { applied: 4, used: 1, dropped: 1, expired: 2 });
  // Every grouping the contract offers must work in SQL and bring the one use of 4.00 in its first
  // row.
  for (const group of Object.keys(PROMO_GROUPS))
    assert.equal((await report({ group })).rows[0].given, '4.00', group);
  // Each filter leaves no use to show. Pages count from 0, so page 1 is the second one and empty
  // here.
  for (const filter of [
    { service: 'dth' },
    { q: 'nobody' },
    { page: 1 },
    { from: '2020-01-01', to: '2020-01-02' },
  ])
    assert.deepEqual((await report(filter)).last, []);
  // A claim has no order id of its own; it is found through the use that came from it.
  assert.equal((await report({ q: order_id })).funnel.applied, 1);

  // A fixed time makes the keys known: 10 March 2024 is a Sunday, and the Monday of its week is 4
  // March.
  await execute("UPDATE promo_uses SET created_at = '2024-03-10 09:15:00'");
  const options = (await admin('promo_options')).results;
  for (const [group, key] of [
    ['weekday', 'Sun'],
    ['hour', '09:00'],
    ['week', '2024-03-04'],
  ] as const) {
    const groups = groupsOf((await report({ group, from: '2024-03-10' })).rows, group, options);
    assert.equal(groupsCsv(groups, group).split('\r\n')[1], `"${key}","1","1","200.00","4.00","100"`);
  }
  // A code with a use must stay, so its deletion is refused.
  assert.equal((await admin('promo_delete', { id: code.id })).code, 'NOT_ELIGIBLE');
});

test('every gateway that can be ticked is the method of some top-up', async () => {
  const ticks = (await admin('promo_options')).results.methods.map(({ id }: { id: string }) => id);
  // Both sides are sorted and compared whole, so a gateway missing on either side fails, and so
  // does one listed twice.
  assert.deepEqual(Object.keys(CHECKS).map(method_of).sort(), ticks.sort());
});

test('staff see and test everything, and change nothing', async () => {
  await execute(`UPDATE staff_perms SET perms = '["promo_view"]'`);
  const { id } = (await admin('promo_save', form())).results;
  // The staff member's right PIN is sent along, so a refusal below comes from the permission and
  // not from the PIN.
  const fields = { id, username: retailer.username, service: 'mobile', amount: '100', t_pin: staff.t_pin };
  const ask = (action: string) => world.call('admin', `promo_${action}`, fields, staff);
  for (const action of ['list', 'options', 'report']) assert.ok((await ask(action)).status, action);
  const { ok, bonus, note } = (await ask('test')).results;
  // The code is still off, yet the trial says what it would give and mentions OFF in the note.
  // That applied stays 0 shows that the trial made no claim.
  assert.deepEqual([ok, bonus, /OFF/.test(note), (await listed(id)).applied], [true, '2.00', true, 0]);
  for (const action of ['save', 'toggle', 'extend', 'delete', 'off_all'])
    assert.equal((await ask(action)).code, 'FORBIDDEN');
});

test('stopping all needs no PIN and reaches scheduled codes; every change is in the log', async () => {
  // A code that starts in 2999 is active already, though not yet usable, so stopping all must
  // reach it too.
  const { id } = await running({ starts_at: '2999-01-01T00:00' });
  await admin('promo_off_all', { t_pin: '' });
  assert.equal(await fetch_value('SELECT COUNT(*) FROM promo_codes WHERE active = 1'), 0);
  await admin('promo_delete', { id });
  assert.equal(await listed(id), undefined);
  // The five are save, toggle, extend, delete and off_all. This test does not call promo_extend
  // itself; that line comes from the test about days.
  assert.equal(
    await fetch_value("SELECT COUNT(DISTINCT action) FROM api_admin_log WHERE action LIKE 'promo%'"),
    5,
  );
});
