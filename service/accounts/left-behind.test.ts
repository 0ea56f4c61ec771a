/*
 * Gives a shop all the things that `what_is_left` looks for, takes one step, and compares what is
 * still there with a table. `set_up_by_leader` makes the things, `what_is_left` turns their state
 * into a line of names, and `STEPS` holds the line expected after each step. Where the owner is
 * due to be asked, the question must name the same things. Two further tests look at that question
 * alone: what it leaves out, and when it is written again. The tests share one world, so a step
 * that changes the site puts its domain and status back.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Query } from '../../contract/messages.ts';
import { paise } from '../../contract/money.ts';
import type { Payout } from '../../contract/wallet-desk.ts';
import { newcomer } from '../../test/newcomer.ts';
import { office_helpers } from '../../test/office.ts';
import { at_sign_in } from '../../test/sign-in.ts';
import { with_holder } from '../../test/team.ts';
import { start_world, until } from '../../test/world.ts';
import { account_by_id } from '../frame/account.ts';
import { admin_log } from '../frame/admin-log.ts';
import { as_request } from '../frame/request.ts';
import { notify_user } from '../messaging/inbox.ts';
import { wallet_move } from '../money/ledger.ts';
import { open_payout } from '../wallet/payouts/request.ts';
import { issue_otp, who_waits_for } from './sign-in/account-codes.ts';
import { keep_device, list_devices } from './sign-in/trusted-devices.ts';
import { ask_about_rest } from './what-stays.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one, fetch_value } = world.sql;
const { admin, sure } = office_helpers(world);
const { auth, choose_pin } = at_sign_in(world);
/**
 * The shop is put on this site, and `set_site` finds the row in `settings` by the same value, so
 * the two must agree.
 */
const SITE = 'shop.localhost';

/** A shop, its leader, and all that the leader has left in it on the day on which he set it up. */
async function set_up_by_leader() {
  const leader = await newcomer({ status: 'approved', kyc_status: 'Completed', usertype: 'distributor' });
  const shop = await newcomer({
    ...{ status: 'approved', kyc_status: 'Submitted', pan_no: 'ABCPD1234E' },
    ...{ createby: leader.username, web_url: SITE },
  });
  const { id, mobile_no, username } = shop;
  // The address is copied from `email_id`, so it counts as proved without a code. The digits 3333
  // come back in the question to the owner as “ending 3333”.
  await execute(
    `UPDATE loginusers SET proved_email = email_id, delete_requested = 'YES', bank_details = '{"account_no":"3333"}'
     WHERE id = ?`,
    [id],
  );
  await execute("INSERT INTO api_ip (user_id, ip) VALUES (?, '198.51.100.7')", [id]);
  // Only the existence of this row is looked at later, so the id will do as a hash, and it differs
  // from shop to shop.
  await execute(
    "INSERT INTO api_pay_tokens (user_id, token_hash, made_with, created_at) VALUES (?, ?, '', NOW())",
    [id, String(id)],
  );
  await execute("INSERT INTO kyc_users (user_id, kyc_response, said_before) VALUES (?, 'Submitted', ?)", [
    id,
    '{"pan_no":"SRXPR1234F"}',
  ]);
  const wish = { complaint_type: 'Account', complaint_msg: 'Please take out my bank account' };
  await world.call('support', 'raise', wish, shop.app_token);
  // Read after the updates above, so that the calls below work on the account as it stands now.
  const account = (await account_by_id(id))!;
  const { otp_token } = await as_request(async () => {
    // This entry makes the number doubtful: its author is a distributor and not the office, so
    // 9811100077 counts as the number before, and the present one as written by the leader.
    await admin_log(leader, 'team_contact', username, {
      from: { mobile: '9811100077' },
      to: { mobile: mobile_no },
    });
    // The credit comes before the payout, which asks for the same 1000 with a fee of 0. The id in
    // the reference keeps it different for each shop.
    await wallet_move(account, {
      type: 'credit',
      amount: paise(1000),
      mode: 'ONLINE',
      reference: `A${id}`,
      remark: '',
    });
    await open_payout(account, { transfer: paise(1000), fee: paise(0), bank: { account_no: '3333' } });
    await keep_device(account, true);
    // The token goes back to the test, because `what_is_left` has to ask later whether anybody
    // still waits for this code.
    return issue_otp(account, 'login');
  });
  return { leader, shop, otp_token };
}

type Shop = Awaited<ReturnType<typeof set_up_by_leader>>;

