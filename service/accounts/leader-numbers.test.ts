/*
 * Runs against one started world and checks what becomes of phone numbers that a leader has
 * written into accounts under him. Each test creates fresh accounts, has numbers changed through
 * the app, the log or the table, and then acts as the office or as the account's owner. An office
 * action that meets a doubtful number answers with a question naming the numbers, and goes through
 * once that question is confirmed or the number corrected. The other outcome is a notice in the
 * member's app, which the tests wait for by its title. Accounts and numbers outlive the test that
 * made them, so later tests must not count on an empty table.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { newcomer } from '../../test/newcomer.ts';
import { office_helpers } from '../../test/office.ts';
import { with_holder } from '../../test/team.ts';
import { somebody_waits, start_world, until } from '../../test/world.ts';
import { account_by_id } from '../frame/account.ts';
import { admin_log } from '../frame/admin-log.ts';
import { as_request } from '../frame/request.ts';

const world = await start_world();
const { mainadmin, distributor, supdistributor } = world.accounts;
const { t_pin } = mainadmin;
const { admin, sure, told } = office_helpers(world);

const leads = { status: 'approved', kyc_status: 'Completed' };
/**
 * Raised before use, so the first number given out is 9600000101. The tests write 9600000195 to
 * 9600000199 by hand, so the counter has room for 94 numbers before it meets them.
 */
let last_number = 9_600_000_100;

type Member = Awaited<ReturnType<typeof newcomer>>;

/** A leader, or whoever has his phone and PIN, writes a number into the account of a shop. Gives that number. */
async function write_number(
  by: Member,
  { id: user_id }: Member,
  mobile_no = String(++last_number),
): Promise<string> {
  // The PIN here and the token below are both the writer's, so the change is made in his name
  // while user_id points at the shop.
  const form = { user_id, mobile_no, t_pin: by.pin };
  const written = await with_holder(world, form, (fields) =>
    world.call('team', 'update', fields, by.app_token),
  );
  assert.equal(written.message, 'User updated.');
  return mobile_no;
}

/**
 * Reads the account afresh, because a Member object keeps the number and address it was created
 * with. That is why shop.mobile_no stands for the original number throughout, even after
 * write_number.
 */
const reached = async ({ id }: Member) => {
  const { mobile_no, email_id } = (await account_by_id(id))!;
  return [mobile_no, email_id];
};

/** What a leader reads in his app. */
const asked_about_numbers = ({ id }: Member) =>
  until(() =>
    world.sql.fetch_value<string>(
      "SELECT body FROM app_notif WHERE user_id = ? AND title = 'Have you changed these mobile numbers?'",
      [id],
    ),
  );

