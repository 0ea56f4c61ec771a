/*
 * Runs offline PAN applications from the shop's form to the ledger, with a simulator answering for
 * PAAM. The tests share one world and its database, so the one that changes the key sets the usual
 * key again, and the one that adds member rates deletes them. The mobile number in a form, or
 * world.next before the call, picks how the simulator answers. Most checks then compare the ledger
 * lines of an order, since those show whether money was taken, returned or shared out.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { PAAM_KEY } from '../../../simulators/paam.ts';
import { TOO_LARGE } from '../../../test/kyc.ts';
import { before_late_answers } from '../../../test/late.ts';
import { file_of, filled, JPEG, pan_offline } from '../../../test/pan-offline.ts';
import { start_world, until } from '../../../test/world.ts';
import { today } from '../../frame/clock.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const { shop, desk, apply, row, ledger } = pan_offline(world);

const PAID = 'RT1000001 debit 107.00';
const REFUNDED = [PAID, 'RT1000001 credit 107.00'];
/**
 * Each credit is the gap between two neighbouring default prices: 107 less 105, 105 less 104, 104
 * less 100, and 100 less 94. Together they make 13, which is what 107 leaves above the platform's
 * 94.
 */
const EARNED = [
  PAID,
  'DT1000001 credit 2.00',
  'SD1000001 credit 1.00',
  'WL1000001 credit 4.00',
  'ADMIN credit 6.00',
];

test('an application is paid, sent once in its written form, acknowledged, and earns the chain its margins', async () => {
  const { form, answer, order_id } = await apply({
    first_name: 'रवि',
    mobile: '+91 98300 12300',
    ra_last_name: 'Nobody',
  });
  assert.match(order_id, /^PN\d{12}[\dA-F]{4}$/);
  assert.deepEqual(await ledger(order_id), EARNED);
  // A second call under this order number would mean that the application went out twice, so
  // `again` has to be undefined.
  const [call, again] = await world.calls(order_id);
  const sent = JSON.parse(call!.body);
  assert.equal(again, undefined);
  // JSON keeps the order in which the fields were written, so this pins their sequence and not
  // just their presence.
  assert.deepEqual(Object.keys(sent).slice(0, 4), ['order_id', 'category', 'mode', 'first_name']);
  // The mobile loses its country code and spaces. The name typed for ra_last_name is not passed
  // on, yet its field stays in the message as null.
  assert.deepEqual(
    [sent.dob, sent.mobile, sent.email, sent.area_code, sent.ra_last_name, sent.ra_address_proof],
    ['15/08/1990', '9830012300', 'ravi@example.in', 'WBG', null, ''],
  );

  const { ack_no, pdf } = (await shop('ack', { order_id })).results;
  assert.equal(ack_no, answer.results.ack_no);
  assert.match(pdf, /^data:application\/pdf;base64,JVBER/);
  // Another shop that knows the order number gets no document, just the code NOT_READY.
  assert.equal((await world.call('paampan', 'ack', { order_id }, second_retailer)).code, 'NOT_READY');
  const history = await shop('history', { status: 'success', search_input: ack_no });
  assert.deepEqual([history.count, history.results[0].closing_balance], [1, answer.results.balance]);
  // Neither the list nor the check may carry the full Aadhaar number or the encoded document,
  // whose opening letters are the ones matched above.
  assert.doesNotMatch(
    JSON.stringify([history, await shop('check', { order_id })]),
    new RegExp(`${form.aadhaar_number}|JVBER`),
  );
});

