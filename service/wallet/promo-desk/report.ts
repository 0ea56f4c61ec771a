/*
 * Builds the report on promotion codes from the filters in the request. One condition is made once
 * and used for every query on uses: the summary, the daily series, the grouped rows, the top users
 * and the page of last uses. How claims ended is counted apart by funnel, with the same filters
 * but another search, since a claim has to be traced to its user and order. Conditions are lists
 * of SQL first and values after, and the values must stay in the order of their places.
 */
import { type PromoGroup, USES_A_PAGE } from '../../../contract/promo-desk.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_all, fetch_one } from '../../database/sql.ts';
import { count_if } from '../../database/sums.ts';
import { found } from '../../frame/answer.ts';
import { is_day, now, today } from '../../frame/clock.ts';
import { like, param, param_int } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';

/**
 * Shared by the daily series and the grouping by day, so both cut the days alike.
 */
const DAY = "DATE_FORMAT(created_at, '%Y-%m-%d')";
/**
 * The key settles ties between groups with the same sum.
 */
const MOST_FIRST = 'given DESC, k';

/** Each grouping's key and order. */
const GROUPS: Record<PromoGroup, [key: string, order: string]> = {
  day: [DAY, 'k'],
  week: ["DATE_FORMAT(created_at - INTERVAL WEEKDAY(created_at) DAY, '%Y-%m-%d')", 'k'],
  month: ["DATE_FORMAT(created_at, '%Y-%m')", 'k'],
  code: ['code', MOST_FIRST],
  service: ['service', MOST_FIRST],
  gateway: ['method', MOST_FIRST],
  operator: ['operator', MOST_FIRST],
  user: ['username', MOST_FIRST],
  usertype: ['usertype', MOST_FIRST],
  hour: ['HOUR(created_at)', 'k'],
  weekday: ['WEEKDAY(created_at)', 'k'],
};

const SUMS = `COUNT(*) AS n, COUNT(DISTINCT user_id) AS users, COALESCE(SUM(amount), 0) AS volume,
  COALESCE(SUM(bonus), 0) AS given`;

/**
 * A missing or impossible date becomes today, so a report without dates covers today alone.
 */
const day = (key: string) => (is_day(param(key)) ? param(key) : today());

/** The filters, which fit uses and claims alike. `search` has two places: for a user name and for an order's id. */
function filters(search: string): Condition {
  const [id, service, q] = [param_int('id'), param('service'), param('q')];
  // The end reaches to the last second of its day. A filter that was not given becomes TRUE, which
  // changes nothing.
  return all_of([
    ['created_at BETWEEN ? AND ?', day('from'), `${day('to')} 23:59:59`],
    id ? ['promo_id = ?', id] : ['TRUE'],
    service ? ['service = ?', service] : ['TRUE'],
    q ? [search, like(q), like(q)] : ['TRUE'],
  ]);
}

function funnel() {
  // The alias c in this search is the one given to promo_claims in the query below; the two must
  // agree.
  const [where, ...values] = filters(
    `EXISTS (SELECT 1 FROM loginusers a WHERE a.id = c.user_id AND a.username LIKE ?)
     OR EXISTS (SELECT 1 FROM promo_uses u WHERE u.claim_id = c.id AND u.order_id LIKE ?)`,
  );
  // The time comes first among the values because its place is in the select list, before those of
  // WHERE. A claim that is still live but past its time counts as expired too.
  return fetch_one(
    `SELECT COUNT(*) AS applied, ${count_if("state = 'used'")} AS used, ${count_if("state = 'dropped'")} AS dropped,
       ${count_if("state = 'expired' OR (live = 1 AND expires_at <= ?)")} AS expired
     FROM promo_claims c WHERE ${where}`,
    [now(), ...values],
  );
}

export async function promo_report() {
  const [where, ...values] = filters('username LIKE ? OR order_id LIKE ?');
  // Extra values go last, since their places are in rest, after the condition.
  const uses = (columns: string, rest = '', ...more: number[]) =>
    fetch_all(`SELECT ${columns} FROM promo_uses WHERE ${where} ${rest}`, [...values, ...more]);
  // An unknown group falls back to day. Key and order become part of the SQL text, so they are
  // taken from the table above and not from the request.
  const [key, order] = own(GROUPS, param('group')) ?? GROUPS.day;
  // Pages start at 0, and the offset is the page times USES_A_PAGE. Negative pages become 0 and
  // huge ones are capped.
  const page = Math.min(Math.max(0, param_int('page')), 1_000_000);
  const [summary] = await uses(
    `${SUMS}, ROUND(COALESCE(AVG(bonus), 0), 2) AS avg_bonus, COALESCE(MAX(bonus), 0) AS max_bonus`,
  );
  // Only last follows the page; the other parts cover the whole filtered range.
  return found({
    summary,
    series: await uses(`${DAY} AS d, SUM(bonus) AS given, COUNT(*) AS n`, 'GROUP BY d ORDER BY d'),
    rows: await uses(`${key} AS k, ${SUMS}`, `GROUP BY k ORDER BY ${order}`),
    funnel: await funnel(),
    top_users: await uses(
      'username, COUNT(*) AS n, SUM(bonus) AS given',
      'GROUP BY username ORDER BY given DESC, username LIMIT 10',
    ),
    last: await uses(
      'id, created_at, code, username, usertype, service, method, operator, order_id, amount, bonus',
      `ORDER BY created_at DESC, id DESC LIMIT ${USES_A_PAGE} OFFSET ?`,
      page * USES_A_PAGE,
    ),
  });
}
