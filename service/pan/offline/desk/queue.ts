/*
 * Gives the desk its pages of applications, highest id first, and a count for each bucket. Both
 * are built from one table of SQL conditions: the list puts a single condition into its WHERE,
 * while the counters turn each condition into a column of one query. A condition changed there
 * therefore changes the list and its count together.
 */
import { money } from '../../../../contract/money.ts';
import type { Bucket, DeskApplication } from '../../../../contract/pan-offline.ts';
import { all_of, type Condition } from '../../../database/conditions.ts';
import { fetch_all, fetch_one } from '../../../database/sql.ts';
import { out } from '../../../frame/answer.ts';
import { like, param, report_page, search_param } from '../../../frame/input.ts';
import { own } from '../../../frame/json.ts';
import { PROGRESS_COLUMNS } from '../applications.ts';

/** Every application lies in exactly one of these, apart from "success", which gathers four. */
const BUCKETS: Record<Bucket, string> = {
  todo: "status = 'Success' AND hold = 0 AND proc NOT IN ('Done', 'Ready')",
  hold: 'hold = 1',
  pending: "status = 'Pending' AND hold = 0",
  done: "status = 'Success' AND hold = 0 AND proc = 'Done'",
  ready: "status = 'Success' AND hold = 0 AND proc = 'Ready'",
  success: "status = 'Success'",
  failed: "status = 'Failed' AND hold = 0",
};

/** The rows that wait for somebody in the office. */
export const WAITING_AT_DESK = `paam_apps WHERE (${BUCKETS.todo}) OR (${BUCKETS.pending})`;

async function listed(bucket: string) {
  const { limit, offset } = report_page(200, 1000);
  const text = search_param('search_input');
  // The columns are joined by a line break, so that a search text without one cannot match across
  // the end of one column and the start of the next.
  const search: Condition[] = text
    ? [["CONCAT_WS('\\n', name, order_id, username, ack_no) LIKE ?", like(text)]]
    : [];
  // A name that BUCKETS does not have falls back to TRUE, which leaves the list unfiltered by
  // bucket. The search text stays a parameter and is not written into the SQL.
  const [where, ...values] = all_of([[own(BUCKETS, bucket) ?? 'TRUE'], ...search]);
  const rows = await fetch_all<DeskApplication>(
    `SELECT ${PROGRESS_COLUMNS}, username, prefill_gen, issued_at,
       EXISTS(SELECT 1 FROM paam_docs d WHERE d.order_id = a.order_id AND d.complete) AS has_docs
     FROM paam_apps a WHERE ${where} ORDER BY id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  return out(true, 'Successfully', rows);
}

export const paam_apps = () => listed(param('f'));

export const paam_pending = () => listed('pending');

export async function paam_counts() {
  // IF gives NULL where a condition does not hold, and COUNT skips NULL. With two successful rows
  // and one failed row, none on hold, success counts 2 and failed counts 1.
  const counted = Object.entries(BUCKETS).map(
    ([bucket, holds]) => `COUNT(IF(${holds}, 1, NULL)) AS ${bucket}`,
  );
  const counts = await fetch_one(
    `SELECT ${counted.join(', ')}, SUM(cost_extra) AS prefill_cost FROM paam_apps`,
  );
  return out(true, 'Successfully', { ...counts, prefill_cost: money(counts?.prefill_cost) });
}