test('the first thing that is wrong with a form is said, and nothing is paid', async () => {
  // Gives a date of birth that many years ago, shifted by days: born(18, 2) turns 18 in two days
  // and is still a minor, while born(18) is 18 today. The 29th of February becomes the 28th, as
  // the earlier year may have no such day.
  const born = (years: number, days = 0) =>
    today(Date.now() + days * 86_400_000)
      .replace(/^\d+/, (year) => String(Number(year) - years))
      .replace('02-29', '02-28');
  // Compared again after the whole list, so a form that was refused but still charged would show.
  const before = await ledger('');
  // The first case is wrong in both name and email, and the name has to be reported. "constructor"
  // is a name that plain JavaScript objects inherit, so a careless look-up in a table of states
  // would find it. The photo calls itself a PNG while its content is that of a PDF. The document
  // is one byte above the limit of 1,000,000. The wrong PIN comes last, on a form that is
  // otherwise in order.
  for (const [changes, said] of [
    [{ last_name: '', email: 'x' }, /^Check the applicant name/],
    [{ kind: 'csf', pan_number: 'ABCDE12345' }, /existing PAN/],
    [{ dob: '30/02/1990' }, /date of birth/],
    [{ dob: '1899-12-31' }, /date of birth/],
    [{ dob: born(0, 2) }, /date of birth/],
    [{ mobile: '19830012300' }, /mobile/],
    [
      { single_parent: 'yes', single_parent_select: 'Mother', father_last_name: '', address3: 'x' },
      /\(address3\)/,
    ],
    [{ state: 'constructor' }, /state/],
    [{ range_code: '123456' }, /AO code/],
    [{ dob_proof: 'Driving License' }, /date of birth proof/],
    [{ dob: born(18, 2) }, /is a minor/],
    [{ dob: born(18), capacity: 'Representative Assessee' }, /18 or more/],
    [{ signature: '' }, /^Signature is required/],
    [{ photo: `data:image/png;base64,${file_of('%PDF')}` }, /^Photo: this file type/],
    [{ photo: 'not Base64!' }, /could not be read/],
    // It would stop the browser of whoever looks at it in the office.
    [{ signature: TOO_LARGE.toString('base64') }, /^Signature: the picture is too large/],
    [{ documents_pdf: file_of('%PDF', 1_000_001) }, /bigger than 1 MB/],
    [{ t_pin: '' }, /Wrong Transaction PIN/],
  ] as const)
    assert.match((await shop('submit', filled(changes))).message, said);
  assert.deepEqual(await ledger(''), before);
});

test('names that grow in capitals still fit', async () => {
  const { order_id } = await apply({ first_name: 'ß'.repeat(50), middle_name: 'ß'.repeat(50) });
  // Capitals turn each ß into SS, so 50 letters grow to 100. Each given name is cut back to 50
  // before the surname follows.
  assert.equal((await row(order_id)).name, `${'S'.repeat(50)} ${'S'.repeat(50)} DAS`);
});

test('only a clear refusal refunds; a doubt holds the money until PAAM shows a form', async () => {
  const refused = await apply({ mobile: '9830012391' });
  assert.equal(refused.answer.message, 'Application failed. The name does not match the Aadhaar record.');
  assert.deepEqual(await ledger(refused.order_id), REFUNDED);
  // A refused order is finished, so a check by the office must not move its money a second time.
  assert.equal((await desk('paam_check', refused)).results, 'already processed');
  const papers = (order_id: string) => world.sql.exists('paam_docs WHERE order_id = ?', [order_id]);
  // The papers of a refused application are gone, while those of an accepted one are kept.
  assert.deepEqual([await papers(refused.order_id), await papers((await apply()).order_id)], [false, true]);

  // The last column is the ledger after the office has checked, not after applying. In the last
  // case even the check brings no clear end, so the payment stays held without a refund.
  for (const [outcome, remark, checked] of [
    ['rubbish', 'Waiting for confirmation', EARNED],
    ['html', 'Waiting for confirmation', EARNED],
    ['cut-off', 'Waiting for confirmation', EARNED],
    ['pending', 'Being processed', EARNED],
    ['pending-failed', 'Being processed', [PAID]],
  ] as const) {
    // Has to come before the application, because it sets the answer to the next call of that
    // kind.
    await world.next('paam/new', outcome);
    const { answer, order_id, id } = await apply();
    // Straight after applying, the ledger shows the payment alone: no margins yet, and no refund
    // either.
    assert.deepEqual(
      [answer.results.state, (await row(order_id)).remark, await ledger(order_id)],
      ['pending', remark, [PAID]],
    );
    // Two checks run at the same time, so margins credited twice would appear as extra lines.
    await Promise.all([desk('paam_check', { id }), desk('paam_check', { id })]);
    assert.deepEqual(await ledger(order_id), checked, outcome);
  }

  await desk('paam_key_set', { paam_key: 'a-key-that-paam-never-gave' });
  const unknown = await apply();
  // The right key is back before anything is asserted, so a failing check here does not spoil the
  // tests that follow.
  await desk('paam_key_set', { paam_key: PAAM_KEY });
  assert.match(unknown.answer.message, /^Application failed. The service is not available right now/);
  assert.deepEqual(await ledger(unknown.order_id), REFUNDED);
});

