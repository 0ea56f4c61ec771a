import type { Broadcast, Delivered } from '../../../contract/messages.ts';
import { changes_row, execute, fetch_all, fetch_one } from '../../database/sql.ts';
import { ApiException, after_response } from '../../frame/answer.ts';
import { in_blocks } from '../../frame/blocks.ts';
import { seconds_since } from '../../frame/clock.ts';
import { error_text } from '../../frame/log.ts';
import { cut_bytes, escape_html } from '../../frame/text.ts';
import { is_https } from '../links.ts';
import { send_mail, text_as_html } from '../mail.ts';
import { notify_push } from '../push.ts';
import { notify_audience } from './audience.ts';

const COPIES_AT_ONCE = 250;
const MOST_MAILS = 300;

/** No delivery takes so long: the process that began it is gone. */
export const ABANDONED =
  "status = 'sending' AND COALESCE(sending_since, send_at) < NOW() - INTERVAL 10 MINUTE";

export async function broadcast_by_id(id: number): Promise<Broadcast> {
  const notice = await fetch_one<Broadcast>('SELECT * FROM app_notices WHERE id = ?', [id]);
  if (!notice) throw new ApiException('Message not found.', 'NOT_FOUND', 404);
  return notice;
}

async function members_of({ audience, audience_val }: Broadcast): Promise<number[]> {
  const [where, ...values] = notify_audience(audience, audience_val);
  const members = await fetch_all<{ id: number }>(`SELECT id FROM loginusers WHERE ${where}`, values);
  return members.map(({ id }) => id);
}

/** Not `INSERT … SELECT`: that holds the inbox's number counter, which every wallet movement needs. */
async function copy_to({ id, kind, title, body, link, image, expires_at }: Broadcast, members: number[]) {
  for (const block of in_blocks(members, COPIES_AT_ONCE))
    await execute(
      `INSERT INTO app_notif (user_id, notice_id, kind, title, body, link, image, expires_at, created_at)
       VALUES ${block.map(() => '(?, ?, ?, ?, ?, ?, ?, ?, NOW())')}`,
      block.flatMap((member) => [member, id, kind, title, body, link, image, expires_at]),
    );
}

/** The mails leave after the answer; gives their number. */
async function queue_mails({ audience, audience_val, title, body, link }: Broadcast): Promise<number> {
  const [where, ...values] = notify_audience(audience, audience_val);
  const members = await fetch_all<{ email_id: string }>(
    `SELECT email_id FROM loginusers WHERE ${where} AND email_id <> '' LIMIT ${MOST_MAILS}`,
    values,
  );
  const html = text_as_html(body) + (is_https(link) ? `<p><a href="${escape_html(link)}">Open</a></p>` : '');
  for (const { email_id } of members) after_response(() => send_mail(email_id, { subject: title, html }));
  return members.length;
}

async function deliver(notice: Broadcast): Promise<Delivered> {
  if (notice.expires_at && seconds_since(notice.expires_at) >= 0)
    throw new ApiException('Not sent: it had expired before the scheduler came to it.', 'BAD_STATE');
  const members = await members_of(notice);
  await copy_to(notice, members);
  const channels = notice.channels.split(',');
  const { devices, note } = channels.includes('push')
    ? await notify_push(notice, notice.audience === 'all' ? 'all' : members)
    : { devices: 0, note: '' };
  const mails = channels.includes('email') ? await queue_mails(notice) : 0;
  return { recipients: members.length, push: devices, push_note: note, mails };
}

/** Nobody knows how far push and mail had come, and nobody shall get either twice. */
async function finish(notice: Broadcast): Promise<Delivered> {
  const copies = await fetch_all<{ user_id: number }>('SELECT user_id FROM app_notif WHERE notice_id = ?', [
    notice.id,
  ]);
  const served = new Set(copies.map(({ user_id }) => user_id));
  const missing = (await members_of(notice)).filter((member) => !served.has(member));
  await copy_to(notice, missing);
  return {
    recipients: served.size + missing.length,
    push_note: 'Sending was interrupted. The inboxes were filled later; push and e-mail were not sent again.',
  };
}

/** Only the caller whose guarded change succeeds does the work. */
async function as_only_sender(id: number, waiting: string, work: typeof deliver): Promise<Delivered> {
  const notice = await broadcast_by_id(id);
  const claim = `UPDATE app_notices SET status = 'sending', sending_since = NOW() WHERE id = ? AND ${waiting}`;
  if (!(await changes_row(claim, [id]))) return { recipients: notice.recipients, already: true };
  try {
    const delivered = await work(notice);
    const { recipients, push = 0, push_note = '', mails = 0 } = delivered;
    await execute(
      `UPDATE app_notices SET status = 'sent', sent_at = NOW(), sending_since = NULL,
         recipients = ?, push_recipients = ?, push_note = ?, mails = ? WHERE id = ?`,
      [recipients, push, push_note, mails, id],
    );
    return delivered;
  } catch (error) {
    const why = cut_bytes(error_text(error), 190);
    await execute("UPDATE app_notices SET status = 'failed', push_note = ? WHERE id = ?", [why, id]);
    throw error;
  }
}

export const notice_deliver = (id: number) => as_only_sender(id, "status = 'scheduled'", deliver);

export const notice_finish = (id: number) => as_only_sender(id, ABANDONED, finish);
