/*
 * Plays the sale of gift cards in a real browser, from a retailer's purchase to an administrator's
 * settings, and holds what the page says against the wallet, the database and the orders that the
 * simulated Hubble has received. All tests share one world and one browser, while each opens tabs
 * of its own. A purchase ends with the PIN, and the newest Hubble order then tells which cards the
 * page has to show. The order of the tests matters: they run one after another, the earlier ones
 * need the world's first rates, and the last one deletes keys, brands and rates without putting
 * them back.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page, Request } from 'playwright-core';
import { gift_counter } from '../test/gifts.ts';
import { moved_by } from '../test/money.ts';
import { start_world, until } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { amountsIn, button, glimpses, reads, settled, turn } from './hands.ts';

const world = await start_world();
const { mainadmin, retailer, second_retailer } = world.accounts;
const { buy, state_of } = gift_counter(world);
const browser = await openBrowser();

/**
 * When several buttons bear the same name, the last one in the page is taken. A dialog's "Turn on"
 * is reached this way although the button that opened it has the same name.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
/**
 * Counts on the list having the latest order first, so call it before anything else is bought.
 */
const newest = async () => (await world.look('/hubble-orders'))[0];

/**
 * Types the retailer's PIN, so it fits only tabs opened with his token. No Enter follows: the last
 * digit has to send the order.
 */
async function confirm(page: Page, button: string) {
  await press(page, button);
  await page.getByRole('dialog', { name: 'Transaction PIN' }).pressSequentially(retailer.t_pin);
}

test('a retailer goes from his home page to two cards, copies them, and finds them again', async () => {
  const { page, context, troubles } = await openTab(browser, world.url, retailer.app_token);
  // The page needs the right to write; reading is for the test itself, which fetches the copied
  // text further down.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  // His phone's battery was empty.
  await page.clock.install({ time: Date.now() - 4 * 86_400_000 });
  await page.goto('/#/user');
  await page.getByRole('link', { name: /% Myntra/ }).click();
  await press(page, '₹500');
  await press(page, 'More');
  await reads(page, 'Earn ₹24.00');
  await confirm(page, 'Buy now');
  await glimpses(page, /Copied/, () => press(page, 'Copy all cards'));
  const { vouchers, referenceId } = await newest();
  // A blank line parts the cards in the copied text, so two cards give two blocks.
  const [first, second] = (await page.evaluate(() => navigator.clipboard.readText())).split('\n\n');
  assert.ok(first!.startsWith(`Myntra #1\nCard: ${vouchers[0].cardNumber}\nPIN: ${vouchers[0].cardPin}`));
  assert.ok(second!.includes(vouchers[1].cardNumber));
  // Two cards of 500 cost 1000, less the 24.00 earned: the wallet loses 976.00.
  assert.equal((await moved_by(referenceId))[retailer.username], '-976.00');

  // The customer gets them in one piece, and not what the shop has paid.
  await press(page, 'Share receipt');
  const receipt = page.getByRole('dialog');
  for (const { cardNumber, cardPin } of vouchers)
    for (const secret of [cardNumber, cardPin]) await reads(receipt, secret);
  // Compares the whole list of amounts, so a 976.00 or 24.00 anywhere on the receipt would fail
  // here.
  assert.deepEqual(await amountsIn(receipt), ['₹1,000.00']);
  await page.keyboard.press('Escape');
  await press(page, 'Done');
  await page.getByRole('tab', { name: 'My orders' }).click();
  // Counting does not wait. Without this line the check below could pass on a list that has not
  // loaded yet.
  await button(page, 'View card').waitFor();
  // Its customer would get a receipt without the card.
  assert.equal(await button(page, 'Share receipt').count(), 0);
  await press(page, 'View card');
  await reads(page, vouchers[1].cardPin);
  assert.deepEqual(troubles, []);
});

test('a card whose price rises under the PIN is sold at the new price, once that is confirmed', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/giftcards/DEMOSTORE');
  await page.getByLabel('Card value in rupees').fill('1000');
  await press(page, 'Add');
  await reads(page, 'Earn ₹20.00');
  // The helper that also types the PIN would be too quick here: the rates must change while the
  // PIN dialog stands open.
  await press(page, 'Buy now');
  const pin = page.getByRole('dialog', { name: 'Transaction PIN' });
  // Proves that the old price was on show before the change: 1000 less 2% is 980.00. At half the
  // rate the shop earns 10.00 and pays 990.00.
  await reads(page, '₹980.00');
  await world.sql.execute('UPDATE hubble_rates SET val = val / 2');
  await pin.pressSequentially(retailer.t_pin);
  await reads(page, 'The price has changed');
  await reads(page, 'Earn ₹10.00');
  await confirm(page, 'Buy now');
  await press(page, 'Done');
  assert.equal((await moved_by((await newest()).referenceId))[retailer.username], '-990.00');
  // The tests below reckon with 2% again, such as 15.54 on 777.
  await world.sql.execute('UPDATE hubble_rates SET val = val * 2');
});

