// Tells whether the books of a home balance.

import { broken_rules } from '../books.ts';
import { AT_ONCE, run_command } from './command.ts';
import { options } from './place.ts';

await run_command(options().home, async () => {
  const broken = await broken_rules(AT_ONCE);
  if (broken.length === 0) return console.log('The books balance.');
  console.error(broken.join('\n'));
  process.exitCode = 1;
});
