/*
 * Sends broadcasts through the office's calls, the background job and the delivery functions, then
 * looks at what reached inboxes, the push service and the mail. One world and its database serve
 * all the tests, so their order counts: the second expects an empty list because the first deleted
 * its broadcast, and the last needs the inbox rows that earlier ones left. Scheduled broadcasts
 * are made due by moving their times back in the table instead of waiting.
 */
import assert from 'node:assert/strict';
import test, { beforeEach } from 'node:test';
import { test_database } from '../../../test/database.ts';
import { start_world, until } from '../../../test/world.ts';
import { database } from '../../database/connection.ts';
import { make_tables } from '../../database/tables.ts';
import { moment, now } from '../../frame/clock.ts';
import { as_request } from '../../frame/request.ts';
import { notice_deliver, notice_finish } from './delivery.ts';

const world = await start_world();
const { mainadmin, retailer, second_retailer } = world.accounts;
const { execute, fetch_one, fetch_value } = world.sql;

const desk = (action: string, fields = {}) => world.call('admin', action, fields, mainadmin);
/**
 * The given fields come last, so a test can replace any of the defaults, even the PIN.
 */
const send = (fields = {}) =>
  desk('notif_send', { title: 'Diwali', body: 'More commission', t_pin: mainadmin.t_pin, ...fields });
const stored = async (id: number) => (await fetch_one('SELECT * FROM app_notices WHERE id = ?', [id]))!;
/**
 * Gives the number of copies and the number of different receivers. [300, 300] means that nobody
 * got a second one; [301, 300] would show a duplicate.
 */
const copies = async (id: number) =>
  Object.values(
    (await fetch_one('SELECT COUNT(*), COUNT(DISTINCT user_id) FROM app_notif WHERE notice_id = ?', [id]))!,
  );
const in_minutes = (minutes: number) => now(Date.now() + minutes * 60_000);
const only = (username: string) => ({ audience: 'users', audience_val: username });

/**
 * The prefix is the plan's name too, so a test can address its own members by plan: GOA and 12
 * make GOA1 to GOA12. The numbers come from MariaDB's sequence tables.
 */
const add_members = (prefix: string, count: number) =>
  execute(
    `INSERT INTO loginusers (username, password, usertype, status, plan_name)
     SELECT CONCAT(?, seq), '', 'retailer', 'approved', ? FROM seq_1_to_${count}`,
    [prefix, prefix],
  );

/** For what the service's own connections must not do. */
async function own_connection() {
  const connection = await (await test_database()).connect();
  await connection.query(`USE ${database().name}`);
  return connection;
}

// The counts of the limits outlast a test in their table; left there, the calls of one test would
// use up what the next may do.
beforeEach(() => execute('DELETE FROM api_throttle'));

test('a plan with a blank in its name gets inbox, push and mail, and nobody else does', async () => {
  // One plan's name is the last word of the other's. Were the choice split at blanks, the member
  // with the plan Shop would be reached as well.
  const plan = 'UPDATE loginusers SET plan_name = ?, email_id = ? WHERE id = ?';
  await execute(plan, ['Super Shop', 'super@example.in', retailer.id]);
  await execute(plan, ['Shop', 'plain@example.in', second_retailer.id]);
  // Eighty of these are 160 units of a JavaScript string, so a limit that counted by length would
  // refuse the title. The next test has 81 letters refused.
  const title = '🙂'.repeat(80);
  const { results } = await send({
    title,
    body: 'Above <b>500\nToday',
    link: 'https://example.in/offer',
    audience: 'plan',
    audience_val: 'Super Shop',
    channels: 'email, sms,push',
    kind: 'shout',
    expires_hours: 5000,
  });
  const { id } = results;
  assert.deepEqual(results, { id, scheduled: false, recipients: 1, push: 1, push_note: '', mails: 1 });
  const row = await stored(id);
  assert.partialDeepStrictEqual(row, { title, kind: 'info', channels: 'inapp,email,push', status: 'sent' });
  // Of the 5000 hours asked for, 2160 are kept, which is 90 days. The push below gets a shorter
  // life of its own: 2,592,000 seconds are 30 days.
  assert.equal(moment(String(row.expires_at)) - moment(String(row.send_at)), 2160 * 3_600_000);
  assert.partialDeepStrictEqual(JSON.parse((await world.calls('example.in/offer'))[0]!.body), {
    include_aliases: { external_id: [String(retailer.id)] },
    url: 'https://example.in/offer',
    ttl: 2_592_000,
  });
  // The mail may arrive after the call has answered, so it is waited for.
  const mail = await until(async () => (await world.messages('super@example.in'))[0]);
  assert.match(mail.text, /Above <b>500\nToday/);

  const copy = await fetch_value('SELECT id FROM app_notif WHERE notice_id = ?', [id]);
  await world.call('notify', 'read', { id: copy }, retailer);
  assert.partialDeepStrictEqual((await desk('notif_list')).results[0], { id, reads: 1, cleared: 0 });
  await desk('notif_delete', { id });
  assert.deepEqual(await copies(id), [0, 0]);
  assert.equal((await desk('notif_delete', { id })).http, 404);
});

