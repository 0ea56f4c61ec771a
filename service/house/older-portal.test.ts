/*
 * Checks how a start treats a database that an older portal has used or still uses: whether it is
 * recognised, when it is refused, which collations are changed and which rows are left alone. The
 * tests work on a real server, in one database that is made anew before each of them, and read
 * local.json from a temporary home. They share one connection, whose current database is what the
 * checked functions look at, so they cannot run side by side.
 */
import assert from 'node:assert/strict';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, beforeEach, test } from 'node:test';
import { test_database } from '../../test/database.ts';
import { our_changes, our_collation, their_changes } from '../database/collation.ts';
import { make_tables } from '../database/tables.ts';
import { choose_home, forget_config, has_older_portal } from '../frame/config.ts';
import { write_configured_rows } from './configured-rows.ts';
import { find_older_portal, require_fit_database } from './older-portal.ts';

const server = await test_database();
const connection = await server.connect();
/**
 * The process number keeps test runs on the same server out of each other's database.
 */
const name = `world_${process.pid}_older`;
const home = mkdtempSync(join(tmpdir(), 'kavro-older-'));
choose_home(home);
after(async () => {
  await connection.query(`DROP DATABASE ${name}`);
  await connection.end();
  rmSync(home, { recursive: true });
});

beforeEach(async () => {
  // Dropping the current database leaves the connection without one, hence the USE that follows
  // each time. The latin1 default is on purpose: a table made without a character set of its own
  // would show it.
  await connection.query(`DROP DATABASE IF EXISTS ${name}`);
  await connection.query(`CREATE DATABASE ${name} CHARACTER SET latin1`);
  await connection.query(`USE ${name}`);
});

/**
 * Forgetting matters as much as writing: find_older_portal puts its finding into the loaded
 * configuration, and the next call would take that for an answer from local.json.
 */
function configure(settings: object) {
  writeFileSync(join(home, 'local.json'), JSON.stringify(settings));
  forget_config();
}

const older_accounts = async (pin: string) => {
  await connection.query('CREATE TABLE loginusers (username VARCHAR(60), t_pin VARCHAR(80)) ENGINE=InnoDB');
  await connection.query("INSERT INTO loginusers VALUES ('OLD1', ?)", [pin]);
};

test('a database with accounts of an older portal counts as shared, at every start, until somebody says otherwise', async () => {
  /** What a process that starts now finds. */
  const found = async (settings = {}) => {
    configure(settings);
    await find_older_portal(connection);
    return has_older_portal();
  };
  // Without a table loginusers the PINs are not even asked for.
  assert.equal(await found(), false);
  await older_accounts('1234');
  assert.equal(await found(), true);
  await connection.query('DROP TABLE loginusers');
  await make_tables(connection);
  assert.equal(await found(), false);
  // IGNORE lets rows in that leave out columns without a default. OLD1 has a PIN that is not keyed
  // and decides the answer; the empty one of STAFF1 counts for neither side.
  await connection.query(
    "INSERT IGNORE loginusers (username, t_pin) VALUES ('OLD1', '1234'), ('STAFF1', '')",
  );
  assert.equal(await found(), true);
  // A boolean in local.json ends the search before the database is asked, although OLD1 is still
  // there.
  assert.equal(await found({ shared_database: false }), false);
  // Now the one PIN that is not empty has our prefix, so nothing speaks for an older portal any
  // more.
  await connection.query("UPDATE loginusers SET t_pin = '$kpin$1' WHERE t_pin <> ''");
  assert.equal(await found(), false);
});

test('a wallet without transactions stops the start, which gives the statements that help', async () => {
  configure({ shared_database: true });
  await older_accounts('1234');
  // A table of ours without transactions, but not among those that move money, so it does not stop
  // the start by itself.
  await connection.query('CREATE TABLE settings (id INT) ENGINE=MyISAM');
  await require_fit_database(connection);
  await connection.query('ALTER TABLE loginusers ENGINE=MyISAM');
  // If the check passes, assert.fail throws in the first handler. The second does not catch that,
  // so the test fails instead of taking it for the refusal.
  const refusal: Error = await require_fit_database(connection).then(
    () => assert.fail(),
    (error) => error,
  );
  const statements = refusal.message.match(/^ALTER TABLE .*$/gm) ?? [];
  // Once loginusers is refused, the message names every loose table of ours, settings too, and the
  // statements run as they are printed.
  assert.equal(statements.length, 2);
  for (const statement of statements) await connection.query(statement);
  await require_fit_database(connection);
});

