import { digits_of } from '../../contract/digits.ts';
import { outside } from '../frame/config.ts';
import { type HttpResult, http_call } from '../frame/http.ts';
import { is_filled, is_record, read_json } from '../frame/json.ts';
import { cut, without_markup } from '../frame/text.ts';
import { smsch_cfg } from './chain-settings.ts';
import { type Attempt, skipped } from './gateway-row.ts';
import { url_encoded, written_forms } from './written.ts';

export type Variables = Record<string, string | number>;

/** Where PNS Chat's REST interface is reached; empty: nowhere. */
export const pns_address = (): string => outside('pns');

const SECONDS = 20;
const NO_ADDRESS = 'Skipped: the address of PNS Chat is not set.';

/** PNS Chat wants ten digits, and the country apart. */
const smsch_country_mobile = (mobile: string): [country: string, number: string] => [
  '91',
  digits_of(mobile).slice(-10),
];

/** Sends the whole registered text, or the number of a text that PNS Chat keeps with its values. */
export async function smsch_send_pns_sms(
  name: string,
  mobile: string,
  message: string,
  variables: Variables,
  template: { dlt_template_id: string },
): Promise<Attempt> {
  if (!pns_address()) return skipped(NO_ADDRESS);
  const { authkey, sender, pe_id, sms_map } = smsch_cfg().pns;
  const [country_code, number] = smsch_country_mobile(mobile);
  const fields: Record<string, string> = { mobile: number, country_code };
  const kept = sms_map[name];
  if (!template.dlt_template_id && kept?.sid) {
    // An older portal's file may hold it as a number.
    fields.sid = String(kept.sid);
    for (const [place, variable] of Object.entries(kept.params ?? {}))
      fields[place] = String(variables[variable] ?? '');
  } else {
    fields.sms = message.replace(/\s+/g, ' ').trim();
    fields.sender = sender;
    fields.template_id = template.dlt_template_id;
    if (pe_id) fields.pe_id = pe_id;
    if (/\P{ASCII}/u.test(message)) fields.is_unicode = '1';
  }
  const query = Object.entries(fields)
    .map((pair) => pair.map(url_encoded).join('='))
    .join('&');
  const address = (key: string) => `${pns_address()}/request.php?authkey=${key}&${query}`;
  const answer = await http_call('GET', address(url_encoded(authkey)), null, [], SECONDS);
  return attempt(answer, `GET ${address('***')}`);
}

/** WhatsApp carries only messages that were registered there as templates. */
export async function smsch_send_pns_wa(
  name: string,
  mobile: string,
  variables: Variables,
): Promise<Attempt> {
  const { authkey, wa_map } = smsch_cfg().pns;
  const { wid, body = [], button } = wa_map[name] ?? {};
  if (!wid)
    return skipped(`No WhatsApp template is set for "${name}" (Admin > Settings > SMS & OTP delivery).`);
  if (!pns_address()) return skipped(NO_ADDRESS);
  const value = (variable: string) => String(variables[variable] ?? '');
  const [country_code, number] = smsch_country_mobile(mobile);
  const payload = JSON.stringify({
    country_code,
    mobile: number,
    wid,
    type: 'text',
    ...(body.length > 0 && {
      bodyValues: Object.fromEntries(body.map((variable, index) => [index + 1, value(variable)])),
    }),
    ...(button && { button_param_value: value(button) }),
  });
  const address = `${pns_address()}/requestjson.php`;
  const headers = ['Content-Type: application/json', `Authorization: Basic ${authkey}`];
  const answer = await http_call('POST', address, payload, headers, SECONDS);
  return attempt(answer, `POST ${address} AUTH *** BODY ${payload}`);
}

/** What PNS Chat says about the account's credit, which also shows whether it knows the key. */
export async function pns_balance(): Promise<{ code: number; reply: string }> {
  const address = `${pns_address()}/getbalance.php?authkey=${url_encoded(smsch_cfg().pns.authkey)}`;
  const answer = await http_call('GET', address, null, [], SECONDS);
  return { code: answer.code, reply: cut(without_markup(reply_of(answer)), 500) };
}

/** A refusal may repeat the key. */
const reply_of = ({ error, body }: HttpResult): string =>
  written_forms(smsch_cfg().pns.authkey).reduce(
    (reply, form) => reply.replaceAll(form, '***'),
    error ? `curl: ${error}` : body,
  );

const attempt = (answer: HttpResult, request: string): Attempt => ({
  ok: smsch_pns_accepted(answer.code, answer.body),
  code: answer.code,
  reply: reply_of(answer),
  request,
  err: answer.error,
});

/** PNS Chat says yes in several ways, and no in words. */
export function smsch_pns_accepted(code: number, reply: string): boolean {
  const answer = read_json(reply);
  if (code < 200 || code > 299 || !is_record(answer)) return false;
  if (['LogID', 'logid', 'message_id', 'messageId'].some((name) => is_filled(answer[name]))) return true;
  const status = answer.status ?? answer.Status;
  if (status === true || /^(success|submitted|true|ok)$/i.test(String(status))) return true;
  const words = String(answer.Message ?? answer.message ?? '');
  return (
    /submitted|queued|accepted|sent successfully/i.test(words) &&
    !/fail|error|invalid|low|insufficient|not /i.test(words)
  );
}
