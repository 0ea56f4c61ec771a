/*
 * Checks that long lists, which `run` sends unprepared above 150 places, do not leave a prepared
 * statement for each length.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { among } from './conditions.ts';

const { sql } = await start_world();

test('lists of every length leave no statement of each in the server', async () => {
  const prepared = async () =>
    Number((await sql.fetch_one("SHOW SESSION STATUS LIKE 'Com_stmt_prepare'"))!.Value);
  // The counter belongs to the session, so both readings and the hundred queries must share one
  // connection.
  const gained = await sql.atomic(async () => {
    const before = await prepared();
    for (let length = 150; length < 250; length++) {
      // A backslash and both quotes must still match once escaped.
      const [listed, ...values] = among('n', Array(length).fill('é\\\'"'));
      const rows = await sql.fetch_all(`SELECT n FROM (SELECT ? AS n) one WHERE ${listed}`, [
        'é\\\'"',
        ...values,
      ]);
      assert.equal(rows.length, 1, `${length}`);
    }
    return (await prepared()) - before;
  });
  assert.ok(gained <= 10, `${gained} were prepared`);
});