test('a card whose answer is lost is shown all the same', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/giftcards/DEMOSTORE');
  await page.getByLabel('Card value in rupees').fill('777');
  // On a weak line its price may be lost as well.
  await page.route('**/gift.php', (route) => route.abort(), { times: 1 });
  await press(page, 'Add');
  await press(page, 'Try again');
  await reads(page, 'Earn ₹15.54');
  // The request does reach the service, which sells the card; only the answer is thrown away. Set
  // this up after the price has arrived, or the price request would use up the single turn.
  await page.route('**/gift.php', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await glimpses(page, /No clear answer came/, () => confirm(page, 'Buy now'));
  await press(page, 'Done');
  // No other test uses 777, so the face value singles out this purchase. Exactly one row means
  // that the card was not bought a second time while the page was finding out what became of it.
  assert.equal(await world.sql.fetch_value('SELECT COUNT(*) FROM gift_orders WHERE face = 777'), 1);
});

test('whoever leaves while his card is being bought is told that it was paid', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/giftcards/DEMOSTORE');
  await page.getByLabel('Card value in rupees').fill('555');
  await press(page, 'Add');
  await reads(page, 'Earn ₹11.10');
  const news = page.getByRole('region', { name: 'New notifications' }).getByText('₹543.90 debited');
  const isSale = (request: Request) => request.postDataJSON()?.action === 'buy';
  // Has to be set up before the PIN is typed, since an answer that came earlier would be missed.
  const answered = page.waitForResponse((response) => isSale(response.request()));
  await page.route('**/gift.php', async (route) => {
    // Prices and other questions go to the same address and must pass, or the page would never get
    // as far as buying.
    if (!isSale(route.request())) return route.continue();
    // From here on the card is sold, but the page does not know it. The answer is held back until
    // the retailer has left and the notice has appeared.
    const response = await route.fetch();
    // As a tapped push message does it.
    await page.evaluate(() => {
      location.hash = '#/user';
    });
    await turn(page, false);
    // The notice of 543.90, which is 555 less 11.10, must come without the help of the purchase's
    // own answer.
    await news.waitFor();
    await route.fulfill({ response });
  });
  await confirm(page, 'Buy now');
  await answered;
  // Gives the late answer time to take effect. A second notice would be there by now, and the
  // count below would be 2.
  await settled(page);
  assert.equal(await news.count(), 1);
});

test('a refused order says where the money is, and a pending one shows its cards without a tap', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  // Lets the test move the page's time forward later instead of really waiting.
  await page.clock.install();
  await page.goto('/#/user/giftcards');
  await page.getByLabel('Search brand or category').fill('demo st');
  await reads(page, 'Search results');
  await page.getByRole('link', { name: /Demo Store/ }).click();
  const add = async (amount: string) => {
    await page.getByLabel('Card value in rupees').fill(amount);
    await press(page, 'Add');
  };
  await add('191');
  await confirm(page, 'Buy now');
  await reads(page, 'Your money is back in your wallet.');
  await page.clock.fastForward(400);
  await confirm(page, 'Buy now');
  // The words of the first refusal may still be on the page, so only the second row proves that
  // the second order went out.
  await until(() => world.sql.fetch_value('SELECT COUNT(*) = 2 FROM gift_orders WHERE face = 191'));
  await reads(page, 'Your money is back in your wallet.');
  await press(page, 'Less');
  await add('199');
  // Catches the page's own question about the pending order, told from other calls by the quoted
  // word in its body.
  const asked = page.waitForResponse((answer) => answer.request().postData()?.includes('"order"') ?? false);
  await confirm(page, 'Buy now');
  await asked;
  // That first question must be over before Hubble completes the order. Otherwise it could bring
  // the cards itself, and the timed question would go untested.
  await page.locator('button:not([aria-busy])', { hasText: 'Check now' }).waitFor();
  await world.control('/hubble-order', { order: (await newest()).referenceId });
  // Sets off the timers due within 25 seconds, so the page asks again though nobody taps.
  await page.clock.fastForward(25_000);
  await reads(page, (await newest()).vouchers[0].cardNumber);
});

