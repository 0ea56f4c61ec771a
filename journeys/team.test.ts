/*
 * Plays the work of a distributor with his team: opening shops, sending money, changing rates and
 * passwords, with the administrator's and a retailer's view beside it. Much of it concerns answers
 * that get lost: a test intercepts calls to team.php, lets them reach the service or not, and then
 * checks that the money moved as often as he meant. One world serves all the tests in order, so
 * balances, rates and PINs left by one are what the next one finds.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page, Route } from 'playwright-core';
import { newcomer } from '../test/newcomer.ts';
import { start_world, until } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { button, field, tapPin, turn } from './hands.ts';

const world = await start_world();
const { mainadmin, distributor, retailer, second_retailer } = world.accounts;
const browser = await openBrowser();

const card = (page: Page, name: string) => page.getByRole('article', { name });

/**
 * Asks for the messages to a number again and again until one fits, and gives the named groups of
 * the first that does. The pattern must have a named group: without one, groups is undefined even
 * on a match and the wait would not end well.
 */
const told = (mobile: string, words: RegExp) =>
  until(async () => (await world.messages(mobile)).map(({ text }) => words.exec(text)?.groups).find(Boolean));

/**
 * For the distributor's transfers alone, since it types his PIN. The amount must already be filled
 * in.
 */
async function confirm(page: Page) {
  await button(page, 'Continue').click();
  await tapPin(page, distributor.t_pin);
}

/** What happens to the next transfer on its way to the service. */
function onTransfer(page: Page, happens: (route: Route) => Promise<void>) {
  // Lets one transfer be handled by the test. Other actions to the same address, and all later
  // transfers, fall back to the handlers registered before or to the network, so a second
  // onTransfer on the same page works as well.
  let awaited = true;
  return page.route('**/team.php', (route) => {
    if (!awaited || route.request().postDataJSON().action !== 'transfer') return route.fallback();
    awaited = false;
    return happens(route);
  });
}

/** What a distributor types about a new shop. */
async function typeShop(page: Page, person: Record<string, string>) {
  await page.goto('/#/user/team?tab=create');
  // person is spread last, so a caller can replace any of these defaults. The keys are the labels
  // on the form, which is how the loop finds each field.
  const shop = { 'Date of birth': '1992-05-17', Address: '3 Market Yard', 'PIN code': '411001', ...person };
  for (const [label, text] of Object.entries(shop)) await field(page, label).fill(text);
  await field(page, 'State').selectOption('Maharashtra');
}

