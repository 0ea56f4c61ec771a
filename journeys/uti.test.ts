/*
 * Plays PAN applications, agent registration, token sales, two partner portals and the office's
 * work on stuck orders in a browser. One world serves all tests, which run in their order and
 * leave their orders and activations behind; the last takes the shop's KYC away and so has to stay
 * last. `world.next` sets the provider's coming answer before the step that calls for it, and
 * `world.job` runs the background work at once where a test would otherwise have to wait for it.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { uti_helpers } from '../test/uti.ts';
import { start_world, until } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { button, fill, type Place, reads, tap, tapPin } from './hands.ts';

const world = await start_world();
const { second_retailer: shop, mainadmin, staff, retailer, distributor } = world.accounts;
const { apply, buy, paying } = uti_helpers(world);
const browser = await openBrowser();

/**
 * An outer section holds the heading of an inner one too and matches as well. The inner comes
 * later in the document, so `last` picks the closest section around the title.
 */
const card = (page: Page, title: string) =>
  page.locator('section', { has: page.getByRole('heading', { name: title }) }).last();

/**
 * Sets the fields one after another in the order they are written, so State is chosen before
 * District. `exact` keeps a label from matching a longer one that contains it. A value may be the
 * option's value or its visible text.
 */
async function choose(place: Place, fields: Record<string, string>) {
  for (const [label, value] of Object.entries(fields))
    await place.getByRole('combobox', { name: label, exact: true }).selectOption(value);
}

/**
 * Types the shop's PIN, so it fits only pages opened with the shop's token.
 */
async function pay(page: Page, name: string) {
  await tap(page, name);
  await tapPin(page, shop.t_pin);
}

test('a shop activates PAN 2.0, applies for a child, sends the documents and answers an objection', async () => {
  const { page, troubles } = await openTab(browser, world.url, shop.app_token);
  await page.goto('/#/user');
  await page.getByRole('link', { name: 'PAN 2.0', exact: true }).first().click();
  await pay(page, 'Activate now');
  await tap(page, 'Next');
  await reads(page, 'Select the title');
  await page.getByText('KUMARI', { exact: true }).click();
  // Reckoned from today, so the applicant stays a child in whatever year the test runs: in 2030 it
  // gives 2021-01-31, an age of 8 until the end of January and 9 after. A fixed date would come of
  // age one day, and the representative's card below is there for a child.
  await fill(page, { 'Last name': 'Kale', 'Date of birth': `${new Date().getFullYear() - 9}-01-31` });
  await fill(page, { 'Aadhaar number': '2341 2341 2346', 'Name as on Aadhaar': 'Mira Kale' });
  await fill(page, { Mobile: '9822001199', Email: 'kale@example.com' });
  await tap(page, 'Next');
  // Both cards have a field with the label 'Last name', so each is looked for inside its own card.
  for (const parent of ["Father's name", "Mother's name"])
    await fill(card(page, parent), { 'Last name': 'Kale' });
  await tap(page, 'Next');
  // Twice without a touch of the page between them, after which a browser lets no page hold it back.
  await page.goBack();
  await page.goBack();
  // As a phone does that is short of memory, while the shop looks for a number in another app.
  await page.reload();
  assert.equal(await page.getByLabel('Name as on Aadhaar').inputValue(), 'Mira Kale');
  // Nor does a new version take away what was typed.
  await page.route('**/version.json*', (route) => route.fulfill({ json: { id: '2' } }), { times: 1 });
  // Stands for coming back to the tab, upon which the app asks for its version. The route above
  // gives the other id just once, so after the update the app gets the real answer again.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  // The load is awaited from before the tap, since the new page could otherwise be there before
  // anybody waits for it.
  await Promise.all([page.waitForEvent('load'), tap(page, 'Update now')]);
  assert.equal(await page.getByLabel('Name as on Aadhaar').inputValue(), 'Mira Kale');
  // The test counts on the name being kept through both reloads, but types the number again before
  // it goes on.
  await fill(page, { 'Aadhaar number': '2341 2341 2346' });
  await tap(page, 'Next');
  await tap(page, 'Next');
  // Applicant and representative have fields with the same labels, so whatever is filled in below
  // is bound to one of the two cards.
  const [home, guardian] = [card(page, 'Residence address'), card(page, 'Representative assessee')];
  for (const line of [/Flat/, /Building/, /Road/, /Area/]) await home.getByLabel(line).fill('Laxmi Road');
  await choose(home, { State: '19', District: 'PUNE' });
  await fill(home, { 'PIN code': '411030' });
  await guardian.getByText('SHRI').click();
  await fill(guardian, { 'Last name': 'Kale' });
  await tap(page, 'Same address as applicant');
  await choose(guardian, { 'Identity proof': '16', 'Address proof': '21' });
  await tap(page, 'Next');
  await choose(page, { 'Proof of identity': '16', 'Proof of address': '21', 'Proof of date of birth': '2' });
  await choose(page, { 'Source of income': '6' });
  await fill(page, { 'Verifier name': 'Anil Kale', 'Verification place': 'Pune' });
  await pay(page, 'Confirm & pay');

  await tap(page, 'Upload documents now');
  // `getItem` gives null only for a key that is not there, so once paid the draft with its
  // personal data must be removed and not just emptied.
  assert.equal(await page.evaluate(() => sessionStorage.getItem('kavro_uti_draft')), null);
  // The first tap comes too early on purpose. Only after the job has run does the same button lead
  // to the upload page.
  await reads(page, 'The upload page is not ready yet.');
  await world.job('pan');
  await tap(page, 'Upload documents now');
  await button(page, 'Upload the documents').waitFor();
  await page.goBack();
  await tap(page, 'Documents');
  await tap(page, 'Upload the documents');
  await reads(page, 'Documents sent');
  await tap(page, 'Receipt');
  // The receipt is a document in a frame of its own, which a search in the page alone would not
  // enter.
  await page.frameLocator('iframe').getByText('Acknowledgement of Form 49A').waitFor();
  await page.keyboard.press('Escape');
  await tap(page, 'Track');
  await reads(page, 'The proof of address cannot be read.');
  // The objection is answered by the same road as the first upload, and a second look at Track
  // must then show the correction and no longer the objection alone.
  await tap(page, 'Correct details & upload documents');
  await tap(page, 'Send the correction');
  await tap(page, 'Track');
  await reads(page, 'Correction received');
  await page.keyboard.press('Escape');

  // The way back from UTI leads to the same list, wherever it was.
  await page.goto('/#/user/reports?tab=utipan');
  await tap(page, 'Documents');
  await button(page, 'Upload the documents').waitFor();
  await page.goBack();
  await button(page, 'Documents').waitFor();
  assert.match(page.url(), /tab=utipan$/);
  // The test's own script is refused in the receipt's frame, as any other would be.
  assert.deepEqual(
    troubles.filter((line) => !line.includes('sandboxed')),
    [],
  );
});

