// What the office reads: orders, what waits, the charges of the two portals, and agents.

import { state_name } from '../../../contract/indian-states.ts';
import type { OrderService, ServiceTotals, WaitingOrders } from '../../../contract/uti.ts';
import type { Condition } from '../../database/conditions.ts';
import { fetch_all, fetch_one, fetch_value, type Row } from '../../database/sql.ts';
import { sum_if } from '../../database/sums.ts';
import { asked_username } from '../../frame/acting.ts';
import { found, listed } from '../../frame/answer.ts';
import { asked_rows } from '../../frame/asked-rows.ts';
import { found_in, param, report_page, search_param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { ledger_by_mode } from '../../money/own-ledger.ts';
import { IS_POLICY } from '../agents/policies.ts';
import { CHARGE, CHARGE_STATUS } from '../agents/uti-wallet.ts';
import { WAITING_PSA } from '../psa/check.ts';
import { psa_registration_code } from '../psa/codes.ts';
import { listed_columns, orders_with_accounts, service_called } from './services.ts';

/**
 * Conditions on the alias `o` that `orders_with_accounts` gives the order table. A rejected order
 * counts as failed, in the filter as well as in the totals.
 */
const GROUPS = {
  success: "o.status = 'success'",
  pending: "o.status = 'pending'",
  failed: "o.status IN ('failed', 'rejected')",
};

/**
 * `other` is what the three groups leave over, such as an objection. So an order with a status
 * stands in exactly one group, and a new status shows up here without a change to this code.
 */
const STATUSES = { ...GROUPS, other: `NOT (${Object.values(GROUPS).join(' OR ')})` };

/**
 * Makes a sum and a count for each group, named like `failed` and `failed_n`. COUNT skips NULL, so
 * it counts the rows where the condition holds: success, rejected and objection give `success_n`
 * 1, `failed_n` 1 and `other_n` 1.
 */
const TOTALS = Object.entries(STATUSES)
  .map(([group, is]) => `${sum_if(is, 'o.amount')} AS ${group}, COUNT(IF(${is}, 1, NULL)) AS ${group}_n`)
  .join(', ');

/**
 * The asked status just picks one of the prepared conditions and does not itself become SQL. One
 * that is not in the table filters nothing.
 */
const chosen = (choices: Record<string, string>): Condition => [own(choices, param('status')) ?? 'TRUE'];

/** The orders of one kind, newest first, with the totals of everything that the filter finds. */
export async function svc_history() {
  // Throws for an unknown key before any SQL is built. The column names put into the queries below
  // come from the service's definition, not from the request.
  const service = service_called(param('service'));
  const username = await asked_username();
  const [where, ...values] = asked_rows(
    service.date,
    [service.username, 'o.order_id', ...service.searched.split(' ')],
    chosen(STATUSES),
    username !== '' && [`${service.username} = ?`, username],
  );
  const { limit, offset } = report_page(200, 1000);
  const from = `FROM ${orders_with_accounts(service)} WHERE ${where}`;
  // The id settles the order of rows with the same time, so that pages neither repeat nor skip
  // one.
  const rows = await fetch_all(
    `SELECT ${listed_columns(service)} ${from} ORDER BY ${service.date} DESC, o.id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  const totals = await fetch_one<ServiceTotals>(`SELECT COUNT(*) AS orders, ${TOTALS} ${from}`, values);
  return found(rows, { sum: totals });
}

/** The oldest first: they are the stuck ones. */
function waiting(key: OrderService, more = '') {
  // `more` follows the column list directly, so it has to begin with a comma.
  const service = service_called(key);
  return fetch_all(
    `SELECT ${listed_columns(service)} ${more}, ${service.by_hand} AS by_hand FROM ${orders_with_accounts(service)} WHERE ${GROUPS.pending}
     ORDER BY ${service.date}, o.id LIMIT 1000`,
  );
}

/**
 * The PSA list joins two tables whose ids may coincide. `of_partner`, 0 for members and 1 for
 * partners' agents, tells them apart, and `named_request` reads it back. UNION matches columns by
 * position, so both halves must keep the same order; the sorting and the limit apply to the joined
 * list.
 */
export async function pending_services() {
  const lists: Record<keyof WaitingOrders, Row[]> = {
    uti: await waiting('uti'),
    nsdl: await waiting('nsdl'),
    find: await waiting('find'),
    tokens: await waiting('token', ', o.vle_id, o.ref_id'),
    psa: await fetch_all(
      `SELECT id, 0 AS of_partner, owner_name AS name, username, mobile_no, psanew_vle_id AS vle_id,
         psanew_vle_id_status AS state FROM ${WAITING_PSA}
       UNION ALL SELECT a.id, 1, CONCAT(a.name, ' (API)'), u.username, a.mobile, a.vle_id, a.status
       FROM partner_psa a JOIN loginusers u ON u.id = a.user_id WHERE a.status = 'pending' ORDER BY of_partner, id LIMIT 1000`,
    ),
  };
  return found(lists);
}

/**
 * The left join keeps an entry whose account is no longer found; its `owner_name` is then NULL.
 */
const with_agent = async () => `${await ledger_by_mode()} LEFT JOIN loginusers u ON u.username = p.user`;
const NEWEST_FIRST = 'ORDER BY p.date_time DESC, p.id DESC';

export async function uti_wallet_list() {
  // A charge is one or the other: it counts as success until it is refunded. The same two
  // conditions serve the filter and the sums.
  const states = { success: `NOT ${CHARGE.refunded}`, failed: CHARGE.refunded };
  const [where, ...values] = asked_rows(
    'p.date_time',
    ['p.user', 'p.reference', 'p.remark'],
    [CHARGE.is],
    chosen(states),
  );
  const { limit, offset } = report_page(200, 1000);
  const rows = await fetch_all(
    `SELECT p.id, ${CHARGE.order_id} AS order_id, p.user AS username, u.owner_name, p.date_time, p.amount, p.remark,
       ${CHARGE_STATUS} AS status FROM ${await with_agent()} WHERE ${where} ${NEWEST_FIRST} LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  // An aggregate without GROUP BY gives one row even where nothing matches, hence the `!`. `count`
  // covers all charges that the filter finds, not this page alone.
  const { count, ...totals } = (await fetch_one(
    `SELECT COUNT(*) AS count, ${sum_if(states.success, 'p.amount')} AS success, ${sum_if(states.failed, 'p.amount')} AS failed
     FROM ${await ledger_by_mode()} WHERE ${where}`,
    values,
  ))!;
  return listed(rows, { count, sum: totals });
}

export async function insurance_report() {
  // The asked days and text narrow the policies but not the agents. Neither list has a limit.
  const [where, ...values] = asked_rows('p.date_time', ['p.user', 'p.remark'], [IS_POLICY]);
  return found({
    policies: await fetch_all(
      `SELECT p.date_time, p.user, u.owner_name, p.amount, p.reference, p.orderid, p.remark, p.status
       FROM ${await with_agent()} WHERE ${where} ${NEWEST_FIRST}`,
      values,
    ),
    agents: await fetch_all(
      `SELECT username, owner_name, mobile_no, insurance_id, date_time FROM loginusers
       WHERE insurance_active = 'YES' AND insurance_id <> '' ORDER BY id DESC`,
    ),
  });
}

export async function uti_users() {
  const rows = await fetch_all(
    `SELECT username, owner_name, mobile_no, email_id, address, state, pin_code, usertype FROM loginusers
     WHERE pancard_active = 'YES' ORDER BY id DESC`,
  );
  // Takes the stored state out of each row and sends its name instead.
  return found(rows.map(({ state, ...agent }) => ({ ...agent, state_name: state_name(String(state)) })));
}

export async function psa_agents() {
  const columns = ['owner_name', 'username', 'mobile_no', 'psanew_vle_id'];
  const [named, ...values] = found_in(columns, search_param('q'));
  // The parentheses keep an OR between the searched columns from getting round the status
  // condition.
  const from = `FROM loginusers WHERE psanew_vle_id_status = 'success' AND (${named})`;
  const agents = await fetch_all(
    `SELECT id, owner_name, username, mobile_no, email_id, psanew_vle_id AS vle_id, psanew_vle_req_response AS answers
     ${from} ORDER BY id DESC LIMIT 100`,
    values,
  );
  // The stored answers stay here; just the registration code read from them is sent.
  const rows = agents.map(({ answers, ...agent }) => ({
    ...agent,
    registration_code: psa_registration_code(String(answers ?? '')),
  }));
  // Counts all matches, while the list above stops at 100.
  return found({ rows, total: await fetch_value(`SELECT COUNT(*) ${from}`, values) });
}
