// What providers sent to our webhooks and what we replied. A failure here never stops a webhook.

import { maybe_paise, money } from '../../contract/money.ts';
import { after_response } from '../database/after.ts';
import { insertion } from '../database/insertion.ts';
import { execute, insert } from '../database/sql.ts';
import { forget_old_calls } from '../database/steps.ts';
import { now } from './clock.ts';
import { text_in, write_json } from './json.ts';
import { throttle } from './limits.ts';
import { log } from './log.ts';
import { client_ip, client_network } from './request.ts';
import { cut } from './text.ts';

const SECRET = /token|secret|password|passwd|api_?key|otp|card_?number|pin$/i;
const AADHAAR = /adhaar/i;
const DEEPEST = 3;

function cleaned(name: string, value: unknown, level: number): unknown {
  if (SECRET.test(name)) return '***';
  if (typeof value === 'object' && value !== null)
    return level < DEEPEST ? hooklog_clean(value, level + 1) : '...';
  if (value !== null && AADHAAR.test(name)) return `XXXXXXXX${String(value).slice(-4)}`;
  return typeof value === 'string' ? cut(value, 300) : value;
}

/** A record or list without its secrets and identity numbers. */
const hooklog_clean = (record: object, level = 0): object =>
  Array.isArray(record)
    ? record.map((value) => cleaned('', value, level))
    : Object.fromEntries(Object.entries(record).map(([name, value]) => [name, cleaned(name, value, level)]));

const hooklog_json = (record: object): string => cut(write_json(record), 4000);

function amount_of(call: object): string {
  const amount = maybe_paise(text_in(call, 'payout_amount')) ?? maybe_paise(text_in(call, 'amount')) ?? 0;
  return money(Math.min(Math.abs(amount) / 100, 99_999_999));
}

/** Notes a call before anything is done about it. Gives its row, or 0 when none could be written. */
export async function hooklog_start(
  hook: string,
  { e: _, ...call }: Record<string, unknown>,
): Promise<number> {
  const id = (name: string) => cut(text_in(call, name), 60);
  // Of many calls one clears up, so that the log ends somewhere without a scheduler too.
  if (Math.random() < 0.01) after_response(() => forget_old_calls('api_hook_log'));
  try {
    return await insert(
      ...insertion('api_hook_log', {
        created_at: now(),
        hook: cut(hook, 30),
        ip: client_ip(),
        agent_id: id('agent_id'),
        order_id: id('order_id'),
        ref_id: id('ref_id'),
        amount: amount_of(call),
        request: hooklog_json(hooklog_clean(call)),
      }),
    );
  } catch (error) {
    log('hooklog', error);
    return 0;
  }
}

/** The same for a call without the right key or signature, which anybody may send. */
export async function hooklog_refused(hook: string, call: Record<string, unknown>): Promise<number> {
  await throttle(`hook:deny:${client_network()}`, 20, 300);
  return hooklog_start(hook, call);
}

/** Notes the reply. A row without one tells of a call that broke off. */
export async function hooklog_finish(
  id: number,
  ok: boolean,
  message: string,
  results: object | null = null,
): Promise<void> {
  if (id < 1) return;
  const reply = { status: ok ? 'Success' : 'Failed', message, results: results && hooklog_clean(results) };
  await execute('UPDATE api_hook_log SET ok = ?, message = ?, response = ? WHERE id = ?', [
    Number(ok),
    cut(message, 160),
    hooklog_json(reply),
    id,
  ]).catch((error) => log('hooklog', error));
}
