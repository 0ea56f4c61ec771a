/*
 * Takes a provider's webhook about an order, finds the order by our id or by theirs, and settles
 * it when the news is final. A signed report is used as it stands, while an unsigned one leads to
 * a status question to the provider. The order of steps matters: the signature is checked before
 * the order is looked up, and the report is logged and a new id saved before a too early one is
 * turned away.
 */
import { createHmac } from 'node:crypto';
import { execute, fetch_one } from '../../database/sql.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import { now, seconds_since } from '../../frame/clock.ts';
import { is_record, read_json } from '../../frame/json.ts';
import { same_text } from '../../frame/passwords.ts';
import { header, request } from '../../frame/request.ts';
import { is_old_news } from '../attempts.ts';
import { count_report, keep_doubt } from '../claims.ts';
import { log_heard } from '../order-log.ts';
import { is_disputed, no_such_order, type Order } from '../orders.ts';
import { settle_recharge } from '../outcome.ts';
import { type Provider, type StatusCheckResult, still_open } from '../providers.ts';
import { is_done_for_good, recharge_status_from_provider, TOO_OLD } from '../status.ts';
import { WAITS } from '../times.ts';
import { is_complaint_over, is_their_id, said, TEZEXCHANGE, their_id } from './client.ts';
import { reported_state } from './orders.ts';

/**
 * Counted in bytes. A longer body is not parsed at all and gets the same 400 as one that is no
 * JSON object.
 */
const LARGEST_BODY = 8000;

const waits = () => out(true, 'Received, still waiting for a final status.', { state: 'pending' });

const unreadable = (words: string) => new ApiException(words, 'BAD_INPUT', 400);

/** A signed report is believed. Without a saved secret anybody can report, and it is only a reason to ask. */
export async function tzx_callback(row: Provider): Promise<Answer> {
  const { raw } = request();
  const report = raw.length <= LARGEST_BODY ? read_json(raw.toString()) : null;
  if (!is_record(report)) throw unreadable('Send the callback as JSON.');
  const signed = is_signed(raw, row.api_password.trim());

  const [ours, theirs] = [said(report, 'client_ref'), said(report, 'order_id')];
  if (!(ours || theirs) || ours.length > 60 || theirs.length > 60) throw unreadable('Order id missing.');
  // Their id is tried only when ours finds nothing. Both searches keep to this provider's row, so
  // an order that has moved to another provider is not found.
  const order = (await find(row, 'order_id', ours)) ?? (await find(row, 'txn_id', theirs));
  const one_line = raw.toString().replace(/\s+/g, ' ');
  const line = `[${now()}] ${TEZEXCHANGE} callback received: ${one_line}`;
  if (!order) throw no_such_order();
  await count_report(order, row.api_id);
  const known = their_id(order);
  if ((known && theirs && known !== theirs) || (await is_old_news(order, theirs)))
    throw unreadable('Order id does not match.');

  await log_heard(order, line);
  // Only a signed report may fill in a missing id. The condition on api_id leaves the row alone if
  // the order went to the backup after it was read.
  if (signed && !known && is_their_id(theirs))
    await execute('UPDATE recharges SET txn_id = ? WHERE id = ? AND api_id = ?', [
      theirs,
      order.id,
      row.api_id,
    ]);
  // An order of 89 seconds gets the 425, one of 90 goes on.
  if (seconds_since(order.time) < WAITS.attempt)
    throw new ApiException('The order is too new, please send again.', 'TOO_NEW', 425);

  // There are few questions a minute: the scheduled check asks about what is left.
  if (!signed && reported_state(report).status === 'failed') await keep_doubt(order);

  const { status, opid, message, ...of_complaint } = signed
    ? believed(report, order)
    : await recharge_status_from_provider(order);
  if (status === 'pending') return waits();
  if (status === 'failed' && is_done_for_good(order)) return out(true, TOO_OLD, { state: 'ignored' });
  return out(true, await settle_recharge(order, status, opid, message, of_complaint), { state: status });
}

/**
 * False means that no secret is saved. With one, a missing or wrong signature throws, so it never
 * passes as merely unsigned.
 */
function is_signed(raw: Buffer, secret: string): boolean {
  if (!secret) return false;
  // Prefix, capitals and outer spaces are dropped, since the digest below is plain lowercase hex.
  const given = header('x-signature')
    .trim()
    .toLowerCase()
    .replace(/^sha256=/, '');
  if (same_text(given, createHmac('sha256', secret).update(raw).digest('hex'))) return true;
  throw new ApiException('Wrong signature.', 'FORBIDDEN', 403);
}

/**
 * The column goes into the statement as text, which its type limits to two fixed names. The id is
 * bound, and an empty one finds nothing.
 */
const find = ({ api_id }: Provider, column: 'order_id' | 'txn_id', id: string) =>
  id
    ? fetch_one<Order>(`SELECT * FROM recharges WHERE api_id = ? AND ${column} = ?`, [api_id, id])
    : undefined;

function believed(report: unknown, order: Order): StatusCheckResult {
  const told = reported_state(report);
  const complaint_over = is_complaint_over(said(report, 'complaint_status'));
  // While a complaint is open, success is no news about a disputed order, so it stays open instead
  // of being settled.
  if (told.status === 'success' && is_disputed(order) && !complaint_over) return still_open(told.message);
  return { ...told, complaint_over };
}
