// Adds the keys that an older portal's database lacks, and names the rows that stand in their way.

import { add_key, duplicates, key_words, missing_keys } from '../database/keys.ts';
import { has_older_portal } from '../frame/config.ts';
import { error_text } from '../frame/log.ts';
import { run_command } from './command.ts';
import { options } from './place.ts';

await run_command(options().home, async (connection) => {
  const missing = await missing_keys(connection, has_older_portal());
  for (const key of missing)
    try {
      const twice = await duplicates(connection, key);
      if (twice.length > 0) {
        const rows = twice.map((row) => `\n  ${Object.values(row).join(' | ')}`);
        throw new Error(`these stand more than once${rows.join('')}`);
      }
      await add_key(connection, key);
      console.log(`Added: ${key_words(key)}`);
    } catch (error) {
      process.exitCode = 1;
      console.error(`Not added: ${key_words(key)}, ${error_text(error)}`);
    }
  if (missing.length === 0) console.log('Every key is there.');
});