test('a distributor opens a shop on his phone and funds it, and the shop signs in', async () => {
  const mobile = '9655500001';
  const { page, troubles } = await openTab(browser, world.url, distributor.app_token);
  await typeShop(page, {
    'Full name': 'Nisha Kale',
    'Shop name': 'Kale Stores',
    Mobile: mobile,
    Email: 'nisha@example.in',
    PAN: 'nkvpk1234n',
    Aadhaar: '3300 1001 2345',
    'NSDL PAN': '102',
  });
  // Leaving for another tab and coming back must keep the draft: the warning about the typed rate
  // of 102 is there again without typing.
  await page.getByRole('tab', { name: 'My team' }).click();
  await card(page, 'Lata Bhosale').waitFor();
  await page.getByRole('tab', { name: 'Create user' }).click();
  await page.getByText('Too low. Your rate: 102.00').waitFor();
  // The warning does not stop him from sending, so the refusal is tested too. For a new shop a
  // rate equal to his own is not enough: 102 fails against 102, and 105 passes.
  await button(page, 'Create user').click();
  await page.getByText('Rate for p_nsdl must be above your own rate (102).').waitFor();
  await field(page, 'NSDL PAN').fill('105');
  // After the reload just PAN and Aadhaar are typed again. The rest must come back by itself,
  // which the rate of 105 shows, and without it the shop could not be created.
  await page.reload();
  await field(page, 'PAN').fill('nkvpk1234n');
  await field(page, 'Aadhaar').fill('330010012345');
  assert.equal(await field(page, 'NSDL PAN').inputValue(), '105');
  await button(page, 'Create user').click();

  // A double tap must leave one usable window. Requiring the amount field to have the focus checks
  // in the same step that he can type straight away.
  await button(card(page, 'Nisha Kale'), 'Transfer').dblclick();
  await field(page, 'Amount (₹)').and(page.locator(':focus')).fill('99,999');
  await page.getByText(/^Your wallet is ₹[\d,.]+ short/).waitFor();
  // The window says that the wallet is too small but still lets him go on, so the service's own
  // refusal is seen as well. It stays open, and the amount can be corrected in place.
  await confirm(page);
  await page.getByRole('dialog', { name: 'Send money' }).getByText('Wallet Insufficient Balance!').waitFor();
  await field(page, 'Amount (₹)').fill('1,500.50');
  await confirm(page);
  await card(page, 'Nisha Kale').getByText('₹1,500.50').waitFor();
  await page.getByText('₹36,500.50').waitFor();
  assert.deepEqual(troubles, []);

  // The new shop's credentials are known from the message alone, and with them the sign-in below
  // proves that they work.
  const { name, password } = await told(mobile, /user ID is (?<name>\w+), your password (?<password>\w+)/);
  const { page: shop } = await openTab(browser, world.url);
  await shop.goto('/#/login');
  await field(shop, 'Username or mobile number').fill(name!);
  await field(shop, 'Password').fill(password!);
  await button(shop, 'Continue').click();
  // The code is typed on the keyboard and not into a named field, so it would go astray if the
  // first digit did not have the focus yet.
  await shop.getByLabel('OTP digit 1').and(shop.locator(':focus')).waitFor();
  await shop.keyboard.type((await told(mobile, /^(?<code>\d{4}) is .* It works/)).code!);
  await shop.getByRole('main').getByText('₹1,500.50').first().waitFor();
});

test('a distributor who got no clear answer to a new shop finds it in his team', async () => {
  const { page } = await openTab(browser, world.url, distributor.app_token);
  await typeShop(page, {
    'Full name': 'Uma Rao',
    'Shop name': 'Rao Stores',
    Mobile: '9655500009',
    Email: 'uma@example.in',
    PAN: 'urvpk1234n',
    Aadhaar: '3300 1001 2346',
  });
  // The first call is cut before it reaches the service, so no shop exists yet and trying again is
  // right. The second route, below, lets the service do the work and then delivers the same call
  // once more.
  await page.route('**/team.php', (route) => route.abort(), { times: 1 });
  await button(page, 'Create user').click();
  await page.getByText('Network error.').waitFor();
  // The line ends before the answer, and the browser sends the call again by itself.
  await page.route('**/team.php', (route) => route.fetch().then(() => route.continue()), { times: 1 });
  await button(page, 'Create user').click();
  await page.getByText('No clear answer came. Please look whether it was done').waitFor();
  await page.getByRole('tab', { name: 'My team' }).click();
  // A locator must match a single element here, so a shop created twice under this name would fail
  // the wait.
  await card(page, 'Uma Rao').waitFor();
});

