// IMB has no webhook: the member's screen, the job and the administrator ask, and the first to learn the end settles.

import type { Condition } from '../../database/conditions.ts';
import { fetch_all } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { lines_about } from '../../frame/cron.ts';
import { text_in, value_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { margin_shares } from '../../money/margins.ts';
import { order_with_buyer, type PaidOrder } from '../../money/order-kind.ts';
import { ALREADY_PROCESSED, fail_order, succeed_order } from '../../money/order-life.ts';
import { imb_call, imb_configured, imb_data, imb_ok } from './imb.ts';
import {
  ACCOUNT_REQUESTS,
  type AccountRequest,
  type Customer,
  REQUEST_ROWS,
  short_name,
} from './requests.ts';
import { imb_price_for, imb_settings } from './settings.ts';

/** `detail` is IMB's `data`; `only` is what else must still hold of the row. */
export type Verdict = {
  /**
   * These are not the words of the table, where a failed request is stored as "Failed".
   */
  status: 'Success' | 'Failure';
  detail?: unknown;
  message: string;
  /**
   * Takes effect for a Failure only; `imb_settle` does not hand it on for a Success.
   */
  only?: Condition;
};

/**
 * Compared in lower case and as whole words. A word in neither list leaves the request pending
 * unless one of the flags below decides.
 */
const CREATED = ['success', 'created', 'completed', 'active'];
const REFUSED = ['failed', 'rejected', 'cancelled', 'canceled', 'expired', 'refunded'];

/**
 * Null means the end is not known: no request id, a call without success, or a word that decides
 * nothing. The request then stays pending and no money moves.
 */
async function imb_status_from_provider({ request_id }: AccountRequest): Promise<Verdict | null> {
  if (!request_id) return null;
  const answer = await imb_call('GET', `/status/${encodeURIComponent(request_id)}`, undefined, 30);
  // An unsuccessful answer speaks of this call, not of the account, so it must not fail the
  // request.
  if (!imb_ok(answer)) return null;
  const detail = answer.json.data;
  const word = imb_data(answer, 'account_status').toLowerCase();
  // Takes true, 1 and their text forms alike; a missing flag becomes "undefined" and does not
  // match.
  const is = (flag: string) => /^(true|1)$/.test(String(value_in(detail, flag)));
  // The completed flag counts only together with an account number. Success is tested first, so
  // "active" wins over a set `is_refunded`.
  if (CREATED.includes(word) || (is('is_completed') && imb_data(answer, 'account_number')))
    return { status: 'Success', detail, message: 'Account created' };
  // With the refund flag set and no status word, the message reads "Account opening failed".
  if (REFUSED.includes(word) || is('is_refunded'))
    return { status: 'Failure', detail, message: `Account opening ${word || 'failed'}` };
  return null;
}

type Ending = { remark: string; response: string; only?: Condition };

/**
 * The one way a request fails, for `apply_for_account` and `imb_settle` alike, so the refund text
 * is the same for both. The result tells whether this call ended the order.
 */
export const fail_request = (order: PaidOrder, customer: Customer, { remark, response, only }: Ending) =>
  fail_order(order, {
    set: { remark: cut(remark, 255), response, updated_at: now() },
    only,
    refund: `Bank account opening REFUND: ${short_name(customer)} - ${order.order_id}`,
  });

/** The member's price is what he paid: his type may have changed since. */
function imb_commission({ owner, order_id, price }: PaidOrder, customer: Customer) {
  const settings = imb_settings();
  return margin_shares(owner, {
    parents: 4,
    // Prices every account from the settings read above, so one settlement does not mix two
    // versions of them.
    price: (account) => imb_price_for(account, settings),
    paid: price,
    remark: () => `Bank account opening Commission: ${short_name(customer)} - ${order_id}`,
  });
}

/** Ends a request as the verdict says and tells what happened; null when it had ended before. */
export async function imb_settle(
  row: AccountRequest,
  { status, detail, message, only }: Verdict,
): Promise<string | null> {
  const order = await order_with_buyer(ACCOUNT_REQUESTS, row);
  const ending = { remark: message, response: write_json(detail ?? {}) };
  if (status === 'Failure')
    return (await fail_request(order, row, { ...ending, only })) ? 'pending -> failed, refunded' : null;
  // A field that is missing from `detail` is stored as empty text, and a longer value is cut to
  // the given width.
  const told = (field: string, width: number) => cut(text_in(detail, field).trim(), width);
  const set = {
    ...ending,
    account_no: told('account_number', 40),
    ifsc: told('ifsc_code', 20),
    cif: told('cif_number', 40),
    bank_name: told('bank_name', 120),
    branch: told('branch', 255),
    updated_at: now(),
  };
  // The commissions are worked out first and handed over with the change, so a request that had
  // already ended is not reported as paid.
  const moved = await succeed_order(order, { set, shares: await imb_commission(order, row) });
  return moved ? 'pending -> success, commissions paid' : null;
}

/** Asks IMB about one request and settles it. */
export async function imb_check(row: AccountRequest): Promise<string> {
  // Spares the call to IMB when the row in hand has already ended. A row that ends during the call
  // is caught below, where `imb_settle` gives null.
  if (row.status !== 'Pending') return ALREADY_PROCESSED;
  const verdict = await imb_status_from_provider(row);
  return verdict ? ((await imb_settle(row, verdict)) ?? ALREADY_PROCESSED) : 'still pending';
}

/**
 * Null and empty text both count as no link. The job's query and the `only` of `NEVER_BEGUN` share
 * it, so a link stored after the rows were read still prevents the refund.
 */
const WITHOUT_LINK = "COALESCE(request_id, '') = ''";

/** The service stopped between the debit and IMB's answer: nobody ever got a link. */
const NEVER_BEGUN: Verdict = {
  status: 'Failure',
  message: 'Bank service did not answer.',
  only: [WITHOUT_LINK],
};

/**
 * Takes pending requests once they are ten minutes old, leaving time for `apply_for_account` to
 * finish. Those with a request id are dropped after ten days, those without are taken at any age:
 * at twelve days the first kind is skipped and the second refunded. The random order keeps the
 * same rows from filling the limit on each run.
 */
export async function job_imb_accounts(limit: number, over: AbortSignal): Promise<string[]> {
  if (!(await imb_configured())) return ['IMB keys are not set in local.json'];
  const rows = await fetch_all<AccountRequest>(
    `SELECT ${REQUEST_ROWS} WHERE status = 'Pending' AND date_time <= NOW() - INTERVAL 10 MINUTE
       AND (date_time >= NOW() - INTERVAL 10 DAY OR ${WITHOUT_LINK}) ORDER BY RAND() LIMIT ?`,
    [limit],
  );
  // Without a request id there is nothing to ask IMB about, so such a row goes straight to the
  // refund.
  return lines_about(rows, over, async (row) =>
    row.request_id ? imb_check(row) : ((await imb_settle(row, NEVER_BEGUN)) ?? ALREADY_PROCESSED),
  );
}
