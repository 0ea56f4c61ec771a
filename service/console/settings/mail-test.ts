/*
 * Sends one test e-mail to a typed address and reports the mail server's reply. The request
 * succeeds even if the mail is refused; the outcome stands in the message and the results.
 */
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { out } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { server_host } from '../../frame/site.ts';
import { escape_html } from '../../frame/text.ts';
import { send_mail } from '../../messaging/mail.ts';
import { msg_mask } from '../../messaging/redact.ts';

/** A refusal is this action's result, not its failure. */
export async function mail_test() {
  const [admin, to] = [await acting(), param('to')];
  // Counted for each admin by himself.
  await throttle(`mailtest:${admin.id}`, 30, 600);
  const html = `This is a test from ${escape_html(server_host())}. Its mail server works.`;
  const result = await send_mail(to, { subject: 'Test e-mail', html });
  // The log keeps a masked address.
  await admin_log(admin, 'mail_test', msg_mask(to), { sent: result.ok });
  return out(true, result.ok ? 'The mail server took the e-mail.' : 'The e-mail was not sent.', result);
}
