/*
 * Compares income reports read wholly from the ledger with the same reports after the `sums` job
 * has kept the busy days. It fills chosen days with commissions, asks for several spans, runs the
 * job and asks again. At the end it deletes the ledger rows to prove that a kept day no longer
 * needs them.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../../test/world.ts';
import { today } from '../../frame/clock.ts';
import { BUSY } from './busy-days.ts';

const world = await start_world();
const { mainadmin } = world.accounts;
const { execute, fetch_all } = world.sql;

const start = Date.now();
const ago = (days: number) => today(start - days * 86_400_000);

test('an income is the same from the kept sums as from the ledger, wherever its days begin and end', async () => {
  // Days 3, 4 and 7 reach `BUSY` and are kept; days 5 and 8 fall short, and day 0 reaches it but
  // has not ended.
  const earnings = { 0: BUSY, 3: BUSY, 4: BUSY + 1, 5: 2, 7: BUSY + 2, 8: 3 };
  // Integer keys come in rising order, so the reversal inserts the oldest day first and newer days
  // get higher ids, by which the ledger sums are sorted.
  for (const [days, count] of Object.entries(earnings).reverse())
    await execute(
      `INSERT INTO paymentreq (date_time, user, bank, mode, type, amount, remark)
       SELECT CONCAT(?, IF(seq % 2, ' 00:00:00', ' 23:59:59')), ?, CONCAT('WL', seq % 3), 'COMMISSION', 'credit', seq / 100,
         IF(seq % 5, 'Opt:Jio', 'FIND PAN Commission') FROM seq_1_to_${count}`,
      [ago(Number(days)), mainadmin.username],
    );
  const spans = [
    [9, 0],
    [7, 3],
    [4, 4],
    [6, 2],
    [8, 7],
    [5, 5],
    [2, 4],
  ] as const;
  const incomes = () =>
    Promise.all(
      spans.map(async ([from, to]) => {
        const days = { from_date: ago(from), to_date: ago(to) };
        return (await world.call('reports', 'income_report', days, mainadmin)).results;
      }),
    );
  const from_ledger = await incomes();
  assert.equal(from_ledger[0].days.length, 6);

  await world.job('sums');
  const kept = await fetch_all("SELECT day FROM commission_days WHERE user <> '' ORDER BY day DESC");
  assert.deepEqual(
    kept.map(({ day }) => day),
    [3, 4, 7].map(ago),
  );
  assert.deepEqual(await incomes(), from_ledger);

  await execute("DELETE FROM paymentreq WHERE mode = 'COMMISSION'");
  // The third span is day 4 alone, a kept day, so nothing of it is left to read from the ledger.
  assert.deepEqual((await incomes())[2], from_ledger[2], 'a kept day is not read again');
});
