/*
 * Sells recharges, plans, codes and a bill payment on a phone-like page, and checks that the words
 * on the screen agree with the money. Most tests use one started server with its database; those
 * that need an exact or silent answer put their own in place of single calls. The world is shared
 * and the tests run one after another, so wallets are read from the database at the moment of
 * comparing. Sales whose money is checked use numbers of their own, because `moved` looks an order
 * up by its number.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { BrowserContextOptions } from 'playwright-core';
import { moved_by } from '../test/money.ts';
import type { ReadyAccount } from '../test/template.ts';
import { start_world, until } from '../test/world.ts';
import { type Answers, openApp, openTab, person } from './app.ts';
import { openBrowser } from './browser.ts';
import { amountsIn, atRest, heading, settled } from './hands.ts';
import { shell } from './phone-shell.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const browser = await openBrowser();

/** A shop's phone: no mouse, no keyboard. */
async function openPhone(shop = retailer, signedIn = true, options: BrowserContextOptions = {}) {
  // Without a token the app starts signed out, as the sign-in test needs it.
  const token = signedIn ? shop.app_token : undefined;
  const { page } = await openTab(browser, world.url, token, { hasTouch: true, isMobile: true, ...options });
  // `exact` counts for a string name and is ignored for a pattern, so /^₹299/ also finds a button
  // whose name goes on after the price.
  const tap = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).tap();
  const keys = async (digits: string) => {
    const pad = page.getByRole('group', { name: 'Number pad' });
    for (const digit of digits) await pad.getByRole('button', { name: digit, exact: true }).tap();
  };
  // Types the PIN of the shop the phone was opened for, on the dialog's own keys. There is no
  // button to press afterwards: the last digit sends it.
  const pin = async () => {
    const dialog = page.getByRole('dialog', { name: 'Transaction PIN' });
    for (const digit of shop.t_pin) await dialog.getByRole('button', { name: digit, exact: true }).tap();
  };
  return { page, tap, keys, pin };
}

/** What the newest order of a number moved in each wallet. */
async function moved(number: string) {
  // The highest id wins, as a number can have more than one order.
  const newest = 'SELECT order_id FROM recharges WHERE number = ? ORDER BY id DESC LIMIT 1';
  return moved_by((await world.sql.fetch_value<string>(newest, [number]))!);
}

const walletOf = ({ username }: ReadyAccount) =>
  world.sql.fetch_value<string>('SELECT balance FROM loginusers WHERE username = ?', [username]);
/**
 * Groups the Indian way with at least two decimals: '12188.97' becomes ₹12,188.97 and '100000.00'
 * becomes ₹1,00,000.00. The result must match the app's own writing letter by letter.
 */
const inRupees = (amount: string | undefined) =>
  `₹${Number(amount).toLocaleString('en-IN', { minimumFractionDigits: 2 })}`;

test('a shop signs in, recharges a mobile and hands over the receipt', async () => {
  const { page, tap, keys, pin } = await openPhone(second_retailer, false);
  await page.goto('/#/login');
  await page.getByLabel('Username or mobile number').fill(second_retailer.username);
  await page.getByLabel('Password', { exact: true }).fill(second_retailer.password);
  await page.getByLabel('Password', { exact: true }).press('Enter');
  await heading(page, "Verify it's you");
  // Typing goes to whatever has the focus, so the first box must have it before the code is typed.
  await page.getByLabel('OTP digit 1').and(page.locator(':focus')).waitFor();
  const message = await until(async () => (await world.messages(second_retailer.mobile_no))[0]);
  // The code is the first run of four digits in the message.
  await page.keyboard.type(/\d{4}/.exec(message.text)![0]);
  await page.getByRole('main').getByRole('link', { name: 'Mobile', exact: true }).tap();

  await keys('9876543211');
  await page.getByRole('tab', { name: 'Browse plans 22' }).tap();
  await tap(/^₹299/);
  await page.getByText('You pay ₹296.01 · your commission ₹2.99').waitFor();
  // Many people tap everything twice. The second tap must not be a digit of the PIN.
  await page.getByRole('button', { name: 'Confirm & pay ₹296.01' }).dblclick();
  await page.getByText('₹296.01 leaves your wallet').waitFor();
  await pin();
  await heading(page, 'Recharge successful');
  // The balance on the result page must be the one the database holds after the sale.
  await page
    .getByRole('main')
    .getByText(inRupees(await walletOf(second_retailer)))
    .waitFor();

  await tap('Share receipt');
  const receipt = page.getByRole('dialog');
  await receipt.getByText('9876543211').waitFor();
  // The seller's own receipt lists two amounts, the price and the wallet. The ₹296.01 he paid is
  // not among them.
  assert.deepEqual(await amountsIn(receipt), ['₹299.00', inRupees(await walletOf(second_retailer))]);
  // The shop pays 299 - 2.99 = 296.01. The others get 3 × 0.60 + 1.20 = 3.00 from the same sale.
  assert.deepEqual(await moved('9876543211'), {
    RT1000002: '-296.01',
    DT1000001: '0.60',
    SD1000001: '0.60',
    WL1000001: '0.60',
    ADMIN: '1.20',
  });
});

