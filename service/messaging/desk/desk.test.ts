/*
 * Calls the admin actions of the desk in one running world and checks their answers. What members
 * get to see is read back through their own endpoints, and states that no action offers are set by
 * SQL or by writing a file. The tests share that world and run in order, so later ones build on
 * what earlier ones left: the first query stays answered, the push key stays blank and the second
 * retailer stays blocked.
 */
import assert from 'node:assert/strict';
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import test from 'node:test';
import sharp from 'sharp';
import type { ProviderCall } from '../../../contract/messages.ts';
import { type Envelope, start_world } from '../../../test/world.ts';
import { as_request } from '../../frame/request.ts';
import { send_template } from '../templates.ts';

const world = await start_world();
const { mainadmin, staff, retailer } = world.accounts;
const { execute, fetch_all } = world.sql;
const { t_pin } = mainadmin;

const desk = (action: string, fields = {}, who = mainadmin) => world.call('admin', action, fields, who);

// The final read comes after both refused saves, so it shows that neither the long notice nor the
// employee's one replaced the first.
test('the notice is kept as typed, and one that is too long changes nothing', async () => {
  // The tag, the line break and the space at the end would not survive cleaning or trimming, so
  // equality shows that the raw text was stored.
  const note = '<p>Closed on Sunday</p>\nनमस्ते 🙂 ';
  assert.equal((await desk('notice_save', { note })).status, true);
  assert.equal((await desk('notice_save', { note: 'a'.repeat(3001) })).code, 'BAD_INPUT');
  assert.equal((await desk('notice_save', { note: 'Mine' }, staff)).status, false);
  assert.equal((await desk('notice_get')).results.note, note);
});

test('an answer is told to whoever has asked, and found again later', async () => {
  await world.call('support', 'raise', { complaint_type: 'Other', complaint_msg: 'When?' }, retailer);
  const [{ id }] = (await desk('complaints', { state: 'open' })).results;
  assert.equal((await desk('complaint_reply', { id, admin_msg: 'Today.' })).status, true);
  // Who has asked need not look for it every day.
  const { items } = (await world.call('notify', 'list', {}, retailer)).results;
  // The inbox may hold other messages of this retailer, so only those that lead to the support
  // page are compared.
  const told = items.filter(({ link }: Record<string, string>) => link === '/user/support');
  assert.deepEqual(
    told.map(({ title }: Record<string, string>) => title),
    ['Support has answered your query'],
  );
  // Somebody calls about it later.
  const found = async (search_input: string, state = 'answered') =>
    (await desk('complaints', { state, search_input })).results.map((query: { id: number }) => query.id);
  // The user name may match further queries of the retailer, so only the newest hit is compared.
  // The text must find exactly this one, although it was typed as "When?".
  assert.deepEqual([(await found(retailer.username))[0], await found('when?')], [id, [id]]);
  // The reply has set the status to 1, which takes the query out of the open list even though its
  // text still matches.
  assert.deepEqual([await found('when?', 'open'), await found('nobody')], [[], []]);
});

test('a push that reached nobody fails with its reason', async () => {
  const push = (more = {}) => desk('push_send', { headings: 'Hello', contents: 'All', t_pin, ...more });
  assert.deepEqual((await push()).results, { recipients: 25 });
  // Both addresses have to be https, so plain http is refused for the link and for the picture
  // alike.
  for (const field of ['url', 'big_picture'])
    assert.equal((await push({ [field]: 'http://example.in' })).code, 'BAD_INPUT');
  for (const [key, message] of [
    ['key91', 'The push service said: Access denied'],
    [' ', 'Push is not set up for this site.'],
  ] as const) {
    // There is no WHERE, so each row gets the key. The first one is sent and turned down by the
    // push service; the blank one counts as no key, and the answer names the missing setup
    // instead.
    await execute('UPDATE notification_api SET apikey = ?', [key]);
    assert.partialDeepStrictEqual(await push(), { status: false, message });
  }
  // The loop ended with the blank key, so the desk must now say that push is not ready.
  assert.equal((await desk('notice_get')).results.push_ready, false);
});

test('a bulk mail is plain text, and counts refused and invalid addresses as failed', async () => {
  const mail = (emails: string[]) => desk('bulk_mail', { subject: 'Rates', message: '1 <b> 2\nBye', emails });
  // The second address carries a line break and a mail command. It has to come back whole among
  // the failed ones, not be taken apart into further recipients.
  const failed = ['gone91@example.in', 'a@example.in>\r\nRCPT TO:<b@example.in'];
  assert.deepEqual((await mail(['here@example.in', ...failed])).results, { sent: 1, failed });
  assert.match((await world.messages('here@example.in'))[0]!.text, /1 <b> 2\nBye/);
  // It is one address 41 times, so repeats count towards the limit and the whole call is refused.
  assert.equal((await mail(Array(41).fill('here@example.in'))).code, 'BAD_INPUT');

  const audience = async () => (await desk('mail_audience', { usertype: 'retailer' })).results.length;
  // Compared with the count before, so the test does not depend on how many retailers the world
  // begins with.
  const before = await audience();
  await execute("UPDATE loginusers SET status = 'blocked' WHERE id = ?", [world.accounts.second_retailer.id]);
  assert.equal(await audience(), before - 1);
});