test('a number that her leader has written into her account opens it no more once he is shut out, and nobody moves her away from him without reading it', async () => {
  const leader = await newcomer({ ...leads, usertype: 'supdistributor' });
  // Whoever has taken over one of his distributors goes on in that one's name.
  const between = await newcomer({ ...leads, usertype: 'distributor', createby: leader.username });
  const led = (by = leader) => newcomer({ status: 'approved', createby: by.username, p_nsdl: 107 });
  // The names follow the order of creation: left is the second and hangs under between, the other
  // five directly under leader.
  const [moved, left, corrected, own, promoted, corrected_address] = [
    await led(),
    await led(between),
    await led(),
    await led(),
    await led(),
    await led(),
  ];
  // He may also sit at the phone on which he has set the shop up.
  const from_itself = await newcomer({ ...leads, createby: leader.username });
  const { email_id, password, pin } = from_itself;
  // This change goes out with the shop's own token and PIN, so nothing in the request points to
  // the leader. The number is still expected to be gone once he is rejected.
  const own_form = { email_id, mobile_no: '9600000199', password, t_pin: pin };
  await with_holder(world, own_form, (fields) =>
    world.call('user', 'update_profile', fields, from_itself.app_token),
  );
  assert.equal((await reached(from_itself))[0], own_form.mobile_no);
  // A clerk who corrects an address has not looked at the number.
  await write_number(leader, corrected_address);
  await admin('user_update', { id: corrected_address.id, email_id: 'right@example.in' });
  const { code } = await admin('user_reset', { id: corrected_address.id, what: 'pin' });
  assert.equal(code, 'DOUBT');
  // The counterpart to the case above: here the office itself wrote the number, so the PIN reset
  // passes at the first attempt.
  const of_office = await newcomer({ status: 'approved' });
  await admin('user_update', { id: of_office.id, mobile_no: '9600000198' });
  assert.equal((await admin('user_reset', { id: of_office.id, what: 'pin' })).status, true);
  // Nobody has deceived this one, and nobody is asked.
  const hers = await write_number(leader, promoted);
  await admin('user_update', { id: promoted.id, usertype: 'supdistributor' });
  assert.equal((await reached(promoted))[0], hers);

  const named = (shop: Member, his: string, before = 'before') =>
    new RegExp(`@${shop.username}: ${his}, ${before} ${shop.mobile_no}`);
  // Most numbers are right, and she must not stand at her counter without one on an everyday move.
  const first_sim = await write_number(leader, moved);
  const new_sim = await write_number(leader, moved);
  const move = { id: moved.id, parent: distributor.username };
  // The first call just brings back the question; the shop is moved by the confirmed call further
  // down.
  const read = (await admin('user_move', { ...move })).message;
  // Her own may be any of those before.
  assert.match(read, named(moved, `${new_sim}, before ${first_sim}`, 'before that'));
  assert.ok(read.endsWith(`Written by @${leader.username}.`));
  assert.equal((await sure('user_move', move)).status, true);
  // A confirmed move takes nothing away: the leader's second number and her own address both stay.
  assert.deepEqual(await reached(moved), [new_sim, moved.email_id]);

  const his = await write_number(between, left);
  // Written by the leader and then set back by the office to the original. That must keep this
  // shop out of the question and leave her number alone when he is rejected.
  await write_number(leader, corrected);
  await admin('user_update', { id: corrected.id, mobile_no: corrected.mobile_no });
  const verdict = { id: leader.id, status: 'Rejected' };
  const { message } = await admin('user_status', verdict);
  // The number in left was written by between, not by the rejected leader, yet it is named: the
  // question reaches down through the distributors under him.
  assert.match(message, named(left, his));
  assert.doesNotMatch(message, new RegExp(`${corrected.username}|${own.username}`));
  assert.equal((await sure('user_status', verdict)).status, true);
  // The word goes to the number she had at creation, not to the one that was written in.
  await told(left.mobile_no, 'no mobile number now');
  // Mail address and number are both emptied, for a number written through a distributor, from the
  // shop's own login, or left standing when the office corrected the address.
  for (const shop of [left, from_itself, corrected_address])
    assert.deepEqual(await reached(shop), [null, null]);
  // Whoever calls now to have a number written in may be the one whom it was taken from.
  const { number_doubt } = (await admin('user_get', { id: left.id })).results.account;
  // The dot does not match a line break and the pattern is anchored at both ends, so the doubt
  // must be exactly two lines: the warning, then this shop with the writer and the number before.
  assert.match(
    number_doubt,
    new RegExp(
      `^No mobile number: whoever asks first .*\n@${left.username}: ${his} \\(written by @${between.username}\\), before that ${left.mobile_no}\\.$`,
    ),
  );
  // The refusal of a reset and the text shown with the account must be the same words.
  assert.equal((await admin('user_reset', { id: left.id, what: 'password' })).message, number_doubt);
  // Whoever has written only a mail address is not named beside her number.
  const addressed = await led();
  await admin('user_update', { id: addressed.id, email_id: 'new@example.in' });
  await admin('user_update', { id: addressed.id, mobile_no: '' });
  const { account } = (await admin('user_get', { id: addressed.id })).results;
  assert.ok(account.number_doubt.endsWith(`\n@${addressed.username}: ${addressed.mobile_no}.`));
  // The office has called this one, and nobody has changed the other.
  for (const shop of [corrected, own]) assert.deepEqual(await reached(shop), [shop.mobile_no, shop.email_id]);
});

