// Tells whether the books of a home balance.

import { close_database, open_database } from '../database/connection.ts';
import { db_credentials } from '../frame/config.ts';
import { broken_rules } from '../money/books.ts';
import { choose_home, options } from './place.ts';

choose_home(options().home);

open_database(db_credentials());
const broken = await broken_rules();
await close_database();

if (broken.length === 0) console.log('The books balance.');
else {
  console.error(broken.join('\n'));
  process.exitCode = 1;
}
