import type { MemberApplication } from '../../../contract/pan-offline.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, out } from '../../frame/answer.ts';
import { date_range, like, page_limit, param, search_param } from '../../frame/input.ts';
import { attach_balances } from '../../money/balances.ts';
import { order_state } from '../../money/order-kind.ts';
import { MEMBER_COLUMNS, OFFLINE_APPLICATIONS, paam_row_out } from './applications.ts';

/** A member's own applications of the asked days, newest first. */
export async function application_history({ id, username }: Account): Promise<Answer> {
  const { from, to } = date_range();
  const { limit, offset } = page_limit();
  const [status, text] = [param('status'), search_param('search_input')];
  const conditions: Condition[] = [['user_id = ? AND date_time BETWEEN ? AND ?', id, from, `${to} 23:59:59`]];
  if (order_state(OFFLINE_APPLICATIONS, status)) conditions.push(['status = ?', status]);
  if (text)
    conditions.push(["CONCAT_WS(' ', order_id, name, mobile, ack_no, pan_number) LIKE ?", like(text)]);
  const [where, ...values] = all_of(conditions);
  const rows = await fetch_all<MemberApplication>(
    `SELECT ${MEMBER_COLUMNS} FROM paam_apps WHERE ${where} ORDER BY date_time DESC, id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  const shown = await attach_balances(rows.map(paam_row_out), username, 'order_id', {
    opening: 'old_balance',
    closing: 'new_balance',
  });
  return out(true, 'Successfully', shown, { count: shown.length });
}
