/*
 * Drives the UPI ATM endpoints through one test world, from the paid activation over the
 * fingerprint scan to an administrator who links or clears an outlet. The tests share its accounts
 * and database and need the order they stand in: the retailer activated in the second is scanned
 * and approved in the third, and the distributor's row passes through three later ones.
 * `world.next` chooses the provider's answer just before the call that is to get it. What was
 * charged and returned is read from the wallet's rows of mode UPIATM.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { CAPTURE_KEYS } from '../../../contract/banking.ts';
import { office_helpers } from '../../../test/office.ts';
import { start_world, until } from '../../../test/world.ts';
import { local_config } from '../../frame/config.ts';

const world = await start_world();
const { second_retailer: shop, distributor, supdistributor, apipartner } = world.accounts;
const { execute, fetch_all, fetch_one } = world.sql;

type Who = typeof shop;

const HERE = { latitude: '19.99', longitude: '73.78' };
const atm = (action: string, fields = {}, who = shop) =>
  world.call('upiatm', action, { ...HERE, ...fields }, who);
/**
 * `fields` is spread last, here and in `atm`, so a test can put one bad value in place of a good
 * one and leave the rest of the form valid.
 */
const onboard = (who: Who, fields = {}) =>
  atm('onboard', { city: 'Nashik', terms_agree: 'Y', t_pin: who.t_pin, ...fields }, who);
const { admin } = office_helpers(world);
const row_of = ({ username }: Who) => fetch_one('SELECT * FROM p2n_agents WHERE username = ?', [username]);
/**
 * Looks at the retailer only, whichever account a test is working with.
 */
const stage = async () =>
  (await admin('upiatm_pipeline')).results.find(({ username }: Who) => username === shop.username).stage;

/** Each movement of the service in a wallet: "debit 100.00". */
const moved = async ({ username }: Who) =>
  (
    await fetch_all("SELECT type, amount FROM paymentreq WHERE user = ? AND mode = 'UPIATM' ORDER BY id", [
      username,
    ])
  ).map(({ type, amount }) => `${type} ${amount}`);
const [TAKEN, BACK] = ['debit 100.00', 'credit 100.00'];

