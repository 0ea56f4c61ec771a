import { rupees, short_rupees } from '../../contract/money.ts';
import { fetch_one, fetch_value } from '../database/sql.ts';
import { ApiException } from '../frame/answer.ts';
import { long_time, moment } from '../frame/clock.ts';
import { like, param, raw_param } from '../frame/input.ts';
import type { Movement, Owner } from './ledger.ts';

type Earlier = Record<'user' | 'amount' | 'date_time' | 'remark', string>;

/** By which banks know a transfer: 12 digits by UPI and IMPS, up to 22 signs by NEFT and RTGS. */
export const bank_references = (text: string): string[] =>
  (text.match(/[a-z0-9]{12,22}/gi) ?? []).filter((word) => word.replace(/\D/g, '').length >= 8);

// Both stop somebody whose money would leave for the second time. Only callers that can answer (`asks`) are asked; `sure`
// is the question that he has read. Call them with the account locked, so that of two calls at once the second is asked.

function ask(question: string): void {
  if (raw_param('sure') !== question) throw new ApiException(question, 'DOUBT');
}

/** A bank reference that a clerk types stands at another payout or credit. */
export async function ask_if_paid(typed: string[], payout = 0): Promise<void> {
  if (param('asks') !== '1') return;
  for (const reference of typed) {
    const before = await fetch_one<Earlier>(
      `SELECT user, amount, date_time, remark FROM paymentreq
       WHERE status = 'success' AND id <> ? AND (reference = ? AND mode = 'PAYOUT' AND type = 'debit'
         OR reference LIKE 'ADJ%' AND type = 'credit' AND remark LIKE ?)
       ORDER BY id DESC LIMIT 1`,
      [payout, reference, like(reference)],
    );
    if (!before) continue;
    const { user, amount, date_time, remark } = before;
    return ask(
      `${reference} stands at an earlier payment already.\nRs.${amount}, @${user}, ${long_time(moment(date_time))}: "${remark}"`,
    );
  }
}

/** The same was moved by the same hand within the hour: its sender may not have seen that it went. */
export async function ask_if_moved(
  { username }: Owner,
  { type, amount, mode, counterparty = username }: Movement,
): Promise<void> {
  if (param('asks') !== '1') return;
  const time = await fetch_value<string>(
    `SELECT DATE_FORMAT(date_time, '%r') FROM paymentreq
     WHERE user = ? AND date_time > NOW() - INTERVAL 1 HOUR AND mode = ? AND type = ? AND amount = ? AND bank = ?
     ORDER BY id DESC LIMIT 1`,
    [username, mode, type, rupees(amount), counterparty],
  );
  if (time) ask(`Already done: Rs.${short_rupees(amount)} at ${time}. Go on only if you want it twice.`);
}