test('whoever gives a leader his account back, and he himself, reads which numbers of others were changed from it', async () => {
  const leader = await newcomer({ ...leads, usertype: 'distributor' });
  const shop = await newcomer({ status: 'approved', createby: leader.username, p_nsdl: 107 });
  const { id } = leader;
  const thiefs = await write_number(leader, shop);
  // The number of one who has left him is not his to read, but for the office it is his work.
  const gone = await newcomer({ status: 'approved', createby: leader.username, p_nsdl: 107 });
  await write_number(leader, gone);
  // Set directly in the table, so she leaves him without the question that a move by the office
  // would raise.
  await world.sql.execute("UPDATE loginusers SET createby = 'SD1000001' WHERE id = ?", [gone.id]);

  // Put right, or by whoever still has her former SIM card.
  const twice = await newcomer({ status: 'approved', createby: leader.username, p_nsdl: 107 });
  const meanwhile = await write_number(leader, twice);
  // Her number is now the original again, but two changes lie behind it. The notice must still
  // list her, and the office must still read the number she had in between.
  await write_number(leader, twice, twice.mobile_no);

  await world.call('auth', 'device_revoke_all', {}, leader.app_token);
  // The shop changed last comes first, and the pattern leaves no room for gone between the names
  // or before them.
  assert.match(
    await asked_about_numbers(leader),
    new RegExp(`^@${twice.username} \\(${twice.mobile_no}\\), @${shop.username} \\(${thiefs}\\)\\. If not,`),
  );

  const gives_back = [
    ['user_reset', { what: 'password' }],
    ['user_reset', { what: 'pin' }],
    ['user_update', { mobile_no: '9600000197' }],
    ['kyc_renew', { owner_name: 'Ganesh More' }],
  ] as const;
  // Every attempt is refused and so changes nothing, which lets one leader serve for all four
  // actions, and again in the second round below.
  for (const [action, fields] of gives_back) {
    const { code, message } = await admin(action, { id, ...fields });
    assert.equal(code, 'DOUBT', action);
    assert.match(message, new RegExp(`@${shop.username}: ${thiefs}, before ${shop.mobile_no}`));
    assert.ok(message.includes(`@${gone.username}`));
    assert.ok(message.includes(`@${twice.username}: ${twice.mobile_no}, before ${meanwhile}`));
  }
  // The inner id is the shop's and hides the leader's for this line.
  for (const { id, mobile_no } of [shop, gone]) await admin('user_update', { id, mobile_no });
  // She already stands at her original number, so the office writes a different one here instead
  // of repeating it.
  await admin('user_update', { id: twice.id, mobile_no: '9600000196' });
  for (const [action, fields] of gives_back)
    assert.equal((await admin(action, { id, ...fields })).status, true, action);
});

test('the office gives nobody his account back whose number becomes another one after it has asked about it', async () => {
  for (const [action, fields] of [
    ['user_reset', { what: 'password' }],
    ['user_reset', { what: 'pin' }],
    ['kyc_renew', { owner_name: 'Ganesh More' }],
  ] as const) {
    const { id } = await newcomer(leads);
    const { password, t_pin: pin } = (await account_by_id(id))!;
    const [asked] = await world.sql.atomic(async () => {
      // Holding the row makes the office's request stop at it. The number may change only after
      // somebody_waits has seen that, or the request could begin with the new number already in
      // place.
      await world.sql.fetch_value('SELECT id FROM loginusers WHERE id = ? FOR UPDATE', [id]);
      const asked = admin(action, { id, ...fields });
      await somebody_waits(world);
      await world.sql.execute("UPDATE loginusers SET mobile_no = '9600000195' WHERE id = ?", [id]);
      // Wrapped in an array because an async function waits for a promise it returns. Returned
      // bare, the request would be awaited inside the transaction whose lock it is waiting for,
      // and neither would end.
      return [asked];
    });
    assert.match((await asked)!.message, /changed meanwhile/);
    const { kyc_status, ...now } = (await account_by_id(id))!;
    assert.deepEqual([now.password, now.t_pin, kyc_status], [password, pin, 'Completed'], action);
    // Frees the number, as the next round writes the same one into another account.
    await world.sql.execute('UPDATE loginusers SET mobile_no = NULL WHERE id = ?', [id]);
  }
});

test('a leader who gets another number from his own reads which numbers of others were changed from his account', async () => {
  const leader = await newcomer({ ...leads, usertype: 'distributor', createby: supdistributor.username });
  const shop = await newcomer({ createby: leader.username, p_nsdl: 107 });
  const thiefs = await write_number(leader, shop);
  // The later spread wins, so the call is made with the token of supdistributor. His PIN has to be
  // named because his account carries it as t_pin, while write_number reads pin.
  await write_number({ ...leader, ...supdistributor, pin: supdistributor.t_pin }, leader);
  // Nobody signs out here: the change of the leader's own number is enough to bring the notice.
  assert.ok((await asked_about_numbers(leader)).includes(thiefs));
});