test('a sale goes as well where sheets slide and figures count', async () => {
  // Asks for motion, so sheets really slide here, and the test waits with `atRest` before it goes
  // on in them.
  const { page, tap, keys, pin } = await openPhone(retailer, true, { reducedMotion: 'no-preference' });
  const sheet = page.getByRole('dialog');
  await page.goto('/#/user/recharge');
  await keys('9876543216');
  await page.getByLabel('Amount').fill('100');
  await tap('Proceed');
  await atRest(sheet);
  await tap(/^Confirm & pay/);
  await atRest(page.getByRole('dialog', { name: 'Transaction PIN' }));
  await pin();
  await heading(page, 'Recharge successful');
  await page
    .getByRole('main')
    .getByText(inRupees(await walletOf(retailer)))
    .waitFor();

  await tap('Share receipt');
  await atRest(sheet);
  await sheet.getByText('9876543216').waitFor();
  await tap('Close');
  // A closing sheet stays in the page while it slides out. The next tap waits until it is gone.
  await sheet.waitFor({ state: 'detached' });
  await tap('New recharge');
  await page.getByLabel('Mobile number').waitFor();
});

/**
 * As browsers do it: neighbouring texts are taken out, and stand anew in elements of the translator's own. Some put these
 * behind the text before they take it out.
 */
function translatePage(behind: boolean) {
  // The function is sent into the page, so all it needs stands inside it.
  const translate = (under: Node) => {
    const texts = document.createTreeWalker(under, NodeFilter.SHOW_TEXT);
    // The texts are collected first, because replacing them during the walk would lead the walker
    // astray.
    const found: Text[] = [];
    while (texts.nextNode()) found.push(texts.currentNode as Text);
    for (const text of found) {
      // Text inside a `font` is the translator's own. Without this check the observer below would
      // translate its own output again and again.
      if (!text.data.trim() || text.parentElement?.closest('font, style, script, [translate=no]')) continue;
      const [font, inner] = [document.createElement('font'), document.createElement('font')];
      font.append(inner);
      // Neighbouring texts end up in one element. A neighbour taken here still comes up later in
      // the loop, but it has no parent by then, and replacing it does nothing.
      for (let next = text.nextSibling; next instanceof Text; next = text.nextSibling) {
        inner.append(next.data.toUpperCase());
        next.remove();
      }
      // The neighbours are already inside, so the first text has to go in front of them to keep
      // the order.
      inner.prepend(text.data.toUpperCase());
      if (behind) {
        // For a moment the text and its translation stand side by side, and the text is no longer
        // the last child of its parent.
        text.after(font);
        text.remove();
      } else text.replaceWith(font);
    }
  };
  translate(document.body);
  // Watches for added nodes alone. An app that goes on writing into a text taken out above changes
  // nothing on the screen, and a stale balance would show.
  new MutationObserver((changes) => {
    // The walk starts at the parent, because a walker does not return its own root: an added bare
    // text would be missed. Nodes that were removed again meanwhile are skipped.
    for (const { addedNodes } of changes)
      for (const node of addedNodes) if (node.isConnected) translate(node.parentNode!);
  }).observe(document.body, { childList: true, subtree: true });
}