test('a transfer whose answer is lost goes out once from its window, and the next one asks first', async () => {
  const { page } = await openTab(browser, world.url, distributor.app_token);
  const window = page.getByRole('dialog', { name: 'Send money' });
  // This line appears after a transfer that the page knows to have succeeded.
  const sent = page.getByText('₹500.00 sent to');
  async function send() {
    await button(card(page, 'Ravi Jadhav'), 'Transfer').click();
    await field(page, 'Amount (₹)').fill('500');
    await confirm(page);
  }
  await page.goto('/#/user/team');
  // fetch() carries the call out at the service, and abort() then withholds the answer: the money
  // has moved, but the page cannot know it.
  await onTransfer(page, (route) => route.fetch().then(() => route.abort()));
  await send();
  await window.getByText('the transfer may have gone through').waitFor();
  // The shop already has the 500. Confirming again in the same window must end as sent without a
  // second payment, and the unchanged 25,500 after the reload confirms that.
  await window.getByText('₹25,500.00').waitFor();
  await confirm(page);
  await sent.waitFor();

  // The reload gives up the old window, so what follows is a new transfer of the same amount to
  // the same shop. It is not paid silently but held back with the question whether he means it.
  await page.reload();
  await send();
  await window.getByText(/^Already done: Rs\.500 at /).waitFor();
  await window.getByText('₹25,500.00').waitFor();
  // He does, and this time the browser itself sends the call twice.
  await onTransfer(page, (route) => route.fetch().then(() => route.continue()));
  // This button leads straight to the PIN, without "Continue", hence tapPin and not confirm().
  await button(window, 'Send it again').click();
  await tapPin(page, distributor.t_pin);
  await sent.waitFor();
  // From 25,500 to 26,000 is one payment of 500, although the service received this call twice.
  await card(page, 'Ravi Jadhav').getByText('₹26,000.00').waitFor();
});

test('who looks at another app while his money is sent reads afterwards that it went', async () => {
  const { page } = await openTab(browser, world.url, distributor.app_token);
  await page.goto('/#/user/team');
  await button(card(page, 'Lata Bhosale'), 'Transfer').click();
  await field(page, 'Amount (₹)').fill('40');
  // The transfer is held until the page has been turned away, and only then goes on to the
  // service, so its answer arrives while he is not looking.
  await onTransfer(page, (route) => turn(page, true).then(() => route.continue()));
  await confirm(page);
  // The window has to be gone before he returns; what he then reads is the notification and not
  // the window's own message.
  await page.getByRole('dialog').first().waitFor({ state: 'detached' });
  await turn(page, false);
  await page.getByRole('region', { name: 'New notifications' }).getByText('₹40.00 debited').waitFor();
});

