/*
 * Plays whole KYC checks against a running portal and a simulated provider: by captcha and code,
 * by uploaded pictures, and by the office's decision. `member` opens a fresh shop with an Aadhaar
 * of its own and gives a helper for each step; `told_to` reads the captcha's solution and the
 * texted code, and `papers_of` lists an account's files on disk. The tests share one world, so
 * they make their own members and compare counts from before and after. Some rules are also
 * checked by calling `read_answer`, `person_in` and `seal_step` directly.
 */
import assert from 'node:assert/strict';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import test from 'node:test';
import { aadhaar_ending, VALID_PAN } from '../../../simulators/kyc.ts';
import { FOUR_PICTURES, JPEG, PNG, papers_of, told_to } from '../../../test/kyc.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { at_sign_in } from '../../../test/sign-in.ts';
import { type Envelope, start_world, until } from '../../../test/world.ts';
import type { Row } from '../../database/sql.ts';
import { account_by_id } from '../../frame/account.ts';
import { today, unix_time } from '../../frame/clock.ts';
import { person_in } from './person.ts';
import { read_answer } from './provider.ts';
import { seal_step } from './step-token.ts';

const world = await start_world();
const { mainadmin, staff } = world.accounts;

/**
 * Gives each member another Aadhaar: once a number has completed one account, its code is refused
 * to all others.
 */
let people = 0;

/**
 * A form, because pictures are sent as files. A field that is `null` is left out altogether, which
 * plays a forgotten picture. Gives the raw response, as `kyc_file` answers with bytes and not with
 * JSON.
 */
async function post(module: string, token: string, fields: Record<string, string | File | null>) {
  const body = new FormData();
  for (const [name, value] of Object.entries(fields)) if (value !== null) body.set(name, value);
  const headers = { authorization: `Bearer ${token}` };
  return fetch(`${world.url}/portal_api/${module}.php`, { method: 'POST', headers, body });
}

/**
 * `ending` chooses what the simulated provider does with this Aadhaar: 91 fails at the captcha, 92
 * is not linked to the PAN, and 93 has a record with gaps. `columns` are written over the new
 * account's row.
 */
async function member(ending = '00', columns: Row = {}) {
  const newly = await newcomer({ status: 'approved', address: 'Old Lane', pin_code: '700001' });
  const { id, username, password, mobile_no, app_token } = newly;
  let session = app_token;
  const enter = async () => {
    session = (await at_sign_in(world).enter(newly)).app_token;
  };
  for (const [column, value] of Object.entries(columns))
    await world.sql.execute(`UPDATE loginusers SET ${column} = ? WHERE id = ?`, [value, id]);
  // The second argument grows by 1000 with each member: 3,000,001,000 for the first, 3,000,002,000
  // for the next.
  const aadhaar = aadhaar_ending(ending, 3_000_000_000 + ++people * 1000);
  // The PAN goes out in small letters, so the tests also show that the portal raises it before it
  // checks and stores it.
  const typed = { aadhaar, pan: VALID_PAN.toLowerCase(), iagree: '1' };
  const call = (action: string, fields = {}) => world.call('kyc', action, { ...typed, ...fields }, session);
  // The order matters: the captcha is drawn first, and only then can `told_to` read the solution
  // that belongs to it.
  const captcha = async () => ({
    ...(await call('captcha')).results,
    captcha_code: await told_to(world, aadhaar),
  });
  // Goes through both earlier steps and gives the fields that `verify_otp` needs.
  const code = async () => ({
    ...(await call('send_otp', await captcha())).results,
    otp: await told_to(world, aadhaar),
  });
  async function upload(changes = {}) {
    // Forgets earlier attempts, so that a test may upload more often than the throttle would let a
    // member.
    await world.sql.execute('DELETE FROM api_throttle');
    const fields = {
      action: 'upload',
      ...typed,
      dob: '5/1/1990',
      gender: 'MALE',
      ...FOUR_PICTURES,
      ...changes,
    };
    return (await (await post('kyc', app_token, fields)).json()) as Envelope;
  }
  const row = async () => (await account_by_id(id))!;
  return { id, username, password, mobile_no, app_token, aadhaar, enter, call, captcha, code, upload, row };
}

/**
 * One line of text for six columns, with nothing where a column is null.
 */
