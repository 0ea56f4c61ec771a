/*
 * Checks the ESC/POS text output and the layout beneath it. The bytes are turned back into text
 * with named commands, so an expected receipt can be read line by line; the other tests look at
 * size and wrapping, at blocks left out, and at which receipts ASCII can express.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Receipt } from '../receipt.ts';
import { canWrite, escposText } from './escpos.ts';
import { type PrintHeader, receiptPrintLayout } from './layout.ts';

/**
 * Each row tries one rule: the odd spaces and small letters of the mobile label must still match a
 * customer label, the Bengali name becomes five question marks, and the 34-letter reference is too
 * long for one line.
 */
const receipt: Receipt = {
  title: 'prepaid_mobile',
  status: 'success',
  amount: '₹1,250.00',
  sign: '',
  rows: [
    ['Operator', 'Airtel'],
    [' mobile number ', '98765 43210'],
    ['Customer', 'রাহুল'],
    ['Reference given by the operator', 'BR0009182736455463728190ABCDEFGHIJ'],
  ],
  svc: '',
};
/**
 * The owner differs from the shop only in capitals, so no `Name` line is expected. Empty email and
 * website give no lines, and the dash in the timings must come out as ASCII.
 */
const header: PrintHeader = {
  company: 'Kavro',
  phones: ['111', '222'],
  email: '',
  website: '',
  timings: '10–6',
  shop: 'Corner Shop',
  owner: 'CORNER SHOP',
  shopMobile: '9000000001',
};

/**
 * A command that is not in this table stays as raw characters in the text and makes the comparison
 * fail.
 */
const COMMANDS = Object.entries({
  '<reset>': '\x1b@',
  '<left>': '\x1ba\x00',
  '<centre>': '\x1ba\x01',
  '<b>': '\x1bE\x01',
  '</b>': '\x1bE\x00',
  '<inv>': '\x1dB\x01',
  '</inv>': '\x1dB\x00',
  '<x00>': '\x1d!\x00',
  '<x01>': '\x1d!\x01',
  '<x11>': '\x1d!\x11',
  '<x22>': '\x1d!\x22',
  '<cut>': '\x1dVB\x00',
});

/** The bytes with each command by its name. */
const readable = (bytes: Uint8Array) =>
  COMMANDS.reduce(
    (text, [name, command]) => text.replaceAll(command, name),
    Buffer.from(bytes).toString('latin1'),
  );

/** One line of 58 mm paper. */
const across = (left: string, right: string) => left + right.padStart(32 - left.length);

// The time is cut out because it depends on the clock. Closing commands show at the start of the
// next line, as they are sent after the line feed. The long reference is cut at 30 letters (32
// columns less 2), leaving `GHIJ`. The eight feeds at the end give seven empty strings, since the
// first one ends the line with `<left>`.
test('a receipt on 58 mm paper, command by command', () => {
  const printed = readable(escposText(receipt, 58, header));
  assert.deepEqual(printed.replace(/(?<=Printed on).*/, ' …').split('\n'), [
    '<reset><centre><b><x22>Kavro',
    `<x00></b><left>${'='.repeat(32)}`,
    '<centre><b><x00>Phone: 111, 222',
    `<x00></b><left>${'='.repeat(32)}`,
    '<left><inv><b>        PAYMENT RECEIPT         ',
    '</b></inv><centre><b><x00>SHOPKEEPER DETAILS',
    `<x00></b><left>${across('Shop', 'Corner Shop')}`,
    `<left>${across('Mobile', '9000000001')}`,
    `<left>${'-'.repeat(32)}`,
    '<centre><b><x00>CUSTOMER DETAILS',
    `<x00></b><left>${across(' mobile number ', '98765 43210')}`,
    `<left>${across('Customer', '?????')}`,
    `<left>${'-'.repeat(32)}`,
    '<centre><b><x00>TRANSACTION DETAILS',
    '<x00></b><centre><b><x01>Prepaid Mobile',
    '<x00></b><centre><b><x11>Rs.1,250.00',
    '<x00></b><centre><b><x00>** SUCCESS **',
    `<x00></b><left>${'='.repeat(32)}`,
    `<left>${across('Operator', 'Airtel')}`,
    '<left>Reference given by the operator',
    across('', 'BR0009182736455463728190ABCDEF'),
    across('', 'GHIJ'),
    `<left>${'-'.repeat(32)}`,
    '<left>Printed on …',
    `<left>${'='.repeat(32)}`,
    '<centre><b><x00>Thank you! Visit again',
    '<x00></b><centre></b><x00>Help line: 111',
    '<x00></b><centre></b><x00>10-6',
    '<x00></b><centre></b><x00>Please keep this receipt safe.',
    '<x00></b><centre></b><x00>Computer generated receipt',
    '<x00></b><left>',
    ...Array(7).fill(''),
    '<cut>',
  ]);
});

// The name has 19 letters. The largest size allows 10 on 58 mm paper (32 / 3) and 16 on 80 mm (48
// / 3), so both step down to double size. That leaves 16 letters a line on the narrow paper, where
// `Kendra` wraps, and 24 on the wide one, where all fits.
test('a long company name is printed smaller and wrapped; wide paper takes longer lines', () => {
  const company = 'Grameen Seva Kendra';
  const top = (paper: 58 | 80) => readable(escposText(receipt, paper, { ...header, company })).split('\n');
  assert.deepEqual(top(58).slice(0, 2), ['<reset><centre><b><x11>Grameen Seva', 'Kendra']);
  assert.equal(top(80)[0], `<reset><centre><b><x11>${company}`);
  assert.ok(top(80).includes(`<left><inv><b>${' '.repeat(16)}PAYMENT RECEIPT${' '.repeat(17)}`));
});

// Without a header the product name stands in for the company, and the contact lines go together
// with the rule below them.
test('a shop and site without details leave out their blocks and rules', () => {
  const lines = receiptPrintLayout({ ...receipt, rows: [['Mobile No.1', '5']], amount: '', status: '' });
  assert.deepEqual(
    lines.slice(0, 6).map((line) => ('text' in line ? line.text : line.kind)),
    ['Kavro', 'rule', 'PAYMENT RECEIPT', 'TRANSACTION DETAILS', 'Prepaid Mobile', 'rule'],
  );
  // `Mobile No.1` only begins like a customer label. Labels are compared whole, so the row stays
  // among the transaction details.
  assert.deepEqual(lines[6], { kind: 'pair', label: 'Mobile No.1', value: '5' });
});

// The plain receipt passes in spite of its rupee sign and dash, since both can be spelt in ASCII.
// The Hindi shop name shows that the header is checked as well as the rows.
test('a receipt that a printer has no letters for is known before it is printed', () => {
  const plain = { ...receipt, rows: receipt.rows.filter(([label]) => label !== 'Customer') };
  assert.deepEqual([canWrite(receipt, header), canWrite(plain, header)], [false, true]);
  assert.equal(canWrite(plain, { ...header, shop: 'आशा टेलीकॉम' }), false);
});
