/*
 * Tests white labels from creation to deletion through the same calls that a browser would make,
 * on the main site and on the hosts of the labels. The helpers make people with unique details,
 * create or save sites as administrator and register members on a given host. What is checked is
 * mostly where an account stands afterwards: createby says under whom, web_url on which site. The
 * tests share one world with the ready site shop.localhost, and sites made on the way get domains
 * of their own.
 */
import assert from 'node:assert/strict';
import { randomBytes } from 'node:crypto';
import test from 'node:test';
import sharp from 'sharp';
import { newcomer } from '../../../test/newcomer.ts';
import { office_helpers } from '../../../test/office.ts';
import { start_world } from '../../../test/world.ts';
import { add_account } from '../../accounts/new-account.ts';
import { bad_input } from '../../frame/errors.ts';
import { as_request, request } from '../../frame/request.ts';

const world = await start_world();
const { mainadmin, retailer } = world.accounts;
const { execute, fetch_one, fetch_value } = world.sql;
const { admin, on_site, sign_in, told, code_on } = office_helpers(world);

/**
 * Starts at 10 so that the number has two digits from the first person on. With 11 the mobile
 * number 9822200011 has ten digits, the PAN ABCPT1011K ten characters and the uid 340010010011
 * twelve digits; a third digit would break all three.
 */
let people = 10;
/**
 * mobile_no raises the counter, and the fields after it use the new value, so one person's details
 * carry the same number.
 */
const person = () => ({
  owner_name: 'Tara Sen',
  shop_name: 'Tara Pay',
  mobile_no: `98222000${++people}`,
  email_id: `tara${people}@example.in`,
  pan_no: `ABCPT10${people}K`,
  uid_no: `3400100100${people}`,
  address: '1 Kharvel Nagar',
  state: '24',
  pin_code: '751001',
});
const TERMS = { plan_name: 'White Label', p_nsdl: '94', p_coupon: '93', e_coupon: '63.5' };
/**
 * A good form by default. The given fields are laid over it last, so a test can spoil or replace
 * just one of them.
 */
const create = (weburl: string, fields = {}) =>
  admin('wl_create', { ...person(), ...TERMS, weburl, ...fields });
const listed = async (domain: string) =>
  (await admin('wl_list')).results.find(({ weburl }: never) => weburl === domain);
const save = (site_id: number, values: object) => admin('wl_save', { site_id, values });
/**
 * Taken before and after a refusal, the two totals show whether an account or a site was left
 * over.
 */
const counts = () =>
  fetch_one('SELECT (SELECT COUNT(*) FROM loginusers) AS accounts, (SELECT COUNT(*) FROM settings) AS sites');

/**
 * Goes through the whole registration on the given host: ask for a code, read it from the message
 * to that number, then send the same form with token and code. Site and parent are not sent; the
 * server has to find them by the host.
 */
async function register(host: string) {
  const form = person();
  const { otp_token } = (await on_site(host, 'auth', 'register_otp', form)).results;
  const made = await on_site(host, 'auth', 'register', {
    ...form,
    otp_token,
    otp: await code_on(form.mobile_no),
  });
  return made.results.username as string;
}
const standing = (username: string) =>
  fetch_one('SELECT createby, web_url FROM loginusers WHERE username = ?', [username]);

/**
 * Sends a real form upload. The picture is declared as a PNG whatever the bytes are, so the server
 * has to look at the content. No content type is set by hand, because fetch adds the one with the
 * form's boundary itself.
 */
async function upload(site_id: number, bytes: Buffer) {
  const body = new FormData();
  body.set('action', 'wl_logo');
  body.set('site_id', String(site_id));
  body.set('weblogo', new Blob([new Uint8Array(bytes)], { type: 'image/png' }), 'logo.png');
  const headers = { authorization: `Bearer ${mainadmin.app_token}` };
  const answer = await fetch(`${world.url}/portal_api/admin.php`, { method: 'POST', body, headers });
  return ((await answer.json()) as { code?: string }).code;
}
/**
 * Random pixels hardly compress, so the side settles the size: 20 gives 1,200 bytes of raw colour,
 * 400 gives 480,000.
 */