/**
 * A payout and a query count as left unless the office reads a warning beside them. That the number is new stands at each
 * payout.
 */
async function what_is_left({ shop, otp_token }: Shop): Promise<string> {
  const { id, app_token } = shop;
  // Read anew on each call: a step may have changed the password, and trusted phones are judged by
  // the account as it is now.
  const account = (await account_by_id(id))!;
  // The order of these keys is the order of the names in the expected lines. The values may be
  // booleans, 0 or 1 from SQL, or whoever waits for the code; only whether they are truthy counts.
  // A number that was taken out gives 0, since `<=>` compares NULL as well.
  const left = {
    session: (await auth('session', {}, app_token)).status,
    code: await as_request(() => who_waits_for(otp_token)),
    phone: (await as_request(() => list_devices(account))).length > 0,
    ...(await fetch_one(
      `SELECT proved_email <> '' AS mailbox,
         EXISTS(SELECT 1 FROM api_pay_tokens WHERE user_id = u.id) AS fingerprint,
         EXISTS(SELECT 1 FROM api_ip WHERE user_id = u.id) AS server,
         delete_requested = 'YES' AS deletion, bank_details IS NOT NULL AS bank, mobile_no <=> ? AS number,
         kyc_status = 'Submitted' AS papers
       FROM loginusers u WHERE id = ?`,
      [shop.mobile_no, id],
    )),
    payout: (await admin('payout_list')).results.some(
      ({ user, doubt }: Payout) => user === shop.username && doubt.startsWith('Its mobile number'),
    ),
    query: (await admin('complaints')).results.some(
      ({ username, doubt }: Query) => username === shop.username && doubt === '',
    ),
  };
  // An empty array vanishes in `flatMap`, so { session: true, phone: false, mailbox: 1 } becomes
  // “session mailbox”.
  const names = Object.entries(left).flatMap(([name, is_left]) => (is_left ? name : []));
  return names.join(' ');
}

/**
 * Compared as one string, so it must keep the order of the keys in `what_is_left`.
 */
const ALL = 'session code phone mailbox fingerprint server deletion bank number papers payout query';
/**
 * What the step `doubt` leaves: it ends sessions, phones, fingerprints, codes and the proved
 * mailbox, but touches neither servers nor bank account. Payout and query are missing because the
 * office now reads a warning beside them. Where the account is given back, server, deletion and
 * papers go too, which leaves “bank number”.
 */
const NO_WAY_IN = 'server deletion bank number papers';

/**
 * The fields are fixed in the table, but the shop exists only once its test runs, so this returns
 * a function that waits for it.
 */
const office = (action: string, fields: object) => (of: Shop) => sure(action, { id: of.shop.id, ...fields });
const set_leader = (status: string) => (of: Shop) => sure('user_status', { id: of.leader.id, status });
/**
 * Goes through the call that leaders use, with the main admin as caller. With `team` set to '1'
 * the leader counts as a deceiver, and then the number goes as well.
 */
const block_leader = (fields: object) => (of: Shop) => {
  const { id: user_id, usertype } = of.leader;
  return world.call(
    'team',
    'set_status',
    { user_id, usertype, status: 'blocked', ...fields },
    world.accounts.mainadmin,
  );
};
const move_leader = (fields: object) => async (of: Shop) => {
  // The office itself has set up nobody.
  await execute("UPDATE loginusers SET createby = 'WL1000001' WHERE id = ?", [of.leader.id]);
  // A new address of the site is a reason of its own to end the ways in, so both are put on one
  // site before the parent changes.
  await execute("UPDATE loginusers SET web_url = 'localhost' WHERE id IN (?, ?)", [of.leader.id, of.shop.id]);
  return sure('user_move', { id: of.leader.id, parent: 'SD1000001', ...fields });
};
const set_site = (values: object) => async () => {
  // The id is read before saving, because `wl_save` may give the row another domain, under which
  // `SITE` would no longer find it.
  const site_id = await fetch_value('SELECT id FROM settings WHERE weburl = ?', [SITE]);
  const answer = await sure('wl_save', { site_id, values });
  // Put back before anything is measured, so the result shows what the step did to the account and
  // not that its site is off or elsewhere. Later tests find the site again too.
  await execute("UPDATE settings SET weburl = ?, status = 'active' WHERE id = ?", [SITE, site_id!]);
  return answer;
};

/**
 * Each row gives the name of a step, what must be left after it, in the order of `ALL`, and the
 * step itself, whose answer must have a true status.
 */
