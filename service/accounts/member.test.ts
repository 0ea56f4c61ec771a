/*
 * Calls the account actions of a running test server and checks their answers and, in places, the
 * database rows behind them. One world and its accounts serve the whole run, and node:test takes
 * top-level tests in order, so what one test leaves behind is where the next begins. The
 * retailer's PIN 4719, chosen in the fingerprint test, is what both later tests of wrong PINs pay
 * with, so moving or skipping a test can break another. States that an action would refuse to
 * bring about are written straight into the tables.
 */
import assert from 'node:assert/strict';
import { renameSync } from 'node:fs';
import { join } from 'node:path';
import test from 'node:test';
import sharp from 'sharp';
import { paise } from '../../contract/money.ts';
import { at_sign_in } from '../../test/sign-in.ts';
import { start_world } from '../../test/world.ts';
import { account_by_id } from '../frame/account.ts';
import { verify_pin } from '../frame/pin.ts';
import { as_request } from '../frame/request.ts';
import { wallet_move } from '../money/ledger.ts';
import { plain_notice } from './site-card.ts';

/**
 * Awaited at the top level, so no test is registered before the server and its accounts exist.
 */
const world = await start_world();
const { choose_pin, used } = at_sign_in(world);
const { retailer, second_retailer, distributor, mainadmin, staff } = world.accounts;

test('the home figures count what was earned less what was taken back', async () => {
  const move = (type: 'credit' | 'debit', rupees: string) => ({
    type,
    amount: paise(rupees),
    mode: 'COMMISSION',
    reference: `TXN${type}`,
    remark: 'Trial',
  });
  // Earlier movements of the distributor may already be in the figure, so the test compares it
  // before and after and never expects an absolute sum.
  const before = (await world.call('user', 'dashboard', {}, distributor)).results;
  await as_request(() => wallet_move(distributor, move('credit', '12')));
  await as_request(() => wallet_move(distributor, move('debit', '5')));
  const after = (await world.call('user', 'dashboard', {}, distributor)).results;
  // 12 credited less 5 debited must raise the margin by exactly 7; counting credits alone would
  // give 12.
  assert.equal(paise(after.today_margin) - paise(before.today_margin), paise(7));
  assert.equal(after.services.svc.mobile, true);
  assert.equal(after.app.accounts.length > 0, true);
});

test('the home figures count what was paid for sales, and no charge that a customer pays as a loss', async () => {
  const figures = async () => {
    const { today_sele_amt, today_margin, monthly_margin } = (
      await world.call('user', 'dashboard', {}, second_retailer)
    ).results;
    return [today_sele_amt, today_margin, monthly_margin].map((sum) => paise(sum));
  };
  const { id, username } = second_retailer;
  const before = await figures();
  // Only the first order may add margin: 100 less 97.5 is 2.5. The bill cost 10 more than its
  // amount, and that must not turn 2.5 into a loss of 7.5. The pending and the failed order would
  // each add 1 if their status were overlooked.
  const orders = [
    ['recharge', 'success', 100, 97.5],
    ['bill', 'success', 2000, 2010],
    ['waiting', 'pending', 50, 49],
    ['lost', 'failed', 70, 69],
  ] as const;
  for (const [order_id, status, amount, debit_amt] of orders)
    await world.sql.execute(
      `INSERT INTO recharges (order_id, user_id, number, operator_id, amount, debit_amt, status, date_time, date, time)
       VALUES (?, ?, '9820010001', '1', ?, ?, ?, '', CURDATE(), NOW())`,
      [`HOME${order_id}`, id, amount, debit_amt, status],
    );
  // Sales must come to 97.5 + 2010 - 20 = 2087.5, so a refund lowers them. The two movements of
  // 214 share a reference and leave nothing, while the NSDL debit of 499 and the PORTAL credit of
  // 5000 must not show in any of the three figures.
  const movements = [
    ['RECHARGE', 'debit', 97.5, 'HOME1', 'HOME1'],
    ['ELECTRICITY', 'debit', 2010, 'HOME2', 'HOME2'],
    ['RECHARGE', 'credit', 20, 'TXNHOME3', null],
    ['COUPON', 'debit', 214, 'TXNHOME4', 'HOME4'],
    ['UTITOKEN', 'credit', 214, 'TXNHOME4', null],
    ['NSDL', 'debit', 499, 'HOME5', 'HOME5'],
    ['PORTAL', 'credit', 5000, 'HOME6', null],
  ] as const;
  for (const [mode, type, amount, reference, orderid] of movements)
    await world.sql.execute(
      `INSERT INTO paymentreq (date_time, user, mode, type, amount, reference, orderid, status)
       VALUES (NOW(), ?, ?, ?, ?, ?, ?, 'success')`,
      [username, mode, type, amount, reference, orderid],
    );
  const gained = (await figures()).map((sum, at) => sum - before[at]!);
  // The rows go before the assertion, so a failing one does not leave them in the shared database
  // for later tests.
  await world.sql.execute("DELETE FROM recharges WHERE order_id LIKE 'HOME%'");
  // In LIKE the underscore stands for exactly one character, so the pattern finds HOME1 as well as
  // TXNHOME3.
  await world.sql.execute("DELETE FROM paymentreq WHERE user = ? AND reference LIKE '%HOME_'", [username]);
  assert.deepEqual(gained, [paise(97.5 + 2010 - 20), paise(2.5), paise(2.5)]);
});

