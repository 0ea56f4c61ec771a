/*
 * Exercises the way to a new password from the request for a code to the change itself: its
 * limits, where codes are sent, and what the answers give away. Most tests go through the world as
 * a caller would; two call `forgot_request` directly inside `as_request`, to set headers and
 * device or to look at the stored code before the request ends. Accounts are shared and their
 * passwords really change, so each new one is written back to the account's object for the
 * sign-ins that follow.
 */
import assert from 'node:assert/strict';
import crypto, { createHmac } from 'node:crypto';
import { syncBuiltinESMExports } from 'node:module';
import { beforeEach, test } from 'node:test';
import { REFUSALS } from '../../../contract/refusals.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { another_code, at_sign_in, CARRIER, STRANGER } from '../../../test/sign-in.ts';
import { start_world, until } from '../../../test/world.ts';
import type { Answer } from '../../frame/answer.ts';
import { kept_secret } from '../../frame/data-files.ts';
import { password_matches } from '../../frame/passwords.ts';
import { as_request, network_of } from '../../frame/request.ts';
import { forgotten_password } from './forgotten-password.ts';

const world = await start_world();
const { asked_for_reset, auth, code_on, codes_on, enter, forget_limits, from, shut_by_strangers, used } =
  at_sign_in(world);
const { retailer, distributor, supdistributor } = world.accounts;

beforeEach(forget_limits);

test('fifty wrong codes for a new password rest for the day, and the refusal says what is left', async () => {
  const reset = await asked_for_reset(retailer, STRANGER);
  const change = { ...reset, new_password: 'a newer one' };
  await shut_by_strangers(retailer);
  // With 49 set, the wrong code below is the fiftieth. It is still answered as a wrong one; the
  // right code after it meets the limit.
  await used(['forgotday', `away:${retailer.id}`], 49);
  const wrong = { ...change, otp: another_code(reset.otp) };
  assert.equal((await from(STRANGER, 'forgot_verify', wrong)).code, 'BAD_OTP');
  assert.equal((await from(STRANGER, 'forgot_verify', change)).message, REFUSALS.too_many_codes_today);
});

test('a stranger who asks in the owner’s name on the same line does not end the owner’s code', async () => {
  const { username } = retailer;
  const reset = await asked_for_reset(retailer, CARRIER);
  // The answer is dropped on purpose: `reset`, from the first request, is what has to go on
  // working.
  assert.equal((await from(CARRIER, 'forgot_request', { username })).status, true);
  retailer.password = 'chosen all the same';
  const change = { ...reset, new_password: retailer.password };
  assert.equal((await from(CARRIER, 'forgot_verify', change)).status, true);
  // What was sent for the old password is nothing now.
  assert.equal((await from(CARRIER, 'forgot_verify', change)).code, 'OTP_EXPIRED');
});

test('who asks for codes of all accounts uses up no texts of their owners, who find theirs in a mailbox that they have proved', async () => {
  const { mobile_no, id } = supdistributor;
  await enter(supdistributor);
  // Makes the mailbox a proved one without going through a code by mail.
  await world.sql.execute('UPDATE loginusers SET proved_email = email_id WHERE id = ?', [id]);
  const email = await world.sql.fetch_value<string>('SELECT email_id FROM loginusers WHERE id = ?', [id]);
  // Both counts are taken before the request, so that a new message can be told from older ones.
  const [texts, mails] = [(await codes_on(mobile_no)).length, (await codes_on(email!)).length];
  // The key is `all`, not an account: this limit is shared by whoever is asked for.
  await used(['strangertexts', 'all'], 1000);
  assert.ok((await from('192.0.2.200', 'forgot_request', { username: mobile_no })).status);
  // Waiting for the mail first keeps the next check from passing merely because nothing had been
  // sent yet.
  await code_on(email!, mails);
  assert.equal((await codes_on(mobile_no)).length, texts);
  // At home he gets both.
  assert.ok((await auth('forgot_request', { username: mobile_no })).status);
  await code_on(mobile_no, texts);
});

test('a code for a new password is right only from when it leaves for somebody', async (t) => {
  // Each code that is drawn is the first of all, so that nobody need try the others.
  const { mock } = t.mock.method(crypto, 'randomInt', (first: number) => first);
  // Named imports of a built-in module do not follow a changed property until this is called. It
  // is needed again after the restore, or the mocked draw would stay in use.
  syncBuiltinESMExports();
  t.after(() => {
    mock.restore();
    syncBuiltinESMExports();
  });
  const key = await kept_secret('code.key', 32);
  // True if the stored hash is the one for the code 100000. The column holds salt and hash with a
  // colon between them, and the HMAC is taken over salt and code.
  const can_be_guessed = async (otp_token: string) => {
    const stored = 'SELECT code_hash FROM api_otp WHERE otp_token = ?';
    const [salt, hash] = (await world.sql.fetch_value<string>(stored, [otp_token]))!.split(':');
    return createHmac('sha256', key).update(`${salt}:100000`).digest('hex') === hash;
  };
  // Spends the texts of the carrier's network. The first two rows below differ in nothing but the
  // address, so this is what makes their results differ.
  await used(['networktexts', network_of(CARRIER, 3)], 30);
  const without_number = await newcomer({ status: 'approved' });
  await world.sql.execute('UPDATE loginusers SET mobile_no = NULL WHERE id = ?', [without_number.id]);
  // Each row has the account, the address it is asked from, whether a code leaves, and any
  // headers.
  for (const [who, remote, leaves, headers = {}] of [
    [retailer, STRANGER, true],
    [retailer, CARRIER, false],
    [without_number, STRANGER, false],
    // A page that thousands open would ask for thousands.
    [distributor, STRANGER, false, { 'sec-fetch-site': 'cross-site' }],
  ] as const) {
    let otp_token = '';
    // Runs inside the request, so it sees the stored code before the work put off until after the
    // answer. The look after `as_request` shows what that work changed.
    const asked = async () => {
      const answer = (await forgotten_password.forgot_request!()) as Answer;
      otp_token = String(answer.extra.otp_token);
      // The answer leaves here, and may be long before the text.
      assert.equal(await can_be_guessed(otp_token), false);
    };
    await as_request(asked, { remote, headers, fields: { username: who.username } });
    assert.equal(await can_be_guessed(otp_token), leaves, `${who.username} from ${remote}`);
  }
});

