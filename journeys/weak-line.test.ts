/*
 * Buys tokens and pays a bill over a line that loses answers, to prove that a repeated call is not
 * booked twice. The app is opened at the address of `weakLine` and not of the world; `payments`
 * keeps each try that came through, and the database tells how many debits were made.
 */
import assert from 'node:assert/strict';
import { type AddressInfo, connect, createServer } from 'node:net';
import test, { after } from 'node:test';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { reads, tap, tapPin } from './hands.ts';

const world = await start_world();
const { retailer } = world.accounts;
const browser = await openBrowser();

/**
 * A line to the service that ends before the first answer to each payment, as a phone's does when it changes its
 * network. The browser then sends the call again by itself, which it never does after `route.abort`.
 */
async function weakLine() {
  const payments: string[] = [];
  const line = createServer((phone) => {
    const service = connect(Number(new URL(world.url).port), 'localhost');
    let lost = false;
    // The call is passed on before the line is cut, so the service does its work and only the
    // answer is lost.
    phone.on('data', (call) => {
      service.write(call);
      const payment = /"action":"(\w+)".*"t_pin"/.exec(call.toString())?.[1];
      if (!payment) return;
      // The first 'purchase' is not in the list yet, so its answer is lost; the second is, and
      // gets through. `lost` belongs to one connection, `payments` to them all.
      lost = !payments.includes(payment);
      payments.push(payment);
    });
    service.on('data', (answer) => (lost ? phone.destroy() : phone.write(answer)));
    phone.on('error', () => {}).on('close', () => service.destroy());
    service.on('error', () => {}).on('close', () => phone.destroy());
  });
  await new Promise<void>((ready) => line.listen(0, 'localhost', ready));
  after(() => line.close());
  return { payments, url: `http://localhost:${(line.address() as AddressInfo).port}` };
}

test('what one tap buys is sold once, also when the line ends and the browser sends the call again', async () => {
  const { payments, url } = await weakLine();
  const { page } = await openTab(browser, url, retailer.app_token);
  await page.goto('/#/user/tokens');
  await page.getByRole('tab', { name: 'Buy tokens' }).click();
  await tap(page, 'Buy now');
  await tapPin(page, retailer.t_pin);
  await reads(page, 'Tokens purchased');

  await page.goto('/#/user/bills?c=ELECTRICITY');
  await tap(page, 'City Power');
  await page.getByLabel('Consumer number').fill('5100000010');
  await tap(page, 'Fetch bill');
  await tap(page, 'Pay ₹450.00');
  await tapPin(page, retailer.t_pin);
  await reads(page, 'Bill paid');

  // Four tries reached the service, two for each payment, yet the count below must be 2.
  assert.deepEqual(payments, ['purchase', 'purchase', 'pay_bill', 'pay_bill']);
  const paid =
    "SELECT COUNT(*) FROM paymentreq WHERE user = ? AND type = 'debit' AND date_time > NOW() - INTERVAL 5 MINUTE";
  assert.equal(await world.sql.fetch_value(paid, [retailer.username]), 2);
});