for (const [way, behind, number] of [
  ['puts its words in place of ours', false, '9876543217'],
  ['puts its words behind ours first', true, '9876543222'],
] as const)
  test(`a shop whose browser ${way} can sell a translated recharge, and reads its new balance`, async () => {
    const { page, tap, keys, pin } = await openPhone();
    // Put in later, the clock can jump under a page that looks how long nobody has touched it.
    await page.clock.install();
    await page.goto('/#/user');
    // `behind` is handed over as an argument, since the page cannot see this file's variables.
    await page.evaluate(translatePage, behind);
    await page.getByText('WALLET BALANCE').waitFor();
    // Just the part after # changes, so the page does not reload and the translator keeps running.
    await page.goto('/#/user/recharge');
    await keys(number);
    await page.getByLabel('Amount').fill('100');
    await tap('PROCEED');
    await tap(/^CONFIRM & PAY/);
    await pin();
    await heading(page, 'RECHARGE SUCCESSFUL');
    await page.goto('/#/user');
    // The old balance was drawn before the translation, so the new one has to find its way into
    // the replaced text.
    await page.getByText(inRupees(await walletOf(retailer))).waitFor();

    // Its button begins to turn before a text that the browser has replaced.
    await page.goto('/#/user/profile');
    await tap(/^SHOP NAME/);
    // The number makes the name a new one in both runs, as they share one shop.
    await page.getByRole('textbox', { name: 'SHOP NAME' }).fill(`Jadhav & Sons ${number}`);
    await tap('SAVE SHOP NAME');
    await page.getByText('SHOP NAME UPDATED.').waitFor();

    // What changes beside other texts.
    await page.goto('/#/user/bills?c=ELECTRICITY');
    await tap('CITY POWER');
    await page.getByLabel('CONSUMER NUMBER').fill('5100000012');
    await tap('FETCH BILL');
    await page.getByRole('button', { name: 'PAY ₹450.00', exact: true }).waitFor();
    // Less than the bill of ₹450.00 is paid, and the button has to follow the field.
    await page.getByLabel('AMOUNT TO PAY (₹)').fill('200');
    // The bill is already fetched. From here on calls to this address break off, and the app
    // cannot know whether the payment arrived.
    await page.route('**/bbps.php', (route) => route.abort());
    await tap('PAY ₹200.00');
    await pin();
    const problem = page.getByRole('alert');
    await problem.getByText('DO NOT PAY AGAIN').waitFor();
    // After 36 seconds on the page's clock the warning must give way to the permission. Both at
    // once would contradict each other, which the last check rules out.
    await page.clock.runFor(36_000);
    await problem.getByText('YOU CAN PAY AGAIN.').waitFor();
    assert.doesNotMatch(await problem.innerText(), /do not pay again/i);
  });

test('a DTH customer pays what he pays every month, on a phone where every key must find room', async () => {
  const { page, tap, keys, pin } = await openPhone();
  // What the browser's bars leave of 640.
  await page.setViewportSize({ width: 360, height: 560 });
  await page.goto('/#/user/recharge?t=DTH');
  await keys('3012345678');
  await tap('Continue with Airtel DTH');
  await page.getByRole('tab', { name: /^Browse plans/ }).tap();
  // It is listed with paise, and sold in whole rupees.
  await page.getByText('₹1,458', { exact: true }).waitFor();
  // The price is ₹247 and the shop pays ₹239.59, so it keeps ₹7.41.
  await tap('Monthly recharge ₹247');
  await tap('Proceed');
  await tap('Confirm & pay ₹239.59');
  const dialog = page.getByRole('dialog', { name: 'Transaction PIN' });
  // The part of the dialog that could be reached by scrolling alone, in pixels. Zero means that
  // every key is in sight.
  const hidden = await dialog.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight);
  assert.equal(hidden, 0);

  // A phone that writes larger leaves the keys where they are, and the way on from the result.
  await page.evaluate(() => {
    document.documentElement.style.fontSize = '150%';
  });
  await atRest(dialog);
  // The lower edge of the Delete key must not pass 560, the height of the window set above.
  const { y, height } = (await dialog.getByRole('button', { name: 'Delete' }).boundingBox())!;
  assert.ok(y + height <= 560, `the last key ends at ${y + height}`);
  await pin();
  await heading(page, 'Recharge successful');
  assert.equal((await moved('3012345678')).RT1000001, '-239.59');
});

