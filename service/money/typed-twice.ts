import { fetch_one } from '../database/sql.ts';
import { ApiException } from '../frame/answer.ts';
import { long_time, moment } from '../frame/clock.ts';
import { like, param, raw_param } from '../frame/input.ts';

type Earlier = Record<'user' | 'amount' | 'date_time' | 'remark', string>;

/** By which banks know a transfer: 12 digits by UPI and IMPS, up to 22 signs by NEFT and RTGS. */
export const bank_references = (text: string): string[] =>
  (text.match(/[a-z0-9]{12,22}/gi) ?? []).filter((word) => word.replace(/\D/g, '').length >= 8);

/**
 * Stops a clerk whose money would leave for the second time: a bank reference that he types stands at another payout or
 * credit. Only callers that can answer (`asks`) are asked; `sure` is the question that he has read. Call it with the
 * account locked, so that of two clerks at once the second one is asked.
 */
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
    const question = `${reference} stands at an earlier payment already.\nRs.${amount}, @${user}, ${long_time(moment(date_time))}: "${remark}"`;
    if (raw_param('sure') !== question) throw new ApiException(question, 'DOUBT');
    return;
  }
}
