/*
 * Plays the UPI ATM and the opening of bank accounts in a browser, against one started world whose
 * data outlasts the single test. A test opens a tab for an account, prepares it where needed, then
 * loads a page and goes by the headings and texts that appear. Meanwhile `world` steers the
 * simulated services, calls the app's own and looks into the database. The tests must run in their
 * order: the first counts on an empty table of withdrawals, the last on what the others left
 * behind.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { awayForTwoMinutes, fill, heading, reads, settled, tap, tapPin } from './hands.ts';
import { calls, shell } from './phone-shell.ts';

const world = await start_world({ devices: true });
const { retailer, second_retailer: shop, distributor, mainadmin } = world.accounts;
const browser = await openBrowser();

/**
 * Types the PIN of `shop`, whoever is signed in, so it fits no tab but one of that account.
 */
async function pay(page: Page, name: string) {
  await tap(page, name);
  await tapPin(page, shop.t_pin);
}

/** A tab whose device knows where it is. */
async function open(who: typeof shop, width = 360) {
  // Nothing is loaded yet when the tab is returned. Callers rely on that: init scripts, routes and
  // the clock have to be in place before their first `goto`.
  const tab = await openTab(browser, world.url, who.app_token, { width });
  await tab.context.grantPermissions(['geolocation']);
  await tab.context.setGeolocation({ latitude: 19.99, longitude: 73.78 });
  return tab;
}

async function showQr(page: Page, amount: string, mobile: string) {
  await tap(page, amount);
  await fill(page, { 'Customer mobile number': mobile });
  await tap(page, 'Create QR');
  await page.getByRole('img', { name: 'UPI QR code' }).waitFor();
}

/** Other demos on this computer have devices too, and on a busy one ours may miss the search's short patience. */
async function onlyOurDevice(page: Page) {
  // The init script runs before the page's own code, so the page's search meets this `fetch` and
  // not the browser's. Calls with a method other than RDSERVICE pass unchanged. One to our port
  // loses its abort signal and may take as long as it needs; one to another port fails at once, as
  // if nothing listened there.
  const { port } = await world.look('/fingerprint');
  await page.addInitScript((ours) => {
    const send = fetch;
    globalThis.fetch = (address, request) => {
      if (request?.method !== 'RDSERVICE') return send(address, request);
      return address === ours
        ? send(address, { ...request, signal: null })
        : Promise.reject(new Error('Nobody'));
    };
  }, `http://127.0.0.1:${port}/`);
}

test('a shop activates, scans a finger, is approved and pays out cash', async () => {
  const { page } = await open(shop);
  await onlyOurDevice(page);
  await page.goto('/#/user/upi-atm');
  await fill(page, { 'Your city / town': 'Nashik' });
  await pay(page, 'Activate UPI ATM');
  await heading(page, 'One-time fingerprint KYC');
  await reads(page, 'Simulated RD Service');

  await world.next('fingerprint', 'refused');
  await tap(page, 'Scan finger');
  await reads(page, 'Device not ready');
  await tap(page, 'Scan finger');
  await reads(page, 'Your fingerprint is sent and is being approved');
  await tap(page, 'Check again');

  await showQr(page, '₹2,000', '9876543299');
  // Needs no WHERE as long as this is the first withdrawal in the world. `/pay` then plays the
  // customer who pays the QR.
  const order = await world.sql.fetch_value('SELECT request_id FROM p2n_withdrawals');
  await world.control('/pay', { order });
  await heading(page, 'Paid');
  await reads(page, 'Customer paid ₹2,000.00. Hand over the cash. Your commission: ₹3.30.');
  await reads(page.getByRole('region', { name: 'My withdrawals' }), 'Success');
  await awayForTwoMinutes(page);
  await settled(page);
  await heading(page, 'Paid');
});

test('a QR is unconfirmed while no question gets through, and paid as soon as one does', async () => {
  const { page } = await open(retailer);
  await page.clock.install();
  // Cuts off just the question for the state of the QR. The history's own call still gets through,
  // which is why it can show Success while the heading says Not confirmed.
  await page.route('**/upiatm.php', (route) =>
    route.request().postDataJSON().action === 'qr_status' ? route.abort() : route.continue(),
  );
  await page.goto('/#/user/upi-atm');
  await showQr(page, '₹500', '9876543210');
  await settled(page);
  await page.clock.fastForward(132_000);
  await heading(page, 'Not confirmed');
  await reads(page, 'Do not give cash unless the history below shows Success.');
  await reads(page.getByRole('region', { name: 'My withdrawals' }), 'Success');
  await page.unroute('**/upiatm.php');
  await page.clock.fastForward(16_000);
  await heading(page, 'Paid');
});

test('in the phone app the finger is taken by the device’s own app', async () => {
  const link = { username: distributor.username, outlet_id: '777', t_pin: mainadmin.t_pin };
  await world.call('admin', 'upiatm_outlet_set', link, mainadmin);
  const { page } = await open(distributor);
  // `shell` has to have run first: the next script hangs its plugin on the `Capacitor` object and
  // counts in `shellCalls`.
  await page.addInitScript(shell);
  await page.addInitScript(() => {
    const pidData = '<Resp errCode="0"/><Skey ci="1">key</Skey><Hmac>mac</Hmac><Data>ridges</Data>';
    Object.assign(Reflect.get(globalThis, 'Capacitor').Plugins, {
      RdCapture: {
        listServices: async () => ({ services: [{ pkg: 'in.scanner', label: 'Scanner L1' }] }),
        async capture({ pkg }: { pkg: string }) {
          // `push` returns the new length: 1 at the first scan, which ends as cancelled, and 2 at
          // the second, which returns the data. Both stay in the list that is compared at the end.
          if (shellCalls.push([pkg]) === 1) throw new Error('CANCELLED');
          return { pidData };
        },
      },
    });
  });
  await page.goto('/#/user/upi-atm');
  await reads(page, 'Scanner L1');
  await tap(page, 'Scan finger');
  await reads(page, 'The fingerprint scan was cancelled.');
  await tap(page, 'Scan finger');
  await reads(page, 'KYC sent.');
  assert.deepEqual(await calls(page), [['in.scanner'], ['in.scanner']]);
});

