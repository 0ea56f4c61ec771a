/*
 * Checks how receipts are built from history rows and from result pages, and what their text, file
 * name, title and tone become. Rows go in with the columns of their list and the page address;
 * what comes out is compared as a whole or field by field. The cases centre on what must be left
 * out: blank values, repeated headings and the seller's own figures.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { serviceName } from '../logos/names.ts';
import { HISTORIES } from '../menu.ts';
import { receiptFromResult, receiptFromRow } from './build.ts';
import { receiptTone, titleWords } from './receipt.ts';
import { receiptFileName, receiptText } from './text.ts';

/**
 * Makes list columns from a short map of row key to heading.
 */
const columns = (keys: Record<string, string>) => Object.entries(keys).map(([k, h]) => ({ k, h }));

test('a row of the ledger becomes a receipt, and what leaves the shop holds none of the seller’s figures', () => {
  const receipt = receiptFromRow(
    {
      type: 'debit',
      status: 'SUCCESS',
      operator: 'prepaid_mobile',
      amount: 1250,
      order_id: 'TXN 12/34',
      date_time: '2026-01-05 15:04:09',
      number: '9876543210',
      debit_amt: '1219.5',
      debit_returned: '1219.5',
      margin: '30.50',
      paid: '1219.50',
      old_balance: '2000',
      fee: 'free',
      again: 'x',
      note: 'null',
      papers: [{ name: 'PAN' }],
      opening_balance: '-',
      closing_balance: '780.5',
    },
    columns({
      date_time: 'Date',
      number: 'Number',
      amount: 'Amount',
      debit_amt: 'Charged',
      debit_returned: 'Returned',
      margin: 'Your commission',
      paid: 'Paid',
      old_balance: 'Opening',
      fee: 'Fee',
      again: 'FEE',
      note: 'Note',
      papers: 'Papers',
      closing_balance: 'Closing',
      act: '',
    }),
    '#/user/history',
  );
  // Left out are the second "Fee", which differs only in capitals, the note "null", the array of
  // papers, the column without a heading and the amount, which has a field of its own. The closing
  // balance also gets a fuller label than its column gave it.
  assert.deepEqual(receipt, {
    title: 'prepaid_mobile',
    status: 'SUCCESS',
    amount: '₹1,250.00',
    sign: '−',
    rows: [
      ['Date', '05 Jan 2026, 15:04'],
      ['Number', '9876543210'],
      ['Charged', '₹1,219.50'],
      ['Returned', '₹1,219.50'],
      ['Your commission', '₹30.50'],
      ['Paid', '₹1,219.50'],
      ['Opening', '₹2,000.00'],
      ['Fee', 'free'],
      ['Closing balance', '₹780.50'],
    ],
    id: 'TXN 12/34',
    svc: '',
  });
  // Six of the nine rows are private by their labels, among them "Paid" and "Opening"; only date,
  // number and fee remain.
  assert.equal(
    receiptText(receipt),
    [
      'Kavro · prepaid_mobile',
      'Amount: −₹1,250.00',
      'Status: Success',
      'Date: 05 Jan 2026, 15:04',
      'Number: 9876543210',
      'Fee: free',
      '',
      'Sent from Kavro',
    ].join('\n'),
  );
  // The space and the slash of the id each become an underscore, and the minus sign gives
  // "-debit".
  assert.equal(receiptFileName(receipt), 'Kavro-TXN_12_34-debit.png');
});

test('a top-up that failed or waits has added nothing', () => {
  // Only the type and the status vary here, so the sign can depend on nothing else.
  const sign = (status: string, type = 'credit') =>
    receiptFromRow({ type, status, amount: '500' }, [], '').sign;
  assert.deepEqual([sign('Success'), sign('Pending'), sign('Failed')], ['+', '', '']);
  // A payout leaves the wallet when it is asked for.
  assert.equal(sign('Pending', 'debit'), '−');
});

test('a receipt has the words of its list, and the year that the list leaves out', () => {
  const row = { date_time: '2026-01-05 15:04:09', kind: 'csf', margin: '0.00', commission: '20.00' };
  const cols = [
    { k: 'date_time', h: 'Date', r: () => '05 Jan, 15:04' },
    { k: 'kind', h: 'Type', r: () => 'Correction' },
    { k: 'margin', h: 'Your commission', r: () => '—' },
    // Of an order that failed.
    { k: 'commission', h: 'Commission', r: () => false },
  ];
  // The list's own words win for the type, but the date is written again with its year. A dash or
  // false from a column drops the row.
  assert.deepEqual(receiptFromRow(row, cols, '').rows, [
    ['Date', '05 Jan 2026, 15:04'],
    ['Type', 'Correction'],
  ]);
});