test('a Google Play recharge shows its code, and one that Hubble refuses goes to the backup', async () => {
  // The amount decides the course: 200 is served by Hubble and yields a code, 291 is refused there
  // and must reach the backup exactly once. Separate numbers keep the calls apart.
  for (const [number, amount] of [
    ['9876501200', '200'],
    ['9876501300', '291'],
  ] as const) {
    const { page } = await openTab(browser, world.url, retailer.app_token, { width: 1280 });
    await page.goto('/#/user/recharge?t=GOOGLEPLAY');
    await page.getByRole('textbox').first().fill(number);
    await page.getByRole('textbox', { name: /amount/i }).fill(amount);
    await confirm(page, `Recharge ₹${amount}.00`);
    await reads(page, 'Recharge successful');
    if (amount === '200') await reads(page, (await newest()).vouchers[0].cardPin);
    else assert.equal((await world.calls(number)).length, 1);
  }
});

test('an administrator forces stuck orders either way', async () => {
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  for (const [button, end] of [
    ['Force success', 'success'],
    ['Force fail + refund', 'failed'],
  ] as const) {
    // Each way needs a fresh order that is still open, since forcing one ends it.
    const { order_id } = (await buy(299)).results;
    await page.goto(`/#/admin/gift-orders?q=${order_id}`);
    await page.getByRole('cell', { name: order_id }).click();
    await press(page, 'Ask Hubble (no change)');
    await reads(page, 'Hubble says PROCESSING.');
    await press(page, button);
    await page.getByLabel('Reason').fill('Confirmed by mail');
    // Only a forced success asks for a card, as the customer must get something for his money. The
    // page then tells just how many are stored.
    if (end === 'success') {
      await press(page, 'Add a card');
      await page.getByLabel('Card number').fill('7001');
    }
    await page.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
    await page.keyboard.press('Enter');
    await reads(page, end === 'success' ? '1 (encrypted, never shown here)' : 'The order failed.');
    await page.getByRole('dialog').getByText('Close', { exact: true }).click();
    assert.equal(await state_of(order_id), end);
  }
  assert.deepEqual(troubles, []);
});

test('an administrator gets from no keys to a ready service, is warned of a loss, and limits a brand', async () => {
  for (const table of ['hubble_kv', 'hubble_brands', 'hubble_rates', 'api_hook_log'])
    await world.sql.execute(`DELETE FROM ${table}`);
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  await page.goto('/#/admin/gift-settings');
  await reads(page, '7 things left before real orders');
  await page.getByRole('link', { name: 'Gift card brands → Keys' }).click();
  await press(page, 'Add keys');
  await page.getByLabel('Client ID').fill('demo-live');
  await page.getByLabel('Client Secret').fill('demo-live-secret');
  await page.getByLabel('Your PIN').fill(mainadmin.t_pin);
  await press(page, 'Save keys');
  await press(page, 'Read brands');
  await reads(page, '30 brands stored, 30 new');
  await press(page, 'Turn on');
  // The first press only asks; the next one, on the button of the same name, does it.
  await reads(page, 'Turn ON 30 brands?');
  await press(page, 'Turn on');
  await reads(page, '30 brands turned on.');
  await page.keyboard.press('Escape');

  await page.getByRole('article', { name: 'Demo Store' }).getByRole('button', { name: 'All users' }).click();
  await page.getByLabel('User id').fill(retailer.username);
  await press(page, 'Add');
  await reads(page, 'Only these 1 user can see and buy it.');
  // Goes straight to the service: the limit must hold there too, not just hide the brand on the
  // page.
  assert.equal((await buy(100, {}, second_retailer)).http, 404);
  await page.keyboard.press('Escape');

  await page.goto('/#/admin/gift-rates');
  const row = page.getByRole('group', { name: 'Retailer', exact: true });
  await page.getByLabel('Order amount').fill('9999999');
  await page.getByLabel('Hubble discount %').fill('99999');
  await row.getByLabel('Value').fill('99999999');
  await reads(page, 'too high');
  await row.getByLabel('Rule').selectOption('commission_percent');
  await row.getByLabel('Value').fill('2');
  await press(page, 'Save');
  // A warning, not a ban: 2% of 100 is 2.00, which is 0.50 more than Hubble gives, yet it can
  // still be saved.
  await reads(page, 'Amazon pay / Retailer: earns Rs.2.00 on Rs.100 but Hubble gives only Rs.1.50');
  await press(page, 'Save anyway');
  await reads(page, 'Retailer: Commission on amount 2%');

  await page.goto('/#/admin/gift-settings');
  await page.getByLabel('Webhook secret', { exact: true }).fill('demo-hook');
  await page.getByLabel('Your PIN').fill(mainadmin.t_pin);
  await press(page, 'Save settings');
  await reads(page, '2 things left before real orders');
  await world.control('/hubble-discount', { brand: 'DEMOSTORE', percent: 6 });
  await world.job('gift');
  await press(page, 'Read balance now');
  await reads(page, 'Everything is ready');
  assert.deepEqual(troubles, []);
});