test('a shop becomes an agent, and comes back from the bank’s page to the account number', async () => {
  const { page, troubles } = await open(shop);
  await page.goto('/#/user/bank-account');
  await pay(page, 'Register as bank agent');
  await reads(page, 'You are now a bank agent.');
  await fill(page, {
    'First name': 'Mira',
    'Last name': 'Kale',
    Email: 'kale@example.com',
  });
  await page.getByText('Current', { exact: true }).click();
  await fill(page, { PAN: 'abcpk 1234f' });
  await fill(page, { 'Mobile number': '9000000091', 'Pin code': '422005' });
  await pay(page, 'Continue to e-KYC');
  await reads(page, /PAN blocked.*returned to your wallet/);
  // Replaces the number alone. The form must have kept the names, PAN and pin code through the
  // refusal, or the second payment could not go out.
  await fill(page, { 'Mobile number': '9000000010' });
  await pay(page, 'Continue to e-KYC');

  await heading(page, 'Bank e-KYC');
  await page.goBack();
  await heading(page, 'Waiting for the bank');
  await tap(page, 'Back to the bank page');
  await heading(page, 'Bank e-KYC');
  await page.goBack();
  await heading(page, 'Waiting for the bank');

  // The phone app lays the bank's page over its own.
  const { page: app } = await open(shop);
  // This tab has a context of its own and finds the onboarding through History, so the service has
  // to remember it, not the browser.
  await app.addInitScript(shell);
  await app.goto('/#/user/bank-account');
  await app.getByRole('tab', { name: 'History' }).click();
  await tap(app, 'Resume');
  await app.waitForFunction(() => shellCalls.some(([name]) => name === 'Browser.open'));
  await awayForTwoMinutes(app);
  await app.getByRole('dialog', { name: 'Opening the bank e-KYC page' }).waitFor({ state: 'detached' });

  await page.getByRole('tab', { name: 'History' }).click();
  await tap(page, 'Resume');
  await tap(page, 'Complete');
  await heading(page, 'Account opened');
  await reads(page, /^5010\d{8}$/);
  assert.deepEqual(troubles, []);
});

test('the administrator ends a silent onboarding, changes a share and sets a shop’s own price', async () => {
  // Cuts off the bank's answer to the registration that follows. It stays undecided, and the
  // administrator's link to the bank accounts shows the 1 that is waited for.
  await world.next('imb/onboarding', 'cut-off');
  await world.call('bankacc', 'agent_register', { t_pin: distributor.t_pin }, distributor);
  const { page, troubles } = await open(mainadmin, 1280);
  const pin = { 'Your transaction PIN': mainadmin.t_pin };
  await page.goto('/#/admin/bank');
  await page
    .getByRole('link', { name: /^Bank accounts\D*1/ })
    .first()
    .waitFor();
  await tap(page, 'Onboarded');
  await fill(page.getByRole('dialog'), { 'IMB agent id': 'BC777', ...pin });
  await tap(page.getByRole('dialog'), 'Onboarded');
  await reads(page, 'Onboarded.');
  await reads(page, 'Agent onboardings waiting (0)');

  await page.goto('/#/admin/charges');
  await page.getByRole('main').getByRole('link', { name: 'Bank account', exact: true }).click();
  await reads(page, 'Price of one account by user type.');

  await page.goto('/#/admin/upi-atm?tab=fees');
  // The page before has a field for retailers too.
  await page.getByRole('tab', { name: 'Agents & KYC' }).waitFor();
  await fill(page, { Retailer: '55', 'Transaction PIN': mainadmin.t_pin });
  await tap(page, 'Save settings');
  await reads(page, 'Saved.');
  // Asks as the retailer, not by the page's message: the 55 saved in the form has become 5.5 in
  // his rates.
  assert.equal((await world.call('upiatm', 'status', {}, retailer)).results.rates[1].max, 5.5);
  // Filled by the tests before: ₹2,500.00 is the ₹2,000 and the ₹500 of the two withdrawals, and
  // one of the 3 ids is the distributor's, linked in the third test.
  const tabs = {
    'Agents & KYC': 'Waiting for Pay2New',
    Withdrawals: '₹2,500.00',
    'Add Money (QR)': 'No payment in these dates.',
    'Link an id': 'All users with an id (3)',
    'Pay2New log': 'v1/qrStatus',
  };
  for (const [name, text] of Object.entries(tabs)) {
    await page.getByRole('tab', { name }).click();
    await reads(page.getByRole('tabpanel'), text);
  }

  await page.goto(`/#/admin/users?search_input=${retailer.username}&open=${retailer.username}`);
  await tap(page, 'Bank account price');
  await fill(page, { 'His own price (empty = default)': '199', ...pin });
  await tap(page, 'Save price');
  await reads(page, 'Price saved. Now ₹199.00');
  assert.deepEqual(troubles, []);
});