test('a download leads to the web or to a path, and belongs to its site', async () => {
  const add = async (file_link: string) =>
    (await desk('download_add', { file_name: 'Form', file_link })).status;
  // The tab disappears when an address is parsed, which leaves "javascript:". The last link has no
  // scheme, yet it leads to another host.
  for (const link of ['javascript:alert(1)', 'java\tscript:alert(1)', 'data:text/html,a', '//example.in/a'])
    assert.equal(await add(link), false, link);
  for (const link of ['https://example.in/a.pdf', 'media/a form.pdf']) assert.equal(await add(link), true);
  // Newest first: the path was added last, so it comes before the web address.
  const [newest, other] = (await world.call('support', 'downloads', {}, retailer)).results;
  assert.equal(other.file_link, 'https://example.in/a.pdf');
  // Under another site's name the row still exists, but this site can no longer delete it.
  await execute("UPDATE downloads SET web_url = 'shop.localhost' WHERE id = ?", [other.id]);
  assert.equal((await desk('download_delete', { id: other.id })).code, 'NOT_FOUND');
  assert.equal((await desk('download_delete', { id: newest.id })).status, true);
});

test('of twelve banners at once ten are kept; wrong files and a damaged list change nothing', async () => {
  const png = await sharp({ create: { width: 100, height: 32, channels: 3, background: 'red' } })
    .png()
    .toBuffer();
  // Sends the form as a browser would. The file name points out of the folder and ends in .html,
  // and the type always says PNG, so neither may decide what is stored.
  const upload = async (bytes: Buffer, link = '') => {
    const body = new FormData();
    body.set('action', 'banner_upload');
    body.set('link', link);
    body.set('image', new Blob([new Uint8Array(bytes)], { type: 'image/png' }), '../page.html');
    const headers = { authorization: `Bearer ${mainadmin.app_token}` };
    const answer = await fetch(`${world.url}/portal_api/admin.php`, { method: 'POST', headers, body });
    return (await answer.json()) as Envelope;
  };
  assert.equal((await upload(Buffer.from('<svg onload="alert(1)"/>'))).code, 'BAD_FILE');
  // A readable picture followed by 3 × 1,048,576 = 3,145,728 more bytes: a proper beginning does
  // not make the file acceptable.
  assert.equal((await upload(Buffer.concat([png, Buffer.alloc(3 * 1024 * 1024)]))).code, 'BAD_FILE');
  assert.equal((await upload(png, 'javascript:alert(1)')).code, 'BAD_INPUT');
  // All twelve are under way before the first answer is awaited. If reading and writing the list
  // could overlap, more than ten would get in or entries would be lost. Which ten win is open, so
  // only their number is checked.
  const answers = await Promise.all(Array.from({ length: 12 }, () => upload(png)));
  assert.equal(answers.filter(({ status }) => status).length, 10);

  const folder = join(world.home, 'media/banners');
  // The list lies in the same folder as the pictures, hence the filter by ending.
  const pictures = async () => (await readdir(folder)).filter((name) => name.endsWith('.png')).length;
  const [first, second] = (await desk('banners')).results;
  // The id of a banner must not serve as a file name, or this call would remove the list itself.
  assert.equal((await desk('banner_delete', { id: 'list.json' })).code, 'NOT_FOUND');
  await desk('banner_delete', { id: first.id });
  // 10 − 1 = 9 both in the list and on the disk: the picture goes together with its entry.
  assert.deepEqual([(await desk('banners')).results.length, await pictures()], [9, 9]);

  // Cut off in the middle, so it cannot be parsed. Taking it for an empty list would lose the nine
  // entries; upload and deletion must both fail and leave the list and the pictures as they are.
  await writeFile(join(folder, 'list.json'), '[{"id"');
  assert.equal((await upload(png)).code, 'SERVER_ERROR');
  assert.equal((await desk('banner_delete', { id: second.id })).http, 500);
  assert.deepEqual([await readFile(join(folder, 'list.json'), 'utf8'), await pictures()], ['[{"id"', 9]);
});