const person = ({ kyc_status, owner_name, dob, gender, address, pin_code }: Row) =>
  [kyc_status, owner_name, dob, gender, address, pin_code].join(' | ');

test('captcha and code complete the check, with the person and photo of the Aadhaar', async () => {
  // An empty state has to count as `Pending`, and an account without a `login_key` must get one on
  // the way to its code, as the check for 32 hex digits shows.
  const her = await member('00', { kyc_status: '', login_key: '' });
  const photo = async () => (await world.call('user', 'profile', {}, her.app_token)).results.photo_url;
  assert.equal(await photo(), '');
  const step = await her.code();
  assert.match(String((await her.row()).login_key), /^[0-9a-f]{32}$/);
  // A wrong code does not use up the step: the same token goes through with the right one below.
  assert.equal((await her.call('verify_otp', { ...step, otp: '000000' })).message, 'Invalid OTP');
  assert.ok((await her.call('verify_otp', step)).status);
  const name = `HOLDER ${her.aadhaar.slice(-4)}`;
  const address = 'D/O Ramesh Joshi, 14, Tilak Road, Pune, Maharashtra, 411030';
  assert.equal(person(await her.row()), `Completed | ${name} | 1990-08-15 | Female | ${address} | 411030`);
  assert.notEqual(await photo(), '');
  // The token itself still opens and `verify_code` does not look at the account's state, so it is
  // the provider that refuses a code used twice.
  assert.equal((await her.call('verify_otp', step)).code, 'BAD_OTP');
  // A captcha is still drawn for a completed account; the refusal comes from `asked_numbers` in
  // `send_otp`.
  assert.equal((await her.call('send_otp', await her.captcha())).code, 'NOT_ALLOWED');

  // Staff see only the last four digits of the Aadhaar. The nested record comes with flat keys
  // such as `address.pincode`, without the photo's data, which is listed under `images` instead.
  const { ekyc, images } = (await world.call('admin', 'kyc_detail', { id: her.id }, staff)).results;
  assert.deepEqual(
    [ekyc.uid, ekyc['address.pincode'], ekyc.image, ekyc.encryption, images],
    [`XXXXXXXX${her.aadhaar.slice(-4)}`, '411030', undefined, undefined, ['aadhaar_image']],
  );
});

test('who mistyped his papers at the registration completes the check with the right ones', async () => {
  // Neither number is what the member types later. Both must be overwritten by those the provider
  // has checked.
  const her = await member('00', { uid_no: '999999990019', pan_no: 'ABCPR4321K' });
  assert.ok((await her.call('verify_otp', await her.code())).status);
  const { uid_no, pan_no } = await her.row();
  assert.deepEqual([uid_no, pan_no], [her.aadhaar, VALID_PAN]);
});

test('one Aadhaar completes one account by its code, and any other only by the office', async () => {
  const [first, second, third] = [await member(), await member(), await member()];
  const numbers = { aadhaar: first.aadhaar };
  // Uses the first member's Aadhaar from any account. A refused call has no `results`, so the
  // token is then undefined and only `message` counts.
  async function code_for({ call }: typeof first) {
    const captcha = (await call('captcha', numbers)).results;
    const sent = { ...captcha, ...numbers, captcha_code: await told_to(world, first.aadhaar) };
    const { results, message } = await call('send_otp', sent);
    return { kyc_token: results?.kyc_token, otp: await told_to(world, first.aadhaar), message };
  }
  // One after the other, because both texts go to the same Aadhaar, and each has to be read before
  // the next is sent.
  const codes = [await code_for(first), await code_for(second)];
  // Neither account was complete when the codes were sent, so both get this far. The second look
  // inside `while_nobody_joins` lets one through, whichever it is.
  const answers = await Promise.all([first, second].map(({ call }, at) => call('verify_otp', codes[at])));
  assert.deepEqual(answers.map(({ status }) => status).sort(), [false, true]);
  // The third account must be refused before a text goes out, so the number of requests for one
  // stays the same.
  const texts = (await world.calls('aadhaar_okyc_otp')).length;
  assert.match((await code_for(third)).message, /another account.*upload your documents/);
  assert.equal((await world.calls('aadhaar_okyc_otp')).length, texts);

  // The upload does not refuse a used Aadhaar: there a person in the office decides.
  assert.ok((await third.upload(numbers)).status);
  const decision = { id: third.id, decision: 'approve' };
  assert.ok((await world.call('admin', 'kyc_decide', decision, mainadmin)).status);
});

