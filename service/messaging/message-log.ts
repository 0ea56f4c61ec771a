import { randomInt } from 'node:crypto';
import { execute, insert } from '../database/sql.ts';
import { log } from '../frame/log.ts';
import { cut_bytes, without_markup } from '../frame/text.ts';
import { msg_mask } from './redact.ts';

type LoggedMessage = {
  channel: 'sms' | 'mail';
  template: string;
  /** The whole number or address; it is stored masked. */
  target: string;
  provider: string;
  http_code?: number;
  reply: string;
  ok: boolean;
  /** What was sent, without its secrets. */
  request?: string;
};

/** Writes one attempt to send something. It never fails its caller. */
export async function msg_log(message: LoggedMessage): Promise<void> {
  const { channel, template, target, provider, http_code = 0, reply, ok, request = '' } = message;
  try {
    await insert(
      `INSERT INTO api_msg_log (created_at, channel, template, target, provider, http_code, reply, ok, request)
       VALUES (NOW(), ?, ?, ?, ?, ?, ?, ?, ?)`,
      [
        channel,
        cut_bytes(template, 40),
        cut_bytes(msg_mask(target), 120),
        cut_bytes(provider, 60),
        http_code,
        cut_bytes(without_markup(reply), 500),
        ok ? 1 : 0,
        cut_bytes(request, 900),
      ],
    );
    if (randomInt(40) === 0)
      await execute('DELETE FROM api_msg_log WHERE created_at < NOW() - INTERVAL 14 DAY');
  } catch (error) {
    log('messages', error, 'message log:');
  }
}
