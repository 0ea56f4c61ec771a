import type { SearchedKey } from '../../contract/console.ts';
import { among, any_of, type Condition } from '../database/conditions.ts';
import { fetch_all, fetch_one, fetch_value, type Row } from '../database/sql.ts';
import { bad_input, out } from '../frame/answer.ts';
import { contains, search_param } from '../frame/input.ts';
import { orders_called, orders_named } from '../routing/order-search.ts';

const MOST = 20;
const NEWEST_ENTRIES = 500_000;

type Person = { id: number; username: string };

/** What everybody has far more of than of the rest. */
type Trade = Record<'recharges' | 'wallet', Row[]>;

interface Section {
  rows: string;
  /** Conditions that an index answers at once: for what was typed whole, and for a person's own rows. */
  whole: readonly string[];
  of_person?: readonly [condition: string, key: keyof Person];
  /** Columns that are looked through for a part of a text, which takes longer. */
  part: readonly string[];
  /** Leaves rows out of that. */
  only?: string;
}

const RECHARGES = `r.id, r.date_time, r.order_id, u.username, r.number, r.operator, r.amount, r.status
  FROM recharges r LEFT JOIN loginusers u ON u.id = r.user_id`;

const WALLET: Section = {
  rows: 'r.id, r.date_time, r.user, r.mode, r.type, r.amount, r.reference, r.remark FROM paymentreq r',
  whole: ['r.reference = ?', "r.reference = CONCAT('TXN', ?)", 'r.orderid = ?'],
  part: ['r.reference', 'r.remark'],
  // Those modes are nearly all of the ledger, and found by their orders. Older entries are found by a whole reference.
  only: `r.mode NOT IN ('RECHARGE', 'COMMISSION')
    AND r.id > (SELECT CAST(MAX(id) AS SIGNED) - ${NEWEST_ENTRIES} FROM paymentreq)`,
};

const CUSTOMER = "CONCAT_WS(' ', r.first_name, NULLIF(r.middle_name, ''), r.last_name)";

/** Recharges and wallet entries are looked for apart. */
const SECTIONS: Record<Exclude<SearchedKey, keyof Trade>, Section> = {
  users: {
    rows: `r.username, r.owner_name, r.mobile_no, r.usertype, r.createby, r.balance, r.status FROM loginusers r`,
    whole: ['r.username = ?', 'r.mobile_no = ?'],
    part: ['r.username', 'r.owner_name', 'r.shop_name', 'r.mobile_no', 'r.email_id'],
  },
  pan2: {
    rows: `r.id, r.created_at AS date_time, r.username, r.order_id, r.application_no, r.name, r.amount, r.status
      FROM pancard r`,
    whole: ['r.order_id = ?'],
    of_person: ['r.user_id = ?', 'id'],
    part: ['r.order_id', 'r.application_no', 'r.txn_id', 'r.pay_ref_no', 'r.name'],
  },
  nsdl: {
    rows: 'r.id, r.date_time, r.username, r.order_id, r.name, r.mobile, r.amount, r.status FROM ekycpancard r',
    whole: ['r.order_id = ?'],
    of_person: ['r.user_id = ?', 'id'],
    part: ['r.order_id', 'r.ack_no', 'r.ref_id', 'r.name', 'r.mobile'],
  },
  paper_pan: {
    rows: 'r.id, r.date_time, r.username, r.order_id, r.name, r.mobile, r.amount, r.status FROM paam_apps r',
    whole: ['r.order_id = ?'],
    of_person: ['r.user_id = ?', 'id'],
    part: ['r.order_id', 'r.ack_no', 'r.name', 'r.mobile'],
  },
  findpan: {
    rows: `r.id, r.date_time, u.username, r.order_id, r.name, r.amount, r.status
      FROM findpan r LEFT JOIN loginusers u ON u.id = r.user_id`,
    whole: ['r.order_id = ?'],
    of_person: ['r.user_id = ?', 'id'],
    part: ['r.order_id', 'r.name'],
  },
  tokens: {
    rows: `r.id, r.date_time, r.user AS username, r.order_id, r.vle_id, r.qty, r.amount, r.status FROM couponreq r`,
    whole: ['r.order_id = ?'],
    of_person: ['r.user = ?', 'username'],
    part: ['r.order_id', 'r.vle_id', 'r.vle_name', 'r.ref_id'],
  },
  bank: {
    rows: `r.date_time, r.username, r.order_id, ${CUSTOMER} AS name, r.phone, r.price AS amount, r.status
      FROM imb_accounts r`,
    whole: ['r.order_id = ?'],
    of_person: ['r.user_id = ?', 'id'],
    part: ['r.order_id', CUSTOMER, 'r.phone', 'r.account_no', 'r.request_id'],
  },
  upiatm: {
    rows: `r.created_at AS date_time, r.username, r.request_id AS order_id, r.customer_mobile AS mobile, r.amount,
      r.status FROM p2n_withdrawals r`,
    whole: ['r.request_id = ?'],
    of_person: ['r.user_id = ?', 'id'],
    part: ['r.request_id', 'r.p2n_order_id', 'r.customer_mobile'],
  },
  gifts: {
    rows: `r.created_at AS date_time, r.username, r.order_id, r.brand_title, r.face AS amount, r.status
      FROM gift_orders r`,
    whole: ['r.order_id = ?'],
    of_person: ['r.user_id = ?', 'id'],
    part: ['r.order_id', 'r.hubble_id', 'r.brand_title'],
  },
};