test('a shop becomes a PSA agent, gets its mail and code, and buys tokens', async () => {
  const { page, troubles } = await openTab(browser, world.url, shop.app_token);
  await page.goto('/#/user/tokens');
  // Set before the tap that makes the call, or the registration would get the usual answer and the
  // pending state would not be seen.
  await world.next('panmitra/add_vle', 'pending');
  await tap(page, 'Start onboarding');
  await reads(page, 'Onboarding pending');
  await world.job('tokens');
  await tap(page, 'Refresh status');
  await page.getByRole('button', { name: 'Copy Registration code' }).waitFor();
  // The mail may come a little after the code is shown. `find` gives undefined until then, and
  // `until` asks again.
  await until(async () =>
    (await world.messages('lata@kavro.example')).find(({ text }) => text.includes('PANM-')),
  );

  await page.getByRole('tab', { name: 'Buy tokens' }).click();
  await tap(page, 'More');
  await pay(page, 'Buy now');
  await reads(page, '3 coupons delivered');
  await page.getByRole('tab', { name: 'History' }).click();
  // ₹321.00 is the price of the 3 coupons together, 107 for each.
  await reads(page.getByRole('article'), '₹321.00');
  assert.deepEqual(troubles, []);
});

test('a shop becomes an agent, sells on both portals and finds both sales in its lists', async () => {
  const { page, context, troubles } = await openTab(browser, world.url, shop.app_token);
  // Permission and position are given before the page opens, so a question for the place is
  // answered without a prompt that nobody would press.
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 19.9975, longitude: 73.7898 });
  await page.goto('/#/user/insurance');
  await pay(page, 'Activate this service');
  await tap(page, 'Open insurance portal');
  await tap(page, 'Sell a policy for ₹2,360');
  await tap(page, 'Pay out ₹1,000');
  await reads(page, 'insurance_payout');
  await page.getByText('Back to the app').click();
  await page.getByRole('button', { name: 'Insurer page' }).waitFor();
  await tap(page, 'Share receipt');
  await reads(page, 'Bike insurance · Sahyadri General');
  await page.keyboard.press('Escape');

  await page.goto('/#/user/uti-agent');
  await tap(page, 'Open UTI portal');
  await tap(page, 'Apply for an e-PAN');
  await reads(page, 'Agent Wallet Debit Success');
  await page.getByText('Back to the app').click();
  await reads(page.getByRole('article'), 'UTI PAN e-PAN KAVITA SHINDE');
  // For his customer it is a price, and no debit.
  await tap(page, 'Share receipt');
  // The text runs together across elements, so the amount must follow 'Success' directly. A minus
  // sign between them would not match.
  await page
    .getByRole('dialog')
    .filter({ hasText: /Success₹/ })
    .waitFor();
  assert.deepEqual(troubles, []);
});

