// Makes the first administrator of a new installation and shows once how he signs in. Where there is one already, it
// only hides the names of the photos, if nobody has yet.

import { parseArgs } from 'node:util';
import { is_contact } from '../accounts/contact.ts';
import { make_tables } from '../database/tables.ts';
import { run_command } from './command.ts';
import { draw_photo_salt } from './home.ts';
import { install, is_installed } from './installation.ts';
import { inspect_database } from './older-portal.ts';

const { home, name = '', mobile = '', email = '' } = given();
const nobody = !name && !mobile && !email;
if (nobody ? !home : !(name && is_contact(mobile, email))) explain();

await run_command(home, async (connection) => {
  await inspect_database(connection);
  await make_tables(connection);
  const has_administrator = await is_installed(connection);
  if (nobody && !has_administrator) explain();
  const drawn = draw_photo_salt();
  if (has_administrator) {
    if (drawn) console.log('The addresses of photos are hidden now. Start the service again.');
    if (nobody) return;
    throw new Error('This installation has its administrator already.');
  }
  const { username, password, pin } = await install(connection, { name, mobile, email: email.toLowerCase() });
  console.log(
    `Sign in at /#/admin-login as ${username} with the password ${password}; the transaction PIN is ${pin}.`,
  );
  console.log('Both are shown only now. Change them in the profile.');
});

function explain(): never {
  console.error(
    'npm run set-up -- --name "Asha Rao" --mobile 98XXXXXXXX --email asha@example.in [--home DIR]',
  );
  process.exit(1);
}

/** What follows the command. */
function given(): { home?: string; name?: string; mobile?: string; email?: string } {
  const text = { type: 'string' } as const;
  try {
    return parseArgs({ options: { home: text, name: text, mobile: text, email: text } }).values;
  } catch {
    return explain();
  }
}