test('a shop’s name is cleaned, and refused when it is none', async () => {
  // Gives back the whole answer, because the cases below need the cleaned name from some and the
  // error code from others.
  const rename = (shop_name: string) => world.call('user', 'update_shop', { shop_name }, retailer);
  assert.equal((await rename(' Asha   Telecom & Sons ')).results.shop_name, 'Asha Telecom & Sons');
  // The second name holds a zero-width joiner, which Indian scripts use to shape letters. Cleaning
  // must leave it in place, so the name has to come back unchanged.
  for (const name of ['शर्मा किराना स्टोर', 'वर्\u200dहाड टेलिकॉम'])
    assert.equal((await rename(name)).results?.shop_name, name);
  // Two letters, a name with a # and one of 81 characters are each refused. The name is passed as
  // the assertion's message, so a failure tells which one got through.
  for (const bad of ['ab', 'No #1 shop', 'x'.repeat(81)])
    assert.equal((await rename(bad)).code, 'BAD_INPUT', bad);
});

test('whoever’s Aadhaar knows only his year of birth tells the day, once', async () => {
  // Emptied by SQL, since the action itself refuses once a date is stored, as the third call below
  // shows.
  await world.sql.execute('UPDATE loginusers SET dob = NULL WHERE id = ?', [retailer.id]);
  const tell = (dob: string) => world.call('user', 'add_birth_date', { dob }, retailer);
  // A refused date does not use up the one chance: 1990-08-15 is still accepted after it.
  assert.equal((await tell('2020-01-31')).code, 'BAD_INPUT');
  assert.equal((await tell('1990-08-15')).status, true);
  assert.equal((await tell('1991-08-15')).code, 'NOT_ALLOWED');
  assert.equal((await world.call('user', 'profile', {}, retailer)).results.dob, '1990-08-15');
});

test('a photo becomes a square of our own making; what is none is refused', async () => {
  const send = async (photo: Buffer) => {
    // No content type is set by hand, because fetch has to add the boundary of the form itself.
    const form = new FormData();
    form.set('action', 'upload_photo');
    form.set('photo', new Blob([new Uint8Array(photo)]), 'me.jpg');
    const headers = { authorization: `Bearer ${retailer.app_token}` };
    return (await fetch(`${world.url}/portal_api/user.php`, { method: 'POST', headers, body: form })).json();
  };
  // Neither side is below 512, so this one takes the ordinary path and is cut to 512 by 512.
  const portrait = sharp({ create: { width: 600, height: 800, channels: 3, background: '#0f766e' } });
  const { results } = await send(await portrait.png().toBuffer());
  assert.match(results.photo_url, /\/media\/p\d+_[0-9a-f]{12}\.jpg\?v=\d+$/);
  // Enlarged to a side of 512, a long one would take a processor for minutes.
  const long = sharp({ create: { width: 60, height: 1, channels: 3, background: '#0f766e' } });
  // The shorter side is 1, so the square kept is 1 by 1. The stored file is fetched back and
  // measured, because the upload's answer tells only its address.
  const kept = await fetch(new URL((await send(await long.png().toBuffer())).results.photo_url, world.url));
  assert.equal((await sharp(await kept.arrayBuffer()).metadata()).width, 1);
  // About 15.9 megapixels, below the limit of 50: a large progressive JPEG must not be refused for
  // its size.
  const of_phone = sharp({ create: { width: 4608, height: 3456, channels: 3, background: '#0f766e' } });
  assert.equal((await send(await of_phone.jpeg({ progressive: true }).toBuffer())).status, true);
  // 56 megapixels, but a single colour packs into few bytes, so it passes the 4 MB check and meets
  // the one for megapixels.
  const huge = sharp({ create: { width: 8000, height: 7000, channels: 3, background: '#0f766e' } });
  assert.match((await send(await huge.png().toBuffer())).message, /max 50 megapixels/);
  // These 580 bytes are far below the size limit, so the refusal comes from what they are, not
  // from how many.
  assert.equal((await send(Buffer.from('<svg onload="alert(1)"></svg>'.repeat(20)))).code, 'BAD_FILE');
});

