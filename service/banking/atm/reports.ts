/*
 * Answers the administrator's two UPI ATM reports, withdrawals and top-ups by QR. Each defines a
 * `select` that fixes the source and the filter and then runs it with different columns and
 * groupings, so that totals, rows and groups speak of the same records. Both sources carry the
 * alias `w`, which `count` and `paid` rely on.
 */
import { fetch_all } from '../../database/sql.ts';
import { sum_if } from '../../database/sums.ts';
import { out } from '../../frame/answer.ts';
import { asked_rows, asked_status } from '../../frame/asked-rows.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, param_int, report_days } from '../../frame/input.ts';

/**
 * COUNT passes over NULL, so only rows of this status count: of five rows with three 'Success' it
 * gives 3. The status goes into the SQL as it is and must be a fixed word of the code.
 */
const count = (status: string) => `COUNT(IF(w.status = '${status}', 1, NULL))`;

/** Only what was paid has moved money. */
const paid = (column: string) => sum_if("w.status = 'Success'", `w.${column}`);

/**
 * Limits the listed rows only; the totals cover everything found. With 500 found `capped` is
 * false, with 501 it is true.
 */
const MOST_ROWS = 500;

/**
 * The payments by QR, each as its top-up stands in the wallet: the office may have credited or closed one that Pay2New
 * says nothing about.
 */
const TOP_UPS = `(
  SELECT t.id, t.created_at, t.username, t.customer_mobile, t.amount, t.pool,
    CASE LOWER(p.status) WHEN 'success' THEN 'Success' WHEN 'failed' THEN 'Failed' WHEN 'process' THEN 'Pending'
      ELSE t.status END AS status
  FROM p2n_topups t LEFT JOIN paymentreq p ON p.orderid = t.request_id
  WHERE t.created_at BETWEEN ? AND ?) w`;

export const atm_reports: Actions = {
  async upiatm_withdrawals() {
    const searched = ['w.username', 'u.owner_name', 'w.customer_mobile', 'w.request_id', 'w.p2n_order_id'];
    // The condition comes first and the values for its placeholders after it. An empty amount
    // field passes `false` instead of a condition, while a typed 0 is a condition.
    const [where, ...values] = asked_rows(
      'w.created_at',
      searched,
      asked_status('w.status'),
      param('min_amount') !== '' && ['w.amount >= ?', param_int('min_amount')],
      param('max_amount') !== '' && ['w.amount <= ?', param_int('max_amount')],
    );
    // The LEFT JOIN keeps withdrawals whose account no longer exists; their `owner_name` is NULL.
    const select = (columns: string, rest = '') =>
      fetch_all(
        `SELECT ${columns} FROM p2n_withdrawals w LEFT JOIN loginusers u ON u.id = w.user_id WHERE ${where} ${rest}`,
        values,
      );
    const sums = `COUNT(*) AS n, ${count('Success')} AS ok, ${count('Pending')} AS pending, ${count('Failed')} AS failed,
      ${paid('amount')} AS amount, ${paid('commission')} AS commission`;
    const [totals] = await select(`${sums}, COUNT(DISTINCT w.user_id) AS users, ${paid('pool')} AS pool`);
    return out(true, 'Successfully', {
      totals,
      rows: await select(
        `w.id, w.created_at, w.username, u.owner_name, w.customer_mobile, w.amount, w.pool, w.commission, w.request_id,
         w.p2n_order_id, w.remark, w.status`,
        `ORDER BY w.created_at DESC, w.id DESC LIMIT ${MOST_ROWS}`,
      ),
      capped: Number(totals?.n) > MOST_ROWS,
      by_user: await select(
        `w.username, u.owner_name, ${sums}, MAX(w.created_at) AS last_at`,
        `GROUP BY w.username, u.owner_name ORDER BY ${paid('amount')} DESC, w.username`,
      ),
      by_day: await select(`DATE(w.created_at) AS day, ${sums}`, 'GROUP BY day ORDER BY day DESC'),
    });
  },

  async upiatm_topup_report() {
    const { from, to } = report_days();
    // The two placeholders are inside `TOP_UPS`, so the days are cut before any grouping. The last
    // day counts up to 23:59:59.
    const select = (columns: string, rest = '') =>
      fetch_all(`SELECT ${columns} FROM ${TOP_UPS} ${rest}`, [`${from} 00:00:00`, `${to} 23:59:59`]);
    const sums = `${paid('amount')} AS added, ${paid('pool')} AS commission`;
    // `n` counts top-ups of every status, but the sums take only the successful ones.
    const [summary] = await select(
      `COUNT(*) AS n, ${count('Pending')} AS \`wait\`, ${count('Failed')} AS bad, ${count('Success')} AS ok, ${sums}`,
    );
    return out(true, 'Successfully', {
      summary,
      days: await select(
        `DATE(w.created_at) AS d, COUNT(*) AS n, ${sums}`,
        "WHERE w.status = 'Success' GROUP BY d ORDER BY d DESC",
      ),
      rows: await select(
        'id, created_at, username, customer_mobile, amount, pool, status',
        'ORDER BY created_at DESC, id DESC LIMIT 200',
      ),
    });
  },
};