const noise = (side: number) =>
  sharp(randomBytes(side * side * 3), { raw: { width: side, height: side, channels: 3 } });

test('a new site has its own face and members, moves with them, and ends when it is switched off', async () => {
  const { results: owner } = await create(' HTTPS://www.Tara.localhost:8080/app ');
  const { site_id, mobile_no, users } = await listed('tara.localhost');
  // The owner is a member of the main site, so his new site begins with 0 users.
  assert.deepEqual([owner.weburl, users], ['tara.localhost', 0]);
  assert.deepEqual(await standing(owner.username), { createby: 'ADMIN', web_url: 'localhost' });
  // The retailer price and socket are copied from the main site. The referral rate is set to 0,
  // and smtp and gateway_api are null because they are not among the copied columns.
  assert.deepEqual(
    await fetch_one('SELECT retailer, refer_rate, socket, smtp, gateway_api FROM settings WHERE id = ?', [
      site_id,
    ]),
    {
      retailer: '99.00',
      refer_rate: '0.00',
      socket: 'http://',
      smtp: null,
      gateway_api: null,
    },
  );
  await told(mobile_no, owner.password);
  // The same username and password fail on the main site and work on the owner's own domain,
  // although his row belongs to the main site.
  assert.equal((await sign_in(owner, mobile_no)).code, 'BAD_LOGIN');
  assert.equal((await sign_in(owner, mobile_no, 'tara.localhost')).status, true);

  // A JPEG that is declared as a PNG is accepted, and the page later shows it as image/jpeg, so
  // the type comes from the bytes. Markup in place of a picture and a far larger PNG are both
  // refused.
  assert.equal(await upload(site_id, await noise(20).jpeg().toBuffer()), undefined);
  for (const wrong of [Buffer.from('<svg onload="x()"/>'), await noise(400).png().toBuffer()])
    assert.equal(await upload(site_id, wrong), 'BAD_INPUT');
  const face = async (host: string) => (await on_site(host, 'user', 'public_info')).results;
  const { name, logo } = await face('tara.localhost');
  assert.deepEqual([name, logo.slice(0, 15)], ['Tara Pay', 'data:image/jpeg']);

  // The member and the download exist before the site gets its new domain, because the move has to
  // take along rows that still hold the old one.
  const member = await register('tara.localhost');
  await execute(
    "INSERT INTO downloads (file_name, file_link, web_url) VALUES ('Rates', '/r', 'tara.localhost')",
  );
  await save(site_id, { weburl: 'www.SEN.localhost', webname: 'Sen Pay' });
  assert.deepEqual(await standing(member), { createby: owner.username, web_url: 'sen.localhost' });
  assert.equal(await fetch_value("SELECT web_url FROM downloads WHERE file_name = 'Rates'"), 'sen.localhost');
  // The new domain shows the new name, and the old one is no white label any more.
  assert.deepEqual(
    [(await face('sen.localhost')).name, (await face('tara.localhost')).wl],
    ['Sen Pay', false],
  );

  // Whoever registers on the host of a site that is switched off joins the main site, under the
  // administrator.
  await save(site_id, { status: 'inactive' });
  assert.deepEqual(await standing(await register('sen.localhost')), {
    createby: 'ADMIN',
    web_url: 'localhost',
  });
  assert.match((await admin('wl_delete', { site_id })).message, /still has users/);
  // Still 1: the earlier member stays with the site and holds up its deletion, while the person
  // who registered after the switch belongs elsewhere.
  assert.equal((await listed('sen.localhost')).users, 1);
});

