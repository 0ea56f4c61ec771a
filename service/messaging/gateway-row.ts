import { XMLParser } from 'fast-xml-parser';
import type { SuccessRule } from '../../contract/messages.ts';
import { http_call } from '../frame/http.ts';
import { is_record, own, read_json } from '../frame/json.ts';
import { smsch_cfg } from './chain-settings.ts';
import { filled, url_encoded, writer_for } from './written.ts';

/** A row of `sms_apis`: how one gateway is asked, and how its reply is read. */
export type GatewayRow = {
  id: number;
  api_type: string;
  method: string;
  status: string;
  url: string;
  query_string: string;
  api_headers: string;
  /** What the reply is written in: "JSON", "XML" or anything else. */
  type: string;
  status_key: string;
  success_value: string;
};

/** Operators fill these tables by hand, and an older portal allows columns without a value. */
export const unset_as_empty = <T extends object>(row: T): T =>
  Object.fromEntries(Object.entries(row).map(([column, value]) => [column, value ?? ''])) as T;

/** What came of offering a message to a channel. */
export type Attempt = {
  ok: boolean;
  code: number;
  reply: string;
  /** As it was sent, secrets included. */
  request: string;
  /** Why there was no answer. */
  err?: string;
  /** The channel had nothing to send. */
  skipped?: boolean;
};

export const skipped = (reply: string): Attempt => ({
  ok: false,
  code: 0,
  reply,
  request: '',
  skipped: true,
});

/** An address as operators type it, in one piece. */
const as_address = (text: string): string =>
  text
    .trim()
    .replaceAll(' ', '%20')
    .replace(/[\r\n\t]/g, '');

const SECONDS = 25;
const FORM = 'Content-Type: application/x-www-form-urlencoded';

/** Sends a message through a gateway of the shared table. */
export async function sms_row_send(
  row: GatewayRow,
  template: { dlt_template_id: string },
  message: string,
  mobile: string,
): Promise<Attempt> {
  if (!row.url.trim()) return skipped('Skipped: this SMS API has no URL.');
  const headers = row.api_headers
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  const by_post = row.method.toUpperCase() === 'POST';
  const type = headers.find((line) => /^content-type:/i.test(line));
  const values = { mobile, msg: message, templateid: template.dlt_template_id };
  const address = by_post ? row.url.trim() : as_address(filled(row.url, values, url_encoded));
  const body = by_post ? filled(row.query_string, values, writer_for(type ?? FORM)) : null;
  const sent = by_post && !type ? [FORM, ...headers] : headers;
  const answer = await http_call(row.method, address, body, sent, SECONDS);
  const request = by_post ? `POST ${address} BODY ${body}` : `GET ${address}`;
  return {
    ok: !answer.error && answer.body !== '' && says_success(answer.body, row),
    code: answer.code,
    reply: answer.error ? `curl: ${answer.error}` : answer.body,
    request: headers.length ? `${request} HEADERS ${headers.join(' | ')}` : request,
    err: answer.error,
  };
}

/** Which replies of the gateway mean yes: by the administrator's rule for it, or else by its own row. */
export function success_rule({ id, status_key, success_value }: GatewayRow): SuccessRule {
  const rule = smsch_cfg().judge[`row:${id}`];
  return rule?.key ? rule : { key: status_key, value: success_value };
}

function says_success(reply: string, row: GatewayRow): boolean {
  const { key, value } = success_rule(row);
  const type = row.type.toUpperCase();
  if (type === 'XML') return xml_member(reply, key) === value;
  if (type !== 'JSON') return key === '';
  const decoded = read_json(reply);
  const state = is_record(decoded) ? own(decoded, key) : null;
  if (state === true || state === 1) return true;
  return ['string', 'number'].includes(typeof state) && same_word(String(state), value);
}

const same_word = (one: string, other: string) => one.trim().toLowerCase() === other.trim().toLowerCase();

/** The text of an element directly below the root. */
function xml_member(xml: string, name: string): unknown {
  try {
    const parser = new XMLParser({ parseTagValue: false, trimValues: false, ignoreDeclaration: true });
    const root = Object.values(parser.parse(xml)).find(is_record);
    return root && [own(root, name)].flat()[0];
  } catch {
    return null;
  }
}
