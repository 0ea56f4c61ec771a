/*
 * Plays the paying of bills and the upkeep of the biller catalogue in a browser, against one
 * started world. `open` signs an account in, goes to an address and returns helpers bound to that
 * page, of which `pay` also types the account's PIN. Checks wait for texts on the page; where a
 * text proves too little, the database or the downloaded file is read. The tests share the world's
 * data, so what one pays or imports is still there for those that follow.
 */
import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import test from 'node:test';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { amountsIn, glimpses, tapPin } from './hands.ts';
import { workbook } from './workbook.ts';

const world = await start_world();
const { mainadmin, retailer } = world.accounts;
const browser = await openBrowser();

async function open(who: typeof retailer, address: string, width = 360) {
  const { page, troubles } = await openTab(browser, world.url, who.app_token, { width });
  await page.goto(`/#${address}`);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const read = (text: string | RegExp) => page.getByText(text).first().waitFor();
  async function pay(amount: string) {
    // The button carries the amount in its name, so a wrong sum due already fails here.
    await button(`Pay ${amount}`).click();
    await tapPin(page, who.t_pin);
  }
  return { page, troubles, button, read, pay };
}

test('a shop pays a gas bill, shares the receipt, and reads after a refusal that the money is back', async () => {
  const { page, troubles, button, read, pay } = await open(retailer, '/user/bills?c=gas');
  await button('Ujala Gas').click();
  await page.getByLabel('LPG ID').fill('5100000010');
  assert.ok(await button('Fetch bill').isDisabled());
  await page.getByLabel('Distributor code').fill('77');
  await page.keyboard.press('Enter');
  await pay('₹900.00');
  await read('Bill paid');
  await button('Share receipt').click();
  const receipt = page.getByRole('dialog');
  await receipt.getByText('5100000010').first().waitFor();
  assert.deepEqual(await amountsIn(receipt), ['₹900.00', '₹24,101.80']);
  await page.keyboard.press('Escape');

  await button('Pay another bill').click();
  await button('Desh Gas').click();
  await page.getByLabel('LPG ID').fill('510000009');
  await button('Fetch bill').click();
  await read('Bill amount');
  // The bill that stands there is another account's now.
  await page.getByLabel('LPG ID').fill('5100000091');
  await button('Fetch bill').click();
  await pay('₹900.00');
  await read('Payment failed');
  await read(/returned to your wallet|back in your wallet/);
  assert.deepEqual(troubles, []);
});

