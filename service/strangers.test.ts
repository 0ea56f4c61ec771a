// Walks the tables of endpoints and actions, so it covers whatever is added to them.
import assert from 'node:assert/strict';
import test from 'node:test';
import { partner_api } from '../test/partner.ts';
import type { ReadyAccount } from '../test/template.ts';
import { start_world } from '../test/world.ts';
import { admin_actions } from './admin-actions.ts';
import { modules } from './endpoints.ts';
import { deployment } from './frame/config.ts';
import type { Endpoint } from './frame/endpoint.ts';
import { stored_session } from './frame/passwords.ts';
import { request } from './frame/request.ts';
import { STAFF_ACTIONS, STAFF_PERMS } from './frame/staff-rights.ts';
import { ACTIONS as PARTNERS_ACTIONS } from './partners/endpoint.ts';

/**
 * One world serves all the tests below, which run in order. Limits, tokens and rights changed by
 * one are still there for the next, so each test resets what it depends on.
 */
const world = await start_world();
const { retailer, distributor, mainadmin, staff, wluser } = world.accounts;
const { execute, fetch_value } = world.sql;
const { api, order } = partner_api(world);

/** What may be asked without a session. */
const PUBLIC: Record<string, string> = {
  addmoney: 'rzp_cb rzp_page',
  auth: `activation_status activation_verify forgot_request forgot_verify login pin_info register register_otp
    register_otp_check resend_otp verify_otp`,
  support: 'contact',
  user: 'public_info states',
};

/** The modules without a table of actions, and what is asked of each. All but `offers` are for those without a session. */
const WITHOUT_TABLE: Record<string, string[]> = {
  callback: [''],
  cron: [''],
  hooks: [''],
  hubble_hook: [''],
  inspay: [''],
  offers: ['planapi'],
  partner: [''],
  pay_return: [''],
  razorpay_hook: [''],
  s: [''],
  shop_hook: [''],
  tezhook: [''],
};

/**
 * Must be built before the loop further down replaces the handlers, because the replacements carry
 * no `actions`. A module with neither a table nor an entry in `WITHOUT_TABLE` stops the file here,
 * before any test runs. An empty action is trimmed from the name, so `cron` is reported without a
 * trailing space.
 */
const CALLS = Object.entries(modules).flatMap(([module, handler]) => {
  const actions = (handler as Partial<Endpoint>).actions ?? WITHOUT_TABLE[module];
  assert.ok(actions, `The actions of ${module} are not known.`);
  return actions.map((action) => ({ module, action, name: `${module} ${action}`.trim() }));
});

/** A page and an answer alike. */
async function ask(module: string, fields: Record<string, unknown>, who?: ReadyAccount, from = '') {
  // Redirects are not followed, so a 302 is seen as the answer itself and no call wanders off to
  // another site. Without `who` the spread adds nothing, and no authorization header is sent.
  const answer = await fetch(`${world.url}/portal_api/${module}.php`, {
    method: 'POST',
    redirect: 'manual',
    headers: {
      'content-type': 'application/json',
      'x-forwarded-for': from,
      ...(who && { authorization: `Bearer ${who.app_token}` }),
    },
    body: JSON.stringify(fields),
  });
  return { http: answer.status, text: await answer.text() };
}

/** Every call meets the same member and no limit, whatever the call before did to him. */
async function afresh(who: ReadyAccount) {
  // A call may have signed the member out, blocked him or used up a limit. The next one would then
  // be refused early and prove nothing about its own action.
  await execute('DELETE FROM api_throttle');
  await execute("UPDATE loginusers SET app_token = ?, status = 'approved' WHERE id = ?", [
    stored_session(who.app_token),
    who.id,
  ]);
}

// An action counts as open when its answer lacks the code AUTH, even if it then complains of a
// missing field: it got past the session check. Comparing whole lists catches both an action that
// lost its check and a public one that gained it.
test('without a session only the public actions answer', async () => {
  const open: string[] = [];
  for (const { module, action, name } of CALLS.filter(({ action }) => action)) {
    // A refusal for too many calls would not say AUTH, and so would list a closed action as open.
    await execute('DELETE FROM api_throttle');
    if (!(await ask(module, { action })).text.includes('"code":"AUTH"')) open.push(name);
  }
  const listed = Object.entries(PUBLIC).flatMap(([module, actions]) =>
    actions.split(/\s+/).map((action) => `${module} ${action}`),
  );
  assert.deepEqual(open.sort(), listed.sort());
});

