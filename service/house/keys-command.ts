// Gives the tables the keys and the order of letters that they need, and names the rows that stand in their way.

import { our_changes } from '../database/collation.ts';
import { add_key, duplicates, empty_nothing, key_words, missing_keys } from '../database/keys.ts';
import { has_older_portal } from '../frame/config.ts';
import { error_text } from '../frame/log.ts';
import { run_command } from './command.ts';
import { require_fit_database } from './older-portal.ts';
import { options } from './place.ts';

// The database must pass the check first, because the changes below alter its tables.
await run_command(options().home, async (connection) => {
  await require_fit_database(connection);
  let changes = 0;
  const change = async (what: string, work: () => Promise<unknown>) => {
    // Counted before the work, so a failed change also keeps the last line from saying that every
    // key is there.
    changes += 1;
    try {
      await work();
      console.log(`Done: ${what}`);
    } catch (error) {
      // Setting the code instead of throwing lets the remaining changes go on.
      process.exitCode = 1;
      console.error(`Not done: ${what}: ${error_text(error)}`);
    }
  };
  // The order of letters comes before the keys, because it decides which texts count as equal, and
  // so which rows a unique key refuses.
  for (const [table, statement] of await our_changes(connection, has_older_portal()))
    await change(`order of letters in ${table}`, () => connection.query(statement));
  for (const key of await missing_keys(connection, has_older_portal()))
    await change(`${key.unique ? 'unique key' : 'key'} ${key_words(key)}`, async () => {
      await empty_nothing(connection, key);
      const rows = (await duplicates(connection, key)).map((row) => `\n  ${Object.values(row).join(' | ')}`);
      // "change" catches this and prints the rows under "Not done", and add_key is not reached.
      if (rows.length > 0) throw new Error(`these stand more than once${rows.join('')}`);
      await add_key(connection, key);
    });
  if (changes === 0) console.log('Every key is there.');
});