test('what is wrong is refused before anything is stored', async () => {
  // Each case breaks one rule and leaves the other fields good, so the words show which check
  // refused it. The word constructor is one that plain objects inherit, the list of blanks and
  // commas holds no value, and 30 February has the right form but is no day.
  const cases = [
    [{ t_pin: 'none' }, /Wrong Transaction PIN/],
    [{ title: 'क'.repeat(81) }, /Enter a title/],
    [{ link: 'javascript:alert(1)' }, /The link must be/],
    [{ image: 'http://example.in/a.png' }, /The picture must be/],
    [{ audience: 'constructor' }, /Choose who/],
    [{ audience: 'state', audience_val: ' , ' }, /at least one value/],
    [only('A '.repeat(301)), /up to 300/],
    [only('NOBODY'), /No customer matches/],
    [{ send_at: in_minutes(31 * 24 * 60) }, /next 30 days/],
    [{ send_at: '2026-02-30 10:00' }, /next 30 days/],
  ] as const;
  for (const [fields, words] of cases) assert.match((await send(fields)).message, words);
  assert.deepEqual((await desk('notif_list')).results, []);
});

test('the choices and the count know approved members only', async () => {
  await add_members('GOA', 12);
  await execute("UPDATE loginusers SET state = '90' WHERE plan_name = 'GOA'");
  // The newest of the twelve is blocked and alone in state 99. He must be missing from the count,
  // the sample and the choices.
  await execute("UPDATE loginusers SET state = '99', status = 'blocked' WHERE username = 'GOA12'");
  const { usertype, state, plan, push_ready } = (await desk('notif_options')).results;
  assert.deepEqual(
    [usertype[0], usertype.includes('staff'), state[0], state.includes('99'), push_ready],
    ['retailer', false, '90', false, true],
  );
  assert.equal(plan[0], await fetch_value('SELECT MIN(name) FROM plans'));
  const { count, sample } = (await desk('notif_audience', { audience: 'state', audience_val: '90, 99' }))
    .results;
  // The @ before a name is ignored, so both members are found.
  const named = await desk('notif_audience', { audience: 'users', audience_val: '@GOA1, GOA2' });
  assert.equal(named.results.count, 2);
  const newest = sample.map(({ username }: { username: string }) => username);
  assert.deepEqual([count, newest], [11, ['GOA11', 'GOA10', 'GOA9', 'GOA8', 'GOA7']]);
});

