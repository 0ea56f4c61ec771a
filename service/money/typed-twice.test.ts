/*
 * Drives the office's wallet adjustments and payout decisions on one started world and checks
 * which are carried out and which come back as a DOUBT question. A question is answered by sending
 * its text back in the field sure. Both tests write to the same ledger, and each step is judged by
 * the rows that the steps before it left, so their order matters.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { office_helpers } from '../../test/office.ts';
import { start_world } from '../../test/world.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const { admin } = office_helpers(world);

/**
 * Sorted, because either of two simultaneous calls may win; an answer without a code counts as OK.
 */
const codes = (answers: { code?: string }[]) => answers.map(({ code }) => code ?? 'OK').toSorted();

test('a bank reference pays once, by hand or as a payout, unless its clerk has read of the first payment', async () => {
  const credit = (remark: string, fields = {}) =>
    admin('wallet_adjust', { id: retailer.id, type: 'credit', amount: 2500, remark, asks: 1, ...fields });
  const transfer = 'SBIN324361234567';
  // The remarks differ, but both hold the same 16-character reference, and that is what is
  // compared.
  const both = await Promise.all([credit(`NEFT ${transfer}`), credit(transfer)]);
  assert.deepEqual(codes(both), ['DOUBT', 'OK']);

  const bank = JSON.stringify({ beneficiary_name: 'Asha', account_no: '123456789', ifsc: 'SBIN0000001' });
  await world.sql.execute('UPDATE loginusers SET bank_details = ? WHERE id = ?', [bank, retailer.id]);
  await world.call('wallet', 'payout_request', { amount: 1000, t_pin: retailer.t_pin }, retailer);
  const [{ id }] = (await admin('payout_list')).results;
  const pay = (fields = {}) =>
    admin('payout_decide', { id, decision: 'approve', utr: transfer, asks: 1, ...fields });
  const { code, message } = await pay();
  assert.equal(code, 'DOUBT');
  assert.match(message, /^SBIN324361234567 stands at an earlier payment already\.\nRs\.2500\.00, @RT/);
  assert.equal((await pay({ sure: message })).status, true);

  const other = { id: second_retailer.id };
  // The search goes over all accounts and takes the newest row, so it now names the payout's
  // 1010.00 and no longer the credit of 2500.
  assert.match((await credit(transfer, other)).message, /\nRs\.1010\.00, /);
  // Who cannot answer is not asked, and neither is anybody about money that comes back.
  assert.equal((await credit(transfer, { ...other, asks: '' })).status, true);
  assert.equal((await credit(transfer, { type: 'debit' })).status, true);
});

test('the same sum is asked about within the hour, unless its bank reference is another one', async () => {
  const adjust = (fields = {}) =>
    admin('wallet_adjust', {
      id: retailer.id,
      type: 'credit',
      amount: 70,
      remark: 'cash',
      asks: 1,
      ...fields,
    });
  // These remarks hold no bank reference, so account, mode, type, amount and counterparty decide,
  // and the spelling of the remark does not matter.
  const both = await Promise.all([adjust(), adjust({ remark: 'Cash' })]);
  assert.deepEqual(codes(both), ['DOUBT', 'OK']);
  const { message: sure } = await adjust();
  assert.match(sure, /^Already done: Rs\.70 at /);
  assert.equal((await adjust({ sure })).status, true);
  // What is taken back is another thing, until it is taken twice.
  assert.equal((await adjust({ type: 'debit' })).status, true);
  assert.equal((await adjust({ type: 'debit' })).code, 'DOUBT');

  const remark = 'NEFT HDFC324361234568';
  // A new reference lets the same 70 pass unasked; typed again, it raises the question about the
  // reference.
  assert.equal((await adjust({ remark })).status, true);
  const { message: read } = await adjust({ remark });
  assert.match(read, /^HDFC324361234568 stands at/);
  assert.equal((await adjust({ remark, sure: read })).status, true);
});