test('one Aadhaar number is applied for once, however fast the taps; two refunds at once are one', async () => {
  const form = filled({ mobile: '9830012394' });
  const taps = await Promise.all([1, 2, 3].map(() => shop('submit', form)));
  // Sorting puts undefined last, so this reads as two refusals and one order that got through,
  // whichever tap won.
  assert.deepEqual(taps.map(({ code }) => code).sort(), ['DUPLICATE', 'DUPLICATE', undefined]);
  // The same Aadhaar number passes under the other kind, as repeats are counted for each kind
  // separately.
  assert.equal((await shop('submit', { ...form, kind: 'csf', pan_number: 'abcpd1234e' })).status, true);

  const { order_id } = taps.find(({ status }) => status)!.results;
  const decision = { id: (await row(order_id)).id, decision: 'failed' };
  // Both decisions start from a pending order. One of them changes it, and the other is told that
  // the money already went back, so the ledger holds a single credit.
  const ends = await Promise.all([desk('paam_resolve', decision), desk('paam_resolve', decision)]);
  assert.deepEqual(ends.map(({ message }) => message).sort(), [
    'Nothing was changed: this order has failed by now, and its money went back.',
    'pending -> failed, refunded',
  ]);
  assert.deepEqual(await ledger(order_id), REFUNDED);
  // A failed application blocks nothing, so the very same form is taken again at once.
  assert.equal((await shop('submit', form)).status, true);

  const accepted = await apply();
  // Moves the accepted order back in time and files its form again. The 23-hour try must come
  // first: the one after 25 hours is accepted, and that new order would itself block the next.
  const again_after = async (hours: number) => {
    const aged = 'UPDATE paam_apps SET date_time = NOW() - INTERVAL ? HOUR WHERE id = ?';
    await world.sql.execute(aged, [hours, accepted.id]);
    return (await shop('submit', accepted.form)).code;
  };
  assert.deepEqual([await again_after(23), await again_after(25)], ['DUPLICATE', undefined]);
});

