/*
 * Exercises how nested `atomic` calls and savepoints keep or discard both rows and queued tasks,
 * on a real table. Each test writes marks, then reads them through `take_marks`, which also
 * empties the table for the next test. The primary key supplies the failure: a second 'before' is
 * a duplicate.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { after_response, type Task, with_tasks } from './after.ts';
import { atomic, execute, fetch_all, savepoint } from './sql.ts';

await start_world();
await execute('CREATE TABLE marks (mark VARCHAR(20) PRIMARY KEY)');

const mark = (text: string) => execute('INSERT INTO marks VALUES (?)', [text]);

async function take_marks() {
  const rows = await fetch_all('SELECT mark FROM marks ORDER BY mark');
  await execute('DELETE FROM marks');
  return rows.map((row) => row.mark);
}

/** Fails where "before" is marked already. */
const half_done = () =>
  atomic(async () => {
    // This row is written before the duplicate fails, and that is what spoils the transaction it
    // has joined.
    await mark('half');
    after_response(() => {});
    await mark('before');
  });

test('work that failed half done is not kept, also when its caller goes on', async () => {
  const tasks: Task[] = [];
  const going_on = with_tasks(tasks, () =>
    atomic(async () => {
      await mark('before');
      await half_done().catch(() => {});
    }),
  );
  // The caller swallowed the error, yet `atomic` finds the transaction spoiled and throws the same
  // error instead of committing.
  await assert.rejects(going_on, /Duplicate entry 'before'/);
  assert.deepEqual([await take_marks(), tasks], [[], []]);
});

test('what fails behind a savepoint is undone with its messages, and the rest is kept', async () => {
  const tasks: Task[] = [];
  await with_tasks(tasks, () =>
    atomic(async () => {
      await mark('before');
      assert.equal(await savepoint<unknown>(half_done, () => 'undone'), 'undone');
      // Also when the work has swallowed the failure itself.
      assert.equal(
        await savepoint<unknown>(
          () => half_done().catch(() => {}),
          () => 'undone',
        ),
        'undone',
      );
      // `assert.ifError` throws whatever it is given, so a failure here would fail the test.
      await savepoint<unknown>(() => mark('whole'), assert.ifError);
    }),
  );
  assert.deepEqual([await take_marks(), tasks], [['before', 'whole'], []]);
});

test('a deadlock behind a savepoint is not swallowed: the whole transaction runs again', async () => {
  const deadlock = "SIGNAL SQLSTATE '40001' SET MYSQL_ERRNO = 1213";
  let tries = 0;
  await atomic(async () => {
    await mark(`try ${++tries}`);
    // The first try ends in a deadlock, which passes through the savepoint; `atomic` rolls back
    // 'try 1' and calls the work again.
    await savepoint<unknown>(() => (tries === 1 ? execute(deadlock) : mark('hook')), assert.ifError);
  });
  assert.deepEqual(await take_marks(), ['hook', 'try 2']);
});