test('what a record lacks stays as it was, and what it has too much of is cut', async () => {
  // The record of 93 has no date of birth and no address, so 1989-01-02, Old Lane and 700001 must
  // survive, while name and gender are replaced.
  const her = await member('93', { dob: '1989-01-02' });
  await her.call('verify_otp', await her.code());
  assert.match(
    person(await her.row()),
    /^Completed \| HOLDER \d+ \| 1989-01-02 \| Female \| Old Lane \| 700001$/,
  );
  // 200 letters are cut to 150 and raised. 31 February is no date, so `birthdate` is taken
  // instead. Empty parts of the address are dropped, and the number 7 becomes text.
  assert.deepEqual(
    person_in({
      name: 'a'.repeat(200),
      dob: '31-02-1990',
      birthdate: '1990/2/3',
      sex: 'Trans',
      address: { a: '', b: 7 },
    }),
    { owner_name: 'A'.repeat(150), dob: '1990-02-03', gender: 'Transgender', address: '7' },
  );
});

test('a refusal of the provider keeps its words, and its silence blames nobody', async () => {
  assert.equal((await (await member('91')).call('captcha')).code, 'GATEWAY_ERROR');
  const unlinked = await member('92');
  assert.equal(
    (await unlinked.call('send_otp', await unlinked.captcha())).message,
    `Your PAN <${VALID_PAN}> is Linked To Some Other Aadhaar`,
  );
  const her = await member();
  const step = await her.captcha();
  assert.equal((await her.call('send_otp', { ...step, captcha_code: 'x' })).code, 'BAD_CAPTCHA');
  // The provider answers once with HTML, first to the PAN check and then to the request for the
  // code. Both times the member's own captcha token stays usable, so the same `step` serves each
  // round.
  for (const call of ['pan_aadhaar_status', 'aadhaar_okyc_otp']) {
    await world.next(`kyc/${call}`, 'html');
    const { code, message } = await her.call('send_otp', step);
    assert.deepEqual([code, message], ['GATEWAY_ERROR', 'KYC provider is not reachable.']);
  }
});

test('only a plain yes of the provider counts as one', () => {
  // A mere test for truth would also take `'error'`, `'failed'`, 422, 500 and `{}` for a yes.
  const statuses = [true, 1, 'true', false, 0, '', undefined, 'error', 'failed', 422, 500, {}];
  assert.deepEqual(
    statuses.filter((status) => read_answer({ status }).accepted),
    [true, 1, 'true'],
  );
});

// Where `reached` is false, `require_accepted` answers `GATEWAY_ERROR` and does not tell the
// member that his PAN or captcha was wrong.
test('what the provider says about our account there is no word about the member', (t) => {
  // Keeps error output out of the test's report; the mock ends with the test.
  t.mock.method(console, 'error', () => {});
  const reached = (message: string, step?: string) => read_answer({ status: false, message }, step).reached;
  for (const ours of ['Insufficient balance', 'Invalid token']) assert.equal(reached(ours), false, ours);
  assert.deepEqual([reached('Not linked'), reached('Invalid OTP', 'step')], [true, true]);
  // His own step has expired.
  assert.equal(reached('Invalid authorization token', 'step'), true);
});

test('a step token opens only unchanged, in time, for its own account, number and step', async () => {
  const [her, other] = [await member(), await member()];
  const step = await her.captcha();
  const token: string = step.captcha_token;
  // Makes a token with a chosen account, number and time. `auth` must not be empty, or `send_code`
  // would refuse the token for that and not for what is tested.
  const sealed = async (by: typeof her, a: string, at?: number) =>
    seal_step(await by.row(), { a, auth: 'x' }, at);
  const expired = 'KYC session expired. Please start again.';
  // In turn: sealed for another account, its first character changed, 901 seconds old, not even in
  // the form of a token, and sound but for another Aadhaar. Only the last one opens, and fails at
  // the comparison in `send_code`.
  for (const [captcha_token, words] of [
    [await sealed(other, her.aadhaar), expired],
    [`${token[0] === 'A' ? 'B' : 'A'}${token.slice(1)}`, expired],
    [await sealed(her, her.aadhaar, unix_time() - 901), expired],
    [`${token}!`, 'Unauthorized KYC Token'],
    [await sealed(her, other.aadhaar), 'Captcha does not match this Aadhaar.'],
  ]) {
    const { code, message } = await her.call('send_otp', { ...step, captcha_token });
    assert.deepEqual([code, message], ['BAD_TOKEN', words]);
  }
  // A captcha's token holds no PAN, so it cannot pass for the token of a sent code.
  assert.equal((await her.call('verify_otp', { kyc_token: token, otp: '123456' })).code, 'BAD_TOKEN');
});