test('a slow answer outlives a closed browser, and does not undo what the office decided meanwhile', async () => {
  // Waits until the simulator has received the call for this Aadhaar number, then finds the order
  // through the number in its body. The shop has had no answer yet and cannot supply it.
  const at_paam = ({ aadhaar_number }: { aadhaar_number: string }) =>
    until(async () => (await world.calls(aadhaar_number))[0]).then(({ body }) =>
      row(JSON.parse(body).order_id),
    );
  const [left, overruled] = [filled({ mobile: '9830012397' }), filled({ mobile: '9830012397' })];
  const browser = new AbortController();
  // Uses fetch directly because the request needs a signal to cancel it. The empty catch takes the
  // rejection that the abort causes.
  const closed = fetch(`${world.url}/portal_api/paampan.php`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${retailer.app_token}` },
    body: JSON.stringify({ action: 'submit', t_pin: retailer.t_pin, ...left }),
    signal: browser.signal,
  }).catch(() => {});
  const { order_id } = await at_paam(left);
  // Closing is only meaningful once the application is at PAAM, hence the wait above. From here on
  // nobody is listening for the answer.
  browser.abort();
  await closed;

  const { waiting } = await before_late_answers(async () => {
    const waiting = shop('submit', overruled);
    const late = await at_paam(overruled);
    await desk('paam_resolve', { id: late.id, decision: 'failed' });
    // Wrapped in an object, because an async function that returned the bare promise would wait
    // for the submission to finish first.
    return { waiting };
  });
  const told = (await waiting).results;
  const kept = await row(told.order_id);
  // The office's decision stands: the late success changes neither the state nor the refund. The
  // row still keeps the acknowledgement number and the answer for the record, while the shop's own
  // check shows no number.
  assert.deepEqual([told.state, kept.remark, await ledger(told.order_id)], ['failed', 'Failed', REFUNDED]);
  assert.match(`${kept.ack_no} ${kept.response_log}`, /^\d{15} .*Application submitted/);
  assert.equal((await shop('check', told)).results.ack_no, '');
  // The application whose browser was closed still reaches its acknowledgement, which can be
  // fetched later.
  assert.match(await until(async () => (await shop('ack', { order_id })).results?.pdf), /JVBER/);
});

test('the job asks only when allowed, about applications neither fresh nor old, and margins count from what was paid', async () => {
  await world.sql.execute('INSERT INTO paam_rates (user_id, price) VALUES (?, 106)', [retailer.id]);
  const ages = [];
  // Five minutes is too fresh for the job, 11 is right, and 15,000, a little over ten days, is too
  // old.
  for (const minutes of [5, 11, 15_000]) {
    const { order_id } = await apply({ mobile: '9830012393' });
    await world.sql.execute(
      'UPDATE paam_apps SET date_time = date_time - INTERVAL ? MINUTE WHERE order_id = ?',
      [minutes, order_id],
    );
    ages.push(order_id);
  }
  // The rate falls after the orders were paid. New applications now cost 94.00, as no price goes
  // below the platform's, but that must not touch the margins of orders already paid at 106.
  await world.sql.execute('UPDATE paam_rates SET price = 1');
  assert.equal((await shop('status')).results.price_new, '94.00');
  assert.deepEqual((await world.job('bank')).results.paam, ['auto check is off']);
  await desk('paam_settings_set', { auto_probe: '1' });
  assert.deepEqual((await world.job('bank')).results.paam, [
    `${ages[1]}: pending -> success, commissions paid`,
  ]);
  // The distributor earns 106 less 105, which is 1. Counting from the present rate would leave
  // nothing to share.
  assert.deepEqual((await ledger(ages[1]!)).slice(0, 2), ['RT1000001 debit 106.00', 'DT1000001 credit 1.00']);
  await world.sql.execute('DELETE FROM paam_rates');
});

test('a correction costs its fee once; a refused one returns it, and the next is charged afresh', async () => {
  // Both papers have exactly 1,000,000 bytes, the largest document that passes.
  const { form, order_id, id } = await apply({
    documents_pdf: file_of('%PDF', 1_000_000),
    signature: file_of(JPEG, 1_000_000),
  });
  // Signature and document are left empty, which a first application would not allow for the
  // signature.
  const correction = { ...form, order_id, last_name: 'Dass', signature: '', documents_pdf: '' };
  assert.equal((await shop('edit', correction)).code, 'NOT_ON_HOLD');
  await desk('paam_hold', { id, reason: 'The name is misspelt' });
  assert.equal((await world.call('paampan', 'get', { order_id }, second_retailer)).status, false);
  assert.match(
    (await shop('edit', { ...correction, aadhaar_number: '234567890123' })).message,
    /cannot be changed/,
  );

  // The first correction is turned down by PAAM: its fee comes back and the order keeps its hold
  // and reason, so the shop can try again.
  await world.next('paam/update', 'refused');
  const { message, code, results } = await shop('edit', correction);
  assert.deepEqual(
    [message, code, results.refunded],
    ['The documents are not readable.', 'PROVIDER_REFUSED', true],
  );
  assert.equal((await shop('get', { order_id })).results.hold_reason, 'The name is misspelt');
  const taps = await Promise.all([shop('edit', correction), shop('edit', correction)]);
  assert.equal(taps.filter(({ status }) => status).length, 1);
  // The fees run under the order number with an H added. Cutting ten characters drops the account
  // and its space, leaving the refused try with its refund and then one charge for the two taps.
  assert.deepEqual(
    (await ledger(`${order_id}H`)).map((line) => line.slice(10)),
    ['debit 1.00', 'credit 1.00', 'debit 1.00'],
  );
  const { hold, hold_count, name, docs_sent } = await row(order_id);
  assert.deepEqual([hold, hold_count, name, docs_sent], [0, 2, 'RAVI DASS', 1]);
  // The fee leads to what was corrected.
  const [fee] = (await world.call('wallet', 'history', {}, retailer)).results;
  assert.equal(new URL(fee.sale_page, 'app:/').searchParams.get('find'), order_id);
});