test('a Google Play code is bought on one form', async () => {
  const { page, tap, keys, pin } = await openPhone();
  await page.goto('/#/user/recharge?t=GOOGLEPLAY');
  await keys('9876543212');
  // Enlarges, measures and restores in one go. Reading the widths makes the browser lay the page
  // out at once, and a difference above zero means that digits are cut off.
  const hidden = await page.getByLabel(/^Mobile number/).evaluate((field) => {
    document.documentElement.style.fontSize = '150%';
    const { scrollWidth, clientWidth } = field;
    document.documentElement.style.fontSize = '';
    return scrollWidth - clientWidth;
  });
  assert.equal(hidden, 0, 'all ten digits are read, also in large letters');
  await page.getByText('₹500', { exact: true }).tap();
  await page.getByText('You pay ₹492.50').waitFor();
  await tap('Recharge ₹500.00');
  await pin();
  await heading(page, 'Recharge successful');
  assert.equal((await moved('9876543212')).RT1000001, '-492.50');
  // Takes the bold element right behind the label 'Code'. The receipt must then show the very same
  // code.
  const code = await page.getByText('Code').locator('+ b').innerText();
  await tap('Share receipt');
  await page.getByRole('dialog').getByText(code, { exact: true }).waitFor();
});

test('whatever the operator answers, the shop learns where its money is', async (t) => {
  const { page, tap, keys, pin } = await openPhone();
  const waiting = 'The operator is still processing it.';
  const silent = '9876543295';
  // The original is kept before the mock replaces it, or the replacement would call itself. It is
  // bound because `timeout` needs `AbortSignal` as its `this`.
  const timeout = AbortSignal.timeout.bind(AbortSignal);
  // A failed order nets 0.00, since the debit and the refund cancel out. A pending one keeps the
  // shop's ₹99.00, which is ₹100 less ₹1.00 commission.
  const cases = [
    {
      number: '9876543291',
      title: 'Recharge failed',
      words: 'has been returned to your wallet.',
      net: '0.00',
    },
    { number: '9876543293', title: 'Recharge pending', words: waiting, net: '-99.00' },
    { number: silent, title: 'Recharge pending', words: waiting, net: '-99.00' },
  ];
  await page.goto('/#/user/recharge');
  // The silent number comes last, so the other two run with the usual limits. Just a limit of
  // exactly 45 seconds becomes 1.5, and the mock ends with the test.
  for (const { number, title, words, net } of cases) {
    // Providers have 45 seconds for an order: too long for a test, but the others may need more than a moment.
    if (number === silent)
      t.mock.method(AbortSignal, 'timeout', (usual: number) => timeout(usual === 45_000 ? 1_500 : usual));
    await keys(number);
    await page.getByLabel('Amount').fill('100');
    await tap('Proceed');
    await tap(/^Confirm & pay/);
    await pin();
    await heading(page, title);
    await page.getByRole('main').getByText(words).waitFor();
    await page
      .getByRole('main')
      .getByText(inRupees(await walletOf(retailer)))
      .waitFor();
    assert.equal((await moved(number)).RT1000001, net, number);
    // The same page goes on to the next case, so this button must lead back to an empty form.
    await tap('New recharge');
  }
});

test('who loses the answer reads how that very order ended', async () => {
  const { page, tap, keys, pin } = await openPhone();
  await page.goto('/#/user/recharge');
  const pay = async (amount: string) => {
    await keys('9876543391');
    await page.getByLabel('Amount').fill(amount);
    await tap('Proceed');
    await tap(/^Confirm & pay/);
    await pin();
  };
  // A first failed order for the same number, with another amount. It is the one a careless lookup
  // could take for the lost one.
  await pay('100');
  await heading(page, 'Recharge failed');
  await tap('New recharge');

  // The order really reaches the server, and its answer is thrown away on the way back. Other
  // calls to the same address pass untouched.
  await page.route('**/recharge.php', async (route) => {
    if (route.request().postDataJSON()?.action !== 'submit') return route.continue();
    await route.fetch();
    return route.abort();
  });
  await pay('150');
  await heading(page, 'Recharge failed');
  // ₹150 belongs to the second order, so the page is not showing the end of the first one.
  await page.getByRole('main').getByText('₹150').waitFor();
  await page.getByRole('main').getByText('has been returned to your wallet.').waitFor();
});