test('without a key no action of the partners answers', async () => {
  for (const action of Object.keys(PARTNERS_ACTIONS)) {
    await execute('DELETE FROM api_throttle');
    assert.equal((await api(action, order(action), { key: '' })).code, 'INVALID_KEY', action);
  }
});

test('who cannot sign writes a few rows into the log of calls, and no more from all addresses of his line', async () => {
  // The calls come from this machine, so it has to count as a front server for the
  // `x-forwarded-for` address to be believed. The entries stay for the tests that follow.
  deployment().front_servers.push('127.0.0.1', '::1');
  const kept = (hook: string) => fetch_value('SELECT COUNT(*) FROM api_hook_log WHERE hook = ?', [hook]);
  for (const hook of ['hubble', 'razorpay']) {
    await execute('DELETE FROM api_throttle');
    const before = Number(await kept(hook));
    const answers: number[] = [];
    // 25 calls, each from another address of one IPv6 network: the first is refused for its
    // signature, the last for the limit. Only 20 rows are added, so five calls leave no trace. The
    // difference is taken because the log may already hold rows.
    for (let call = 0; call < 25; call++)
      answers.push((await ask(`${hook}_hook`, { id: 'a' }, undefined, `2001:db8::${call}`)).http);
    assert.deepEqual([answers[0], answers.at(-1)], [401, 429]);
    assert.equal(Number(await kept(hook)) - before, 20);
  }
});

test('the console refuses members, and staff who have every right but those that open an action', async () => {
  // The white-label owner is let in at his own site only.
  const members = Object.values(world.accounts).filter((who) => ![mainadmin, staff, wluser].includes(who));
  // Members take turns, one per action, instead of each trying everything: with five of them, the
  // action at index 7 gets the member at index 2.
  for (const [index, action] of Object.keys(admin_actions).entries()) {
    const member = members[index % members.length]!;
    // An action missing from `STAFF_ACTIONS` takes nothing away here, so staff then hold every
    // right and must still be refused.
    const others = Object.keys(STAFF_PERMS).filter(
      (right) => !STAFF_ACTIONS.get(action)?.some((its) => its === right),
    );
    await execute('UPDATE staff_perms SET perms = ? WHERE user_id = ?', [JSON.stringify(others), staff.id]);
    for (const who of action === 'staff_me' ? [member] : [member, staff]) {
      const { code } = await world.call('admin', action, {}, who);
      assert.equal(code, 'FORBIDDEN', `${action} for ${who.usertype}`);
    }
  }
});

// The test above walks `admin_actions` and would not notice a right that points to a name no
// longer there.
test('every action that staff can be given exists', () => {
  assert.deepEqual(
    [...STAFF_ACTIONS.keys()].filter((action) => !(action in admin_actions)),
    [],
  );
});

/**
 * Each value breaks a different assumption. The map's `toString` is not a function, so turning it
 * into text throws; the long text has 5 × 14,000 = 70,000 characters; the day has the right form
 * but is not in the calendar.
 */
const WRONG: Record<string, unknown> = {
  'a list': [[1], 'a'],
  'a map that is no text': { toString: 1, valueOf: 1 },
  'a very long text': 'long '.repeat(14_000),
  'a huge number': '99999999999999999999999',
  'a negative number': -5,
  'a NUL': 'a\0b',
  'a day that never was': '2026-02-31',
};

/** No body could hold the long text under every name, so a request makes up each field when it is asked for it. */
let wrong: unknown;
// The wrapper replaces the entry in the table itself and keeps the old handler. While `wrong` is
// undefined it changes nothing, so the tests above see the ordinary endpoints.
for (const [module, handler] of Object.entries(modules))
  modules[module] = () => {
    const here = request();
    // Fields really sent, such as the action and the PIN, keep their values; a name that was not
    // sent yields the wrong value, except `pay_token`. `wrong` is read at the moment of asking, so
    // it must stay set until the answer is back.
    if (wrong !== undefined)
      here.fields = new Proxy(here.fields, {
        get: (sent, name) => (name in sent || name === 'pay_token' ? Reflect.get(sent, name) : wrong),
      });
    return handler();
  };

