/*
 * Answers with one page of the account's own applications, narrowed by what the request asks for,
 * each row joined by its order id to the balances before and after it.
 */
import type { MemberApplication } from '../../../contract/pan-offline.ts';
import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, listed } from '../../frame/answer.ts';
import { asked_rows, asked_status } from '../../frame/asked-rows.ts';
import { report_page } from '../../frame/input.ts';
import { attach_balances } from '../../money/balances.ts';
import { MEMBER_COLUMNS, paam_row_out } from './applications.ts';

/** A member's own applications of the asked days, newest first. */
export async function application_history({ id, username }: Account): Promise<Answer> {
  const searched = ["CONCAT_WS(' ', order_id, name, mobile, ack_no, pan_number)"];
  const own = ['user_id = ?', id] as const;
  const [where, ...values] = asked_rows('date_time', searched, own, asked_status('status'));
  const { limit, offset } = report_page();
  // The id settles the order of rows with equal times, so they do not change places between pages.
  // The values of the filter must come before limit and offset, as their placeholders do.
  const rows = await fetch_all<MemberApplication>(
    `SELECT ${MEMBER_COLUMNS} FROM paam_apps WHERE ${where} ORDER BY date_time DESC, id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  const shown = await attach_balances(rows.map(paam_row_out), username, 'order_id', {
    opening: 'old_balance',
    closing: 'new_balance',
  });
  return listed(shown);
}