/** A shop with ₹100 and a service that answers what the test says. */
async function openWith(answers: Answers) {
  const jio = { operator_id: '1', operator_name: 'Jio', operator_type: 'MOBILE', logo: '' };
  // The test's answers are spread last and replace the usual ones. The usual quote is the amount
  // less ₹1, and the wallet holds ₹100.00, so an amount of 101 is just affordable.
  const app = await openApp({ browser, url: world.url }, person('retailer'), {
    'recharge.operators': () => ({ results: [jio] }),
    'recharge.detect_operator': () => ({ results: { operator: '1', circle: '', circle_code: '' } }),
    'recharge.quote': ({ amount }) => ({ results: { pay: Number(amount) - 1 } }),
    'wallet.balance': () => ({ results: { balance: '100.00' } }),
    ...answers,
  });
  await app.page.goto('/#/user/recharge');
  // The caller gets the page with the number filled in and goes on with the amount.
  await app.page.getByLabel('Mobile number').fill('9876543210');
  return app;
}

test('a short wallet leads to adding money, and a lost answer is never called a failure', async () => {
  const { page, asked } = await openWith({
    'recharge.submit': () => ({ http: 500, status: false, code: 'SERVER_ERROR', message: 'Try again.' }),
    'recharge.history': () => ({ results: [] }),
  });
  await page.clock.install();
  const click = (name: string) => page.getByRole('button', { name }).click();
  const addMoney = page.getByRole('dialog').getByRole('link', { name: 'Add money' });
  // 102 costs ₹101.00, which is ₹1.00 more than the wallet holds.
  await page.getByLabel('Amount').fill('102');
  await click('Proceed');
  await page.getByText('Your wallet is ₹1.00 short.').waitFor();
  // A short wallet makes adding money the highlighted way on.
  assert.match((await addMoney.getAttribute('class')) ?? '', /\bbg-brand /);
  await click('Change amount');

  // 101 costs exactly the ₹100.00 in the wallet. That is enough, and the link must be gone.
  await page.getByLabel('Amount').fill('101');
  await click('Proceed');
  await page.getByText('You pay ₹100.00').waitFor();
  assert.equal(await addMoney.count(), 0);
  await click('Confirm & pay');
  // `press` puts the focus on the dialog first, and the other digits follow it there.
  await page.getByRole('dialog', { name: 'Transaction PIN' }).press('1');
  await page.keyboard.type('234');
  await page.getByRole('alert').getByText('the recharge may have gone through').waitFor();
  // A server error does not tell whether the order went out, so its 'Try again.' must not reach
  // the shop.
  assert.equal(await page.getByText('Try again.').count(), 0);
  // The app must not send the order a second time by itself, as that could sell it twice.
  assert.equal(asked.filter(({ call }) => call === 'recharge.submit').length, 1);
  // What is still on its way then would have arrived.
  await page.clock.runFor(28_000);
  assert.equal(await page.getByText('nothing left your wallet').count(), 0);
  // 28 seconds were still too early, and 28 + 8 = 36 must be enough for the app to allow a new
  // payment.
  await page.clock.runFor(8_000);
  await page.getByText('nothing left your wallet. You can pay again.').waitFor();
});

test('a sale on a phone without a connection was never sent, and says so at once', async () => {
  const { page, tap, keys, pin } = await openPhone();
  await page.goto('/#/user/recharge');
  await keys('9876543218');
  await page.getByLabel('Amount').fill('100');
  await tap('Proceed');
  await page.getByText('You pay ₹99.00').waitFor();
  await tap(/^Confirm & pay/);
  // The connection goes after the quote and the confirmation, so the sending itself is what fails.
  await page.context().setOffline(true);
  await pin();
  await page.getByText('No internet. Nothing was sent.').waitFor();
  // Nothing was sent, so the same sale may start over without any waiting, and goes through.
  await page.context().setOffline(false);
  await tap('Proceed');
  await tap(/^Confirm & pay/);
  await pin();
  await heading(page, 'Recharge successful');
});

