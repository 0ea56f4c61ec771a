import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { make_tables } from '../database/tables.ts';
import { db_credentials } from '../frame/config.ts';
import { password_matches, pin_matches } from '../frame/passwords.ts';
import { install, is_installed } from './installation.ts';

await start_world();

test('a new installation gets its administrator and main site once', async () => {
  const connection = await connect_apart(db_credentials());
  const name = `${db_credentials().name}_new`;
  await connection.query(`CREATE DATABASE ${name}`);
  try {
    await connection.query(`USE ${name}`);
    await make_tables(connection);
    assert.equal(await is_installed(connection), false);
    const { password, pin } = await install(connection, {
      ...{ name: 'Asha Rao', mobile: '9812345678', email: 'asha@example.in' },
    });
    assert.equal(await is_installed(connection), true);
    const [admin] = await connection.query('SELECT * FROM loginusers');
    assert.equal(await password_matches(password, admin.password), true);
    assert.equal(await pin_matches(admin, pin), true);
    const [site] = await connection.query('SELECT weburl, users, r_p_nsdl FROM settings');
    assert.deepEqual(site, { weburl: 'localhost', users: admin.id, r_p_nsdl: '107.00' });
  } finally {
    await connection.query(`DROP DATABASE ${name}`);
    await connection.end();
  }
});
