/*
 * Runs `sendPurchase` against made-up answers and refusals, with no service behind them. Each case
 * pairs a `Send` with the end it must lead to, and `endOf` flattens that end into a short string,
 * so one table can cover orders, thrown refusals and "unknown" alike.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { ApiAnswer, ClientErrorCode } from '../../contract/answer.ts';
import { ApiError } from '../frame/api.ts';
import { type Send, sendPurchase } from './purchase.ts';

const accepts = (results: unknown) => async () => ({ status: true, message: 'Said', results });
/**
 * Rejects only when called, so building the table leaves no unhandled rejection. The HTTP status
 * is the same throughout: cases differ by code and results alone.
 */
const refuses = (results: unknown, code?: ClientErrorCode) => () =>
  Promise.reject(new ApiError('Said', code, 200, results));

/**
 * A thrown failure becomes "refused", and "unknown" passes through. An order lists its state and
 * the flags that are true: `{ state: 'failed', returned: true }` gives "failed, returned", while
 * `returned: false` leaves just "failed".
 */
async function endOf(send: Send) {
  const end = await sendPurchase(send, { confirmed_debit: 0 }).catch(() => 'refused' as const);
  if (typeof end === 'string') return end;
  return [end.state, end.returned && 'returned', end.held && 'held'].filter(Boolean).join(', ');
}

test('every answer to a purchase says where the money is', async () => {
  const cases: [string, Send, string][] = [
    ['sold', accepts({ state: 'success' }), 'success'],
    ['an activation without results', accepts(null), 'success'],
    ['accepted, undecided', accepts({ state: 'pending' }), 'pending'],
    ['a word that is new', accepts({ state: 'processing' }), 'pending'],
    ['a gift card on its way', accepts({ status: 'pending' }), 'pending'],
    ['refused by the provider', refuses({ state: 'failed' }), 'failed, returned'],
    ['a gift card that was not issued', refuses({ status: 'failed' }), 'failed, returned'],
    ['a search that found no PAN, in its history', accepts({ status: 'Rejected' }), 'failed, returned'],
    ['refunded without a state', refuses({ order_id: 'B1', refunded: true }), 'failed, returned'],
    ['refused, and it was free', refuses({ state: 'failed', refunded: false }), 'failed'],
    ['refused with the money held', refuses({ state: 'pending' }), 'pending, held'],
    ['a short wallet', refuses(null, 'LOW_BALANCE'), 'refused'],
    ['a wrong PIN', refuses(null, 'BAD_PIN'), 'refused'],
    ['no answer', refuses(undefined, 'NETWORK'), 'unknown'],
    ['a page in place of an answer', refuses(undefined, 'BAD_RESPONSE'), 'unknown'],
    ['the service broke down', refuses(null, 'SERVER_ERROR'), 'unknown'],
    ["a proxy's JSON", async () => ({ message: 'Gateway Timeout' }) as ApiAnswer, 'unknown'],
  ];
  // The name is the assertion's message, so a mismatch tells which case broke.
  for (const [name, send, end] of cases) assert.equal(await endOf(send), end, name);
});
