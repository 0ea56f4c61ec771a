import type { ProviderCall } from '../../contract/messages.ts';
import { fetch_one } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { after_response } from '../frame/answer.ts';
import { log } from '../frame/log.ts';
import { cut, without_markup } from '../frame/text.ts';
import { type Channel, smsch_chain } from './chain.ts';
import { type Attempt, sms_row_send, unset_as_empty } from './gateway-row.ts';
import { send_mail, text_as_html } from './mail.ts';
import { msg_log } from './message-log.ts';
import { smsch_send_pns_sms, smsch_send_pns_wa, type Variables } from './pns-chat.ts';
import { msg_mask, msg_redact } from './redact.ts';
import { filled } from './written.ts';

type Template = { template_name: string; sms_format: string; send_to: string; dlt_template_id: string };

export type Delivery = {
  sent: boolean;
  /** Channels that really got the message. */
  tried: number;
  /** What each channel answered, fit for a log. */
  detail: string;
  mail: 'queued' | '';
  /** The channel that accepted it. */
  via: string;
  /** The attempts of this very message, in their order. */
  calls: ProviderCall[];
};

/** What opens an account. */
const secrets_in = ({ OTP, PASSWORD, PIN }: Variables): string[] =>
  [OTP, PASSWORD, PIN].map((value) => String(value ?? '')).filter(Boolean);

/**
 * What people type in a name or a bill's number must be no link: the address that an account has, and never proved, may be
 * somebody else's, who trusts what comes from us. "S.K. Traders" is none. The length of a text does not grow by it.
 */
const without_links = (variables: Variables): Variables => {
  const typed = ['NAME', 'NUMBER'].filter((name) => name in variables);
  const plain = (name: string) =>
    String(variables[name]).replace(/:\/\/|[.。．｡](?!\s|$|\p{L}([.\s]|$))/gu, ' ');
  return { ...variables, ...Object.fromEntries(typed.map((name) => [name, plain(name)])) };
};

/**
 * Sends a text by its name: by mail too when the variables hold EMAIL, then through the first channel that accepts it.
 * `_only` limits it to one channel. It never throws, and belongs outside transactions.
 */
export async function send_template(
  name: string,
  mobile: string,
  { _only = '', ...given }: Variables,
): Promise<Delivery> {
  const variables = without_links(given);
  const delivery: Delivery = { sent: false, tried: 0, detail: '', mail: '', via: '', calls: [] };
  const stop = async (detail: string, provider = 'config') => {
    await msg_log({ channel: 'sms', template: name, target: mobile, provider, reply: detail, ok: false });
    return Object.assign(delivery, { detail });
  };
  try {
    if (!name) return { ...delivery, detail: 'empty template' };
    const found = await fetch_one<Template>(
      "SELECT * FROM sms_templates WHERE template_name = ? AND status = 'ACTIVE' ORDER BY id LIMIT 1",
      [name],
    );
    if (!found) return await stop(`SMS template '${name}' not found or inactive`);
    const template = unset_as_empty(found);
    const message = filled(template.sms_format, variables);
    if (variables.EMAIL) {
      const secret = secrets_in(variables).length > 0;
      after_response(() => mail_copy(name, String(variables.EMAIL), message, secret));
      delivery.mail = 'queued';
    }
    if (!mobile) return Object.assign(delivery, { detail: 'no mobile number' });
    if (!template.send_to) return await stop('template send_to is empty');
    const kinds = (['TEXT', 'WHATSAPP'] as const).filter((kind) =>
      template.send_to.toUpperCase().includes(kind),
    );
    const chain = await smsch_chain(kinds);
    if (chain.length === 0) return await stop('no active SMS channel');
    const channels = _only ? chain.filter(({ key }) => key === _only) : chain;
    await offer(channels, { name, template, mobile, message, variables }, delivery);
    return delivery;
  } catch (error) {
    log('messages', error, `${name} to ${msg_mask(mobile)}: sms failed:`);
    return stop(`exception: ${(error as Error).message}`, 'exception');
  }
}

/** Sends a text to the owner of an account. */
export const write_to = (owner: Account, name: string, variables: Variables = {}): Promise<Delivery> =>
  send_template(name, owner.mobile_no ?? '', {
    NAME: owner.owner_name,
    USER_ID: owner.username,
    EMAIL: owner.email_id ?? '',
    ...variables,
  });

type Letter = { name: string; template: Template; mobile: string; message: string; variables: Variables };

/** Offers the message to one channel after the other until one accepts it. */
async function offer(channels: Channel[], letter: Letter, delivery: Delivery): Promise<void> {
  const { name, mobile, variables } = letter;
  const secrets = secrets_in(variables);
  // A gateway may send back what it got, so its reply is as secret as the request.
  const safe = (text: string) => msg_redact(text, mobile, ...secrets);
  const details: string[] = [];
  for (const channel of channels) {
    const { label } = channel;
    const { ok, code, request, err, ...answer } = await send_through(channel, letter);
    const reply = safe(without_markup(answer.reply));
    await msg_log({
      channel: 'sms',
      template: name,
      target: mobile,
      provider: label,
      http_code: code,
      reply,
      ok,
      request: safe(request),
    });
    if (answer.skipped) {
      details.push(`${label} skipped: ${reply.slice(0, 100)}`);
      continue;
    }
    delivery.tried++;
    delivery.calls.push({
      provider: label,
      http_code: code,
      ok: ok ? '1' : '0',
      request: safe(request),
      reply: cut(reply, 500),
    });
    details.push(err ? `${label} ${reply}` : `${label} HTTP ${code} ${reply}`);
    if (ok) {
      delivery.sent = true;
      delivery.via = label;
      break;
    }
  }
  delivery.detail = details.join(' | ');
  if (!delivery.sent) log('messages', `sms failed: ${delivery.detail}`, `${name} to ${msg_mask(mobile)}:`);
}

function send_through(channel: Channel, letter: Letter): Promise<Attempt> {
  const { name, template, mobile, message, variables } = letter;
  if (channel.row) return sms_row_send(channel.row, template, message, mobile);
  return channel.kind === 'WHATSAPP'
    ? smsch_send_pns_wa(name, mobile, variables)
    : smsch_send_pns_sms(name, mobile, message, variables, template);
}

async function mail_copy(name: string, address: string, message: string, secret: boolean): Promise<void> {
  const words = name.replaceAll('_', ' ').toLowerCase();
  const subject = `${words.replace(/\b[a-z]/g, (first) => first.toUpperCase())} Notification from Kavro`;
  const { ok, detail } = await send_mail(address, { subject, html: text_as_html(message), secret });
  await msg_log({ channel: 'mail', template: name, target: address, provider: 'smtp', reply: detail, ok });
}