test('who is moved to the team of another site is at home there, with his own users', async () => {
  const team = ['DT1000002', 'RT1000003'];
  // Reads the site of both at once. Only the first is moved below, so the second shows whether a
  // man's own users go with him.
  const homes = async () => (await Promise.all(team.map(standing))).map((row) => row?.web_url);
  const id = await fetch_value("SELECT id FROM loginusers WHERE username = 'DT1000002'");
  // The first move stays within the main site and must leave both where they are. The second goes
  // to the owner of a white label, and both rows must change to his domain.
  for (const [parent, home] of [
    ['SD1000001', 'localhost'],
    ['WL1000001', 'shop.localhost'],
  ]) {
    assert.equal(
      (await admin('user_move', { id, parent })).message,
      `@DT1000002 now stands under @${parent}.`,
    );
    assert.deepEqual(await homes(), [home, home]);
  }
});

test('the session of a site’s owner holds there only, and a member’s anywhere', async () => {
  const { wluser } = world.accounts;
  // Asks for the balance with one token on two hosts and gives the two HTTP statuses, the site
  // first and the main one second.
  const answers = async ({ app_token }: { app_token: string }) =>
    Promise.all(
      ['shop.localhost', 'localhost'].map(
        async (host) => (await on_site(host, 'wallet', 'balance', { app_token })).http,
      ),
    );
  assert.deepEqual(
    [await answers(wluser), await answers(retailer)],
    [
      [200, 401],
      [200, 200],
    ],
  );
});

test('a site that is switched off and on again signs out none of its members, and tells them nothing', async () => {
  const { site_id } = await listed('shop.localhost');
  const member = await newcomer({ web_url: 'shop.localhost' });
  // The session is tried after each of the two saves, since either could have ended it. Afterwards
  // the member's messages must still be empty.
  for (const status of ['inactive', 'active']) {
    assert.equal((await save(site_id, { status })).status, true);
    assert.equal((await world.call('auth', 'session', {}, member.app_token)).http, 200, status);
  }
  assert.deepEqual(await world.messages(member.mobile_no), []);
});

test('the owner of a site stays one', async () => {
  const { id, mobile_no } = world.accounts.wluser;
  const contact = { mobile_no, email_id: 'anil@kavro.example' };
  const update = (usertype: string) => admin('user_update', { id, ...contact, usertype });
  // The site depends on its owner's account, so he cannot be made a retailer. The same form with
  // the unchanged usertype is saved, so his contact can still be edited.
  assert.match((await update('retailer')).message, /owns a white label/);
  assert.equal((await update('wluser')).status, true);
});

test('a site goes only without money, leaves its owner blocked, and takes in nobody who was on his way', async () => {
  const { results: owner } = await create('short.localhost');
  const { site_id } = await listed('short.localhost');
  const id = await fetch_value('SELECT id FROM loginusers WHERE username = ?', [owner.username]);
  // One paisa is enough to hold up the deletion, and the equal debit afterwards clears the way for
  // the next obstacle.
  await admin('wallet_adjust', { id, type: 'credit', amount: '0.01', remark: 'In' });
  assert.match((await admin('wl_delete', { site_id })).message, /still holds money/);
  await admin('wallet_adjust', { id, type: 'debit', amount: '0.01', remark: 'Out' });
  // A pending order of the owner blocks the deletion as well, even with an empty wallet.
  const order = "INSERT IGNORE INTO findpan (order_id, user_id, status) VALUES ('W1', ?, 'Pending')";
  await execute(order, [id!]);
  assert.match((await admin('wl_delete', { site_id })).message, /pending order/);
  await execute("DELETE FROM findpan WHERE order_id = 'W1'");
  // This withdrawal is still pending but two days old. It is there when the deletion goes through
  // below, so it must not count as an open order.
  await execute(
    `INSERT INTO p2n_withdrawals (user_id, username, request_id, amount, customer_mobile, status, created_at, updated_at)
     VALUES (?, ?, 'ATM1', 500, '9876543210', 'Pending', NOW() - INTERVAL 2 DAY, NOW())`,
    [id!, owner.username],
  );
  assert.equal((await admin('wl_delete', { site_id, t_pin: 'none' })).code, 'BAD_PIN');
  assert.equal((await admin('wl_delete', { site_id })).status, true);
  assert.equal(await listed('short.localhost'), undefined);
  // The site's row is gone, but the owner's account is kept and blocked.
  assert.equal(await fetch_value('SELECT status FROM loginusers WHERE id = ?', [id!]), 'blocked');

  // Plays somebody whose registration had begun before the site went: add_account is called
  // directly, in a request whose host is the deleted domain. The host is set inside the callback
  // because request() belongs to the request that is running.
  const late = as_request(() => {
    request().deployment.host = 'short.localhost';
    return add_account({ ...person(), usertype: 'retailer' }, bad_input);
  });
  await assert.rejects(late, { errorCode: 'CONFIG' });
});