test('a payment whose answer is lost is not taken twice, and the shop is warned before another', async () => {
  const { page, button, read, pay } = await open(retailer, '/user/bills?c=ELECTRICITY');
  await button('City Power').click();
  // In groups, as it is printed on the bill.
  await page.getByLabel('Consumer number').fill('510 000 0011');
  await button('Fetch bill').click();
  // The bill is ₹450.00: 300 paid here and 150 left. Fetched afresh further down, it is paid with
  // the whole sum.
  await page.getByLabel('Amount to pay (₹)').fill('300');
  await read('Part payment · ₹150.00 stays due');
  // `route.fetch` lets the request reach the service, which books the payment; the abort then
  // throws the answer away. With `times: 1` the next call passes again. So it is armed after the
  // bill is fetched and before the payment, or it could swallow another answer.
  const loseAnswer = () =>
    page.route('**/bbps.php', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await loseAnswer();
  // The line stays away.
  await page.route('**/recharge.php', (route) => route.abort());
  await pay('₹300.00');
  await read('No clear answer came');
  // The same bill goes out again, and this time the answer arrives: the service refuses it, so the
  // count below stays 1.
  await pay('₹300.00');
  await read('Bill expired. Please fetch the bill again.');
  await read('An earlier payment of this bill may have gone through');
  assert.equal(await world.sql.fetch_value("SELECT COUNT(*) FROM recharges WHERE number = '5100000011'"), 1);

  // Once it is back, the page finds out by itself.
  await button('Fetch bill').click();
  await loseAnswer();
  await pay('₹450.00');
  await read('No clear answer came');
  // The page learns the outcome through recharge.php, so it is enough to let that through; nothing
  // is clicked before Bill paid appears.
  await page.unroute('**/recharge.php');
  await read('Bill paid');
  await read(/^City Power · \w+/);
});

test('a shop pays bills of the catalogue: one with a charge, one with a value from a list', async () => {
  const { page, troubles, button, read, pay } = await open(retailer, '/user/bills');
  await page.getByRole('link', { name: 'Water 2 billers' }).click();
  await button('Yamuna Jal Nigam').click();
  await page.getByLabel('Consumer number').fill('700010');
  await button('Fetch bill').click();
  await read('Service charge ₹18.00 is added. Total from wallet ₹1,218.00.');
  // The button names the bill without its charge, though 1,200 + 18 = 1,218 leave the wallet.
  await pay('₹1,200.00');
  await read('Bill paid');

  await page.goto('/#/user/mk-bills?c=Municipal%20Taxes');
  await button('Nagar Nigam Property Tax').click();
  await page.getByLabel('Town').selectOption('Kanpur');
  await page.getByLabel('Property number').fill('700093');
  await button('Fetch bill').click();
  await pay('₹1,200.00');
  await read('Payment processing');

  // The message leads to the order, among bills of both kinds.
  await page.goto('/#/user/notifications');
  // The message opens the history narrowed to its own order. Clear lifts that, and the water bill
  // of 700010, paid from the other page, shows up as well.
  await page.getByText('Bill payment in process').click();
  await read(/^1 record$/);
  await read('Nagar Nigam Property Tax');
  await button('Clear').click();
  assert.match(
    (await page.getByRole('article').filter({ hasText: '700010' }).textContent())!,
    /charge₹18.00/,
  );
  assert.deepEqual(troubles, []);
});

test('a workbook of 20,000 billers is imported with its progress in sight, and is nothing new the second time', async () => {
  const head = ['OpId', 'Biller Name', 'Category', 'Payment Modes', 'Param_1_Name', 'Param_1_Regex'];
  const rows = Array.from({ length: 20_000 }, (_, n) => [
    1000 + n,
    `School ${n}`,
    'Schools',
    'Cash',
    'Roll no',
    '^[0-9]{4}$',
  ]);
  // The billers stand on the second sheet, behind one of notes, and the file is given without a
  // type: the page has to find them by itself.
  const buffer = workbook({ Notes: [['Read me']], Operators: [head, ...rows] });
  const { page, troubles, button, read } = await open(mainadmin, '/admin/billers?tab=import', 1280);
  const choose = () =>
    page.locator('input[type=file]').first().setInputFiles({ name: 'operators.xlsx', mimeType: '', buffer });

  await page.locator('input[type=file]').first().waitFor({ state: 'attached' });
  // The progress text soon gives way to the next, so the choice is handed over as a function, and
  // `glimpses` can be watching by then. 20,000 rows in 25 parts are 800 a part.
  await glimpses(page, /Sending the sheet to the server\.\.\. \d+ of 25/, choose);
  await read('20000 new billers');
  await button('Apply this sheet').click();
  await page.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
  await glimpses(page, /Saving\.\.\. \d+ of 20000 billers done/, () => page.keyboard.press('Enter'));
  await read('Done: 20000 added, 0 updated, 0 to review, 0 marked missing.');
  await page.keyboard.press('Escape');
  await choose();
  await read('20000 unchanged');
  await read('0 new billers');

  await page.goto('/#/admin/billers?q=School%2019999');
  await button('Edit').click();
  // Imported billers start switched off, and switching one on takes a PIN. The sheet had no
  // commission, hence the 1 that is counted afterwards.
  await page.getByLabel('Switched ON for customers').check();
  await page.getByLabel('PIN to switch ON').fill(mainadmin.t_pin);
  await button('Save').click();
  await read('1 on without a commission rate');
  assert.deepEqual(troubles, []);
});

test('billers that a short sheet took off sale come back with the whole one', async () => {
  const { page, button, read } = await open(mainadmin, '/admin/billers?tab=import', 1280);
  const rows = [{ op_id: 'kept' }, { op_id: 'lost' }];
  const buffer = Buffer.from(JSON.stringify(rows));
  // Apply is given nothing but the PIN and works on what the preview left at the service, so it
  // has to come second. Part 0 of 1 is the whole sheet in one piece.
  await world.call('admin', 'mkb_import_preview', { rows, part: 0, parts: 1 }, mainadmin);
  await world.call('admin', 'mkb_import_apply', { t_pin: mainadmin.t_pin }, mainadmin);
  // Does the work of a short sheet: the comparison gives 1 for `kept` and 0 for the other billers,
  // those of earlier tests too. The preview still counts 1, as `lost` is the one marked biller in
  // the file.
  await world.sql.execute("UPDATE mkb_billers SET in_sheet = (op_id = 'kept')");

  await page.locator('input[type=file]').first().setInputFiles({ name: 'whole.json', mimeType: '', buffer });
  await read('1 marked "not in sheet" are in it again');
  await button('Apply this sheet').click();
  await page.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
  await page.keyboard.press('Enter');
  await read('Done: 0 added');
  assert.equal(await world.sql.fetch_value("SELECT in_sheet FROM mkb_billers WHERE op_id = 'lost'"), 1);
});

test('a commission is saved as the sheet shows it, and seen before', async () => {
  const { page, button, read } = await open(mainadmin, '/admin/billers?tab=import', 1280);
  const rows = [{ op_id: 'shown', name: 'City Gas' }];
  await world.call('admin', 'mkb_import_preview', { rows, part: 0, parts: 1 }, mainadmin);
  await world.call('admin', 'mkb_import_apply', { t_pin: mainadmin.t_pin }, mainadmin);
  // 0.5 with the type Percent has to end as half a percent, not as 50.
  const sheet = [
    ['Operator Id', 'B2B Comm(exc GST)', 'Commission Type'],
    ['shown', 0.5, 'Percent'],
  ];
  const buffer = workbook({ Rates: sheet }, [0.5]);
  await page.locator('input[type=file]').nth(2).setInputFiles({ name: 'rates.xlsx', mimeType: '', buffer });
  await read('City Gas: 0.5 %');
  await button('Save these commissions').click();
  await page.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
  await page.keyboard.press('Enter');
  await read('Saved the commission of 1 billers.');
  const rate = "SELECT CONCAT(comm_type, ' ', comm_rate) FROM mkb_billers WHERE op_id = 'shown'";
  // Allows for the zeros that the column may add: 0.5 and 0.5000 pass, 0.55 and 50 do not.
  assert.match(String(await world.sql.fetch_value(rate)), /^percent 0\.50*$/);
});

test('all 14 cases of the checklist pass, and their document is downloaded', async () => {
  const { page, troubles, button, read } = await open(mainadmin, '/admin/mobikwik', 1280);
  await button('Run all 14 cases').click();
  await read('All 14 cases were run.');
  // `count` does not wait, so the line before has to. `exact` leaves out longer texts that merely
  // contain the word.
  assert.equal(
    await page.getByRole('list', { name: 'Test cases' }).getByText('Success', { exact: true }).count(),
    14,
  );
  // Listens for the download before the click, since one that began earlier would be missed.
  const [file] = await Promise.all([page.waitForEvent('download'), button('Download UAT document').click()]);
  assert.match(
    await readFile(await file.path(), 'utf8'),
    /14\. Transaction Status Check API - pending<\/h2>\n<h3>Request URL/,
  );
  assert.deepEqual(troubles, []);
});
