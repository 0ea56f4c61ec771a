import { LONGEST, MAILS_AT_ONCE } from '../../../contract/messages.ts';
import { fetch_all } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, found, out } from '../../frame/answer.ts';
import { in_blocks } from '../../frame/blocks.ts';
import { param, param_list } from '../../frame/input.ts';
import { notify_audience } from '../broadcasts/audience.ts';
import { send_mail, text_as_html } from '../mail.ts';
import { msg_log } from '../message-log.ts';
import { typed_text } from './typed.ts';

/** Mail servers turn away a sender who opens many connections. */
const SIDE_BY_SIDE = 5;

export async function mail_audience() {
  const usertype = param('usertype');
  const [where, ...values] = notify_audience(usertype ? 'usertype' : 'all', usertype);
  const members = await fetch_all<{ email_id: string }>(
    `SELECT email_id FROM loginusers WHERE ${where} AND email_id <> '' ORDER BY id`,
    values,
  );
  return found([...new Set(members.map(({ email_id }) => email_id))]);
}

/** Gives the address when it failed; the message log keeps the reason. */
async function failure_of(target: string, subject: string, html: string): Promise<string[]> {
  const { ok, detail } = await send_mail(target, { subject, html });
  if (ok) return [];
  await msg_log({ channel: 'mail', template: 'BULK', target, provider: 'smtp', reply: detail, ok });
  return [target];
}

/** The mails leave within the request, because the answer counts them. */
export async function bulk_mail() {
  const [subject, message] = [typed_text('subject', LONGEST.subject), typed_text('message', LONGEST.mail)];
  if (!subject || !message)
    throw bad_input('Enter a subject (up to 150 letters) and a message (up to 5,000 letters).');
  const addresses = param_list('emails').map((address) => address.trim());
  if (addresses.length === 0) throw bad_input('There is nobody to send to.');
  if (addresses.length > MAILS_AT_ONCE)
    throw bad_input(`Send to at most ${MAILS_AT_ONCE} addresses at a time.`);
  const html = text_as_html(message);
  const failed: string[] = [];
  for (const few of in_blocks(addresses, SIDE_BY_SIDE))
    failed.push(...(await Promise.all(few.map((address) => failure_of(address, subject, html)))).flat());
  const sent = addresses.length - failed.length;
  await admin_log(await acting(), 'bulk_mail', subject, { sent, failed: failed.length });
  return out(true, 'Done.', { sent, failed });
}
