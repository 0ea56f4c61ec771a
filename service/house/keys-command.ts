// Adds the keys that an older portal's database lacks, and names the rows that stand in their way.

import { add_key, duplicates, key_words, missing_keys } from '../database/keys.ts';
import { run_command } from './command.ts';
import { options } from './place.ts';

await run_command(options().home, async (connection) => {
  const missing = await missing_keys(connection);
  for (const key of missing) {
    const twice = await duplicates(connection, key);
    if (twice.length === 0) {
      await add_key(connection, key);
      console.log(`Added: ${key_words(key)}`);
      continue;
    }
    process.exitCode = 1;
    console.error(`Not added, these stand more than once: ${key_words(key)}`);
    for (const row of twice) console.error(`  ${Object.values(row).join(' | ')}`);
  }
  if (missing.length === 0) console.log('Every key is there.');
});