test('a row without a reference is named after the moment; one with a receipt of its own gives that', () => {
  const plain = receiptFromRow({ amount: 'as agreed' }, [], '');
  assert.equal(plain.title, 'Transaction');
  // With no operator or name in the row, the tab in the address gives the title.
  assert.equal(receiptFromRow({ amount: '5' }, [], '#/user/reports?tab=upiatm').title, 'UPI ATM');
  // The person stands in the rows: the customer reads first what was paid for.
  for (const [tab, title] of [
    ['utipan', 'PAN card'],
    ['paampan', 'PAN card'],
    ['findpan', 'Find PAN'],
    ['tokens', 'UTI tokens'],
    ['bankacc', 'Bank account'],
    ['commission', 'Asha'],
  ]) {
    // The same row goes through each tab: a service's title takes precedence over the name, while
    // the commission tab has none and falls back to "Asha".
    const row = { name: 'Asha', mode: 'Paper', amount: '107' };
    const receipt = receiptFromRow(row, columns({ name: 'Name' }), `#/user/reports?tab=${tab}`);
    assert.deepEqual([receipt.title, receipt.rows], [title, [['Name', 'Asha']]]);
  }
  assert.equal(plain.amount, 'as agreed');
  // Months count from 0 in Date, so this is 5 January; each part is padded to two digits.
  assert.equal(receiptFileName(plain, new Date(2026, 0, 5, 9, 4, 3)), 'Kavro-receipt-20260105090403.png');
  // On objects, strict equal compares identity: the stored receipt itself must come back, and the
  // row's amount of 5 is ignored.
  assert.equal(receiptFromRow({ __receipt: plain, amount: 5 }, [], ''), plain);
});

test('a receipt of any service says what was paid for', () => {
  /** Their rows name an operator, a brand or a shop. */
  const named = 'recharge dth googleplay giftcards shop shares'.split(' ');
  // The money histories are set aside, as they are not services.
  const { money, ...services } = HISTORIES;
  const nameless = Object.values(services)
    .flat()
    .filter((tab) => !named.includes(tab) && !serviceName({}, `#/user/reports?tab=${tab}`));
  // Comparing with an empty list, not a count, makes a failure name the tabs that have no title.
  assert.deepEqual(nameless, []);
});

test('a result page gives its reference and logo by the labels of its rows', () => {
  const receipt = receiptFromResult({
    title: 'DTH recharge',
    status: 'pending',
    amount: '₹299.00',
    rows: [
      ['Operator', 'Airtel'],
      ['Order ID', 'undefined'],
      ['Commission on this order', '₹7.47'],
      ['Transaction ID', 'T77'],
      ['Reference', ''],
    ],
  });
  // The text "undefined" and an empty value both count as missing, so the order id cannot serve as
  // reference and the transaction id does.
  assert.deepEqual(receipt.rows, [
    ['Operator', 'Airtel'],
    ['Commission on this order', '₹7.47'],
    ['Transaction ID', 'T77'],
  ]);
  assert.equal(receipt.id, 'T77');
  assert.equal(receipt.svc, '/operators/airtel%20dth.png');
});

test('titles and states are shown as words and tones', () => {
  // A single capital is enough to leave a title alone, underscores included.
  for (const [title, shown] of [
    ['prepaid__mobile', 'Prepaid Mobile'],
    ['airtel-dth 2', 'Airtel-Dth 2'],
    ['WBSEDCL bill_pay', 'WBSEDCL bill_pay'],
  ] as const) {
    assert.equal(titleWords(title), shown);
  }
  // The patterns match only from the start of the word, so "inactive" is not taken for "active". A
  // state that neither pattern knows counts as waiting.
  for (const [status, tone] of [
    ['', 'plain'],
    ['Successful', 'ok'],
    ['inactive', 'bad'],
    ['CANCELLED', 'bad'],
    ['processing', 'wait'],
  ] as const) {
    assert.equal(receiptTone(status), tone);
  }
});