test('the administrator is asked the same in the list of the team as in the console', async () => {
  const leader = await newcomer({ ...leads, usertype: 'distributor' });
  for (const [action, fields] of [
    ['reset_password', {}],
    ['set_status', { status: 'approved' }],
  ] as const) {
    const shop = await newcomer({ createby: leader.username, p_nsdl: 107 });
    const thiefs = await write_number(leader, shop);
    await admin('user_status', { id: shop.id, status: 'Rejected' });
    // An empty sure asks; the question handed back word for word as sure confirms it.
    const step = (sure = '') =>
      world.call('team', action, { user_id: shop.id, t_pin, sure, ...fields }, mainadmin);
    const { code, message } = await step();
    assert.deepEqual([code, message.includes(thiefs)], ['DOUBT', true], action);
    // Searching by her former number must still find her, although the leader has written another
    // one.
    const [found] = (await admin('users', { search_input: shop.mobile_no })).results;
    assert.equal(found?.id, shop.id);
    assert.equal((await admin('user_get', { id: shop.id })).results.account.number_doubt, message);
    assert.equal((await step(message)).status, true, action);
  }
});

test('a number beside the money is not buried under many others', async () => {
  const leader = await newcomer({ ...leads, usertype: 'distributor' });
  const createby = leader.username;
  const [rich, ...others] = await Promise.all(Array.from({ length: 12 }, () => newcomer({ createby })));
  await admin('wallet_adjust', { id: rich!.id, type: 'credit', amount: '500', remark: 'Cash' });
  await as_request(async () => {
    // The rich shop is logged first, so by time alone she would come last. Her 500 in the wallet
    // must put her at the head.
    for (const { username, mobile_no: mobile } of [rich!, ...others])
      await admin_log(leader, 'team_contact', username, { from: { mobile: null }, to: { mobile } });
  });
  await world.call('auth', 'device_revoke_all', {}, leader.app_token);
  const body = await asked_about_numbers(leader);
  assert.ok(body.startsWith(`@${rich!.username}`), body);
  // Twelve shops were logged, so "2 more" means that ten are named.
  assert.match(body, / and 2 more\. .* call us: we know them all\.$/);
});

test('whoever writes one number after the other into an account buries neither the owner’s nor what else is new there', async () => {
  const leader = await newcomer({ ...leads, usertype: 'distributor' });
  const shop = await newcomer({ createby: leader.username });
  await world.sql.execute(`UPDATE loginusers SET bank_details = '{"account_no":"3333"}' WHERE id = ?`, [
    shop.id,
  ]);
  const numbers = ['9811100077', ...Array.from({ length: 40 }, (_, i) => String(9_811_200_000 + i))];
  await as_request(async () => {
    // Each entry leads from one number to the next, and the last one to the number the account
    // really has, so the log forms an unbroken chain.
    for (const [i, mobile] of numbers.entries())
      await admin_log(leader, 'team_contact', shop.username, {
        from: { mobile },
        to: { mobile: numbers[i + 1] ?? shop.mobile_no },
      });
  });
  await world.call('auth', 'device_revoke_all', {}, shop.app_token);
  const body = await until(() =>
    world.sql.fetch_value<string>(
      "SELECT body FROM app_notif WHERE user_id = ? AND title = 'Is all of this yours?'",
      [shop.id],
    ),
  );
  // Of 41 earlier numbers the oldest is named and 37 are counted, which leaves the three latest
  // written out. The bank account must still find room after them.
  assert.match(body, /before that 37 more, before that 9811100077\..*ending 3333/);
});

test('a leader who has changed a number all month long holds up nobody when he signs out everywhere', async () => {
  const leader = await newcomer({ ...leads, usertype: 'distributor' });
  const shop = await newcomer({ createby: leader.username });
  // seq_1_to_20000 is MariaDB's sequence table: one statement writes 20,000 linked changes, each
  // from seq to seq + 1.
  await world.sql.execute(
    `INSERT INTO api_admin_log (user_id, username, action, detail, data, created_at)
     SELECT ?, '', 'team_contact', ?, JSON_OBJECT('from', JSON_OBJECT('mobile', seq), 'to', JSON_OBJECT('mobile', seq + 1)), NOW()
     FROM seq_1_to_20000`,
    [leader.id, shop.username],
  );
  // Started after the rows are in, so the limit covers the sign-out and the wait for its notice,
  // not the preparation.
  const begun = performance.now();
  await world.call('auth', 'device_revoke_all', {}, leader.app_token);
  await asked_about_numbers(leader);
  assert.ok(performance.now() - begun < 8_000);
});