test('an employee answers a query without a phone number in it, and the waiting count falls', async () => {
  await execute(`UPDATE staff_perms SET perms = '["support"]' WHERE user_id = ?`, [staff.id]);
  await world.call('support', 'raise', { complaint_type: 'Other', complaint_msg: 'Why?' }, retailer);
  // Any status other than 1 still waits for an answer, so the query has to show up in the count
  // and in the open list with 2 as well.
  await execute('UPDATE complaint SET status = 2 WHERE status = 0');
  const waiting = async () => (await desk('dashboard', { only: 'waiting' })).results.waiting.complaints;
  assert.equal(await waiting(), 1);
  const [{ id }] = (await desk('complaints', { state: 'open' }, staff)).results;
  const reply = (admin_msg: string, who = staff) => desk('complaint_reply', { id, admin_msg }, who);
  const sale = { operator: '1', number: '9830012310', amount: 199, t_pin: retailer.t_pin };
  // A real order of this retailer, because its number may stand in a reply although it consists of
  // digits.
  const { order_id } = (await world.call('recharge', 'submit', sale, retailer)).results;
  // The first is empty once its tags are gone, and the second becomes 9876543210. The others show
  // that naming the order does not excuse a phone number or a payment address beside it.
  for (const refused of [
    '<b></b>',
    'Call 98765<i></i>43210',
    `Order ${order_id}, 9876543210`,
    `Order ${order_id} 98765 43210`,
    `Pay ${order_id}@upi`,
  ])
    assert.equal((await reply(refused)).code, 'BAD_INPUT', refused);
  assert.equal((await reply(`Order ${order_id} has reached 98300.`)).status, true);
  // Opens the query again, so that the replies below have something to answer.
  await execute('UPDATE complaint SET status = 2 WHERE id = ?', [id]);
  assert.equal((await desk('complaint_reply', { id: 999, admin_msg: 'Yes' })).code, 'NOT_FOUND');
  // The number stands inside the tag and vanishes with it, leaving "Done.". The second round
  // answers a query that is already answered, which is allowed.
  for (const _ of ['once', 'again']) assert.equal((await reply('Done<a 9876543210>.')).status, true);
  assert.equal(await waiting(), 0);
  const [seen] = (await world.call('support', 'list', {}, retailer)).results;
  assert.partialDeepStrictEqual(seen, { reply: 'Done.', state: 'answered' });
  // The rule about numbers binds employees; the main administrator may give one.
  assert.equal((await reply('Call 9876543210', mainadmin)).status, true);
});

test('the chain is tested and reordered, and no key or real code is told anywhere', async () => {
  const told: unknown[] = [];
  // Keeps each answer, so that the search at the end covers all that the desk has told on the way.
  const ask = async (action: string, fields = {}) => {
    const answer = await desk(action, fields);
    told.push(answer);
    return answer.results;
  };
  const { pns } = await ask('sms_chain');
  const save = (authkey: string, order: string[] = []) =>
    desk('sms_chain_save', { t_pin, order, pns: { ...pns, authkey } });
  // The first gateway turns the message down, so the chain has to go on to the next channel.
  await world.next('sms', 'refused');
  const tried = await ask('sms_test', { mobile: '9848200001' });
  assert.deepEqual(
    tried.calls.map(({ provider, ok }: ProviderCall) => `${provider}: ${ok}`),
    ['SMS API #1 (TEXT, GET): 0', 'PNS Chat SMS: 1'],
  );
  // The test message carries 0000 in the place of a code.
  assert.match(tried.calls[0].request, /text=0000/);

  await save('hush/hush-91');
  assert.equal((await ask('sms_test', { mobile: '9848200001', only: 'pns_sms' })).ok, false);
  await save('hush/hush-1234');
  // An empty key means "keep the saved one": the balance call still sees the key ending in 1234,
  // whose length is 14. The order puts WhatsApp first, which the real message below relies on.
  await save('', ['pns_wa']);
  assert.partialDeepStrictEqual(await ask('sms_pns_balance'), { code: 200, key_tail: '1234', key_len: 14 });
  // Called directly and not through an endpoint, so it needs a request to be set up around it.
  const real = await as_request(() => send_template('OTP', '9848200002', { OTP: '573918' }));
  assert.equal(real.via, 'PNS Chat WhatsApp');
  assert.equal((await ask('msg_log'))[0].ok, '1');
  // Asked again only for the record, now that a key has been saved.
  await ask('sms_chain');
  assert.doesNotMatch(
    JSON.stringify([told, await fetch_all('SELECT * FROM api_admin_log')]),
    /hush|573918|=demo/,
  );

  const file = join(world.home, 'private/smschain.json');
  // As with the banners, a settings file that cannot be read must stop the save and not be
  // overwritten.
  await writeFile(file, '{"pns"');
  assert.equal((await save('')).http, 500);
  assert.equal(await readFile(file, 'utf8'), '{"pns"');
});