test('a refused or unanswered activation leaves the wallet whole and keeps no identity number', async () => {
  // None of these four may charge: the list of movements at the end of the test holds just the two
  // pairs of the calls that follow.
  for (const fields of [{ terms_agree: '' }, { latitude: '91' }, { dob: '2020-01-01' }, { city: 'N4' }])
    assert.equal((await onboard(shop, fields)).code, 'FORM');
  await world.next('pay2new/onboard', 'refused');
  assert.match(
    (await onboard(shop)).message,
    /^Aadhaar verification failed \(This check is done by the service .* returned\.$/,
  );
  // The administrator's remark keeps the numbers masked: 220010010006 is stored as XXXXXXXX0006
  // and FKVPB1006F as FKXXXXX06F.
  const { remark } = (await row_of(shop))!;
  assert.match(String(remark), /^Aadhaar verification failed \| .*XXXXXXXX0006.*FKXXXXX06F/);
  await world.next('pay2new/onboard', 'html');
  assert.equal((await onboard(shop)).message, 'the service did not answer. Your money was returned.');
  assert.deepEqual([await moved(shop), await stage()], [[TAKEN, BACK, TAKEN, BACK], 'onboard_failed']);
});

test('a double tap charges once', async () => {
  const taps = await Promise.all([onboard(shop), onboard(shop)]);
  // Either tap may win, hence the sorting. The loser is known by its code, the winner has none and
  // is known by its message.
  assert.deepEqual(taps.map(({ code, message }) => code ?? message).sort(), [
    'ALREADY',
    'UPI ATM activated.',
  ]);
  // The first four movements are the two returned fees of the test before, so a single debit
  // remains for both taps.
  assert.deepEqual((await moved(shop)).slice(4), [TAKEN]);
  assert.equal((await atm('qr_create', { amount: 500, customer_mobile: '9876543210' })).code, 'NO_KYC');
});

test('a scan goes out for the own Aadhaar, is never kept, and the job learns of its approval', async () => {
  // `kyc_status` answers WAIT only if the refusal speaks of an invalid OutletId. The second call
  // gets a real answer, whose `referenceKey` each scan below has to carry.
  await world.next('pay2new/kycStatus', 'refused');
  assert.equal((await atm('kyc_status')).code, 'WAIT');
  const { referenceKey } = (await atm('kyc_status')).results;
  // The foreign Aadhaar number must be replaced by the shop's own, and `more` is no known part of
  // a capture. RIDGES is the mark by which the scan is later looked for in requests and logs.
  const finger = {
    ...Object.fromEntries(CAPTURE_KEYS.map((key) => [key, 'RIDGES'])),
    aadhaar_number: '999999999999',
    more: 1,
  };
  const scan = (parts = {}) => atm('kyc_submit', { referenceKey, biometricData: { ...finger, ...parts } });
  assert.match((await scan({ pidData: 'x'.repeat(60_001) })).message, /not valid \(pidData: 60001\)/);
  assert.match((await scan({ mi: {} })).message, /not valid \(mi: not text\)/);
  assert.match((await scan({ hmac: '' })).message, /scan the finger again/);
  await world.next('pay2new/kyc', 'refused');
  assert.match((await scan()).message, /^The fingerprint did not match the Aadhaar record/);
  const config = local_config();
  const { pay2new_secret } = config;
  // Changed in place, so it has to be put back before the next calls. Meanwhile the shop may read
  // only a neutral sentence, not that the secret was refused.
  config.pay2new_secret = 'expired';
  for (const { message } of [await scan(), await atm('kyc_status')])
    assert.equal(message, 'The service is not available right now.');
  config.pay2new_secret = pay2new_secret;
  // The job has nothing to tell: `kyc_status` has just set `kyc_checked_at`, and an agent is not
  // asked about again within 120 seconds.
  assert.deepEqual([await stage(), (await world.job('upiatm')).results.upiatm], ['scan', []]);

  assert.ok((await scan()).status);
  const sent = await world.calls('RIDGES');
  // Three scans went out: the refused one, the one with the expired secret and the accepted one.
  // The three with a bad part were stopped before sending.
  assert.deepEqual(
    [sent.length, JSON.parse(sent[0]!.body).biometricData.aadhaar_number],
    [3, '220010010006'],
  );
  assert.deepEqual([await stage(), (await world.job('upiatm')).results.upiatm], ['approval', []]);
  assert.equal(
    (await admin('upiatm_kyc_check', { username: '' })).results.message,
    'RT1000002: approval-pending',
  );
  // Three minutes are more than the 120 seconds the job waits, so it asks now, and the approval
  // moves the shop to 'ready'.
  await execute('UPDATE p2n_agents SET kyc_checked_at = NOW() - INTERVAL 3 MINUTE');
  assert.deepEqual(
    [(await world.job('upiatm')).results.upiatm, await stage()],
    [['RT1000002: approved'], 'ready'],
  );
  assert.doesNotMatch(JSON.stringify(await admin('upiatm_logs')), /RIDGES|220010010006|FKVPB1006F/);
});

test('whoever takes over an unfinished activation gives its fee back first', async () => {
  // Makes an activation look as if it had broken off `seconds` ago: charged, still pending and
  // without an outlet.
  const interrupt = async (who: Who, seconds: number) => {
    await execute(
      "UPDATE p2n_agents SET status = 'pending', outlet_id = NULL, updated_at = NOW() - INTERVAL ? SECOND WHERE username = ?",
      [seconds, who.username],
    );
  };
  await onboard(distributor);
  // After 500 seconds it still counts as running and the shop is turned away; after 700 it may be
  // taken over. The administrator need not wait, so 0 seconds will do for him.
  await interrupt(distributor, 500);
  assert.equal((await onboard(distributor)).code, 'ALREADY');
  await interrupt(distributor, 700);
  assert.ok((await onboard(distributor)).status);
  await interrupt(distributor, 0);
  await admin('upiatm_outlet_set', { username: distributor.username, outlet_id: '555', kyc_ok: '1' });
  // The first fee came back at the second activation, the second when the administrator linked the
  // outlet by hand.
  assert.deepEqual(await moved(distributor), [TAKEN, BACK, TAKEN, BACK]);
  assert.equal((await atm('status', {}, distributor)).results.kyc_ok, true);
});

test('the fee of an activation that broke off comes back though nobody tries again', async () => {
  const before = await moved(distributor);
  const broken_off = (seconds: number) =>
    execute(
      "UPDATE p2n_agents SET status = 'pending', outlet_id = NULL, updated_at = NOW() - INTERVAL ? SECOND WHERE username = ?",
      [seconds, distributor.username],
    );
  await admin('upiatm_outlet_set', { username: distributor.username, clear: '1' });
  await onboard(distributor);
  await broken_off(500);
  await world.job('upiatm');
  assert.deepEqual(await moved(distributor), [...before, TAKEN]);
  await broken_off(700);
  // Two jobs at once must return the fee a single time, so just one BACK may follow.
  await Promise.all([world.job('upiatm'), world.job('upiatm')]);
  assert.deepEqual(await moved(distributor), [...before, TAKEN, BACK]);
  assert.equal((await row_of(distributor))?.status, 'failed');
});

test('a late answer does not bring back an activation that the administrator has removed', async () => {
  await world.next('pay2new/onboard', 'late');
  const activating = onboard(supdistributor);
  // Waits until the provider has the request, so that the administrator's removal falls between
  // request and answer.
  await until(async () => (await world.calls(supdistributor.mobile_no))[0]);
  await admin('upiatm_outlet_set', { username: supdistributor.username, clear: '1' });
  const { status } = await activating;
  // Whichever way the activation ends, the row stays away. The fee may be kept only if the shop
  // was told of success.
  assert.deepEqual(
    [await row_of(supdistributor), await moved(supdistributor)],
    [undefined, status ? [TAKEN] : [TAKEN, BACK]],
  );
});

test('an activation that the administrator takes over before it is paid does not reach the provider', async () => {
  await admin('upiatm_outlet_set', { username: distributor.username, clear: '1' });
  const before = [await moved(distributor), (await world.calls(distributor.mobile_no)).length];
  // With no date of birth on the account, onboarding writes the one from the form, and that update
  // fires the trigger below. The outlet is thus linked after the form was accepted and before the
  // fee is taken.
  await execute("UPDATE loginusers SET dob = '' WHERE username = ?", [distributor.username]);
  // He is as fast as the form's date of birth is written.
  await execute(
    `CREATE TRIGGER linked BEFORE UPDATE ON loginusers FOR EACH ROW
     UPDATE p2n_agents SET status = 'success', outlet_id = '556', order_id = NULL WHERE user_id = NEW.id`,
  );
  const { status } = await onboard(distributor, { dob: '1986-07-19' });
  // Later tests update `loginusers` too and would otherwise have outlets linked by it.
  await execute('DROP TRIGGER linked');
  assert.ok(status);
  assert.deepEqual([await moved(distributor), (await world.calls(distributor.mobile_no)).length], before);
});

test('a short wallet costs nothing, and the shop may try again', async () => {
  // Holding the whole balance back leaves nothing to spend on the fee.
  await execute('UPDATE loginusers SET backup_balance = balance WHERE username = ?', [apipartner.username]);
  assert.equal((await onboard(apipartner)).code, 'LOW_BALANCE');
  assert.deepEqual([(await row_of(apipartner))?.status, await moved(apipartner)], ['failed', []]);
});

test('an outlet belongs to one approved account, and goes along when that is closed', async () => {
  const give = ({ id }: Who, mobile_no: string, status = 'approved') =>
    execute('UPDATE loginusers SET mobile_no = ?, status = ? WHERE id = ?', [mobile_no, status, id]);
  // `shop` keeps the values of the start, so `shop.mobile_no` is still the old number after this
  // update. The other account gets it next, and the last lines restore both from there.
  await give(shop, '9611100001');
  await give(supdistributor, shop.mobile_no);
  assert.match((await onboard(supdistributor)).message, /^Another shop has UPI ATM .* returned\.$/);
  assert.deepEqual((await moved(supdistributor)).slice(-2), [TAKEN, BACK]);
  await give(shop, '9611100001', 'closed');
  assert.ok((await onboard(supdistributor)).status);
  await give(supdistributor, supdistributor.mobile_no);
  await give(shop, shop.mobile_no);
});