test('a broadcast that breaks is marked with the reason, is not tried again, and can be removed', async () => {
  const connection = await own_connection();
  // Every new inbox row fails from here on, for the broadcast sent at once as well as for the one
  // the job takes.
  await connection.query(
    "CREATE TRIGGER broken BEFORE INSERT ON app_notif FOR EACH ROW SIGNAL SQLSTATE '45000' SET MESSAGE_TEXT = 'Disk full'",
  );
  const at_once = await send();
  const { id } = (await send({ send_at: in_minutes(60) })).results;
  await execute('UPDATE app_notices SET send_at = NOW() - INTERVAL 1 HOUR WHERE id = ?', [id]);
  const lines = (await world.job('notices')).results.notices;
  // The trigger goes before the job runs again. The empty answer then shows that a failed
  // broadcast is left alone, not that it failed once more.
  await connection.query('DROP TRIGGER broken');
  await connection.end();
  assert.equal(at_once.status, false);
  assert.match(lines.join(), new RegExp(`^${id}: .*Disk full`, 's'));
  assert.deepEqual((await world.job('notices')).results.notices, []);
  const listed = (await desk('notif_list')).results;
  assert.equal(listed.length, 2);
  for (const { id, status, push_note } of listed) {
    assert.match(`${status}: ${push_note}`, /^failed: .*Disk full/s);
    assert.equal((await desk('notif_delete', { id })).status, true);
  }
});

test('a broadcast that has expired before the scheduler comes to it goes out by no way', async () => {
  const title = 'Only this morning';
  const { id } = (await send({ title, channels: 'push,email', send_at: in_minutes(60), expires_hours: 2 }))
    .results;
  // The life counts from the time of sending: it was due in one hour and would expire in three. A
  // day earlier, it was due 23 hours ago and expired 21 hours ago.
  await execute(
    'UPDATE app_notices SET send_at = send_at - INTERVAL 1 DAY, expires_at = expires_at - INTERVAL 1 DAY WHERE id = ?',
    [id],
  );
  await world.job('notices');
  assert.deepEqual([await copies(id), await world.calls(title)], [[0, 0], []]);
  const { status, push_note } = (await desk('notif_list')).results[0];
  assert.match(`${status}: ${push_note}`, /^failed: Not sent: it had expired/);
});

test('a refused push fails no broadcast, and a time within the minute means now', async () => {
  // The receiver still counts and the broadcast succeeds; the refusal shows in the push count of 0
  // and in the note. Half a minute ahead is not scheduled.
  await world.next('push', 'refused');
  const { results } = await send({ ...only(retailer.username), channels: 'push', send_at: in_minutes(0.5) });
  const push_note = 'The push service said: The app is switched off';
  assert.partialDeepStrictEqual(results, { scheduled: false, recipients: 1, push: 0, push_note });
});

test('300 named members get one copy each, though senders meet and one of them dies', async () => {
  // As an older portal made the table; the next start makes room for all the names.
  const connection = await own_connection();
  // The 300 names with their separators take 4,090 characters, far more than these 700, so the
  // broadcast below can be stored only if make_tables widens the column. It must also bring back
  // sending_since, which later steps set.
  await connection.query(
    "ALTER TABLE app_notices MODIFY audience_val VARCHAR(700) NOT NULL DEFAULT '', DROP COLUMN sending_since",
  );
  await make_tables(connection).finally(() => connection.end());
  await add_members('NAMED1000', 300);
  const names = Array.from({ length: 300 }, (_, at) => `NAMED1000${at + 1}`).join(',\n');
  const at = in_minutes(2);
  const { results } = await send({ ...only(names), title: 'Three hundred', channels: 'push', send_at: at });
  const { id } = results;
  assert.deepEqual(results, { id, scheduled: true, at, recipients: 300 });
  // It is due in two minutes, so the job must leave it.
  assert.deepEqual((await world.job('notices')).results.notices, []);

  // Four senders start together on the same broadcast: the job and three direct calls, each in a
  // request of its own.
  const meet = (sender: typeof notice_deliver) =>
    Promise.all([world.job('notices'), ...[1, 2, 3].map(() => as_request(() => sender(id)))]);
  await execute('UPDATE app_notices SET send_at = NOW() - INTERVAL 1 HOUR WHERE id = ?', [id]);
  await meet(notice_deliver);
  assert.deepEqual(await copies(id), [300, 300]);

  // This is what a sender leaves that died on the way: 130 copies of 300, and the status still at
  // sending.
  await execute('DELETE FROM app_notif WHERE notice_id = ? LIMIT 170', [id]);
  const sending = "UPDATE app_notices SET status = 'sending', sending_since = ? WHERE id = ?";
  // After nine minutes the sender may still be alive, so the job keeps away and deleting is
  // refused. After eleven the job takes over and writes the 170 missing copies, but reports all
  // 300.
  await execute(sending, [in_minutes(-9), id]);
  assert.deepEqual((await world.job('notices')).results.notices, []);
  assert.equal((await desk('notif_delete', { id })).code, 'BUSY');
  await execute(sending, [in_minutes(-11), id]);
  assert.deepEqual((await world.job('notices')).results.notices, [`${id}: sent to 300`]);
  assert.match(String((await stored(id)).push_note), /interrupted/);

  await execute('DELETE FROM app_notif WHERE notice_id = ? LIMIT 170', [id]);
  await execute(sending, [in_minutes(-11), id]);
  // The same remains are now finished by four at once; the 130 members who have their copy must
  // not get another.
  await meet(notice_finish);
  assert.deepEqual(await copies(id), [300, 300]);
  // Members were written to in three rounds, yet the push went out once: taking over an
  // interrupted broadcast does not repeat it.
  assert.equal((await world.calls('Three hundred')).length, 1);
});

