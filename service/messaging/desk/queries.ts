/*
 * Lists the support queries for the desk and stores the replies to them. A reply closes its query
 * by setting the status to 1, which moves it from the open list to the answered one, and is then
 * logged and put into the member's inbox. A second reply replaces the first.
 */
import { characters, LONGEST } from '../../../contract/messages.ts';
import { SUPPORT_PAGE } from '../../../contract/support.ts';
import { update_of } from '../../database/insertion.ts';
import { execute, fetch_all, fetch_one } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { found_in, param, param_int, report_page, search_param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { notify_user } from '../inbox.ts';

/** An older portal has further numbers for a query that nobody has answered. */
export const OPEN_QUERY = '(status <> 1 OR status IS NULL)';

/**
 * These fixed texts go straight into the SQL; the state that was asked for only picks one of them,
 * and an unknown one gives the open queries.
 */
const STATES = { open: OPEN_QUERY, answered: 'status = 1', all: 'TRUE' };

const SEARCHED = ['username', 'complaint_msg', 'tran_id', 'admin_msg'];

export async function complaints() {
  const { limit, offset } = report_page(200, 1000);
  // The condition comes first and its values after it. They must be bound before limit and offset,
  // in the order of the placeholders.
  const [matches, ...values] = found_in(SEARCHED, search_param('search_input'));
  return found(
    await fetch_all(
      `SELECT id, complaint_id, complaint_type, username, date, time, tran_id, complaint_msg, status, admin_msg
       FROM complaint WHERE ${own(STATES, param('state')) ?? STATES.open} AND (${matches})
       ORDER BY id DESC LIMIT ? OFFSET ?`,
      [...values, limit, offset],
    ),
  );
}

export async function complaint_reply() {
  // The very text that the staff gate has looked at: markup could hide a number from it.
  const reply = param('admin_msg');
  if (!reply || characters(reply) > LONGEST.reply) throw bad_input('Write a reply (up to 2,000 letters).');
  const id = param_int('id');
  const by = await acting();
  const query = await fetch_one<{ user_id: number; username: string }>(
    'SELECT user_id, username FROM complaint WHERE id = ?',
    [id],
  );
  if (!query) throw new ApiException('Query not found.', 'NOT_FOUND', 404);
  // Saved before the member is told, so he never hears of an answer that was not stored.
  await execute(...update_of('complaint', id, { admin_msg: reply, status: 1 }));
  await admin_log(by, 'complaint_reply', query.username, { id, reply });
  await notify_user(query.user_id, 'info', 'Support has answered your query', reply, SUPPORT_PAGE);
  return out(true, 'Reply sent.');
}
