/*
 * Starts one portal with several site addresses and checks that a member belongs to his own site,
 * whatever address a call arrives at. Most calls go through `there`, which uses the address of the
 * site that `wluser` owns, and their effects are read back at the main address or in the database.
 * World and accounts are shared by the tests, which run one after the other, so a test that
 * rejects the owner or switches his site off has to undo that before it ends.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { newcomer } from '../../test/newcomer.ts';
import { office_helpers } from '../../test/office.ts';
import { new_member } from '../../test/team.ts';
import { start_world } from '../../test/world.ts';
import { as_request } from '../frame/request.ts';
import { bring_shops_home } from './home-site.ts';

const world = await start_world();
const { distributor, retailer, second_retailer, wluser } = world.accounts;
const { execute, fetch_value } = world.sql;
const { admin, on_site, sign_in } = office_helpers(world);

const OTHER = 'shop.localhost';
/**
 * Spread into a newcomer's row, so that neither an open approval nor an open KYC stands in the way
 * of what is tested.
 */
const ACTIVE = { status: 'approved', kyc_status: 'Completed' };
type Caller = { app_token: string; t_pin?: string };
/**
 * Sends the caller's own token and PIN to the other address. `fields` come last, so a test can
 * replace either of them.
 */
const there = ({ app_token, t_pin }: Caller, module: string, action: string, fields = {}) =>
  on_site(OTHER, module, action, { app_token, t_pin, ...fields });
/**
 * Sorted, because the tests ask who is in a list and not in which order.
 */
const names = ({ results }: { results: Array<{ username: string }> }) =>
  results.map(({ username }) => username).sort();
/**
 * Reads the stored column: an answer of the portal could hide that a row was written with the
 * wrong site.
 */
const home = (username: string) =>
  fetch_value<string>('SELECT web_url FROM loginusers WHERE username = ?', [username]);

// The distributor is at home at `localhost`. What he opens while he works at `shop.localhost` must
// get his site and not the address of the call, or the owner there would gain a shop.
test('a distributor at another site’s address has his whole team there, and its owner gets nobody of it', async () => {
  const { results: opened } = await there(distributor, 'team', 'create', new_member());
  assert.equal(await home(opened.username), 'localhost');
  // Two shops of the world and the one just opened: these are the 3 that `downline_summary` counts
  // below.
  const team = [retailer.username, second_retailer.username, opened.username].sort();
  for (const list of [
    await there(distributor, 'team', 'list'),
    await world.call('team', 'list', {}, distributor),
  ])
    assert.deepEqual(names(list), team);
  assert.equal((await there(distributor, 'reports', 'downline_summary')).results.users, 3);

  await execute(
    "UPDATE loginusers SET psanew_vle_id = 'PSA77', psanew_vle_id_status = 'success' WHERE username = ?",
    [opened.username],
  );
  // Bought at the other address and read back at the main one: the purchase must be found by the
  // distributor, wherever he made it.
  const bought = await there(distributor, 'tokens', 'purchase', { psanew_vle_id: 'PSA77', qty: 2 });
  assert.equal(bought.status, true, bought.message);
  const { results: tokens } = await world.call('tokens', 'history', {}, distributor);
  assert.deepEqual(
    tokens.map(({ vle_id }: { vle_id: string }) => vle_id),
    ['PSA77'],
  );
});

/**
 * A set, so that several bank accounts in one name count once, and only who gets the money is
 * compared.
 */
const payees = ({ results }: { results: { app: { accounts: Array<{ ac_name: string }> } } }) =>
  new Set(results.app.accounts.map(({ ac_name }) => ac_name));
const KAVRO = new Set(['KAVRO SERVICES PRIVATE LIMITED']);

test('nobody is told to pay a site’s owner whom the office has shut out', async () => {
  // This shop was created by the owner and lives on his site, so it is shown his bank accounts for
  // as long as he is approved.
  const shop = await newcomer({ ...ACTIVE, createby: wluser.username, web_url: OTHER });
  const paid_to = async () => payees(await world.call('user', 'dashboard', {}, shop.app_token));
  assert.deepEqual(await paid_to(), new Set(['GAON SEVA']));
  const owner = (status: string) =>
    execute('UPDATE loginusers SET status = ? WHERE id = ?', [status, wluser.id]);
  await owner('Rejected');
  assert.deepEqual(await paid_to(), KAVRO);
  // Later tests need him approved again: they sign in as him and use his site.
  await owner('approved');
});