test('our tables sort letters as the ledger does, and those made otherwise are changed without their tokens', async () => {
  // The collation of this table is the one that our_collation gives, and the others are measured
  // by it.
  await connection.query(
    'CREATE TABLE paymentreq (id INT PRIMARY KEY, date_time DATETIME, user VARCHAR(60), orderid VARCHAR(40)) COLLATE utf8mb4_general_ci',
  );
  await connection.query('CREATE TABLE api_otp (otp_token CHAR(40) COLLATE ascii_bin, purpose VARCHAR(16))');
  // The quotes in the default and in the comment have to survive when the change writes the
  // column's definition again.
  await connection.query(
    `CREATE TABLE app_notif (id INT AUTO_INCREMENT PRIMARY KEY, body VARCHAR(600) NOT NULL DEFAULT 'it''s' COMMENT 'What''s new') CHARSET latin1`,
  );
  await connection.query(
    'CREATE TABLE loginusers (username VARCHAR(60) COLLATE utf8mb4_unicode_ci, t_pin VARCHAR(80) COLLATE utf8mb4_bin)',
  );
  assert.equal(await our_collation(connection), 'utf8mb4_general_ci');
  const theirs = await their_changes(connection);
  assert.deepEqual([...theirs.keys()], ['loginusers']);
  for (const change of theirs.values()) await connection.query(change);
  // MariaDB refuses to compare columns of two different collations, so this query passes only if
  // the change has worked.
  await connection.query('SELECT 1 FROM loginusers JOIN paymentreq ON user = username');
  assert.deepEqual(await their_changes(connection), new Map());
  const changes = await our_changes(connection, true);
  assert.deepEqual([...changes.keys()], ['api_otp', 'app_notif']);
  for (const change of changes.values()) await connection.query(change);
  assert.deepEqual(await our_changes(connection, true), new Map());
  // Neither the rupee sign nor Devanagari fits into latin1, and DEFAULT brings back the text with
  // the quote.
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
  // The database's default is latin1 here, so an empty map means that no table of ours took it
  // over.
  await make_tables(connection);
  assert.deepEqual(await our_changes(connection, false), new Map());
});

test('what an older portal has set up for itself stays, and what we wrote follows local.json', async () => {
  await make_tables(connection);
  // One operator is left, and the last assertion sees that no later start fills the table up
  // again.
  await connection.query('DELETE FROM operator_code WHERE id > 1');
  await connection.query("INSERT INTO sms_apis (id, status, url) VALUES (1, 'ACTIVE', 'theirs')");
  const stored = { razorpay_keyId: 'theirs', razorpay_active: 'Active' };
  await connection.query(
    "INSERT INTO settings (id, weburl, smtp, gateway_api) VALUES (1, 'pay.in', 'theirs', ?)",
    [JSON.stringify(stored)],
  );
  // One start with the same word in every setting, so that each value read back tells who wrote
  // it. Gateway 1 meets a row that is there already, gateway 2 finds its place free.
  const start = async (word: string) => {
    configure({
      shared_database: true,
      text_gateways: { 1: { url: word, status: 'ACTIVE' }, 2: { url: word } },
      mail: { smtp_login_host: word },
      push: { appid: word, apikey: word },
      payment_gateways: { razorpay_keyId: word, razorpay_keySecret: word, payu_merchant_key: word },
    });
    await make_tables(connection);
    await write_configured_rows(connection);
    const [{ smtp, gateway_api }] = await connection.query('SELECT smtp, gateway_api FROM settings');
    const urls = await connection.query('SELECT url FROM sms_apis ORDER BY id');
    const [{ appid }] = await connection.query('SELECT appid FROM notification_api');
    const gateways = JSON.parse(gateway_api);
    return { smtp, appid, urls: urls.map(({ url }: { url: string }) => url), ...gateways };
  };
  // The key secret for razorpay must not appear in the result either: their gateway is not
  // completed with parts of ours, while payu, which they have not set up, follows local.json.
  const theirs = { smtp: 'theirs', ...stored };
  // The second "ours" meets rows that the first start wrote, and "changed" shows that these are
  // still known as ours and follow the file.
  for (const word of ['ours', 'ours', 'changed'])
    assert.deepEqual(await start(word), {
      ...theirs,
      appid: word,
      urls: ['theirs', word],
      payu_merchant_key: word,
    });
  // Another column than the url is changed here, and that is enough to make the whole row theirs.
  await connection.query("UPDATE sms_apis SET success_value = 'theirs now' WHERE id = 2");
  await connection.query("UPDATE notification_api SET appid = 'theirs now'");
  const { appid, urls, payu_merchant_key } = await start('again');
  // The url keeps the last word written before the row was touched, while the untouched payu key
  // moves on to "again".
  assert.deepEqual([appid, urls, payu_merchant_key], ['theirs now', ['theirs', 'changed'], 'again']);
  assert.equal((await connection.query('SELECT id FROM operator_code')).length, 1);
});