test('a refused upload leaves no file, and an accepted one none that an address reaches', async () => {
  const him = await member();
  // Fills the JPEG up with zero bytes to the wanted size. 2,097,152 bytes are still accepted
  // below, and one more is refused.
  const of_size = (size: number) => new File([Buffer.concat([JPEG], size)], 'big.jpeg');
  const eighteen_on = (day: string) => day.replace(/^\d+/, (year) => String(Number(year) - 18));
  // The first date is tomorrow's, 18 years back: one day too young. The GIF is sent without a
  // selfie as well, and the PAN card is named because it is checked before the selfie.
  for (const [changes, words] of [
    [{ iagree: '' }, /^You Must Agree/],
    [{ pan: 'ABCDE1234F' }, /Details Not Valid/],
    [{ dob: eighteen_on(today(Date.now() + 86_400_000)) }, /age 18/],
    [{ dob: '1900-01-01' }, /age 18/],
    [{ gender: 'x' }, /gender/],
    [{ selfie_image: null }, /^All required files/],
    [{ pan_image: new File(['GIF89a'], 'a.png'), selfie_image: null }, /^PAN Card: Invalid file type/],
    [{ selfie_image: of_size(2_097_153) }, /^Selfie: File size exceeds/],
  ] as const)
    assert.match((await him.upload(changes)).message, words);
  // Several of these requests held good pictures, too. None may be on disk, as writing starts only
  // when all four have passed.
  assert.deepEqual(papers_of(him), []);

  // Eighteen today is old enough. On a 29 February the year 18 years back has no such day, so the
  // day before is used.
  const dob = eighteen_on(today()).replace('02-29', '02-28');
  assert.ok((await him.upload({ dob, selfie_image: of_size(2_097_152) })).status);
  assert.equal(person(await him.row()), `Submitted | Meena Rao | ${dob} | Male | Old Lane | 700001`);
  // Tries the folder by its plain path, below the API, and with an encoded slash out of `media`.
  // Whatever the answer is, it must not be a picture.
  for (const folder of ['private/kyc', 'portal_api/private/kyc', 'media/..%2Fprivate/kyc']) {
    const answer = await fetch(`${world.url}/${folder}/${papers_of(him)[0]}`);
    assert.doesNotMatch(answer.headers.get('content-type') ?? '', /^image/);
  }
});

test('an upload never undoes a completed check, whichever comes first', async () => {
  // The code was sent before the upload, and it still completes the account that is now
  // `Submitted`. Replacing the evidence then removes the four pictures.
  const first = await member();
  const step = await first.code();
  await first.upload();
  await first.call('verify_otp', step);
  assert.deepEqual([(await first.row()).kyc_status, papers_of(first)], ['Completed', []]);

  // The upload has passed its checks and written its files when the other side commits.
  const late = await member();
  // The open transaction holds the row: the upload still sees the old state, writes its files and
  // waits at its own UPDATE. After the commit that finds `Completed` and changes nothing. The
  // promise is returned inside an object, because an async function would otherwise wait for it
  // before the commit, and the upload waits for that commit.
  const { sent } = await world.sql.atomic(async () => {
    await world.sql.execute("UPDATE loginusers SET kyc_status = 'Completed' WHERE id = ?", [late.id]);
    const sent = late.upload();
    // Four files on disk show that the upload is past its checks; until then the answer is
    // `undefined`, and `until` tries again.
    await until(async () => papers_of(late).length === 4 || undefined);
    return { sent };
  });
  assert.equal((await sent).message, 'KYC Submitted');
  assert.deepEqual([(await late.row()).kyc_status, papers_of(late)], ['Completed', []]);
});