const STEPS: Array<[step: string, left: string, take: (of: Shop) => Promise<{ status: unknown }>]> = [
  [
    'the owner chooses a password',
    'mailbox fingerprint server deletion bank number papers',
    ({ shop: { password, app_token } }) => {
      // For a new password the table in `left-behind.ts` only asks about the rest. Session, code
      // and phone go all the same, because they carry the mark of the old password.
      const chosen = { old_password: password, new_password: 'Lotus-pond-31' };
      return world.call('user', 'change_password', chosen, app_token);
    },
  ],
  [
    'the owner chooses a PIN',
    'session code phone mailbox server deletion bank number papers',
    ({ shop }) => choose_pin('7391', shop, shop.app_token),
  ],
  [
    'the owner writes a new number in',
    'session mailbox fingerprint server deletion bank',
    async ({ shop: { id, password, pin, app_token } }) => {
      // This line alone takes “papers” out of what is left, as that name stands for `kyc_status`
      // 'Submitted'. The step itself does not end them.
      await execute("UPDATE loginusers SET kyc_status = 'Completed' WHERE id = ?", [id]);
      return with_holder(world, { mobile_no: '9811100099', password, t_pin: pin }, (form) =>
        world.call('user', 'update_profile', form, app_token),
      );
    },
  ],
  ['the owner signs out everywhere', NO_WAY_IN, ({ shop }) => auth('device_revoke_all', {}, shop.app_token)],
  ['the office gives a password', 'bank number', office('user_reset', { what: 'password' })],
  [
    'the office gives a PIN',
    'session code phone mailbox deletion bank number papers',
    office('user_reset', { what: 'pin' }),
  ],
  ['the office writes a number', 'bank', office('user_update', { mobile_no: '9811100088' })],
  ['the office writes a mail address', NO_WAY_IN, office('user_update', { email_id: 'new@example.in' })],
  ['the office asks him something', NO_WAY_IN, office('user_status', { status: 'pending' })],
  [
    'the office asks for new papers',
    'bank number',
    async (of) => {
      // From here on “papers” is no longer counted, whatever the renewal does to them.
      await execute("UPDATE loginusers SET kyc_status = 'Completed' WHERE id = ?", [of.shop.id]);
      return office('kyc_renew', { owner_name: 'Meena Rao' })(of);
    },
  ],
  ['the office moves him', 'bank number', office('user_move', { parent: 'SD1000001' })],
  [
    'the office promotes him above his leader',
    'bank number',
    office('user_update', { usertype: 'supdistributor' }),
  ],
  [
    'his leader sends a password',
    'bank number',
    ({ shop, leader }) =>
      world.call('team', 'reset_password', { user_id: shop.id, t_pin: leader.pin }, leader.app_token),
  ],
  ['the office asks his leader something', ALL, set_leader('pending')],
  [
    'the office takes him from a site where it has opened him',
    NO_WAY_IN,
    async (of) => {
      // With no leader above him there is nobody who had his account before, so less ends than in
      // “the office moves him”: server, deletion and papers stay.
      await execute("UPDATE loginusers SET createby = 'ADMIN' WHERE id = ?", [of.shop.id]);
      return sure('user_move', { id: of.shop.id, parent: 'SD1000001' });
    },
  ],
  ['the office moves his leader', ALL, move_leader({})],
  [
    'the office moves his leader, and does not trust the one above',
    'bank number',
    move_leader({ team: '1' }),
  ],
  ['his leader is blocked', ALL, block_leader({})],
  ['his leader is blocked as a deceiver', 'bank', block_leader({ team: '1' })],
  ['the office rejects his leader', 'bank', set_leader('Rejected')],
  [
    'the office rejects once more whom it had shut out',
    'bank',
    async (of) => {
      // Written straight into the table, so the leader is already shut out when the office rejects
      // him. The second time must clear his shops as the first does.
      await execute("UPDATE loginusers SET status = 'Rejected' WHERE id = ?", [of.leader.id]);
      return set_leader('Rejected')(of);
    },
  ],
  ['his site is switched off', NO_WAY_IN, set_site({ status: 'inactive' })],
  ['his site gets another domain', NO_WAY_IN, set_site({ weburl: 'pay.localhost' })],
  ['his site gets another name', ALL, set_site({ webname: 'Sen Pay' })],
  ['he stays after all', ALL.replace(' deletion', ''), office('user_forget', { what: 'deletion' })],
  [
    'the bank account is not his',
    ALL.replace(' bank', '').replace(' payout', ''),
    office('user_forget', { what: 'bank' }),
  ],
];