test('a new PIN ends payments by fingerprint; two phones that switch them on leave one token', async () => {
  const { t_pin } = retailer;
  const enable = () => world.call('user', 'pay_token_enable', { t_pin }, retailer);
  const tokens = (await Promise.all([enable(), enable(), enable()])).map(({ results }) => results.pay_token);
  // Sends an empty PIN, so the token alone has to prove the payer.
  const works = async (pay_token: string) =>
    (await world.call('user', 'pay_token_enable', { t_pin: '', pay_token }, retailer)).status === true;
  assert.equal(
    await world.sql.fetch_value('SELECT COUNT(*) FROM api_pay_tokens WHERE user_id = ?', [retailer.id]),
    1,
  );
  // Each of the three answers carried a token of its own, though only one row is left in the
  // table.
  assert.equal(new Set(tokens).size, 3);

  const change = (new_pin: string) => choose_pin(new_pin, retailer, retailer.app_token);
  assert.match((await change('8253')).message, /not 8253/);
  assert.equal((await change('4719')).status, true);
  // The tokens were handed out under the old PIN, so none may outlive it, whichever of them the
  // table had kept.
  for (const token of tokens) assert.equal(await works(token), false);
  const anew = await world.call('user', 'pay_token_enable', { t_pin: '4719' }, retailer);
  assert.equal(await works(anew.results.pay_token), true);
});

test('a lost key of all PINs is neither replaced nor taken for a wrong PIN', async () => {
  const key = join(world.home, 'private/pin.key');
  const { t_pin } = distributor;
  const pay = () => world.call('user', 'pay_token_enable', { t_pin }, distributor);
  renameSync(key, `${key}.away`);
  // Six tries are one more than the five wrong PINs that are compared before RATE_LIMIT. Were a
  // missing key counted as a wrong PIN, the last try would answer differently.
  for (let tries = 0; tries < 6; tries++) assert.equal((await pay()).code, 'SERVER_ERROR');
  assert.equal((await choose_pin('4719', distributor, distributor.app_token)).code, 'SERVER_ERROR');
  renameSync(`${key}.away`, key);
  // The old PIN works once the key is back, so the refused change to 4719 has stored nothing.
  assert.equal((await pay()).status, true);
});

test('the PIN that many shops have pays for nothing, and asking for another counts no wrong try', async () => {
  const { sql, call } = world;
  // Writes the column directly, because choosing 8253 through the action is refused.
  const pin_of = (who: typeof retailer, pin: string) =>
    sql.execute('UPDATE loginusers SET t_pin = ? WHERE id = ?', [pin, who.id]);
  await pin_of(distributor, '8253');
  const transfer = (t_pin: string) =>
    call('team', 'transfer', { user_id: retailer.id, amount: '1', t_pin }, distributor);
  // Here too a sixth try would meet the limit if the earlier ones had been counted as wrong.
  for (let asked = 0; asked < 6; asked++) assert.equal((await transfer('8253')).code, 'NEW_PIN');
  await choose_pin('4720', distributor, distributor.app_token);
  // Keeps the shared account object in step with the PIN now stored.
  distributor.t_pin = '4720';
  assert.equal((await transfer('4720')).status, true);

  // An employee cannot choose his own.
  await sql.execute("UPDATE staff_perms SET pin_hash = '' WHERE user_id = ?", [staff.id]);
  await pin_of(staff, '8253');
  // Read after the update, so that the check works on the PIN just written.
  const account = (await as_request(() => account_by_id(staff.id)))!;
  // There is nothing to compare: a refusal would reject the promise and fail the test.
  await as_request(() => verify_pin(account, '8253'));
});