const newest = (rows: string, [where, ...values]: Condition, order = 'r.id DESC') =>
  fetch_all<Row>(`SELECT ${rows} WHERE ${where} ORDER BY ${order} LIMIT ${MOST}`, values);

async function found(
  { rows, whole, of_person, part, only = 'TRUE' }: Section,
  text: string,
  person?: Person,
): Promise<Row[]> {
  const exact = whole.map((condition): Condition => [condition, text]);
  if (of_person && person) exact.push([of_person[0], person[of_person[1]]]);
  const at_once = await newest(rows, any_of(exact));
  // A text that names a person is not meant as a part of something else.
  if (at_once.length > 0 || person) return at_once;
  const [holds, ...values] = any_of(part.map((column) => contains(column, text)));
  return newest(rows, [`${only} AND (${holds})`, ...values]);
}

/** What moved in everybody's wallets for these orders. A bill's debit stands under its bare id. */
function movements(orders: Row[]): Promise<Row[]> {
  const references = orders.flatMap(({ order_id }) => [`${order_id}`, `TXN${order_id}`]);
  return newest(WALLET.rows, among('r.reference', references));
}

/** Each row once, the newest first. */
const merged = (rows: Row[]): Row[] =>
  [...new Map(rows.map((row) => [row.id, row])).values()]
    .sort((one, other) => Number(other.id) - Number(one.id))
    .slice(0, MOST);

/** A person may have millions of rows here, so his own are asked for apart, in the order of their keys. */
async function trade_of(person: Person, text: string): Promise<Trade> {
  const orders = [
    ...(await newest(RECHARGES, orders_named(text))),
    ...(await newest(RECHARGES, ['r.user_id = ?', person.id], 'r.date DESC, r.id DESC')),
  ];
  const entries = [
    ...(await found(WALLET, text, person)),
    ...(await newest(WALLET.rows, ['r.user = ?', person.username], 'r.date_time DESC, r.id DESC')),
  ];
  return { recharges: merged(orders), wallet: merged(entries) };
}

async function trade_called(text: string): Promise<Trade> {
  const recharges = await newest(RECHARGES, await orders_called(text));
  return { recharges, wallet: merged([...(await found(WALLET, text)), ...(await movements(recharges))]) };
}

/** A partner's people know his orders by ids of their own, which say nothing to anybody else. */
const order_of_partner = async (text: string) =>
  /^[\w-]+$/.test(text) &&
  (await fetch_value<string>(
    `SELECT order_id FROM partner_orders WHERE partner_order = ?
       AND user_id IN (SELECT id FROM loginusers WHERE usertype = 'apipartner') ORDER BY id DESC LIMIT 1`,
    [text],
  ));

async function look_for(text: string): Promise<Partial<Record<SearchedKey, Row[]>>> {
  const person = await fetch_one<Person>(
    'SELECT id, username FROM loginusers WHERE username = ? OR mobile_no = ? LIMIT 1',
    [text, text],
  );
  const trade = await (person ? trade_of(person, text) : trade_called(text));
  const look_in = async ([name, section]: [string, Section]) => [name, await found(section, text, person)];
  const sections = await Promise.all(Object.entries(SECTIONS).map(look_in));
  return { ...trade, ...Object.fromEntries(sections) };
}

/** One text, looked for wherever an account or an order may stand. */
export async function global_search() {
  const text = search_param('q');
  if (text.length < 3) throw bad_input('Type at least 3 characters.');
  const seen = await look_for(text);
  const nothing = Object.values(seen).every((rows) => rows.length === 0);
  const order_id = nothing && (await order_of_partner(text));
  return out(true, 'OK', order_id ? await look_for(order_id) : seen);
}