/**
 * The words by which the question names each thing. The keys follow the order of `ALL`, because
 * the lists are compared in order. Session, code, fingerprint, payout and query have no words here
 * and are not expected in it.
 */
const REST = {
  phone: 'sign in without a code',
  mailbox: 'Codes also go to',
  server: '198.51.100.7',
  deletion: 'will be deleted',
  bank: 'ending 3333',
  number: 'before it was 9811100077',
  papers: 'Papers',
};

for (const [step, left, take] of STEPS)
  test(`after “${step}” there is left: ${left}`, async () => {
    const shop = await set_up_by_leader();
    // Without this check a thing that was never set up would pass as one that the step has ended.
    assert.equal(await what_is_left(shop), ALL);
    const answer = await take(shop);
    assert.equal(answer.status, true, JSON.stringify(answer));
    // At once: a leader's program would look which of his shops are still open to him.
    assert.equal(await what_is_left(shop), left);
    // Where the session goes on, no question is due, except after a new PIN, whose steps include
    // `rest` although they sign nobody out.
    if (left.includes('session') && !step.includes('PIN')) return;
    // Of whatever else may be somebody else's he reads.
    const asked = "SELECT body FROM app_notif WHERE user_id = ? AND title = 'Is all of this yours?'";
    // The question may be written only after the answer has gone out, so the test waits for it.
    const body = await until(() => fetch_value<string>(asked, [shop.shop.id]));
    // After “the office moves him” the line “bank number” must give exactly these two; a further
    // thing named in the text fails as much as a missing one.
    const named = Object.entries(REST).filter(([, words]) => body.includes(words));
    assert.deepEqual(
      named.map(([thing]) => thing),
      left.split(' ').filter((thing) => thing in REST),
    );
  });

test('after a step of his own its owner is not asked about the device in his hand', async () => {
  const shop = await newcomer({ status: 'approved' });
  const account = (await account_by_id(shop.id))!;
  const device = (agent: string) =>
    as_request(() => keep_device(account, true), { headers: { 'user-agent': agent } });
  // Its token is sent along with the call below and tells which phone is in the owner's hand.
  const device_token = await device('Mozilla/5.0 (Linux; Android 14) Chrome/130.0');
  await device('Mozilla/5.0 (Windows NT 10.0) Chrome/130.0');
  await device('Mozilla/5.0 (iPhone) Safari/605');
  // The first in the list has to be the iPhone, which was kept last. Were it the Windows device,
  // the text could not name that one afterwards.
  const [lost] = await as_request(() => list_devices(account));
  await world.call('auth', 'device_revoke', { id: lost!.id, device_token }, shop.app_token);
  const asked = "SELECT body FROM app_notif WHERE user_id = ? AND title = 'Is all of this yours?'";
  const body = await until(() => fetch_value<string>(asked, [shop.id]));
  assert.match(body, /Windows/);
  assert.doesNotMatch(body, /Android|iPhone/);
});

test('who takes one step after the other reads the same once, on top, and whatever differs', async () => {
  const { id } = (await set_up_by_leader()).shop;
  const notices = () =>
    fetch_all<{ title: string }>(
      'SELECT title FROM app_notif WHERE user_id = ? AND deleted_at IS NULL ORDER BY id DESC',
      [id],
    );
  // Returns how many such questions stand undeleted, after making sure that the newest notice is
  // one of them.
  const asked = async () => {
    await as_request(async () => ask_about_rest([id]));
    const titles = (await notices()).map(({ title }) => title);
    assert.equal(titles[0], 'Is all of this yours?');
    return titles.filter((title) => title === titles[0]).length;
  };
  // Whoever is in has it written, and buries it.
  assert.equal(await asked(), 1);
  await as_request(() => notify_user(id, 'money', 'Payment successful', 'One of many.'));
  // Still one, though another notice had come on top: the same unread question moves up and is not
  // doubled.
  assert.equal(await asked(), 1);
  // Without the server the text differs, so a second question is written beside the first.
  await execute('DELETE FROM api_ip WHERE user_id = ?', [id]);
  assert.equal(await asked(), 2);
  // He could also have read it.
  await execute('UPDATE app_notif SET read_at = NOW() WHERE user_id = ?', [id]);
  // The text is the same as before, but the earlier one has been read, so it is written again.
  assert.equal(await asked(), 3);
});
