/*
 * Drives the office's lists in a browser page and checks paging, ticks, filters, decisions and the
 * printed heading, along with the screens for plans and disputes. One site and one admin are
 * shared, while each test gets its page from openApp. Tests that go through openKit open the kit
 * route on a given tab and steer it with buttons such as 'The service fails'. The others hand
 * openApp functions keyed by call name, and some then look in asked for what the page really sent.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { type Answers, openApp, person } from './app.ts';
import { button } from './hands.ts';
import { openSite } from './site.ts';

const site = await openSite();
const admin = person('mainadmin');

/**
 * The tab goes into the address unescaped, so a caller can append further parameters:
 * 'pages&page=9' opens the tab 'pages' at page 9. The returned list is a locator, looked up afresh
 * at each use.
 */
async function openKit(tab: string, width = 1280) {
  const { page, troubles } = await openApp(site, admin, {}, { width });
  await page.goto(`/#/kit?tab=${tab}`);
  return { page, troubles, list: page.getByRole('region', { name: "The office's list" }) };
}

test('rows stay when more of them fail to come, and never stand under other filters', async () => {
  const { page, list, troubles } = await openKit('story');
  const rows = list.locator('tbody tr');
  await button(page, 'Next 10 (10 left)').click();
  await button(page, 'The service fails').click();
  await button(page, 'Show more').click();
  await list.getByText('The service did not answer.').first().waitFor();
  // A failed load adds nothing and takes nothing away: the rows already there stay beside the
  // message.
  assert.equal(await rows.count(), 30);

  await button(page, 'The service answers').click();
  await button(page, 'Show more').click();
  await list.getByText('45 records').waitFor();

  // The service has to fail before the filter changes, so that no rows for the new filter can
  // arrive.
  await button(page, 'The service fails').click();
  await button(list, 'Yesterday').click();
  await list.getByText('This could not be loaded').waitFor();
  // The two locators are joined, so zero means that neither a row nor a rupee amount of the former
  // filter is left.
  assert.equal(await rows.or(list.getByText('₹')).count(), 0);
  await button(page, 'The service answers').click();
  await button(list, 'Try again').click();
  await list.getByText('30 shown').waitFor();
  assert.deepEqual(troubles, []);
});

test('ticks last through the pages, and another filter begins at the first one', async () => {
  const { page, list } = await openKit('pages');
  await list.getByLabel('Select all 10').check();
  await button(page, 'Next 10').click();
  await list.getByLabel('Select 11').check();
  // Ten ticks from the first page and one from the second make 11, which shows that turning the
  // page lost none.
  await list.getByText('Ticked 11').waitFor();
  await list.getByRole('tab', { name: 'success' }).click();
  await list.getByText('Page 1 of 3').waitFor();
});

test('a page whose rows have been decided meanwhile gives way to the first one', async () => {
  // Page 9 lies beyond the five there are, and the list falls back to page 1 instead of standing
  // empty.
  const { list } = await openKit('pages&page=9');
  await list.getByText('Page 1 of 5').waitFor();
});

test('a decision keeps its form after a refusal and shows only its result when its row is gone', async () => {
  const { page, list } = await openKit('plain', 360);
  await list.getByRole('button', { name: 'Open' }).first().click();
  await button(page, 'Refund…').click();
  const dialog = page.getByRole('dialog');
  const pin = dialog.getByLabel('Your transaction PIN');
  await pin.fill('0000');
  // A PIN alone does not enable the button, because the reason is still blank.
  assert.equal(await button(page, 'Refund ₹859.00').isEnabled(), false);
  await dialog.getByLabel('Reason').fill(' nothing came ');
  await pin.press('Enter');
  await dialog.getByText('Wrong Transaction PIN!').waitFor();
  // Only the PIN is typed again. The reason must have outlived the refusal, since the result
  // repeats it.
  await pin.fill('1234');
  await pin.press('Enter');
  await dialog.getByText('Refunded: nothing came').waitFor();
  assert.equal(await dialog.locator('input').count(), 0);
});

