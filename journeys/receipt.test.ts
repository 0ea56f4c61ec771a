/*
 * Opens a receipt in the app, lets it share, print or save, and checks what reached the device.
 * The fakes for sharing, serial, Bluetooth and the phone's plugins live in the browser page and
 * log into the global `given`, which the tests read back over the page. `openReceipt` has to
 * install them before it navigates, because the app must find them from its start.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { openApp, person } from './app.ts';
import { openSite } from './site.ts';

const site = await openSite();

const seller = { 'user.app_info': () => ({ results: { site_name: 'Kavro', web_mob1: '1800 200 300' } }) };

/** The seller's phone or desk with a receipt open. `devices` runs before the app and puts fake ones in place. */
async function openReceipt(devices: () => void) {
  const { page, troubles } = await openApp(site, person('retailer'), seller);
  // The function is sent to the page as source text, so a fake can use nothing from this file
  // except its types.
  await page.addInitScript(devices);
  await page.goto('/#/kit');
  await page.getByRole('button', { name: 'Share receipt' }).first().click();
  const receipt = page.getByRole('dialog', { name: 'Receipt' });
  await receipt.getByText('₹12,188.97').waitFor();
  return { page, receipt, troubles, tap: (name: string) => receipt.getByRole('button', { name }).click() };
}

/** What the fake devices were given. */
const given = (page: Page) => page.evaluate(() => (globalThis as unknown as { given: unknown[] }).given);
/**
 * Latin-1 gives one character per byte, so printer commands can be compared as strings: byte 200
 * stays `\xc8`.
 */
const latin = (bytes: unknown) => Buffer.from(bytes as number[]).toString('latin1');

test('a receipt is shared as picture and text, without what the seller earns and owns', async () => {
  const { page, tap, receipt, troubles } = await openReceipt(() => {
    const [shares, drawn]: [unknown[], string[]] = [[], []];
    Object.assign(globalThis, { given: shares });
    const pen = CanvasRenderingContext2D.prototype;
    const write = pen.fillText;
    // Words cannot be read back out of a finished picture, so they are noted while they are drawn.
    // The real `fillText` still runs, which keeps the picture whole.
    pen.fillText = function (text, ...place) {
      drawn.push(text);
      write.call(this, text, ...place);
    };
    Object.assign(navigator, {
      canShare: () => true,
      share: async ({ text, files }: { text: string; files: File[] }) => {
        // Decoding fails unless the file is a real image, and the width comes from the decoded
        // picture.
        const picture = await createImageBitmap(files[0]!);
        shares.push({ text, name: files[0]!.name, width: picture.width, drawn: drawn.join(' ') });
      },
    });
  });
  await tap('Share');
  await receipt.getByText('Shared').waitFor();
  // The whole record is compared, so an extra line fails too. The open receipt shows ₹12,188.97,
  // and that amount must appear neither in the text nor in the picture.
  assert.deepEqual(await given(page), [
    {
      text: [
        'Kavro · Jio',
        'Amount: ₹299.00',
        'Status: Success',
        'Date: 05 Jan 2026, 15:59',
        'Operator: Jio',
        'Number: 9876543210',
        'Order ID: 260105155900A1B2',
        '',
        'Sent from Kavro',
      ].join('\n'),
      name: 'Kavro-260105155900A1B2.png',
      width: 720,
      drawn: [
        'SUCCESS ₹299.00 Jio',
        'Date 05 Jan 2026, 15:59 Operator Jio Number 9876543210 Order ID 260105155900A1B2',
        'Thank you for using Kavro Help: 1800 200 300',
      ].join(' '),
    },
  ]);
  assert.deepEqual(troubles, []);
});