test('at another site’s address a member still pays his own site’s owner', async () => {
  assert.deepEqual(payees(await there(retailer, 'user', 'dashboard')), KAVRO);

  // Switched off first, so that the activation below has something to do.
  await execute("UPDATE loginusers SET nsdl_active = 'NO' WHERE id = ?", [retailer.id]);
  const earned = () =>
    fetch_value("SELECT COUNT(*) FROM paymentreq WHERE user = ? AND reference LIKE 'NSDL%'", [
      wluser.username,
    ]);
  // The owner's count is compared with itself and not with zero, so entries from before do no
  // harm. If it grew, he would have earned from a shop that is not his.
  const before = await earned();
  assert.equal((await there(retailer, 'pan', 'nsdl_activate')).status, true);
  assert.equal(await earned(), before);
});

const switch_site = async (status: 'active' | 'inactive') => {
  const sites: Array<{ site_id: number; weburl: string }> = (await admin('wl_list')).results;
  // The id is looked up by the address. If no such site exists, the destructuring throws at once,
  // and no other site gets switched.
  const { site_id } = sites.find(({ weburl }) => weburl === OTHER)!;
  assert.equal((await admin('wl_save', { site_id, values: { status } })).status, true);
};

// The leader and his shop live on the owner's site. While it is inactive, a new shop must still be
// stored there: if it fell back to `localhost`, the team would be split over two sites.
test('a site that is switched off keeps the teams of its leaders, who go on recruiting for it', async () => {
  await switch_site('inactive');
  const leader = await newcomer({
    ...ACTIVE,
    usertype: 'distributor',
    plan_name: 'Distributor',
    web_url: OTHER,
  });
  const shop = await newcomer({ createby: leader.username, web_url: OTHER });
  const { results: opened } = await there(leader, 'team', 'create', new_member());
  assert.equal(await home(opened.username), OTHER);
  assert.deepEqual(names(await there(leader, 'team', 'list')), [shop.username, opened.username].sort());
  await switch_site('active');
});

test('shops that an older portal left on another site go home with their teams, and stay closed to its owner', async () => {
  const top = await newcomer({ ...ACTIVE, usertype: 'supdistributor' });
  const middle = await newcomer({ createby: top.username, usertype: 'distributor', web_url: OTHER });
  const shop = await newcomer({ createby: middle.username, web_url: 'third.localhost' });
  const own = await newcomer({ createby: wluser.username, web_url: OTHER });
  const spelled = await newcomer({ createby: top.username, web_url: 'www.localhost' });
  // A list that is given carries no code, so `undefined` means that the owner may read these
  // orders.
  const orders_of = async ({ username }: { username: string }) =>
    (await there(wluser, 'recharge', 'history', { member: username })).code;
  // Shows that the move is what closes them: until then the owner can read the orders of `middle`.
  assert.equal(await orders_of(middle), undefined);
  await as_request(bring_shops_home);
  assert.deepEqual(await Promise.all([middle, shop, own, spelled].map(({ username }) => home(username))), [
    'localhost',
    'localhost',
    OTHER,
    'www.localhost',
  ]);
  assert.equal(await orders_of(middle), 'FORBIDDEN');
});

test('an owner with the right password learns where he signs in, and nobody else does', async () => {
  const { username, password, mobile_no } = wluser;
  const here = (typed: string) => world.call('auth', 'login', { username, password: typed });
  // More often than a wrong one may be tried.
  for (let tries = 0; tries < 13; tries++) {
    // The code is the same as for a wrong password. Only the words and `results.site` tell the
    // owner where to go.
    const { code, message, results } = await here(password);
    assert.equal(code, 'BAD_LOGIN');
    assert.match(message, /password is right.* shop\.localhost/);
    assert.equal(new URL(results.site).hostname, OTHER);
  }
  // Works after thirteen refusals, so right passwords at the wrong address have not locked him
  // out.
  const at_home = await sign_in(wluser, mobile_no, OTHER);
  assert.equal(at_home.status, true);
  // There he reads that somebody knows his password.
  const noted = (await there({ app_token: at_home.app_token }, 'auth', 'login_history')).results;
  assert.ok(noted.some(({ note }: { note: string }) => note === 'at another site'));
  // His papers name his own company, and he asks ours for help.
  const company = async (fields = {}) =>
    (await there({ app_token: at_home.app_token }, 'support', 'contact', fields)).results.name;
  assert.deepEqual([await company(), await company({ for_me: '1' })], ['Gaon Seva', 'Kavro']);
  await switch_site('inactive');
  const off = await here(password);
  assert.match(off.message, /shop\.localhost\S* is switched off. Please ask Kavro: 9820010001/);
  // No address is given while the site is off, since signing in there would not help him; the
  // words name whom to ask.
  assert.equal(off.results.site, '');
  await switch_site('active');
  // With a wrong password both addresses give the same words and no `results`, so a guess does not
  // reveal that the account has a site elsewhere.
  const wrong = { username, password: 'guessed' };
  for (const host of ['localhost', OTHER])
    assert.partialDeepStrictEqual(await on_site(host, 'auth', 'login', wrong), {
      message: 'Invalid Username OR Password',
      results: null,
    });
});