test('on a small phone the first order is in sight, and one button tells how many filters are set', async () => {
  const order = {
    id: 1,
    order_id: 'A1',
    number: '9830010096',
    operator: 'Jio',
    amount: '199',
    status: 'success',
  };
  const sum = { success: '341206', pending: '12990', failed: '8120', profit: '4102.5' };
  const recharges = () => ({ results: [order], total_txns: 1284, total_amount: '362316', sum });
  const { page, asked } = await openApp(site, admin, { 'admin.recharges': recharges });
  await page.setViewportSize({ width: 360, height: 640 });
  await page.goto('/#/admin/recharges?status=success');
  const first = page.getByRole('listitem').filter({ hasText: '199.00' });
  // The box is measured from the top of the window, so its lower edge must lie above 640 for the
  // row to be seen without scrolling.
  const { y, height } = (await first.boundingBox())!;
  assert.ok(y + height < 640);

  await button(page, /^Filters 1/).click();
  // Listening starts before the filter is touched, or a quick answer could be missed. Requests
  // without a body give null here, hence the optional access.
  const answered = page.waitForResponse((answer) => answer.request().postDataJSON()?.dispute === '1');
  await button(page, 'Disputes only').click();
  await button(page, 'Show').click();
  await answered;
  await button(page, /^Filters 2/).waitFor();
  assert.equal(asked.findLast(({ call }) => call === 'admin.recharges')?.dispute, '1');
});

test('rates that are not saved are left only after a question', async () => {
  const answers = {
    'admin.plans': () => ({ results: [{ id: 1, name: 'Gold', users: 3 }] }),
    'admin.plan_get': () => ({ results: { Airtel: '2.00' } }),
  };
  const { page } = await openApp(site, admin, answers, { width: 1280 });
  await page.goto('/#/admin/plans');
  await page.getByLabel('Edit commission of plan').selectOption('Gold');
  await page.getByLabel('Airtel').fill('3');
  const here = page.url();
  const away = page.locator('a[href="#/admin/users"]:visible');
  // Both ways out are tried, a link in the app and the browser's back. Each time the question is
  // declined, and the address and the typed 3 must remain.
  for (const leave of [() => away.click(), () => page.evaluate(() => history.back())]) {
    // An open dialog holds up the page, so the leaving and the dismissal run side by side;
    // awaiting the leaving first could hang.
    await Promise.all([page.waitForEvent('dialog').then((question) => question.dismiss()), leave()]);
    await page.waitForFunction((address) => location.href === address, here);
    assert.equal(await page.getByLabel('Airtel').inputValue(), '3');
  }
  page.once('dialog', (question) => question.accept());
  await away.click();
  await page.waitForURL('**/#/admin/users');
});

test('a decided dispute leaves the list while its result and its story stay', async () => {
  const order = {
    id: 4,
    order_id: 'A4',
    number: '9830010096',
    operator: 'Jio',
    amount: '199',
    status: 'success',
  };
  // Changed by the decision below. Afterwards the list filtered by dispute comes back empty, while
  // a request without that filter still finds the order, now marked Rejected.
  let is_dispute = 'Yes';
  const answers: Answers = {
    'admin.recharges': ({ dispute }) => ({
      results: dispute && is_dispute !== 'Yes' ? [] : [{ ...order, is_dispute }],
    }),
    'admin.recharge_dispute'() {
      is_dispute = 'Rejected';
      return { message: 'Dispute rejected.' };
    },
  };
  const { page, asked } = await openApp(site, admin, answers, { width: 1280 });
  await page.goto('/#/admin/disputes?open=A4');
  await button(page, 'Reject').click();
  await button(page.getByRole('dialog'), 'Reject').click();
  await page.getByRole('dialog').getByText('Dispute rejected.').waitFor();
  await page.keyboard.press('Escape');
  await page.getByText('No transactions for this filter.').waitFor();
  await page.getByRole('heading', { name: '₹199.00' }).waitFor();
  const decisions = asked.filter(({ call }) => call === 'admin.recharge_dispute');
  // Exactly one decision was sent, and it names the order by its id 4, not by the 'A4' from the
  // address.
  assert.deepEqual(
    decisions.map(({ id, decision }) => [id, decision]),
    [[4, 'reject']],
  );
});

test('a paper says of which days and filters its rows are', async () => {
  const { page } = await openKit('story&from=2026-01-05&to=2026-01-31&status=pending&q=98');
  // Print styles apply only under this medium, and waitFor needs the line to be visible.
  await page.emulateMedia({ media: 'print' });
  await page.getByText('05 Jan 2026 to 31 Jan 2026 · Status: pending · “98”').waitFor();
});