test('a closed dialog leaves the keyboard where it was, also one that came after another', async () => {
  // Whoever is fast goes on before any answer has drawn the first dialog once more.
  const silent = () => ({ wait: new Promise<void>(() => {}) });
  const { page } = await openWith({
    'recharge.quote': silent,
    'recharge.pay_methods': silent,
    'wallet.balance': silent,
  });
  const amount = page.getByLabel('Amount');
  // Matches when the place itself has the focus, and waits until it does.
  const focused = (place: typeof amount) => place.and(page.locator(':focus')).waitFor();
  await amount.fill('101');
  await amount.press('Enter');
  const confirm = page.getByRole('button', { name: /^Confirm & pay/ });
  await focused(confirm);
  await page.keyboard.press('Escape');
  await focused(amount);

  await amount.press('Enter');
  await focused(confirm);
  await page.keyboard.press('Enter');
  await focused(page.getByRole('dialog', { name: 'Transaction PIN' }));
  // The button that opened the PIN dialog went away with the first dialog, so the focus has to
  // return further back, to the amount.
  await page.keyboard.press('Escape');
  await focused(amount);
});

test('a shop whose account may not look up operators is told so', async () => {
  const message = 'KYC verification required.';
  const { page } = await openWith({
    'recharge.detect_operator': () => ({ http: 403, status: false, code: 'KYC_REQUIRED', message }),
  });
  await page.getByText(message).waitFor();
  // The operator was not looked up at all, so saying it was not found would send the shop the
  // wrong way.
  assert.equal(await page.getByText('We could not find the operator').count(), 0);
});

test('a silent plan service keeps nobody from choosing, and its late answer changes no choice', async () => {
  // Jio gets id 1 and Airtel id 2. The late answer names 2, against the shop's choice of Jio.
  const operators = ['Jio', 'Airtel'].map((operator_name, at) => ({
    operator_id: String(at + 1),
    operator_name,
    operator_type: 'MOBILE',
    logo: '',
  }));
  // `letAnswer` releases the held detection at a moment the test chooses.
  const { promise: chosen, resolve: letAnswer } = Promise.withResolvers<void>();
  const { page } = await openWith({
    'recharge.operators': () => ({ results: operators }),
    'recharge.detect_operator': () => ({
      wait: chosen,
      results: { operator: '2', circle: 'delhi', circle_code: '5' },
    }),
  });
  // Listening starts before the answer is let go, or it could slip past.
  const answer = page.waitForResponse((response) =>
    String(response.request().postData()).includes('detect_operator'),
  );
  await page.getByText('You can choose it yourself.').waitFor();
  await page.getByRole('button', { name: 'Jio' }).click();
  await page.getByText('Jio Prepaid').waitFor();
  letAnswer();
  await answer;
  // The late answer has arrived and the page has had time to act on it. Checked any earlier, Jio
  // would still be there in any case.
  await settled(page);
  assert.ok(await page.getByText('Jio Prepaid').isVisible());
});

