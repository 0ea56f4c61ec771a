import { fetch_all, fetch_one, type Row, type Value } from '../database/sql.ts';
import { bad_input, out } from '../frame/answer.ts';
import { like, search_param } from '../frame/input.ts';

const MOST = 20;

type Person = { id: number; username: string };

interface Section {
  rows: string;
  /** Conditions that an index answers at once: for what was typed whole, and for a person's own rows. */
  whole: readonly string[];
  of_person?: readonly [condition: string, key: keyof Person];
  /** Columns that are looked through for a part of a text, which takes longer. */
  part: readonly string[];
}

const SECTIONS: Record<string, Section> = {
  users: {
    rows: `t.username, t.owner_name, t.mobile_no, t.usertype, t.createby, t.balance, t.status FROM loginusers t`,
    whole: ['t.username = ?', 't.mobile_no = ?'],
    part: ['t.username', 't.owner_name', 't.shop_name', 't.mobile_no', 't.email_id'],
  },
  recharges: {
    rows: `t.date_time, t.order_id, u.username, t.number, t.operator, t.amount, t.status
      FROM recharges t LEFT JOIN loginusers u ON u.id = t.user_id`,
    whole: ['t.number = ?', 't.order_id = ?'],
    of_person: ['t.user_id = ?', 'id'],
    part: ['t.number', 't.order_id', 't.ref_id', 't.txn_id', 't.customername'],
  },
  wallet: {
    rows: 't.date_time, t.user, t.mode, t.type, t.amount, t.reference, t.remark FROM paymentreq t',
    whole: ['t.reference = ?', "t.reference = CONCAT('TXN', ?)"],
    of_person: ['t.user = ?', 'username'],
    part: ['t.reference', 't.remark'],
  },
  pan2: {
    rows: `t.created_at AS date_time, t.username, t.order_id, t.application_no, t.name, t.amount, t.status
      FROM pancard t`,
    whole: ['t.order_id = ?'],
    of_person: ['t.user_id = ?', 'id'],
    part: ['t.order_id', 't.application_no', 't.txn_id', 't.pay_ref_no', 't.name'],
  },
  nsdl: {
    rows: 't.date_time, t.username, t.order_id, t.name, t.mobile, t.amount, t.status FROM ekycpancard t',
    whole: ['t.order_id = ?'],
    of_person: ['t.user_id = ?', 'id'],
    part: ['t.order_id', 't.ack_no', 't.ref_id', 't.name', 't.mobile'],
  },
  findpan: {
    rows: `t.date_time, u.username, t.order_id, t.name, t.amount, t.status
      FROM findpan t LEFT JOIN loginusers u ON u.id = t.user_id`,
    whole: ['t.order_id = ?'],
    of_person: ['t.user_id = ?', 'id'],
    part: ['t.order_id', 't.name'],
  },
  tokens: {
    rows: `t.date_time, t.user AS username, t.order_id, t.vle_id, t.qty, t.amount, t.status FROM couponreq t`,
    whole: ['t.order_id = ?'],
    of_person: ['t.user = ?', 'username'],
    part: ['t.order_id', 't.vle_id', 't.vle_name', 't.ref_id'],
  },
};

async function found({ rows, whole, of_person, part }: Section, text: string, person: Person | undefined) {
  const newest = (conditions: readonly string[], values: readonly Value[]) =>
    fetch_all<Row>(
      `SELECT ${rows} WHERE ${conditions.join(' OR ')} ORDER BY t.id DESC LIMIT ${MOST}`,
      values,
    );
  const typed = whole.map(() => text);
  const exact =
    of_person && person
      ? await newest([...whole, of_person[0]], [...typed, person[of_person[1]]])
      : await newest(whole, typed);
  if (exact.length > 0) return exact;
  return newest(
    part.map((column) => `${column} LIKE ?`),
    part.map(() => like(text)),
  );
}

/** One text, looked for wherever an account or an order may stand. */
export async function global_search() {
  const text = search_param('q');
  if (text.length < 3) throw bad_input('Type at least 3 characters.');
  const person = await fetch_one<Person>(
    'SELECT id, username FROM loginusers WHERE username = ? OR mobile_no = ? LIMIT 1',
    [text, text],
  );
  const answers = Object.entries(SECTIONS).map(async ([name, section]) => [
    name,
    await found(section, text, person),
  ]);
  return out(true, 'OK', Object.fromEntries(await Promise.all(answers)));
}
