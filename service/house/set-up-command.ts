// Makes the first administrator of a new installation and shows once how he signs in.

import { parseArgs } from 'node:util';
import { is_contact } from '../accounts/contact.ts';
import { make_tables } from '../database/tables.ts';
import { run_command } from './command.ts';
import { draw_photo_salt } from './home.ts';
import { install, is_installed } from './installation.ts';
import { require_fit_database } from './older-portal.ts';

const { home, name = '', mobile = '', email = '' } = given();
if (!name || !is_contact(mobile, email)) {
  console.error(
    'npm run set-up -- --name "Asha Rao" --mobile 98XXXXXXXX --email asha@example.in [--home DIR]',
  );
  process.exit(1);
}

await run_command(home, async (connection) => {
  await require_fit_database(connection);
  await make_tables(connection);
  if (await is_installed(connection)) throw new Error('This installation has its administrator already.');
  draw_photo_salt();
  const { username, password, pin } = await install(connection, { name, mobile, email: email.toLowerCase() });
  console.log(
    `Sign in at /#/admin-login as ${username} with the password ${password}; the transaction PIN is ${pin}.`,
  );
  console.log('Both are shown only now. Change them in the profile.');
});

/** What follows the command; nothing when an option is misspelt. */
function given(): { home?: string; name?: string; mobile?: string; email?: string } {
  const text = { type: 'string' } as const;
  try {
    return parseArgs({ options: { home: text, name: text, mobile: text, email: text } }).values;
  } catch {
    return {};
  }
}
