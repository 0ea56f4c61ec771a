/*
 * Reads gift orders for the office: totals, a filtered list, the sheet of one order and the log
 * lines about it. A filter is an array with SQL text first and its values after it; all_of and
 * any_of join such arrays, so texts and values stay in the same order up to the query. The totals
 * and the list share asked_orders, but only the list also filters by status and stuck.
 */
import type { GiftCredit, GiftOrderLog, GiftOrderSheet, GiftStats } from '../../../contract/gift-desk.ts';
import { is_open, MOST_ORDERS_LISTED } from '../../../contract/gift-desk.ts';
import { minus, paise, plus, rupees } from '../../../contract/money.ts';
import { all_of, any_of, type Condition } from '../../database/conditions.ts';
import { fetch_all, fetch_one } from '../../database/sql.ts';
import { count_if, sum_if } from '../../database/sums.ts';
import { account_by_id } from '../../frame/account.ts';
import { found } from '../../frame/answer.ts';
import { moment, now } from '../../frame/clock.ts';
import { like, param } from '../../frame/input.ts';
import { read_list, read_record } from '../../frame/json.ts';
import { go_open } from '../../routing/hubble/vouchers.ts';
import { type GiftOrder, gift_order_named, OPEN, STUCK } from '../orders/order.ts';

const SOLD = "status = 'success'";

/** What the office asks about orders in any state: a text and days. */
function asked_orders(): Condition[] {
  const conditions: Condition[] = [];
  const text = param('q');
  // Text that doesn't have the shape of a date gives undefined, and that bound is then left out
  // without an error.
  const [from, to] = ['from', 'to'].map((key) => /^\d{4}-\d\d-\d\d$/.exec(param(key))?.[0]);
  if (from) conditions.push(['created_at >= ?', from]);
  // The time is added so that orders placed during the last day are included; the bare date would
  // stop at its midnight.
  if (to) conditions.push(['created_at <= ?', `${to} 23:59:59`]);
  // CONCAT_WS skips NULL, so an order without a hubble_id can still be found by its other fields.
  if (text)
    conditions.push(["CONCAT_WS(' ', order_id, username, brand_title, hubble_id) LIKE ?", like(text)]);
  return conditions;
}

/** Counted and summed as the list is filtered, but for today's. */
export async function gift_stats() {
  const [where, ...values] = all_of(asked_orders());
  // The subqueries for today carry no placeholders, so they ignore the filter and leave the order
  // of the values untouched.
  const today = 'FROM gift_orders WHERE created_at >= CURDATE()';
  return found(
    await fetch_one<GiftStats>(
      `SELECT COUNT(*) AS total, ${count_if(OPEN)} AS open_n, ${count_if(SOLD)} AS ok, ${count_if("status = 'failed'")} AS bad,
         ${count_if(STUCK)} AS stuck, (SELECT COUNT(*) ${today}) AS today_n,
         (SELECT ${sum_if(SOLD, 'face')} ${today}) AS today_face, ${sum_if(SOLD, 'face')} AS face_ok,
         ${sum_if(OPEN, 'debit')} AS held, ${sum_if(SOLD, 'pool')} AS pool_ok, ${sum_if(SOLD, 'earn')} AS earn_ok
       FROM gift_orders WHERE ${where}`,
      values,
    ),
  );
}

export async function gift_orders() {
  const conditions = asked_orders();
  const status = param('status');
  // "processing" asks for the whole OPEN condition, while any other word must equal the stored
  // status.
  if (status) conditions.push(status === 'processing' ? [OPEN] : ['status = ?', status]);
  if (param('stuck') === '1') conditions.push([STUCK]);
  const [where, ...values] = all_of(conditions);
  // The id settles the order of rows created in the same second.
  return found(
    await fetch_all(
      `SELECT order_id, brand_title, qty, username, created_at, face, status, note FROM gift_orders
       WHERE ${where} ORDER BY created_at DESC, id DESC LIMIT ${MOST_ORDERS_LISTED}`,
      values,
    ),
  );
}

export async function gift_order() {
  // The raw columns are taken out here so that the spread below can't send them; of the vouchers
  // the sheet shows just how many there are.
  const { vouchers, credits_json, lines_json, ...order } = await gift_order_named(param('order_id'));
  const [buyer, credits] = [await account_by_id(order.user_id), read_list<GiftCredit>(credits_json)];
  // What the company keeps is the pool less the buyer's earning and the credits. With a pool of
  // 50.00, an earning of 20.00 and credits of 5.00 and 3.00, given is 28.00 and the company has
  // 22.00. The sums are done in paise and turned into rupees at the end.
  const given = plus(paise(order.earn), ...credits.map(({ amount }) => paise(amount)));
  const sheet: GiftOrderSheet = {
    ...order,
    req_id: order.req_id ?? '',
    owner_name: buyer?.owner_name ?? '',
    shop_name: String(buyer?.shop_name ?? ''),
    mobile: buyer?.mobile_no ?? '',
    plan: buyer?.plan_name ?? '',
    lines: read_list(lines_json),
    cards: (await go_open(vouchers)).length,
    credits,
    company: rupees(minus(paise(order.pool), given)),
  };
  return found(sheet);
}

/** The rows of a log that name the order, from its placing until a day after its end. */
function naming(order: GiftOrder, text: string): Condition {
  // An open order has no end yet, so its window runs from now; a closed one uses its last update,
  // or its creation if there was none. The 86_400_000 milliseconds added below are the one day.
  const end = is_open(order.status) ? Date.now() : moment(order.updated_at ?? order.created_at);
  // An order may have no hubble_id, and an empty one must not become a search pattern.
  const ids = [order.order_id, order.hubble_id].filter(Boolean);
  // Either id is enough for a match, but the time window must hold as well.
  return all_of([
    ['created_at BETWEEN ? AND ?', order.created_at, now(end + 86_400_000)],
    any_of(ids.map((id) => [`${text} LIKE ?`, like(id)])),
  ]);
}

/**
 * "rows" holds the columns together with FROM and the table. At most the first 200 entries come
 * back, so a longer log loses its newest.
 */
const oldest = <T>(rows: string, [where, ...values]: Condition) =>
  fetch_all<T>(`SELECT ${rows} WHERE ${where} ORDER BY id LIMIT 200`, values);

export async function gift_order_log() {
  const order = await gift_order_named(param('order_id'));
  // gift_check and gift_force write the order id as the detail of their entries, which is what
  // this looks for.
  const by_hand = await oldest<Record<'action' | 'username' | 'created_at' | 'data', string>>(
    'action, username, created_at, data FROM api_admin_log',
    ["detail = ? AND action LIKE 'gift%'", order.order_id],
  );
  const log: GiftOrderLog = {
    calls: await oldest('* FROM hubble_log', naming(order, "CONCAT_WS(' ', url, request)")),
    hooks: await oldest(
      'id, ok, ip, created_at, message, request FROM api_hook_log',
      all_of([["hook = 'hubble'"], naming(order, "CONCAT_WS(' ', message, request)")]),
    ),
    admin: by_hand.map(({ data, ...entry }) => {
      // A forced order shows as "failed: wrong code", while a check has no reason and shows its
      // state alone.
      const { state, reason } = read_record(data ?? '');
      return { ...entry, detail: [state, reason].filter(Boolean).join(': ') };
    }),
  };
  return found(log);
}