test('a receipt is printed on 58 and 80 mm paper over a serial port', async () => {
  const { page, receipt, tap } = await openReceipt(() => {
    const prints: number[][] = [];
    Object.assign(globalThis, { given: prints });
    const port = {
      // Opening starts a new list and a new stream, so one print does not run into the next and
      // `at(-1)` is the latest. A closed stream could not be written again.
      async open() {
        const print: number[] = [];
        prints.push(print);
        Object.assign(port, {
          writable: new WritableStream<Uint8Array>({ write: (bytes) => void print.push(...bytes) }),
        });
      },
      close: async () => {},
    };
    // `navigator.serial` has a getter and no setter, so it is defined and not assigned. The port
    // is offered as already permitted, and no chooser opens.
    Object.defineProperty(navigator, 'serial', { value: { getPorts: async () => [port] } });
  });
  const print = async () => {
    await tap('Print by Bluetooth');
    await receipt.getByText('Print sent!').waitFor();
    return latin((await given(page)).at(-1));
  };
  await tap('Print');

  const narrow = await print();
  // ESC @ resets the printer at the start; eight line feeds push the paper out before the closing
  // cut command.
  assert.ok(narrow.startsWith('\x1b@') && narrow.endsWith(`${'\n'.repeat(8)}\x1dVB\0`));
  assert.ok(narrow.includes('Rs.299.00\n'));
  // Name and value fill one line of 58 mm paper: 4 + 28 = 32 characters. On 80 mm below it is 15 +
  // 33 = 48.
  assert.ok(narrow.includes(`Shop${'Asha Telecom'.padStart(28)}\n`));
  assert.doesNotMatch(narrow, /balance/i);

  await receipt.getByLabel('Paper').selectOption('80 mm');
  await receipt.getByLabel('Also print my commission and wallet balance').check();
  assert.ok((await print()).includes(`Closing balance${'Rs.12,188.97'.padStart(33)}\n`));

  // The paper is still 80 mm: 72 bytes of 8 dots make 576 dots across. The low byte comes first,
  // so `\x48\0` is 72 and `\xc8\0` is 200.
  await receipt.getByLabel('Print as').selectOption('Picture (Bengali / Hindi names)');
  // Lines of 72 bytes, 200 of them in the first band.
  assert.ok((await print()).startsWith('\x1b@\x1dv0\0\x48\0\xc8\0'));
});

test('a low-energy printer is chosen once and gets small pieces', async () => {
  const { page, receipt, tap } = await openReceipt(() => {
    const log: unknown[] = [];
    Object.assign(globalThis, { given: log });
    // This characteristic takes writes with response and has no method for the other kind, so
    // choosing the wrong one fails.
    const into = {
      properties: { write: true, writeWithoutResponse: false },
      writeValueWithResponse: async (bytes: Uint8Array) => void log.push(bytes.length),
    };
    // The first service has no characteristics and rejects. The search must go on to the second
    // one.
    const none = { getCharacteristics: () => Promise.reject(new DOMException('none', 'NotFoundError')) };
    const services = [none, { getCharacteristics: async () => [into] }];
    const gatt = {
      connected: false,
      connect: async () => Object.assign(gatt, { connected: true }),
      getPrimaryServices: async () => services,
    };
    const requestDevice = async () => {
      log.push('chosen');
      return { name: 'BT-58', gatt };
    };
    Object.defineProperty(navigator, 'bluetooth', { value: { requestDevice } });
  });
  await tap('Print');
  await receipt.getByText('Printer not in the list?').click();
  for (const _ of ['first', 'second']) {
    await tap('Search BLE printers');
    await receipt.getByText('Printed on BT-58').waitFor();
  }
  // A second choice of the printer would put another 'chosen' among the sizes. `Number('chosen')`
  // is NaN, NaN <= 100 is false, and the check below fails.
  const [chosen, ...sizes] = await given(page);
  assert.equal(chosen, 'chosen');
  assert.ok(sizes.length > 10 && sizes.every((size) => Number(size) <= 100));
});

test('the phone app prints on a paired printer, remembers it, and keeps receipts in Documents', async () => {
  const { page, receipt, tap } = await openReceipt(() => {
    const log: unknown[] = [];
    const printer = { address: '00:11', name: 'Counter' };
    const ThermalPrinter = {
      list: async () => ({ devices: [printer] }),
      async print({ address, data }: { address: string; data: string }) {
        // The log is empty for the first print and holds two entries afterwards, so the second
        // print fails with PAPER.
        if (log.length) throw Object.assign(new Error('Out of paper'), { code: 'PAPER' });
        log.push(address, atob(data).slice(0, 2));
      },
    };
    const Filesystem = { writeFile: async () => ({ uri: 'file:///receipt' }) };
    // The event's name is ignored, and the callback registered last becomes the global `back` that
    // the test calls.
    const App = { addListener: (_: string, back: () => void) => Object.assign(globalThis, { back }) };
    Object.assign(globalThis, {
      given: log,
      Capacitor: { isNativePlatform: () => true, Plugins: { ThermalPrinter, Filesystem, App } },
    });
  });
  await tap('Save');
  await receipt.getByText('Saved in Documents/Kavro/Kavro-260105155900A1B2.png').waitFor();

  await tap('Print');
  await receipt.getByLabel('Printer', { exact: true }).selectOption('Counter');
  await tap('Print on Counter');
  await receipt.getByText('Please take your receipt').waitFor();
  assert.deepEqual(await given(page), ['00:11', '\x1b@']);

  await page.evaluate(() => (globalThis as unknown as { back: () => void }).back());
  await receipt.waitFor({ state: 'hidden' });
  // Another receipt is opened, and this time no printer is selected: the button must already name
  // Counter.
  await page.getByRole('button', { name: 'Share receipt' }).nth(1).click();
  await tap('Print');
  await tap('Print on Counter');
  await receipt.getByText('Out of paper [PAPER]').waitFor();
});