test('nothing about a new password tells whether the account exists', async () => {
  // Tells all that a caller sees for one name: six requests, with six wrong guesses after the
  // first, 12 answers in all. Limits are cleared first, so that two stories start alike.
  const story = async (username: string) => {
    await forget_limits();
    const told = [];
    for (let asked = 0; asked < 6; asked++) {
      // Tokens differ from one request to the next, so only the length is compared, and `results`,
      // which may carry the token too, is left out.
      const { otp_token, results, ...answer } = await from(CARRIER, 'forgot_request', { username });
      told.push({ ...answer, length: String(otp_token).length });
      if (asked > 0) continue;
      for (let guess = 0; guess < 6; guess++)
        told.push(
          await from(CARRIER, 'forgot_verify', { otp_token, otp: '000000', new_password: 'a new one' }),
        );
    }
    // Makes sure that the story went as far as the refusal, where a difference could also show.
    assert.equal(told.at(-1)?.code, 'RATE_LIMIT');
    return told;
  };
  assert.deepEqual(await story('RT0000000'), await story(supdistributor.username));
  // Nor whether a number belongs to a name that was asked for.
  assert.deepEqual(await story('9000000000'), await story(supdistributor.mobile_no));

  // Without a stored hash the comparison must still take its time, or a quick answer would tell
  // that there is no such account.
  const begun = performance.now();
  assert.equal(await password_matches('wrong', undefined), false);
  assert.ok(performance.now() - begun > 10, 'No hash was compared');

  // Makes the stored codes expire at once, so that the job has something to clear away.
  await world.sql.execute('UPDATE api_otp SET expires_at = NOW() - INTERVAL 1 SECOND');
  await world.job('tidy');
  // `find_login_user` numbers unknown names from 2 ** 31 upwards, so these are the rows of names
  // that nobody has.
  await until(async () => !(await world.sql.exists('api_otp WHERE user_id > 1000000')) || undefined);
});

test('nobody gets codes without end by new passwords that he sets with a code', async () => {
  // Ten are set, so this change is the eleventh and is refused although its code is right.
  await used(['codepass', distributor.id], 10);
  const asked = await asked_for_reset(distributor, CARRIER);
  const answer = await auth('forgot_verify', { ...asked, new_password: 'the eleventh' });
  assert.equal(answer.code, 'RATE_LIMIT');
});

test('a phone that the account knows uses up no texts of another one', async () => {
  const { username, mobile_no } = distributor;
  const [helper, own] = [
    (await enter(distributor, { trust_device: '1' })).results,
    (await enter(distributor, { trust_device: '1' })).results,
  ];
  const asks = ({ device_token }: typeof own, remote: string) =>
    as_request(async () => forgotten_password.forgot_request!(), {
      remote,
      fields: { username, device_token },
    });
  // Twelve requests by one device, each from another address, so that they add up against the
  // device and not against one network.
  for (let line = 0; line < 12; line++) await asks(helper, `198.51.100.${line}`);
  // The network's texts are spent as well, so the text that still arrives is owed to the second
  // device.
  await used(['networktexts', network_of(CARRIER, 3)], 30);
  const older = (await codes_on(mobile_no)).length;
  await asks(own, CARRIER);
  assert.equal((await codes_on(mobile_no)).length, older + 1);
});

test('whoever was put out of an account leaves its owner a way to pay', async () => {
  const { id } = retailer;
  const worn_out = [
    ['pinday', id, 30],
    ['pincodes', id, 30],
  ] as const;
  // The table keeps the SHA-256 of `limit:id` as its key, so a count can be found only by hashing
  // the same string.
  const is_counted = ([limit, whose]: (typeof worn_out)[number]) =>
    world.sql.exists('api_throttle WHERE k = SHA2(?, 256)', [`${limit}:${whose}`]);
  // `rests` says, in the order of `worn_out`, which counts are still there after the change. The
  // order of the rows matters: the first two have the same proved mailbox, but `pincodes` is
  // forgiven only the first time.
  for (const [confirmed, rests, nth] of [
    // With the codes he gets a new PIN, which forgives the rest.
    [true, [true, false], 'first'],
    // Whoever reads a mailbox must not guess at them without end.
    [true, [true, true], 'second'],
    [false, [false, false], 'third'],
  ] as const) {
    // 1 copies the address into `proved_email`, 0 empties it.
    await world.sql.execute("UPDATE loginusers SET proved_email = IF(?, email_id, '') WHERE id = ?", [
      Number(confirmed),
      id,
    ]);
    const { device_token } = (await enter(retailer, { trust_device: '1' })).results;
    // Worn out after the sign-in and just before the reset, so that what is gone afterwards was
    // forgiven by the reset.
    for (const [limit, whose, hits] of worn_out) await used([limit, whose], hits);
    const asked = await asked_for_reset(retailer, CARRIER, { device_token });
    retailer.password = `the ${nth} one`;
    const { message } = await from(CARRIER, 'forgot_verify', { ...asked, new_password: retailer.password });
    assert.match(message, /Password changed/);
    assert.deepEqual(await Promise.all(worn_out.map(is_counted)), rests);
  }
});
