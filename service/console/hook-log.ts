import { all_of, type Condition } from '../database/conditions.ts';
import { fetch_all } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { found_in, param } from '../frame/input.ts';

/** The latest calls of providers' webhooks. One without a reply broke off, and counts among the failed. */
export async function hook_log() {
  const [hook, search] = [param('hook'), param('q')];
  const conditions: Condition[] = [];
  // The events of one service share the first word of their names.
  if (hook) conditions.push(["SUBSTRING_INDEX(hook, '_', 1) = ?", hook]);
  conditions.push(found_in(['order_id', 'ref_id', 'agent_id'], search));
  if (param('failed') === '1') conditions.push(['NOT ok <=> 1']);
  const [where, ...values] = all_of(conditions);
  const rows = await fetch_all(
    `SELECT id, hook, amount, ok, message, created_at, agent_id, order_id, ref_id, ip, request, response
     FROM api_hook_log WHERE ${where} ORDER BY id DESC LIMIT 100`,
    values,
  );
  return out(true, 'Successfully', rows);
}
