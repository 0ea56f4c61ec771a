/*
 * Drives the offline PAN desk through its actions in a started test world, where a simulator plays
 * PAAM and can be told to refuse or delay its next answer. Results are checked in the replies, in
 * the database and in the calls the simulator received. All tests share that one world, so the
 * totals in the first test hold only while it runs before the others add applications.
 */
import assert from 'node:assert/strict';
import { rmSync, statSync, utimesSync } from 'node:fs';
import test from 'node:test';
import { PAAM_KEY } from '../../../../simulators/paam.ts';
import { before_late_answers } from '../../../../test/late.ts';
import { file_of, JPEG, pan_offline } from '../../../../test/pan-offline.ts';
import { start_world, until } from '../../../../test/world.ts';
import { data_file } from '../../../frame/config.ts';
import { as_request } from '../../../frame/request.ts';
import { application_by_id } from '../applications.ts';
import { paam_review_save } from './review.ts';

const world = await start_world();
const { mainadmin, staff } = world.accounts;
const { shop, desk, apply, row } = pan_offline(world);

const bucket_of = async (order_id: string) => {
  const buckets = [];
  for (const f of ['todo', 'hold', 'pending', 'done', 'ready', 'failed'])
    if ((await desk('paam_apps', { f, search_input: order_id })).results[0]?.has_docs) buckets.push(f);
  return buckets.join();
};

