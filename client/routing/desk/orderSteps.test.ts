/*
 * Checks orderSteps against one long made-up order and a few endings. The helpers build wallet
 * movements and provider calls on a fixed day, so that each expected title and time can be read
 * off the events.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { OrderEvent } from '../../../contract/order-desk.ts';
import { orderSteps } from './orderSteps.ts';

const at = (clock: string) => `2026-01-05 ${clock}`;
/**
 * RT1 plays the buyer, whose movements are the order's own money; for any other name the movement
 * counts as a commission.
 */
const money = (clock: string, side: 'debit' | 'credit', username: string, amount: string): OrderEvent => ({
  at: at(clock),
  kind: 'money',
  side,
  username,
  amount,
  balance: '100.00',
  commission: username !== 'RT1',
});
/**
 * The question goes out at 15:00:00 and "at" is when its answer came. An empty word also leaves
 * "came" empty, which stands for no answer.
 */
const asked = (clock: string, word: string, what: 'Recharge' | 'Status' = 'Status'): OrderEvent => ({
  at: at(clock),
  since: at('15:00:00'),
  kind: 'call',
  what,
  provider: 'One',
  word,
  message: '',
  sent: 'a',
  came: word && 'b',
});

test('an order is told in few steps, whatever happened to it', () => {
  // Eleven events become ten steps: the first call splits into sent and answered, the two PENDING
  // answers merge, and the two credits of 0.60 and 0.40 become one payment of ₹1.00.
  const events: OrderEvent[] = [
    money('15:00:00', 'debit', 'RT1', '196.01'),
    asked('15:00:01', '', 'Recharge'),
    asked('15:05:00', 'PENDING'),
    asked('15:10:00', 'PENDING'),
    asked('15:15:00', 'SUCCESS'),
    money('15:15:00', 'credit', 'DT1', '0.60'),
    money('15:15:00', 'credit', 'SD1', '0.40'),
    { at: at('15:16:00'), kind: 'callback', provider: 'One', came: '{"status":"FAILED"}', proven: false },
    money('15:20:00', 'credit', 'RT1', '196.01'),
    money('15:20:00', 'debit', 'DT1', '0.60'),
    { ...money('09:00:00', 'debit', 'RT1', '196.01'), at: '2026-01-06 09:00:00' },
  ];
  const told = orderSteps({ events, asked_again: false, scheduler_silent: false }, { status: 'success' });
  // A provider may take 45 seconds to answer, or not to.
  assert.deepEqual([told[1]?.note, told[2]?.note], ['15:00:00', '15:00:01']);
  const titles = told.map(({ title }) => title);
  assert.deepEqual(titles, [
    'Wallet debited ₹196.01',
    'Sent to One',
    'No answer that could be read',
    'Asked One 2 times: PENDING',
    'Asked One: SUCCESS',
    'Commissions paid: ₹1.00',
    'Report in the name of One, not proven',
    '₹196.01 back in the wallet',
    'Commissions taken back: ₹0.60',
    'Charged again ₹196.01',
  ]);
  // The same events with a pending order gain one closing step. The last real one fell on the next
  // day, so its time carries the date.
  const [last, ahead] = orderSteps(
    { events, asked_again: false, scheduler_silent: false },
    { status: 'pending' },
  ).slice(-2);
  assert.equal(last?.note, '06 Jan 2026, 09:00:00 · balance ₹100.00');
  assert.equal(ahead?.title, 'Waits for a report or a decision');
  // A silent scheduler is told only where the order would otherwise be asked about again, hence
  // asked_again is true here.
  const stopped = orderSteps({ events, asked_again: true, scheduler_silent: true }, { status: 'pending' });
  assert.equal(stopped.at(-1)?.title, 'Not asked about at present');
  // An order that was not sent gives one step and not the usual pair, and then waits for its turn.
  const inLine = [asked('15:00:01', 'Not sent', 'Recharge')];
  const waiting = orderSteps(
    { events: inLine, asked_again: true, scheduler_silent: false },
    { status: 'pending' },
  );
  assert.deepEqual(
    waiting.map(({ title }) => title),
    ['Not sent to One', 'Waits for its turn'],
  );
});