test('one domain created twice at once makes one site and one owner, and a refusal makes neither', async () => {
  const before = (await counts())!;
  // Both spellings come down to twin.localhost, and the requests overlap, so the look for a free
  // domain and the writing of the site have to be one step.
  const both = await Promise.all([create('twin.localhost'), create('www.twin.localhost')]);
  // Which of the two wins is open, so the codes are sorted; sort puts undefined last in any case.
  assert.deepEqual(both.map(({ code }) => code).sort(), ['DUPLICATE', undefined]);
  // The first row is refused only when the domain is checked, after the account was added, so it
  // shows that the account is taken back. The others spoil one field each, and an empty rate is
  // reported as missing and not as wrong.
  for (const [fields, code] of [
    [{ weburl: 'localhost' }, 'DUPLICATE'],
    [{ mobile_no: retailer.mobile_no }, 'DUPLICATE'],
    [{ pan_no: 'BKVPD1002B' }, 'DUPLICATE'],
    [{ weburl: 'my shop.in' }, 'BAD_INPUT'],
    [{ p_coupon: '1.2.3' }, 'BAD_INPUT'],
    [{ plan_name: 'None' }, 'BAD_INPUT'],
    [{ e_coupon: '' }, 'MISSING_PARAM'],
  ] as const)
    assert.equal((await create('free.localhost', fields)).code, code, JSON.stringify(fields));
  // Of all these attempts just one of the twins may have left something: one account and one site
  // more than before.
  assert.deepEqual(await counts(), {
    accounts: Number(before.accounts) + 1,
    sites: Number(before.sites) + 1,
  });
});

test('only the listed columns of a white label are written, and never the main site', async () => {
  const { site_id } = await listed('shop.localhost');
  const stored = async () => (await admin('wl_get', { site_id })).results.values;
  const before = await stored();
  // A good webname goes with each wrong value. One column that is not allowed or not well formed
  // makes the whole save be refused with BAD_INPUT.
  for (const wrong of [
    { users: '1' },
    { smtp: '{}' },
    { status: 'off' },
    { nsdl_rt: '1.234' },
    { weburl: '' },
  ])
    assert.equal(
      (await save(site_id, { webname: 'Other', ...wrong })).code,
      'BAD_INPUT',
      JSON.stringify(wrong),
    );
  assert.equal((await save(site_id, { webname: 'Other', weburl: 'www.localhost' })).code, 'DUPLICATE');
  // The values are sent back just as wl_get gave them. They must be accepted and read the same
  // afterwards, so a form that is saved unchanged alters nothing.
  assert.equal((await save(site_id, before)).status, true);
  assert.deepEqual(await stored(), before);
  // The main site has id 1 in the same table, yet to these four actions it does not exist. For
  // wl_save that keeps it from being switched off here.
  for (const action of ['wl_get', 'wl_save', 'wl_logo', 'wl_delete'])
    assert.equal(
      (await admin(action, { site_id: 1, values: { status: 'inactive' } })).code,
      'NOT_FOUND',
      action,
    );
});
