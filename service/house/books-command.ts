// Tells whether the books of a home balance. With --take-over it accepts, once, what an older portal left in them.

import { broken_rules, take_over_books } from '../books.ts';
import { AT_ONCE, run_command } from './command.ts';
import { options } from './place.ts';

await run_command(options().home, async (connection) => {
  if (options()['take-over'] && !(await take_over_books(connection)))
    throw new Error('These books were taken over before. A second time would hide what was lost since.');
  const broken = await broken_rules(AT_ONCE);
  if (broken.length === 0) return console.log('The books balance.');
  console.error(broken.join('\n'));
  process.exitCode = 1;
});