test('the office puts right what is stuck; staff see and check but decide nothing', async () => {
  await apply('96');
  await buy(93);
  const person = {
    name: 'Mira Kale',
    first_name: 'Mira',
    last_name: 'Kale',
    dob: '1990-01-31',
    gender: 'Female',
  };
  await paying('pan', 'find_pan', { ...person, uid: '500011112294' }, retailer);
  const contact = {
    mobile: '9822001100',
    email: 'a@example.in',
    application_mode: 'EKYC',
    application_type: 'new_pan',
  };
  await paying('pan', 'nsdl_apply', { ...person, ...contact }, retailer);
  await world.next('panmitra/add_vle', 'pending-failed');
  await world.call('tokens', 'psa_register', {}, distributor);
  // Makes the PAN orders three days old, so that they count as stuck and not as just begun. It
  // moves all rows of the table, those of earlier tests too.
  await world.sql.execute('UPDATE pancard SET created_at = created_at - INTERVAL 3 DAY');

  const clerk = await openTab(browser, world.url, staff.app_token, { width: 1280 });
  await clerk.page.goto('/#/admin/pending');
  await tap(clerk.page, 'Check now');
  await reads(clerk.page, 'Rejected by UTI. The fee went back.');
  // Counted only after the outcome has been read, when the list is surely drawn. The pattern takes
  // whole names, so a longer label that merely contains one of these words does not count.
  assert.equal(await clerk.page.getByRole('button', { name: /^(Refund|Success|Clear)$/ }).count(), 0);

  await world.next('panmitra/add_vle', 'pending');
  // Registered after the clerk's check, so that he does not meet this request and it is left for
  // the office to clear.
  await world.call('tokens', 'psa_register', {}, distributor);
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  // Works in the topmost dialog from the PIN to the outcome and closes it, so the next decision
  // finds the page free. The PIN is the main admin's, so only his page fits. Inside, `button` is a
  // label and hides the helper of that name.
  async function decide(button: string, confirm: string, outcome: string, fields = {}) {
    await tap(page, button);
    const dialog = page.getByRole('dialog').last();
    await fill(dialog, { ...fields, 'Your transaction PIN': mainadmin.t_pin });
    await tap(dialog, confirm);
    await reads(dialog, outcome);
    await dialog.getByText('Close', { exact: true }).click();
  }
  async function openStuck(kind: string) {
    await page.goto('/#/admin');
    await page.getByRole('link', { name: `${kind} pending` }).click();
    await tap(page, 'Open');
  }

  await page.goto('/#/admin/pending');
  await decide('Clear', 'Clear request', 'Cleared.');
  // A hasty double click must still end at the warning and refund nothing unasked.
  await button(card(page, 'PAN 2.0'), 'Refund').dblclick();
  await reads(page.getByRole('dialog'), 'check its panel before you refund');
  await page.keyboard.press('Escape');
  await openStuck('PAN 2.0');
  const numbers = {
    'Payment ref no. (required)': 'PY1',
    'Application / ack no. (required)': 'U-1',
    'Provider order no. (for documents)': 'UP1',
  };
  await decide('Make success', 'Make success', 'Pending -> success: commissions paid.', numbers);
  // The one number not marked as required must reach the row as well, here as `txn_id`; the
  // message alone would not show that.
  assert.equal(await world.sql.fetch_value("SELECT txn_id FROM pancard WHERE pay_ref_no = 'PY1'"), 'UP1');
  await openStuck('NSDL PAN');
  await decide('Make failed', 'Make failed', 'refunded Rs.107');
  // It has left the list of pending ones, and its story tells the end.
  await reads(page.getByRole('complementary', { name: 'Details' }), 'Failed (set by admin)');
  await openStuck('Find PAN');
  // Here the office decides nothing: the check itself settles the order and gives the money back,
  // and no PIN is asked for.
  await tap(page, 'Check status');
  await reads(page, 'Failed, refunded.');
  await openStuck('Coupons');
  await tap(page, 'Check status');
  await reads(page, 'Pending -> success.');

  await page.goto('/#/admin/orders/uti?user=RT1000002');
  await tap(page, 'Active agents');
  await tap(page, 'Open');
  await tap(page, 'Details');
  await reads(page, '"ra_district": "PUNE"');
  await page.keyboard.press('Escape');
  await page.goto('/#/admin/uti-wallet');
  await decide('Refund', 'Refund', 'Refunded Rs.90.00 to RT1000002');
  await page.goto(`/#/admin/psa?q=${retailer.username}`);
  await tap(page, 'Get code');
  await reads(page, 'Registration code received.');
  await page.goto('/#/admin/insurance');
  await reads(page, 'Nitin More (9822001100)');
  await reads(page, 'Active agents (2)');
  assert.deepEqual([...troubles, ...clerk.troubles], []);
});

test('who has no KYC is shown the way to it, and no error to try again', async () => {
  // The check itself tells gender and date of birth.
  await world.sql.execute(
    `UPDATE loginusers SET kyc_status = 'Pending', gender = '', dob = NULL, insurance_active = 'NO'
     WHERE username = ?`,
    [shop.username],
  );
  // Each address gets a tab of its own, so the app starts afresh there. In one tab only the part
  // after # would change, and no page would be loaded anew. The update above also takes back the
  // insurance activation of an earlier test.
  for (const address of ['tokens', 'uti-pan', 'insurance', 'upi-atm', 'bank-account']) {
    const { page } = await openTab(browser, world.url, shop.app_token);
    await page.goto(`/#/user/${address}`);
    await page.locator('main a', { hasText: 'Complete your KYC' }).waitFor();
  }
});
