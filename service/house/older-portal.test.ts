import assert from 'node:assert/strict';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, beforeEach, test } from 'node:test';
import { test_database } from '../../test/database.ts';
import { collation_changes, our_collation } from '../database/collation.ts';
import { make_tables } from '../database/tables.ts';
import { forget_config } from '../frame/config.ts';
import { require_fit_database } from './older-portal.ts';

const server = await test_database();
const connection = await server.connect();
const name = `world_${process.pid}_older`;
const home = mkdtempSync(join(tmpdir(), 'kavro-older-'));
process.env.KAVRO_HOME = home;
after(async () => {
  await connection.query(`DROP DATABASE ${name}`);
  await connection.end();
  rmSync(home, { recursive: true });
});

beforeEach(async () => {
  await connection.query(`DROP DATABASE IF EXISTS ${name}`);
  await connection.query(`CREATE DATABASE ${name} CHARACTER SET latin1`);
  await connection.query(`USE ${name}`);
});

function configure(settings: object) {
  writeFileSync(join(home, 'local.json'), JSON.stringify(settings));
  forget_config();
}

const older_accounts = async (pin: string) => {
  await connection.query('CREATE TABLE loginusers (username VARCHAR(60), t_pin VARCHAR(80)) ENGINE=InnoDB');
  await connection.query("INSERT INTO loginusers VALUES ('OLD1', ?)", [pin]);
};

test('a database with accounts of an older portal waits until somebody says whether that one still works', async () => {
  configure({});
  await require_fit_database(connection);
  await older_accounts('$kpin$');
  await assert.rejects(require_fit_database(connection), /older portal/);
  await connection.query('CREATE TABLE api_otp (id INT) ENGINE=InnoDB');
  await require_fit_database(connection);
  await connection.query("UPDATE loginusers SET t_pin = '1234'");
  await assert.rejects(require_fit_database(connection), /older portal/);
  for (const shared_database of [true, false]) {
    configure({ shared_database });
    await require_fit_database(connection);
  }
});

test('a wallet without transactions stops the start, which gives the statements that help', async () => {
  configure({ shared_database: true });
  await older_accounts('1234');
  await connection.query('CREATE TABLE settings (id INT) ENGINE=MyISAM');
  await require_fit_database(connection);
  await connection.query('ALTER TABLE loginusers ENGINE=MyISAM');
  const refusal: Error = await require_fit_database(connection).then(
    () => assert.fail(),
    (error) => error,
  );
  const statements = refusal.message.match(/^ALTER TABLE .*$/gm) ?? [];
  assert.equal(statements.length, 2);
  for (const statement of statements) await connection.query(statement);
  await require_fit_database(connection);
});

test('our tables sort letters as the ledger does, and those made otherwise are changed without their tokens', async () => {
  await connection.query(
    'CREATE TABLE paymentreq (id INT PRIMARY KEY, date_time DATETIME, user VARCHAR(60), orderid VARCHAR(40)) COLLATE utf8mb4_general_ci',
  );
  await connection.query('CREATE TABLE api_otp (otp_token CHAR(40) COLLATE ascii_bin, purpose VARCHAR(16))');
  await connection.query(
    `CREATE TABLE app_notif (id INT AUTO_INCREMENT PRIMARY KEY, body VARCHAR(600) NOT NULL DEFAULT 'it''s' COMMENT 'What''s new') CHARSET latin1`,
  );
  assert.equal(await our_collation(connection), 'utf8mb4_general_ci');
  const changes = await collation_changes(connection, true);
  assert.deepEqual([...changes.keys()], ['api_otp', 'app_notif']);
  for (const change of changes.values()) await connection.query(change);
  assert.deepEqual(await collation_changes(connection, true), new Map());
  await connection.query("INSERT INTO app_notif (body) VALUES ('₹5 नमस्ते'), (DEFAULT)");
  assert.deepEqual(
    (await connection.query('SELECT body FROM app_notif')).map(({ body }: { body: string }) => body),
    ['₹5 नमस्ते', "it's"],
  );
  const [{ collation }] = await connection.query(
    "SELECT collation_name AS collation FROM information_schema.columns WHERE table_schema = DATABASE() AND column_name = 'otp_token'",
  );
  assert.equal(collation, 'ascii_bin');
});

test('a database whose default is another character set gets tables that hold every letter', async () => {
  await make_tables(connection);
  assert.deepEqual(await collation_changes(connection, false), new Map());
});
