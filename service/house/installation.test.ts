/*
 * Takes a second, empty database through the steps of a new installation, from tables and
 * administrator to configured rows and the list of gaps, and then checks the drawing of the photo
 * salt in small homes of its own. The steps of the first test build on each other, and each
 * expects the state that the one before has left. choose_home changes the home for the whole
 * process, so both tests set it back to the world's home when they end.
 */
import assert from 'node:assert/strict';
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { make_tables } from '../database/tables.ts';
import { choose_home, db_credentials } from '../frame/config.ts';
import { password_matches, pin_matches } from '../frame/passwords.ts';
import { photo_file } from '../frame/photos.ts';
import { write_configured_rows } from './configured-rows.ts';
import { draw_photo_salt } from './home.ts';
import { install, is_installed } from './installation.ts';
import { missing_settings } from './missing-settings.ts';

const world = await start_world();
const home = mkdtempSync(join(tmpdir(), 'kavro-new-'));

test('a new installation gets its tables from several at once, its administrator and main site once, and what its configuration says', async () => {
  const connection = await connect_apart(db_credentials());
  const name = `${db_credentials().name}_new`;
  await connection.query(`CREATE DATABASE ${name}`);
  try {
    await connection.query(`USE ${name}`);
    // USE holds for one connection only, so the others get the new name with their login.
    const others = await Promise.all([1, 2, 3].map(() => connect_apart({ ...db_credentials(), name })));
    // Four connections make the same tables at the same time, as several starting services could.
    await Promise.all([connection, ...others].map(make_tables));
    await Promise.all(others.map((other) => other.end()));
    // Tables alone do not count as installed; the administrator and the main site's row are still
    // to come.
    assert.equal(await is_installed(connection), false);
    const { password, pin } = await install(connection, {
      name: 'Asha Rao',
      mobile: '9812345678',
      email: 'asha@example.in',
    });
    assert.equal(await is_installed(connection), true);
    const [admin] = await connection.query('SELECT * FROM loginusers');
    assert.equal(await password_matches(password, admin.password), true);
    assert.equal(await pin_matches(admin, pin), true);
    const [site] = await connection.query('SELECT weburl, users, r_p_nsdl, webemail FROM settings');
    // The site's owner must be the administrator made just before, and webemail stays null because
    // install does not set it.
    assert.deepEqual(site, { weburl: 'localhost', users: admin.id, r_p_nsdl: '107.00', webemail: null });

    // A new installation has no key for PNS Chat; a demo has.
    rmSync(join(world.home, 'private/smschain.json'));
    assert.equal((await missing_settings(connection)).length, 4);
    const settings = {
      services: { 52: { api_key: 'plans' } },
      text_gateways: { 3: { status: 'ACTIVE', url: 'https://sms.example/?to=@mobile&text=@msg' } },
      text_templates: { OTP: '1107' },
      mail: { smtp_login_host: 'mail.example' },
      push: { appid: 'app', apikey: 'key' },
      cron_token: 'every-five-minutes',
      photo_salt: 'drawn',
      payment_gateways: { razorpay_keyId: 'key', razorpay_active: 'Active', recharge_active: 'Off' },
    };
    writeFileSync(join(home, 'local.json'), JSON.stringify(settings));
    writeFileSync(join(home, 'site.json'), '{"front_servers": ["127.0.0.1"]}');
    choose_home(home);
    // The second round shows that writing the same configuration again does no harm, as happens at
    // each start.
    for (const _ of ['first start', 'second start']) await write_configured_rows(connection);
    // Gives the first column of the first row as text, whatever its type.
    const value = async (sql: string) => String(Object.values((await connection.query(sql))[0])[0]);
    assert.equal(await value('SELECT api_key FROM api WHERE api_id = 52'), 'plans');
    assert.equal(await value('SELECT url FROM sms_apis WHERE id = 3'), settings.text_gateways[3].url);
    assert.equal(
      await value("SELECT dlt_template_id FROM sms_templates WHERE template_name = 'OTP'"),
      '1107',
    );
    assert.deepEqual(JSON.parse(await value('SELECT smtp FROM settings')), settings.mail);
    assert.equal(await value('SELECT CONCAT(appid, apikey) FROM notification_api'), 'appkey');
    // join() puts commas between the gaps, so a text without a comma shows that only the PIN key
    // is left. The new home has none until the next line copies it.
    assert.match((await missing_settings(connection)).join(), /^No PIN can be checked[^,]*$/);
    cpSync(join(world.home, 'private/pin.key'), join(home, 'private/pin.key'));
    assert.deepEqual(await missing_settings(connection), []);
    // This sets the clock of this database session alone back by a minute, so it no longer agrees
    // with the clock of the process.
    await connection.query('SET timestamp = UNIX_TIMESTAMP() - 60');
    assert.match((await missing_settings(connection)).join(), /^Sales and their money get different times/);
    // The configuration says "Off" for recharge_active, but install has already stored "Active",
    // and the stored value wins. The two razorpay values were not there and are added.
    assert.deepEqual(JSON.parse(await value('SELECT gateway_api FROM settings')), {
      ...settings.payment_gateways,
      recharge_active: 'Active',
    });
    // Text that is no JSON must neither stop the writing nor be replaced by it.
    await connection.query("UPDATE settings SET gateway_api = '{damaged'");
    await write_configured_rows(connection);
    assert.equal(await value('SELECT gateway_api FROM settings'), '{damaged');
  } finally {
    // The home is set back first, so that the process does not point to a deleted folder.
    choose_home(world.home);
    rmSync(home, { recursive: true });
    await connection.query(`DROP DATABASE ${name}`);
    await connection.end();
  }
});

test('a salt for photos is drawn once, and those that stand already get their new names', (t) => {
  t.after(() => choose_home(world.home));
  const db = { name: 'kavro', user: 'kavro', host: 'localhost' };
  const media = (settings: object) => {
    const folder = mkdtempSync(join(world.home, 'salt-'));
    choose_home(folder);
    mkdirSync(join(folder, 'media'));
    writeFileSync(join(folder, 'local.json'), JSON.stringify({ ...settings, db }));
    const before = photo_file(7);
    // Each file holds its first name as its content, so it can be recognised after it was renamed.
    for (const name of [before, 'logo.png']) writeFileSync(join(folder, 'media', name), name);
    assert.equal(draw_photo_salt(), !('photo_salt' in settings));
    assert.equal(draw_photo_salt(), false);
    // The photo must now be found under the name that the present salt gives, with the old name
    // still inside.
    assert.equal(readFileSync(join(folder, 'media', photo_file(7)), 'utf8'), before);
    // Still two files: the photo was moved and not copied, and the logo was not lost.
    assert.equal(readdirSync(join(folder, 'media')).length, 2);
    assert.match(readFileSync(join(folder, 'local.json'), 'utf8'), /"photo_salt":/);
    return photo_file(7) === before;
  };
  // Without a salt one is drawn and the photo's name changes; with "mine" in the file both stay as
  // they are.
  assert.equal(media({}), false);
  assert.equal(media({ photo_salt: 'mine' }), true);
});