test('a sale goes through between the copies of a broadcast to 21,000 members', async () => {
  await add_members('CROWD', 21_000);
  // The sender stops at the copy for this member, and waits there until the sale is done.
  const last = await fetch_value("SELECT MAX(id) FROM loginusers WHERE plan_name = 'CROWD'");
  // A named lock belongs to its connection, so this one must stay open for as long as the sender
  // is to wait.
  const connection = await own_connection();
  await connection.query('DO GET_LOCK(DATABASE(), 0)');
  // At the last member the insert waits up to 60 seconds for the lock, then gives it back at once.
  // For the others the trigger does nothing.
  await connection.query(
    `CREATE TRIGGER pause BEFORE INSERT ON app_notif FOR EACH ROW
     SET @waited = IF(NEW.user_id = ${last}, GET_LOCK(DATABASE(), 60) + RELEASE_LOCK(DATABASE()), 0)`,
  );
  const sending = send({ audience: 'plan', audience_val: 'CROWD', channels: 'push' });
  // Seeing a copy from 300 members before the last proves that earlier parts are committed while
  // the sender is still at work.
  await until(() => fetch_value('SELECT id FROM app_notif WHERE user_id = ? - 300', [last!]));
  const sale = { number: '9876501234', operator: '1', amount: 199, t_pin: retailer.t_pin };
  const sold = await world.call('recharge', 'submit', sale, retailer);
  // The sale writes a row into the same inbox table in which the broadcast is being held up, so a
  // lock on the whole table would stop it.
  const told = await world.sql.exists("app_notif WHERE user_id = ? AND kind = 'recharge'", [retailer.id]);
  const meanwhile = await world.sql.exists("app_notices WHERE status = 'sending'");
  // Ending the connection frees the lock. It has to come before the wait for the broadcast, which
  // would otherwise stand until the trigger's time runs out.
  await connection.end();
  assert.deepEqual([sold.status, told, meanwhile], [true, true, true]);
  // All 21,000 get their copy, while the push goes to 20,000 at most.
  assert.partialDeepStrictEqual((await sending).results, { recipients: 21_000, push: 20_000 });
});

test('the job clears away old and removed inbox rows, and no others', async () => {
  await execute('UPDATE app_notif SET created_at = NOW() - INTERVAL 91 DAY ORDER BY id LIMIT 600');
  // Five rows are marked as removed six days ago, then the newest two of them as eight days ago.
  // Three therefore stay, and 600 old rows with those two make 602.
  await execute('UPDATE app_notif SET deleted_at = NOW() - INTERVAL 6 DAY ORDER BY id DESC LIMIT 5');
  await execute('UPDATE app_notif SET deleted_at = NOW() - INTERVAL 8 DAY ORDER BY id DESC LIMIT 2');
  assert.deepEqual((await world.job('notices')).results.notices, ['cleaned 602 old inbox rows']);
});