test('an answer that comes late changes nothing for the next question', async () => {
  const { page, tap, keys } = await openPhone();
  // Until `holdBack` is called, the pattern is one no question is meant to match, and the promise
  // is already fulfilled.
  let slow = /nothing/;
  let letGo = () => {};
  let held = Promise.resolve();
  /** Keeps the answer to a question back until the next question has got its own. */
  const holdBack = (question: RegExp) => {
    // The route reads these variables when a request passes, so one route serves all three rounds.
    slow = question;
    held = new Promise((done) => {
      letGo = done;
    });
  };
  await page.route('**/portal_api/*.php', async (route) => {
    // The server has already done its work. What is late is just the way back to the page.
    const response = await route.fetch();
    if (slow.test(route.request().postData() ?? '')) await held;
    await route.fulfill({ response });
  });
  // Waits for the right answer, lets the old one through, gives the page 400 ms to draw it, and
  // looks again.
  const staysWhenLate = async (text: string) => {
    const shown = page.getByText(text).first();
    await shown.waitFor();
    letGo();
    await pause(400);
    assert.ok(await shown.isVisible(), text);
  };
  await page.goto('/#/user/recharge');

  // The first number's operator is held back while the second number gets Airtel. Arriving late,
  // it must not take Airtel's place.
  holdBack(/detect_operator.*9876543214/);
  await keys('9876543214');
  await tap('Clear');
  await keys('9000000010');
  await staysWhenLate('Airtel Prepaid');

  holdBack(/MobileRechargePlan.*"operatorcode":"4"/);
  await tap('Change');
  await tap('BSNL');
  // Longer than any call that may cover the screen: slow plans keep nobody from selling.
  await pause(2_000);
  await tap('Change');
  await tap('Jio');
  await staysWhenLate('₹189');

  // The closing quote in the pattern matters: without it the question for 1000 would be held back
  // too.
  holdBack(/quote.*"amount":"100"/);
  await page.getByLabel('Amount').fill('100');
  // The first quote must really be on its way before the amount changes, or nothing would come
  // late.
  const asked = page.waitForRequest((request) => slow.test(request.postData() ?? ''));
  await tap('Proceed');
  await asked;
  await tap('Change amount');
  await page.getByLabel('Amount').fill('1000');
  await tap('Proceed');
  await staysWhenLate('You pay ₹980.00');
});

test('an order that takes a while tells by itself how it ended, and where the money is', async () => {
  const order = { order_id: 'G1', number: '9876543210', operator: 'Google Play', amount: '500.00' };
  const operator = { operator_id: '12', operator_name: 'Google Play', operator_type: 'GOOGLEPLAY', logo: '' };
  const code = { cardPin: 'ABCD-1234', cardNumber: '', validTill: '31 Dec 2027' };
  // One pending order with two possible ends. The code has an empty `cardNumber`, so there is one
  // value to copy, and a failed order has none.
  const ends = [
    {
      news: { status: 'Success', ref_id: 'R1', codes: [code] },
      title: 'Recharge successful',
      shown: 'ABCD-1234',
      copies: 1,
    },
    { news: { status: 'Failed', ref_id: '' }, title: 'Recharge failed', shown: '₹600.00', copies: 0 },
  ];
  for (const { news, title, shown, copies } of ends) {
    const { page } = await openApp({ browser, url: world.url }, person('retailer'), {
      'recharge.operators': () => ({ results: [operator] }),
      'recharge.submit': () => ({
        results: { ...order, cashback: '7.50', balance: '100.00', date_time: '', state: 'pending' },
      }),
      'recharge.status': () => ({ results: { ...order, ...news } }),
      'wallet.balance': () => ({ results: { balance: '600.00' } }),
    });
    // Installed before the page loads, so the app's timers run on this clock from the start.
    await page.clock.install();
    await page.goto('/#/user/recharge?t=GOOGLEPLAY');
    await page.getByLabel(/^Mobile number/).focus();
    // Puts the text in at once, as pasting does, with country code and spaces that the number pad
    // could not type.
    await page.keyboard.insertText('+91 98765 43210');
    await page.getByLabel('Amount', { exact: true }).fill('500');
    await page.getByRole('button', { name: 'Recharge ₹500.00' }).click();
    await page.getByRole('dialog', { name: 'Transaction PIN' }).press('1');
    await page.keyboard.type('234');
    await heading(page, 'Recharge pending');
    await page.getByRole('button', { name: 'Share receipt' }).click();
    await page.getByRole('dialog').getByText('Pending').waitFor();
    // Jumps ahead to where the app asks for the status again. The open receipt has to change along
    // with the page behind it.
    await page.clock.fastForward(8_000);
    await page.getByRole('dialog').getByText(news.status, { exact: true }).waitFor();
    await page.keyboard.press('Escape');
    await heading(page, title);
    // The failed order shows the ₹600.00 of a fresh balance and not the ₹100.00 that came with the
    // pending answer.
    await page.getByText(shown).waitFor();
    assert.equal(await page.getByRole('button', { name: /^Copy/ }).count(), copies);
  }
});