test('the office sees who waits longest first, and of decisions at once one counts', async () => {
  // `older` is opened first but uploads last, so the list must go by the time of the submission
  // and not by the account. The common name keeps other tests' members out of the search.
  const [older, him] = [
    await member('00', { owner_name: 'Queue A' }),
    await member('00', { owner_name: 'Queue B' }),
  ];
  // The bytes decide what it is, not the name that a phone gave it.
  await him.upload({ pan_image: new File([PNG], 'pan.jfif') });
  await older.upload();
  const waiting = await world.call('admin', 'kyc_list', { status: 'Submitted', q: 'Queue' }, staff);
  assert.deepEqual(
    waiting.results.map((row: Row) => [row.id, row.pan_no, row.has_docs]),
    [him, older].map(({ id }) => [id, 'XXXXXX234E', true]),
  );
  // Who sees the end of a PAN could ask for one more letter after the other.
  const { pan_no } = (await world.sql.fetch_one('SELECT pan_no FROM loginusers WHERE id = ?', [him.id]))!;
  const found = async (who: typeof staff, q: unknown) =>
    (await world.call('admin', 'kyc_list', { status: 'Submitted', q }, who)).results.some(
      ({ id }: Row) => id === him.id,
    );
  // Nine of the ten characters. Mainadmin finds the account by this part, staff only by the whole
  // PAN.
  const part = String(pan_no).slice(1);
  assert.deepEqual(
    [await found(mainadmin, part), await found(staff, part), await found(staff, pan_no)],
    [true, false, true],
  );
  const file = await post('admin', staff.app_token, {
    action: 'kyc_file',
    id: `${him.id}`,
    kind: 'pan_image',
  });
  assert.deepEqual(Buffer.from(await file.arrayBuffer()), PNG);
  assert.match(file.headers.get('content-disposition')!, /^attachment.*\.png"$/);
  assert.equal(file.headers.get('cache-control'), 'no-store');
  // The name leads out of the folder. `names_file` does not take it for a file, and it is too
  // short for bare Base64, so there is no picture to show.
  await world.sql.execute("UPDATE kyc_users SET selfie_image = 'kyc/../../local.json' WHERE user_id = ?", [
    older.id,
  ]);
  assert.equal(
    (await world.call('admin', 'kyc_image', { id: older.id, kind: 'selfie_image' }, staff)).code,
    'NOT_FOUND',
  );
  // The number of pictures that can be shown and the columns whose picture is lost, or null when
  // the whole detail is refused.
  const shown = async () => {
    const { results } = await world.call('admin', 'kyc_detail', { id: older.id }, staff);
    return results && [results.images.length, results.lost];
  };
  assert.deepEqual(await shown(), [3, ['selfie_image']]);
  // What is there and cannot be read now is neither lost nor missing: nobody may decide without it.
  const folder = 'kyc/folder';
  // A folder has an acceptable name but cannot be read as a file. That error is not `ENOENT`, so
  // `file_bytes` passes it on and the detail fails, where a missing file would only be listed as
  // lost.
  mkdirSync(join(world.home, 'private', folder));
  await world.sql.execute('UPDATE kyc_users SET selfie_image = ? WHERE user_id = ?', [folder, older.id]);
  assert.equal(await shown(), null);

  // Four decisions at once on one submission: the first to get through ends the waiting, and the
  // other three must find nothing to decide.
  const answers = await Promise.all(
    ['reject', 'approve', 'reject', 'approve'].map((decision) =>
      world.call('admin', 'kyc_decide', { id: him.id, decision }, mainadmin),
    ),
  );
  assert.equal(answers.filter(({ code }) => code === 'NOT_PENDING').length, 3);
  // Which decision wins is left to chance, so the expected end follows from its message: approval
  // keeps the four pictures, rejection removes them.
  assert.deepEqual(
    [(await him.row()).kyc_status, papers_of(him).length],
    answers.find(({ status }) => status)!.message === 'KYC approved.' ? ['Completed', 4] : ['Rejected', 0],
  );
  // The three late decisions must not be logged as if they had counted.
  const logged = "SELECT COUNT(*) FROM api_admin_log WHERE action = 'kyc_decide' AND detail = ?";
  assert.equal(await world.sql.fetch_value(logged, [him.username]), 1);
});