test('an application goes through the desk; each change sends it back into the queue and keeps what was there', async () => {
  const { id, order_id, form } = await apply({ kind: 'csf', pan_number: 'ABCPD1234E' });
  // This second application is left alone from here on. It is the one that the counts at the end
  // find under pending.
  await apply({ mobile: '9830012394' });
  assert.equal((await desk('dashboard')).results.waiting.panapi, 2);
  // No form has been made yet, so the PAN is refused. The desk can record it further down, after
  // Process.
  assert.equal((await desk('paam_pan_ready', { id, pan: 'ABCPD1234E' })).status, false);
  await desk('paam_hold', { id, reason: 'Blurred' });
  assert.deepEqual([(await desk('paam_process', { id })).status, await bucket_of(order_id)], [false, 'hold']);
  await desk('paam_unhold', { id });

  await world.next('paam/generate', 'refused');
  assert.deepEqual(
    [(await desk('paam_process', { id })).code, await bucket_of(order_id)],
    ['PROVIDER_REFUSED', 'todo'],
  );
  const { url } = (await desk('paam_process', { id, dob_checked: 'true' })).results;
  assert.match(await (await fetch(url)).text(), /^%PDF/);
  // Only the box that was ticked may be sent as true; gender_checked was not given and has to go
  // out as false.
  assert.match(
    (await world.calls(order_id))[0]!.body,
    /"force_generate":"false".*"gender_checked":"false","dob_checked":"true"/,
  );
  assert.equal(await bucket_of(order_id), 'done');

  const picture = file_of(`${JPEG}new`);
  // A picture needs the PIN, so an empty one is refused. The documents two lines below are
  // accepted with the same empty PIN.
  assert.equal((await desk('paam_doc_put', { id, which: 'photo', picture, t_pin: '' })).code, 'BAD_PIN');
  await desk('paam_doc_put', { id, which: 'photo', picture });
  await desk('paam_doc_put', { id, documents_pdf: file_of('%PDF-new'), t_pin: '' });
  assert.equal(
    (await desk('paam_doc', { id, which: 'photo' })).results.file,
    `data:image/jpeg;base64,${picture}`,
  );
  // The history must hold the files that were replaced, not the new ones.
  assert.deepEqual(
    await world.sql.fetch_one('SELECT picture, documents FROM paam_pic_history, paam_docs_history'),
    { picture: file_of(JPEG), documents: form.documents_pdf },
  );
  assert.equal(await bucket_of(order_id), 'todo');

  // Read before the edits below, this copy later plays the part of a second reviewer whose screen
  // is out of date.
  const stale = await application_by_id(id);
  const save = async (changes: object) => (await desk('paam_form_save', { id, changes })).message;
  // A name that differs only in its capitals and a district that is not a text both count as no
  // change.
  assert.equal(
    await save({ last_name: 'das', aadhaar_number: '234567890123', district: ['x'] }),
    'Nothing changed.',
  );
  assert.match(await save({ pincode: '1' }), /PIN code must/);
  assert.match(await save({ last_name: 'दास' }), /^Saved: last name\./);
  await assert.rejects(
    as_request(() => paam_review_save(stale, { district: 'Howrah' }, mainadmin)),
    /changed just now/,
  );
  assert.match(await save({ first_name: 'Robi' }), /^Saved/);
  // Two saves went through, the last name and the first name. The unchanged, invalid and outdated
  // ones must leave no trace in the history.
  assert.equal(await world.sql.fetch_value('SELECT COUNT(*) FROM paam_form_history'), 2);

  // The first form was made above, so seen 1 is still right here. This call makes the second, and
  // the same number is then out of date for both actions in the loop.
  await desk('paam_process', { id, seen: 1 });
  // A colleague's list is older.
  for (const action of ['paam_process', 'paam_hold']) {
    const { message } = await desk(action, { id, seen: 1, reason: 'Blurred' });
    assert.match(message, /a new form was made for this application meanwhile/, action);
  }
  // Here seen is the PAN that the desk had before it. Empty is right the first time; the second
  // call still says empty although ABCPD1234E is recorded by then, and must not overwrite it.
  await desk('paam_pan_ready', { id, pan: 'abcpd1234e', seen: '' });
  const other = await desk('paam_pan_ready', { id, pan: 'abcpd1234f', seen: '' });
  assert.match(other.message, /the PAN ABCPD1234E was recorded meanwhile/);
  // Making another form must not lose the PAN already recorded.
  await desk('paam_process', { id });
  assert.equal((await shop('check', { order_id })).results.issued_pan, 'ABCPD1234E');
  // The shop has to do something about the first, and its customer waits for the second.
  const told = await world.sql.fetch_all(
    "SELECT title, body LIKE '%. Blurred' AS has_reason FROM app_notif WHERE kind <> 'money' AND link LIKE ? ORDER BY id",
    [`%${order_id}%`],
  );
  // The refused attempts to hold it and the repeated processing must not send further notices.
  assert.deepEqual(told, [
    { title: 'NSDL Offline PAN on hold', has_reason: 1 },
    { title: 'NSDL Offline PAN ready', has_reason: 0 },
  ]);
  // The first application is counted under both ready and success, so these figures do not add up
  // to the number of applications.
  assert.deepEqual((await desk('paam_counts')).results, {
    todo: 0,
    hold: 0,
    pending: 1,
    done: 0,
    ready: 1,
    success: 1,
    failed: 0,
    prefill_cost: '1.50',
  });

  const log = (await desk('paam_log', { id })).results;
  assert.deepEqual(
    [log.calls.length, log.calls[0].request.mobile, log.paam_reference],
    [8, '98XXXXXX00', `PAAM-${order_id.slice(2)}`],
  );
  // The log may show neither the Aadhaar number nor the key. A run of 100 base64 characters would
  // mean that the content of a file had slipped in.
  assert.doesNotMatch(JSON.stringify(log), new RegExp(`${form.aadhaar_number}|${PAAM_KEY}|[\\w+/]{100}`));
});

test('an application that is changed while PAAM writes its form stays in the queue', async () => {
  const { id, order_id } = await apply();
  await world.next('paam/generate', 'late');
  const { processing } = await before_late_answers(async () => {
    const processing = desk('paam_process', { id });
    // The change must come after PAAM was asked and before it answers; without this wait it could
    // come first and the test would prove nothing.
    await until(async () => (await world.calls(order_id)).find(({ url }) => url.endsWith('/generate')));
    await desk('paam_doc_put', { id, which: 'signature', picture: file_of(`${JPEG}other`) });
    // The promise is wrapped in an object because an async function waits for a bare promise it
    // returns, and this one ends only with the late answer.
    return { processing };
  });
  await processing;
  assert.equal((await row(order_id)).proc, '');
});