test('a wrong shape in every field breaks no action of a partner who is let in', async () => {
  const broken: string[] = [];
  for (const [shape, value] of Object.entries(WRONG)) {
    wrong = value;
    // Each action is tried twice: with nothing, then with the id of a real order, which lets it go
    // on past the lookup. Here any status but 200 is a failure, not only 500.
    for (const action of Object.keys(PARTNERS_ACTIONS))
      for (const found of [{}, { orderid: order(action).orderid }]) {
        await execute('DELETE FROM api_throttle');
        // Who is stopped at the door gets another HTTP status too.
        const { http, message } = await api(action, found);
        if (http !== 200) broken.push(`${shape}, ${action}: ${message}`);
      }
    // This one is opened as a link, not called through `api`, so it is fetched by hand and judged
    // by its text.
    const link = await fetch(`${world.url}/portal_api/partner.php?action=nsdl_go`, {
      headers: { 'x-forwarded-proto': 'https' },
    });
    if (!(await link.text()).includes('Invalid link.')) broken.push(`${shape}, nsdl_go`);
  }
  // Reset before the assertion: a failed one throws, and the wrong value would then leak into the
  // tests that follow.
  wrong = undefined;
  assert.deepEqual(broken, []);
});

// The console comes last: it switches services off, which would then refuse before they read anything.
for (const in_console of [false, true])
  for (const [shape, value] of Object.entries(WRONG))
    test(`${shape} in every field breaks no action ${in_console ? 'of' : 'outside'} the console`, async () => {
      const broken: string[] = [];
      wrong = value;
      for (const { module, action, name } of CALLS.filter(
        ({ module }) => (module === 'admin') === in_console,
      )) {
        // The `team` actions begin with `need_team`, so they are asked by a member who leads
        // others.
        const who = in_console ? mainadmin : module === 'team' ? distributor : retailer;
        // Most actions stop at an id that finds nothing, so the second call names things that exist.
        for (const found of [{}, { id: 1, user_id: retailer.id, username: retailer.username }]) {
          await afresh(who);
          // `action` and the right PIN are always sent, so neither is replaced by the wrong value
          // and the call gets beyond the PIN check.
          const { http, text } = await ask(module, { ...found, action, t_pin: who.t_pin }, who);
          // A refusal is a good answer to nonsense; only a 500 means that the action broke.
          if (http === 500) broken.push(`${name}: ${text.slice(0, 120)}`);
        }
      }
      wrong = undefined;
      assert.deepEqual(broken, []);
    });

/** What moves money or lets somebody in. */
const CONFIRMED = `bank_agent_resolve bank_keys_set bank_rate_set bank_resolve bank_settings_set charges_save
  coupon_resolve cron_info gift_force gift_settings_save hubble_save mk_setup mk_test mkb_comm_import
  mkb_import_apply mkb_list_import mkb_settings_save notif_send paam_doc_put paam_form_save paam_key_set
  paam_pan_ready paam_process paam_resolve paam_settings_set partner_keys payout_decide promo_delete promo_extend
  promo_save psa_reset push_send recharge_force recharge_resend secret_set service_refund settings_save shop_bulk
  shop_campaign_set shop_save_key shop_save_vckey shop_settings_save shop_txn_set sms_chain_save staff_create
  staff_reset staff_update svc_force upiatm_outlet_set upiatm_settings_set user_move user_reset uti_wallet_refund
  wallet_adjust wallet_settle wl_create wl_delete`;

/** Without these fields they are harmless, or refused before that. */
const WHEN: Record<string, Record<string, string>> = {
  gift_force: { to: 'success', reason: 'Confirmed by mail' },
  gift_settings_save: { hook_secret: 'secret' },
  mk_test: { kind: 'pay' },
  mkb_comm_import: { write: '1' },
};

// No PIN is sent, so whatever asks for one answers BAD_PIN. The comparison works both ways: a new
// action that asks must be added to `CONFIRMED`, and one that stops asking fails here.
test('what moves money or lets somebody in asks the administrator for his PIN', async () => {
  const asked: string[] = [];
  for (const action of Object.keys(admin_actions)) {
    await afresh(mainadmin);
    const { code } = await world.call('admin', action, WHEN[action], mainadmin);
    if (code === 'BAD_PIN') asked.push(action);
  }
  // Only `asked` is sorted, so the names in `CONFIRMED` must themselves stand in sorted order.
  assert.deepEqual(asked.sort(), CONFIRMED.split(/\s+/));
});