test('of many PINs at once five wrong ones are compared, and right ones refuse nobody', async () => {
  const pay = (t_pin: string) => world.call('user', 'pay_token_enable', { t_pin }, retailer);
  // Twelve are more than the five wrong ones allowed, so right PINs sent together must not use up
  // that allowance.
  const right = await Promise.all(Array.from({ length: 12 }, () => pay('4719')));
  assert.ok(right.every(({ status }) => status));
  // The guesses run from 1000 to 1029 and never hit 4719. They are not awaited here, so the right
  // PIN on the next line joins them while they are under way and is refused as well.
  const guesses = Array.from({ length: 30 }, (_, guess) => pay(String(1000 + guess)));
  const found = pay('4719');
  const wrong = (await Promise.all(guesses)).filter(({ code }) => code === 'BAD_PIN');
  assert.deepEqual([wrong.length, (await found).code], [5, 'RATE_LIMIT']);
  // Without this the next test would begin with the retailer still held back, and its first
  // payment would fail.
  await world.sql.execute('DELETE FROM api_throttle');
});

test('thirty wrong PINs a day are the last, whatever is paid between them, but fingerprints go on', async () => {
  const { id } = retailer;
  const pay = (proof: object) => world.call('user', 'pay_token_enable', { ...proof }, retailer);
  // With 29 already counted, 0000 is the thirtieth. The right PIN goes in between to show that a
  // success does not set the day's count back.
  await used(['pinday', id], 29);
  const { pay_token } = (await pay({ t_pin: '4719' })).results;
  assert.equal((await pay({ t_pin: '0000' })).code, 'BAD_PIN');
  assert.equal((await pay({ t_pin: '4719' })).code, 'RATE_LIMIT');
  // Tried before the PIN is changed, since a new PIN ends the token. The change then lets payments
  // by PIN go on the same day.
  assert.equal((await pay({ pay_token })).status, true);
  await choose_pin('4721', retailer, retailer.app_token);
  assert.equal((await pay({ t_pin: '4721' })).status, true);
});

test('an invoice names the order’s owner, and nobody opens another’s', async () => {
  const id = await world.sql.insert(
    `INSERT INTO recharges (order_id, user_id, number, operator_id, operator, amount, debit_amt, status, date_time, date, time)
     VALUES ('INV1', ?, '9800000001', '1', 'Airtel', 0, 0, 'success', '05-Jan-2026 03:04:05 PM', CURDATE(), NOW())`,
    [retailer.id],
  );
  const open = (who: typeof retailer) => world.call('account', 'invoice', { id }, who);
  // Another member's invoice is answered as if it did not exist, not as forbidden.
  assert.equal((await open(second_retailer)).code, 'NOT_FOUND');
  const mine = await open(retailer);
  const admins = await open(mainadmin);
  assert.equal(mine.results.user.mobile, retailer.mobile_no);
  // The main admin opens it too, yet the invoice must name the retailer and not whoever is
  // looking.
  assert.deepEqual(admins.results.user, mine.results.user);
  assert.equal((await world.call('account', 'nothing')).code, 'AUTH');
});

test('a question waits for its answer; the contact card is open to everybody', async () => {
  const raise = (complaint_msg: string) =>
    world.call('support', 'raise', { complaint_type: 'Recharge', complaint_msg }, retailer);
  assert.equal((await raise('  ')).code, 'MISSING_PARAM');
  // Seven characters repeated 70 times make 490, which is too long for a question.
  assert.equal((await raise('नमस्ते '.repeat(70))).code, 'BAD_INPUT');
  const { complaint_id } = (await raise('Where is my money?')).results;
  // Its answer may have been lost.
  assert.equal((await raise('Where is my money?')).results.complaint_id, complaint_id);
  await raise('And where is this one?');
  const questions = (await world.call('support', 'list', {}, retailer)).results;
  // The newest stands first. Three questions were accepted but only two are listed, as the
  // repeated one was not stored again.
  assert.deepEqual(
    questions.map(({ complaint_msg, state }: Record<string, string>) => [complaint_msg, state]),
    [
      ['And where is this one?', 'pending'],
      ['Where is my money?', 'pending'],
    ],
  );
  assert.equal((await world.call('support', 'contact')).status, true);
  assert.equal((await world.call('user', 'states')).results.length, 37);
});

// A line break tag in capitals and the end of a paragraph both become new lines, and other tags
// vanish. The &lt; must survive as a plain sign, so it may not be mistaken for the start of a tag.
test('the notice is read as text', () => {
  assert.equal(
    plain_notice('<p>Bank&nbsp;closed<BR />on <b>2 &lt; 3</b></p>&#8377;5'),
    'Bank closed\non 2 < 3\n₹5',
  );
});