test('the way back closes what is open and leads to the number before it leaves', async () => {
  const { page, tap, keys } = await openPhone();
  const back = () => page.evaluate(() => history.back());
  await page.goto('/#/user');
  await page.getByRole('main').getByRole('link', { name: 'Mobile', exact: true }).tap();
  await keys('9876543215');
  await page.getByLabel('Amount').fill('100');
  await tap('Proceed');
  await tap(/^Confirm & pay/);
  await page.getByRole('dialog', { name: 'Transaction PIN' }).waitFor();
  // One step back must clear both the PIN dialog and the confirmation it came from.
  await back();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.getByLabel('Amount').tap();
  // With a complete number the way back leads to the number field first. With just '98' in it, the
  // next step back leaves the page.
  await back();
  await tap('Clear');
  await keys('98');
  assert.equal(await page.getByLabel('Mobile number').inputValue(), '98');
  await back();
  await page.waitForURL('**/#/user');
});

test('the phone app’s back button and its arrow lead step by step home, and out of the app', async () => {
  const { page: opener } = await openPhone(retailer, false);
  const context = opener.context();
  // Added to the whole context, so the window opened below gets it too.
  await context.addInitScript(shell);
  // A page of the same site is needed, since storage belongs to the site. The token can then be
  // there before the app's window starts.
  await opener.goto('/#/terms');
  // The history of the app's window begins with the app.
  const opened = context.waitForEvent('page');
  await opener.evaluate(({ app_token, username }) => {
    localStorage.setItem('kavro_token', app_token);
    localStorage.setItem(`kv_mode2_dth_${username}`, 'classic');
    open('/#/user', '_blank', 'noopener');
  }, retailer);
  const page = await opened;
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap();
  const back = () => page.evaluate(() => pressBack());

  // The phone's button and the arrow on the page must take the same two steps: first to the
  // number, then home.
  for (const way of [back, () => tap('Back')]) {
    await page.getByRole('main').getByRole('link', { name: 'Mobile', exact: true }).tap();
    await page.getByLabel('Mobile number').fill('9876543215');
    await page.getByRole('button', { name: 'Change number' }).waitFor();
    await way();
    await page.getByLabel('Mobile number').waitFor();
    await way();
    await page.waitForURL('**/#/user');
  }
  await page.getByRole('main').getByRole('link', { name: 'DTH', exact: true }).tap();
  const customer = page.getByLabel('Customer ID');
  await customer.fill('3012345678');
  await tap('Airtel DTH');
  await tap('Browse plans');
  const close = page.getByRole('button', { name: 'Close plans' });
  await close.waitFor();
  // This step closes the plans and nothing more, so the customer's number is still there.
  await back();
  await close.waitFor({ state: 'detached' });
  assert.equal(await customer.inputValue(), '3012345678');
  await back();
  await page.waitForURL('**/#/user');
  // At home there is nothing left to close, so the first press just asks for a second one.
  await back();
  await page.getByText('Press back again to exit').waitFor();
});

test("a customer is found in the phone's contacts", async () => {
  const { page } = await openApp({ browser, url: world.url }, person('retailer'));
  await page.addInitScript(() => {
    // Four entries, two choices: the first and the third are both 9876543210, and 033 2243 1000 is
    // a landline. That leaves 9876543210 and 7000000001.
    const contact = {
      name: ['Asha'],
      tel: ['+91 98765 43210', '033 2243 1000', '09876543210', '7000000001'],
    };
    Object.defineProperty(navigator, 'contacts', { value: { select: async () => [contact] } });
    Object.assign(globalThis, { ContactsManager: class {} });
  });
  await page.goto('/#/user/recharge');
  await page.getByRole('button', { name: 'Select from contacts' }).click();
  await page.getByText('Asha has 2 numbers. Choose one:').waitFor();
  await page.getByRole('button', { name: '7000000001' }).click();
  assert.equal(await page.getByLabel('Mobile number').inputValue(), '7000000001');
});
