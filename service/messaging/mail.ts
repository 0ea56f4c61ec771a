import { randomBytes } from 'node:crypto';
import { fetch_value } from '../database/sql.ts';
import { now } from '../frame/clock.ts';
import { is_record, read_json } from '../frame/json.ts';
import { log } from '../frame/log.ts';
import { server_host, site } from '../frame/site.ts';
import { escape_html } from '../frame/text.ts';
import { msg_mask } from './redact.ts';
import { type Envelope, type MailServer, plain_login, smtp_deliver } from './smtp.ts';
import { MailRefused } from './smtp-wire.ts';

type MailResult = { ok: boolean; detail: string };

const ADDRESS =
  /^(?=.{6,254}$)(?=.{1,64}@)[\w!#$%&'*+/=?^`{|}~-]+(\.[\w!#$%&'*+/=?^`{|}~-]+)*@([a-z\d]([a-z\d-]{0,61}[a-z\d])?\.)+[a-z\d]([a-z\d-]{0,61}[a-z\d])?$/i;

export const is_email = (text: string): boolean => ADDRESS.test(text);

/** Plain text with its line breaks. */
export const text_as_html = (text: string): string => escape_html(text).replace(/\r\n|\r|\n/g, '<br>');

type Letter = {
  subject: string;
  html: string;
  /** It is about getting into an account: no site's owner may read it, or keep it back, on a mail server of his own. */
  secret?: boolean;
};

/** Sends one mail. It takes its time, so let the answer leave first (`after_response`). It never throws. */
export async function send_mail(recipient: string, letter: Letter): Promise<MailResult> {
  try {
    return await send_mail_socket(recipient, letter);
  } catch (error) {
    log('mail', error, `to ${msg_mask(recipient)}:`);
    return failed(`Email error: ${(error as Error).message.slice(0, 250)}`);
  }
}

const failed = (detail: string): MailResult => ({ ok: false, detail });

async function send_mail_socket(recipient: string, letter: Letter): Promise<MailResult> {
  if (!is_email(recipient)) return failed('invalid recipient');
  const server = await mail_server(letter.secret ? 1 : (await site()).id);
  if (!server) return failed('smtp not configured');
  const envelope = { own_name: server_host(), sender: server.sender, recipient };
  try {
    await smtp_deliver(server, envelope, written(envelope, letter));
    return { ok: true, detail: 'mail sent' };
  } catch (error) {
    if (!(error instanceof MailRefused)) throw error;
    const detail = without_login(error.message, server);
    log('mail', detail, `to ${msg_mask(recipient)}:`);
    return failed(detail.slice(0, 200));
  }
}

/** The mail server of a site, or else of the main site. */
async function mail_server(site_id: number): Promise<(MailServer & { sender: string }) | null> {
  const stored = await fetch_value<string>(
    "SELECT smtp FROM settings WHERE id IN (?, 1) AND smtp <> '' ORDER BY id = 1 LIMIT 1",
    [site_id],
  );
  const settings = read_json(stored ?? '');
  if (!is_record(settings) || !settings.smtp_login_host) return null;
  const text = (key: string) => String(settings[key] ?? '').trim();
  return {
    host: text('smtp_login_host'),
    port: Number(settings.smtp_login_port) || 465,
    secure: text('smtp_login_secure').toLowerCase(),
    login: text('smtp_login_id'),
    password: String(settings.smtp_login_pwd ?? ''),
    sender: text('smtp_sender_id') || text('smtp_login_id'),
  };
}

/** Some servers repeat in their refusal what they were sent. */
function without_login(words: string, server: MailServer): string {
  const { login, password } = server;
  const secrets = [password, login].flatMap((secret) => [Buffer.from(secret).toString('base64'), secret]);
  return [plain_login(server), ...secrets]
    .filter(Boolean)
    .reduce((text, secret) => text.replaceAll(secret, '***'), words);
}

const encoded_word = (text: string) => `=?UTF-8?B?${Buffer.from(text).toString('base64')}?=`;

/** "Mon, 05 Jan 2026 15:04:05 +0530" */
const mail_date = () => new Date(`${now().replace(' ', 'T')}Z`).toUTCString().replace('GMT', '+0530');

function written({ own_name, sender, recipient }: Envelope, { subject, html }: Letter): string {
  const body = Buffer.from(page(subject, html)).toString('base64');
  return [
    `Date: ${mail_date()}`,
    `From: Kavro <${sender}>`,
    `To: <${recipient}>`,
    `Subject: ${encoded_word(subject)}`,
    `Message-ID: <${randomBytes(8).toString('hex')}@${own_name}>`,
    'MIME-Version: 1.0',
    'Content-Type: text/html; charset=UTF-8',
    'Content-Transfer-Encoding: base64',
    '',
    ...(body.match(/.{1,76}/g) ?? []),
  ].join('\r\n');
}

const page = (subject: string, html: string): string => `<!doctype html>
<html lang="en">
<body style="margin:0;padding:24px;background:#f4f4f2;font-family:Arial,sans-serif;color:#1c1c1a">
<div style="max-width:560px;margin:0 auto;padding:24px;background:#ffffff;border-radius:8px">
<h1 style="margin:0 0 16px;font-size:20px">${escape_html(subject)}</h1>
<div style="font-size:15px;line-height:1.5">${html}</div>
</div>
</body>
</html>`;
