/*
 * Tests how a mobile number is proved before registration: which answers a call without a valid
 * code gets, and how many codes one number, one network and one day allow. The calls go to one
 * world that is started once, so accounts, stored codes and texts are shared from test to test.
 * Where a test needs a limit that is almost or fully spent, it has `used` put the count there
 * instead of making hundreds of calls. Names such as 'regotp-ip' and 'register-day' must therefore
 * match those that the actions count under.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { REFUSALS } from '../../../contract/refusals.ts';
import { another_code, at_sign_in, CARRIER, STRANGER } from '../../../test/sign-in.ts';
import { new_member } from '../../../test/team.ts';
import { start_world, until } from '../../../test/world.ts';
import { day_key } from './mobile-check.ts';

const world = await start_world();
/**
 * `from` takes the caller's address as its first argument and `auth` has none, so whatever depends
 * on the network goes through `from`.
 */
const { auth, code_on, forget_limits, from, used } = at_sign_in(world);
const { retailer, distributor } = world.accounts;

// The tests share one database, so counts left by one would refuse the calls of the next. The
// first test also needs this, as it looks for an empty table of limits.
beforeEach(forget_limits);

/** All but what proves the mobile. */
const FORM = {
  mobile_no: '9811144455',
  owner_name: 'A',
  shop_name: 'A',
  address: 'A',
  state: '24',
  pin_code: '751001',
  email_id: 'a@b.in',
  pan_no: 'ABCPR1234K',
  uid_no: '123456789012',
};

// Each form gets one step further. The empty one stops at the required fields. FORM passes those
// and every format check, but has no token. The last has a token and a code of the right shape,
// yet no stored row matches them.
test('calls without any proof close neither the registration nor a second code to anybody', async () => {
  for (const [form, refusal] of [
    [{}, 'MISSING_PARAM'],
    [FORM, 'OTP_REQUIRED'],
    [{ ...FORM, otp_token: 'a'.repeat(40), otp: '1234' }, 'OTP_EXPIRED'],
  ] as const)
    assert.equal((await from(CARRIER, 'register', form)).code, refusal);
  assert.equal((await from(CARRIER, 'resend_otp', { otp_token: 'a'.repeat(40) })).code, 'OTP_EXPIRED');
  // `register` adds to 'register-day' only after the code has been proved, so none of these
  // refused calls may leave a row behind.
  assert.equal(await world.sql.exists('api_throttle'), false);
});

test('fifty people register together on one wifi, and who comes after all codes of the hour reads what to do', async () => {
  const ask = async (mobile_no: string) => (await from(CARRIER, 'register_otp', { mobile_no })).message;
  // Where no text leaves, nothing is used up.
  for (let again = 0; again < 9; again++)
    assert.match(await ask(retailer.mobile_no), /^This mobile number is already registered/);
  const person = (number: number) => ask(String(9811150000 + number));
  // The fifty calls run at once for 9811150000 to 9811150049. The set folds equal answers
  // together, so a single entry means that all fifty were told the same.
  const answers = new Set(await Promise.all(Array.from({ length: 50 }, (_, number) => person(number))));
  assert.deepEqual([...answers], ['OTP sent to your mobile number.']);
  await used(['regotp-ip', CARRIER], 80);
  // The first number is new and the second is registered, yet both read the network's refusal:
  // 'regotp-ip' is counted before `register_otp` looks for an account with the number.
  for (const next of [String(9811150050), retailer.mobile_no])
    assert.equal(await ask(next), REFUSALS.too_many_newcomers_here);
});

test('on a day when no more can register, nobody is sent a code and fills in the form for nothing', async () => {
  // This is the count that `register` adds to for each proved newcomer. Here it is filled before
  // the person has even asked for a code.
  await used(['register-day', day_key()], 400);
  const refused = await from(CARRIER, 'register_otp', { mobile_no: '9811158000' });
  assert.match(refused.message, /come back tomorrow/);
});

test('a page elsewhere sends no codes in the name of whoever opens it', async () => {
  // Browsers set this header themselves and scripts on a page cannot change it, so it tells that
  // another site's page started the request.
  const page = { 'sec-fetch-site': 'cross-site' };
  const { code } = await from(STRANGER, 'register_otp', { mobile_no: '9811155000' }, page);
  assert.equal(code, 'BAD_INPUT');
});

test('who asks for all codes of a day keeps nobody in another network from registering', async () => {
  await used(['regotp-all', day_key()], 600);
  // Each call takes the next number, so the limit for one number never plays a part here and only
  // the networks and the day count.
  let person = 9811160000;
  const ask = async (address: string) =>
    (await from(address, 'register_otp', { mobile_no: String(person++) })).message;
  // Phones of one carrier, which have a network each, and thousands behind one address.
  const phones = Array.from({ length: 9 }, (_, phone) => `2001:db8:1:${phone}::1`);
  // The day's count is already full, yet thirteen more codes go out: one for each of the nine
  // phones and four for the shared address. The fifth call from that address is the one refused.
  for (const address of [...phones, ...Array(4).fill(STRANGER)])
    assert.equal(await ask(address), 'OTP sent to your mobile number.', address);
  assert.equal(await ask(STRANGER), REFUSALS.too_many_newcomers_today);
});

