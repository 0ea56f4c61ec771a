// Makes the first administrator of a new installation and shows once how he signs in.

import { parseArgs } from 'node:util';
import { is_contact } from '../accounts/contact.ts';
import { close_database, connect_apart, open_database } from '../database/connection.ts';
import { make_tables } from '../database/tables.ts';
import { db_credentials } from '../frame/config.ts';
import { install, is_installed } from './installation.ts';
import { choose_home } from './place.ts';

const text = { type: 'string' } as const;
const {
  home,
  name = '',
  mobile = '',
  email = '',
} = parseArgs({
  options: { home: text, name: text, mobile: text, email: text },
}).values;
choose_home(home);
if (!name || !is_contact(mobile, email)) {
  console.error(
    'npm run set-up -- --name "Asha Rao" --mobile 98XXXXXXXX --email asha@example.in [--home DIR]',
  );
  process.exit(1);
}

const connection = await connect_apart(db_credentials());
open_database(db_credentials());
await make_tables(connection);
if (await is_installed(connection)) {
  console.error('This installation has its administrator already.');
  process.exitCode = 1;
} else {
  const { username, password, pin } = await install(connection, { name, mobile, email: email.toLowerCase() });
  console.log(
    `Sign in at /#/admin-login as ${username} with the password ${password}; the transaction PIN is ${pin}.`,
  );
  console.log('Both are shown only now. Change them in the profile.');
}
await connection.end();
await close_database();