test('a staff member does what his rights name, and reads no identity number without that right', async () => {
  const { id, order_id, form } = await apply();
  // Replaces the whole list, so each grant starts without the rights of the one before.
  const grant = (...rights: string[]) =>
    world.sql.execute('UPDATE staff_perms SET perms = ?', [JSON.stringify(rights)]);
  const fields = { id, which: 'photo', picture: file_of(JPEG), changes: {} };
  const OPENS = {
    nsdl_desk: ['paam_apps', 'paam_log'],
    nsdl_docs: ['paam_doc'],
    nsdl_process: ['paam_process'],
    nsdl_docedit: ['paam_doc_put'],
    nsdl_review: ['paam_form_get'],
    nsdl_edit: ['paam_form_get', 'paam_form_save'],
  };
  // The last four actions stand under none of the rights above, so each of those rights must be
  // refused them. The Set drops the second paam_form_get.
  const all = [
    ...new Set(Object.values(OPENS).flat()),
    'paam_resolve',
    'paam_settings_get',
    'paam_key_set',
    'paam_test',
  ];
  for (const [right, opened] of Object.entries(OPENS)) {
    await grant(right);
    // One set of fields serves all actions. Only the code is compared: undefined means that the
    // action was let through.
    for (const action of all)
      assert.equal(
        (await desk(action, fields, staff)).code,
        opened.includes(action) ? undefined : 'FORBIDDEN',
        `${right} ${action}`,
      );
  }
  const review = async (...rights: string[]) => {
    await grant(...rights);
    const { results } = await desk('paam_form_get', { id }, staff);
    return [results.form.aadhaar_number, results.form.aadhaar_name, results.can_edit];
  };
  // With nsdl_review alone just the last four digits of the Aadhaar number are shown, while the
  // name is readable. The full number below comes with kyc_full.
  assert.deepEqual(await review('nsdl_review'), [
    `XXXXXXXX${form.aadhaar_number.slice(-4)}`,
    'RAVI DAS',
    false,
  ]);
  assert.deepEqual(await review('nsdl_edit', 'kyc_full'), [form.aadhaar_number, 'RAVI DAS', true]);

  await desk('paam_process', { id });
  await grant('nsdl_desk');
  // The PAN is read afresh in each round, so the second may replace the first. The call after the
  // loop claims to have seen none and is refused.
  for (const pan of ['ABCPD1234E', 'ABCPD1234F']) {
    const [{ issued_pan: seen }] = (await desk('paam_apps', { search_input: order_id }, staff)).results;
    assert.equal((await desk('paam_pan_ready', { id, pan, seen }, staff)).status, true, pan);
  }
  const { message } = await desk('paam_pan_ready', { id, pan: 'ABCPD1234E', seen: '' }, staff);
  assert.match(message, /the PAN XXXXXX234F was recorded meanwhile/);
});

test('settings take only what makes sense, and the key is its owner’s alone', async () => {
  await desk('paam_settings_set', {
    font: '9',
    price_csf_retailer: '-3',
    price_new_staff: '5',
    hold_fee: 'free',
  });
  await desk('paam_settings_set', { prefill_cost: '0.75' });
  const { prices, font, hold_fee, prefill_cost, keys_source } = (await desk('paam_settings_get')).results;
  // None of the senseless values is found again: -3 reads as 0, 9 as 5 and free as 1, and the
  // staff price does not appear. The valid 0.75 is kept.
  assert.deepEqual(
    [prices.csf.retailer, prices.new.staff, font, hold_fee, prefill_cost, keys_source],
    [0, undefined, 5, 1, 0.75, 'admin panel'],
  );
  assert.equal((await desk('paam_key_set', { paam_key: 'short' })).code, 'BAD_INPUT');
  await desk('paam_key_set', { paam_key: PAAM_KEY });
  // The mask drops the file type and leaves the permissions: 0600 lets only the file's owner read
  // and write it.
  assert.equal(statSync(data_file('paam_keys')).mode & 0o777, 0o600);
  assert.equal((await desk('paam_test')).results.verdict, 'ok');
});

test('old lists of proofs serve while PAAM gives none', async () => {
  // This first call fills the saved list that the next one falls back on.
  await shop('proofs');
  await world.next('paam/proofs', 'refused', 2);
  // A time of zero makes the saved list look very old, so PAAM is asked again, refuses, and the
  // old list has to serve. Once the file is removed, nothing is left to fall back on.
  utimesSync(data_file('paam_proofs.json'), 0, 0);
  assert.equal((await shop('proofs')).results.dob.length, 4);
  rmSync(data_file('paam_proofs.json'));
  assert.equal((await shop('proofs')).code, 'PROVIDER_DOWN');
});