test('one machine does not fill a phone with our texts, from however many networks of its own', async () => {
  const mobile_no = '9811165000';
  // The addresses differ in their fourth group, so each lies in a /64 network of its own, though
  // all thirty share one /48.
  const networks = Array.from({ length: 30 }, (_, network) => `2001:db8:2:${network}::1`);
  const answers = await Promise.all(networks.map((address) => from(address, 'register_otp', { mobile_no })));
  const sent = answers.filter(({ status }) => status).length;
  assert.ok(sent <= 9, String(sent));
  // Its neighbours still have their own first ones.
  await used(['regotp-all', day_key()], 600);
  assert.equal((await from(networks[0]!, 'register_otp', { mobile_no: '9811165001' })).status, true);
});

test('strangers who ask for codes to a newcomer’s number neither end his own nor leave him without', async () => {
  const mobile_no = '9811170000';
  const mine = (await from(CARRIER, 'register_otp', { mobile_no })).results;
  const otp = await code_on(mobile_no);
  // One of them is behind the same address of the carrier.
  for (const line of [CARRIER, '198.51.100.1', '198.51.100.2', '198.51.100.3'])
    await from(line, 'register_otp', { mobile_no });
  const typed = { mobile_no, otp_token: mine.otp_token, otp };
  assert.equal((await from(CARRIER, 'register_otp_check', typed)).status, true);
  const more = [];
  for (let asked = 0; asked < 3; asked++)
    more.push((await from(CARRIER, 'register_otp', { mobile_no })).code);
  assert.deepEqual(more, [undefined, undefined, 'RATE_LIMIT']);
});

test('who has one mobile closes the registration for nobody, from however many networks', async () => {
  const { mobile_no } = FORM;
  const { results } = await auth('register_otp', { mobile_no });
  const known = await world.sql.fetch_one('SELECT pan_no, uid_no FROM loginusers WHERE id = ?', [
    retailer.id,
  ]);
  // The code is genuine and the PAN and Aadhaar numbers belong to the retailer, so it is the known
  // papers that stop each attempt, not a missing proof.
  const proof = { otp_token: results.otp_token, otp: await code_on(mobile_no) };
  const codes: unknown[] = [];
  for (let network = 1; network <= 6; network++)
    codes.push((await from(`2001:db8:0:${network}::1`, 'register', { ...FORM, ...known, ...proof })).code);
  // Each of the six calls comes from another network, so the refusal of the sixth cannot stem from
  // a count for one network.
  assert.deepEqual(codes, [...Array(5).fill('DUPLICATE'), 'RATE_LIMIT']);
  // Limits are stored under the SHA-256 of their name, hence the hash in the query. `refuse_known`
  // throws before `register` reaches 'register-day', so no row exists for it.
  assert.equal(
    await world.sql.exists('api_throttle WHERE k = SHA2(?, 256)', [`register-day:${day_key()}`]),
    false,
  );
});

test('who guesses at the codes of newcomers makes them longer, also those that leaders ask for, and refuses nobody', async () => {
  const mobile_no = '9811180000';
  const ask = async () => {
    const { otp_token, digits } = (await from(CARRIER, 'register_otp', { mobile_no })).results;
    // Reads the digits with which the newest text to this number begins; undefined as long as no
    // text has come.
    const code = () => world.messages(mobile_no).then(([newest]) => /^\d+/.exec(newest?.text ?? '')?.[0]);
    const otp = await until(async () => ((await code())?.length === digits ? code() : undefined));
    return { mobile_no, otp_token, otp };
  };
  const check = async (typed: Record<string, unknown>) =>
    (await from(CARRIER, 'register_otp_check', typed)).code;
  // One short of fifty, so the single wrong guess further down is the fiftieth of the day.
  await used(['regwrong', day_key()], 49);
  const first = await ask();
  assert.deepEqual([await check(first), first.otp.length], [undefined, 4]);
  assert.equal(await check({ ...first, otp: another_code(first.otp) }), 'BAD_OTP');
  assert.equal(await check(first), 'OTP_EXPIRED');
  const next = await ask();
  assert.deepEqual([await check(next), next.otp.length], [undefined, 6]);
  assert.equal((await ask()).otp.length, 6);
  const by_leader = await world.call('team', 'create', new_member(), distributor);
  assert.equal(by_leader.results.digits, 6);
  assert.match(by_leader.message, /^Enter the 6-digit code/);
});