test('a distributor changes a shop’s rate, and learns that its new password could not be sent', async () => {
  const { page } = await openTab(browser, world.url, distributor.app_token);
  await page.goto('/#/user/team');
  await button(card(page, 'Lata Bhosale'), 'Edit').click();
  // When editing, the service asks for at least his own rate, where creating asked for more than
  // it. 101 is below 102 and is refused.
  await field(page, 'NSDL PAN').fill('101');
  await button(page, 'Save').click();
  await page.getByText('Rate for p_nsdl must be at least your own rate (102).').waitFor();
  await field(page, 'NSDL PAN').fill('106');
  await button(page, 'Save').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // Read from the table, since a closed window alone does not prove what was stored. The column
  // comes back as text with two decimals.
  assert.equal(
    await world.sql.fetch_value('SELECT p_nsdl FROM loginusers WHERE id = ?', [second_retailer.id]),
    '106.00',
  );

  // Both gateways are made to refuse, so that a message cannot get through by the other one.
  for (const gateway of ['sms', 'pns']) await world.next(gateway, 'refused', 50);
  await button(card(page, 'Lata Bhosale'), 'Reset password').click();
  await button(page, 'Send new password').click();
  // The password has been changed even though the message failed. The window stays open, and the
  // same button can send another one once the gateways answer again.
  await page.getByText('Password reset, but the SMS could not be sent.').waitFor();
  for (const gateway of ['sms', 'pns']) await world.next(gateway, '');
  await button(page, 'Send new password').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

test('whose PIN many shops have chooses another one, and his transfer goes on', async () => {
  // Changes the PIN in the database alone; distributor.t_pin still holds the old one. Choosing
  // exactly that as the new PIN further down puts things back for the tests that follow.
  await world.sql.execute("UPDATE loginusers SET t_pin = '8253' WHERE id = ?", [distributor.id]);
  const { page } = await openTab(browser, world.url, distributor.app_token);
  await page.goto('/#/user/team');
  await button(card(page, 'Lata Bhosale'), 'Transfer').click();
  await button(page, '₹500').click();
  await button(page, 'Continue').click();
  await tapPin(page, '8253');
  await page.getByText('Many shops have this PIN.').waitFor();
  await page.getByLabel('Account password').fill(distributor.password);
  await field(page, 'New 4 digit PIN').fill(distributor.t_pin);
  await button(page, 'Save PIN and go on').click();
  // The transfer begun before the PIN was refused finishes by itself, with no second entry of
  // amount or PIN.
  await page.getByText('₹500.00 sent to').waitFor();
});

test('the administrator walks down the team, where he may only block', async () => {
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  await page.goto('/#/user/team');
  await page.getByRole('searchbox', { name: 'Search name' }).fill('anil');
  await page.keyboard.press('Enter');
  // Its disappearance shows that the search has taken effect, before any of the cards found is
  // clicked.
  await card(page, 'Karan Mathur').waitFor({ state: 'detached' });
  // The order matters: each click opens the users below that person, where the next name is to be
  // found.
  for (const name of ['Anil Deshpande', 'Farhan Shaikh', 'Sunita Pawar'])
    await button(card(page, name), 'View users').click();
  const shop = card(page, 'Lata Bhosale');
  await shop.waitFor();
  // The full list of buttons is compared, so an additional one such as Transfer or Edit would fail
  // here.
  assert.deepEqual(await shop.getByRole('button').allInnerTexts(), ['Status / level']);
  // Blocking comes first and approval second, which leaves the shop usable for the tests after
  // this one.
  for (const [status, shown] of [
    ['Blocked', 'Blocked'],
    ['Approved', 'Approved'],
  ] as const) {
    await button(shop, 'Status / level').click();
    await field(page, 'Status').selectOption(status);
    await button(page, 'Save').click();
    await shop.getByText(shown).waitFor();
  }
  // Back at the top the earlier search no longer applies, as Karan Mathur is listed again.
  await button(page.getByRole('group', { name: 'Levels above' }), 'My team').click();
  await card(page, 'Karan Mathur').waitFor();
  assert.deepEqual(troubles, []);
});

test('the plan’s example is what the recharge debits, and the distributor finds that sale', async () => {
  // At 2.125% a recharge of 1000 earns 21.25, which leaves 978.75 to pay. The example on the page
  // and the amount really debited have to agree to the paisa.
  await world.sql.execute("UPDATE plans SET Jio = 2.125 WHERE name = 'Retailer'");
  const { page, troubles } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/plan');
  await page.getByRole('region', { name: 'Mobile recharge' }).getByText('Google Play').waitFor();
  await page.getByText('Jio', { exact: true }).click();
  const sale = { number: '9876500011', operator: '4', amount: 1000, t_pin: retailer.t_pin };
  // The recharge is made by a direct call, not on the page, so the debited sum comes from the
  // service and is independent of the page's own arithmetic.
  const { debited } = (await world.call('recharge', 'submit', sale, retailer)).results;
  await page.getByText(`On ₹1,000.00 you earn ₹21.25, so you pay only ₹${debited}.`).waitFor();

  const main = page.getByRole('main');
  for (const [tab, words] of [
    ['UPI ATM', 'One-time activation fee'],
    ['Gift cards', 'of amount'],
    ['PAN & more', 'Bank account opening'],
  ]) {
    await main.getByRole('tab', { name: tab }).click();
    await main.getByText(words!).first().waitFor();
  }
  await button(main, 'Search').click();
  // Each search text must lead to the region that holds it, and fill() replaces the previous text,
  // so the searches do not add up.
  for (const [text, found] of [
    ['google', 'Mobile recharge'],
    ['Electricity', 'Bill payments'],
    ['token', 'PAN & other services'],
  ]) {
    await main.getByRole('searchbox').fill(text!);
    await main.getByRole('region', { name: found }).waitFor();
  }
  assert.deepEqual(troubles, []);

  const { page: leader } = await openTab(browser, world.url, distributor.app_token);
  await leader.goto('/#/user');
  await leader.getByRole('main').getByRole('link', { name: 'Team Reports' }).click();
  await leader.getByRole('article').filter({ hasText: sale.number }).getByText(retailer.username).waitFor();
  // Checked after the sale has appeared, as count() does not wait and would also give 0 on an
  // empty page.
  assert.equal(await leader.getByText('Your commission').count(), 0);
});

test('the referral link opens the registration with its referrer; without KYC there is the way to it', async () => {
  // The joining date is stored as text with the time. The page must turn it into "05 Jan 2026" and
  // show just the first and last two digits of the mobile number.
  await world.sql.execute("UPDATE loginusers SET date_time = '05-Jan-2026 03:04:05 PM' WHERE id = ?", [
    second_retailer.id,
  ]);
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/refer');
  await page.getByText('98XXXXXX06 · 05 Jan 2026').waitFor();
  const link = await page.getByRole('textbox', { name: 'Your referral link' }).inputValue();

  const { page: friend } = await openTab(browser, world.url);
  await friend.goto(link);
  await friend.getByLabel('Mobile number').fill('9655500002');
  await friend.keyboard.press('Enter');
  // The friend's code is read from the messages to his own number, so the request above has to go
  // out first; told() waits until it has arrived.
  const { code } = await told('9655500002', /^(?<code>\d{4}) is/);
  await friend.getByLabel('Enter the 4-digit code').fill(code!);
  await friend.getByText('Mobile verified').waitFor();
  await button(friend, 'Continue').click();
  await field(friend, 'Full name').fill('Meena Das');
  await field(friend, 'Shop / business name').fill('Meena Stores');
  await field(friend, 'Email address').fill('meena@example.com');
  await friend.keyboard.press('Enter');
  // The id came with the link and must still be there after the steps for the number and the
  // personal details.
  assert.equal(await field(friend, 'Referral ID (optional)').inputValue(), String(retailer.id));

  // A fresh account without KYC gets the reason and a link to the KYC page.
  const { page: unverified } = await openTab(browser, world.url, (await newcomer()).app_token);
  await unverified.goto('/#/user/refer');
  await unverified.getByText('KYC verification required.').waitFor();
  await unverified.locator('main a[href="#/user/kyc"]').waitFor();
});

test('a shop’s new number takes the distributor’s PIN, and a new rate none', async () => {
  const mobile = '9655500005';
  const { page } = await openTab(browser, world.url, distributor.app_token);
  await page.goto('/#/user/team');
  await button(card(page, 'Lata Bhosale'), 'Edit').click();
  // slice(5) leaves "00005", too short for a mobile number. After the refusal only the number is
  // corrected, so the PIN typed before must still be in its field.
  await field(page, 'Mobile').fill(mobile.slice(5));
  await field(page, 'Your transaction PIN').fill(distributor.t_pin);
  await button(page, 'Save').click();
  await page.getByText('Please check mobile and email.').waitFor();
  await field(page, 'Mobile').fill(mobile);
  await button(page, 'Save').click();
  await card(page, 'Lata Bhosale').getByText(mobile).waitFor();

  // The office has written another address since he opened the page.
  const { id } = second_retailer;
  // The open page still holds the old address. Saving a rate from it must not write that address
  // back over the new one.
  await world.sql.execute("UPDATE loginusers SET email_id = 'lata@new.example' WHERE id = ?", [id]);
  await button(card(page, 'Lata Bhosale'), 'Edit').click();
  // No PIN is typed this time: a changed rate is saved without it, unlike the changed number
  // above.
  await field(page, 'NSDL PAN').fill('106');
  await button(page, 'Save').click();
  await page.getByText('User updated.').waitFor();
  // Both columns are read together, to show that the rate is stored and the office's address has
  // survived.
  const stored = await world.sql.fetch_one('SELECT email_id, p_nsdl FROM loginusers WHERE id = ?', [id]);
  assert.deepEqual(stored, { email_id: 'lata@new.example', p_nsdl: '106.00' });
});
