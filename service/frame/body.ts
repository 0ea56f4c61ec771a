import type { IncomingMessage } from 'node:http';
import { room_for_bodies, type Sender } from './arriving.ts';
import { ApiException, bad_input } from './errors.ts';
import { form_parts, type SentFile } from './form-parts.ts';
import { is_record, read_json } from './json.ts';
import type { PortalRequest } from './request.ts';

const MB = 1024 * 1024;

// Reading takes time and memory for every name and level, and meanwhile the process answers nobody else.
const MOST_FIELDS = 1000;
const MOST_VALUES = 500_000;
/**
 * So many anybody may send: a gift brand's news holds a few hundred, and no member's form as many. Each value takes some
 * twenty times its size, for as long as the request waits for its turn.
 */
const USUAL_VALUES = 1000;
const DEEPEST = 32;

const too_much = (words: string) => new ApiException(words, 'BAD_INPUT', 413);
const too_many_fields = () => too_much('The request has too many fields.');

/** How many megabytes this sender may send. It refuses who may not send more than anybody. */
type Allowance = () => Promise<number>;

/** Of each process, all requests together. */
const begin_body = room_for_bodies(64 * MB);

/** Anybody may send the usual size. Whoever sends more is looked at before it is kept. */
export async function read_body(
  sent: IncomingMessage,
  by: () => Sender,
  usual_mb: number,
  most_mb: Allowance,
): Promise<Buffer> {
  const admit = async (size: number) => {
    const most = await most_mb();
    if (size > most * MB) throw too_much(`The request is too large (max ${most} MB).`);
  };
  const body = begin_body(by);
  let size = 0;
  try {
    const announced = Number(sent.headers['content-length']);
    if (announced > usual_mb * MB) {
      await admit(announced);
      body.expect(announced);
    }
    for await (const part of sent.iterator({ destroyOnReturn: false })) {
      size += part.length;
      if (size > usual_mb * MB) await admit(size);
      body.add(part);
    }
    return body.so_far();
  } catch (error) {
    // A browser reads the refusal only when it has sent everything, so the rest is let pass.
    sent.resume();
    throw sent.errored ? bad_input('The request broke off.') : error;
  } finally {
    body.end();
  }
}

/** Query, then form or JSON body: a later one replaces an earlier one. */
export async function read_input(
  query: URLSearchParams,
  type: string,
  raw: Buffer,
  may_send_lists: () => Promise<boolean>,
): Promise<Pick<PortalRequest, 'fields' | 'files'>> {
  const fields: Record<string, unknown> = Object.create(null);
  const files: Record<string, SentFile> = Object.create(null);
  if (query.size > MOST_FIELDS) throw too_many_fields();
  for (const [key, value] of query) fields[key] = value;
  const json = await json_object(raw, may_send_lists);
  if (json) Object.assign(fields, json);
  else
    for (const [key, value] of form(type, raw))
      if (typeof value === 'string') fields[key] = value;
      else files[key] = value;
  return { fields, files };
}

function form(type: string, raw: Buffer): Iterable<[string, string | SentFile]> {
  if (/^application\/x-www-form-urlencoded/i.test(type)) {
    if (raw.toString('latin1').split('&', MOST_FIELDS + 1).length > MOST_FIELDS) throw too_many_fields();
    return new URLSearchParams(raw.toString('utf8'));
  }
  if (!/^multipart\/form-data/i.test(type)) return [];
  const parts = form_parts(raw, type, MOST_FIELDS + 1);
  if (parts.length > MOST_FIELDS) throw too_many_fields();
  return parts;
}

const BLANK = 32;

/** Whatever type its sender names. A list gives no fields, but is measured too: webhooks read the body themselves. */
async function json_object(
  raw: Buffer,
  may_send_lists: () => Promise<boolean>,
): Promise<Record<string, unknown> | null> {
  const first = String.fromCharCode(raw.find((byte) => byte > BLANK) ?? BLANK);
  if (first !== '{' && first !== '[') return null;
  const text = raw.toString('utf8');
  if (values_in(text) > USUAL_VALUES && !(await may_send_lists())) throw too_many_fields();
  const body = read_json(text);
  return is_record(body) ? body : null;
}

/** How many values JSON holds. Refuses what is too deep or too wide for everybody, before any of it is built. */
function values_in(text: string): number {
  let [depth, fields, values, in_text] = [0, 0, 0, false];
  for (let at = 0; at < text.length; at++) {
    const sign = text[at];
    if (sign === '"') in_text = !in_text;
    else if (in_text) at += sign === '\\' ? 1 : 0;
    else if (sign === '}' || sign === ']') depth--;
    else if (sign === '{' || sign === '[' || sign === ',') {
      if (sign !== ',' && ++depth > DEEPEST) throw too_much('The request is nested too deeply.');
      if (++values > MOST_VALUES || (depth === 1 && ++fields > MOST_FIELDS)) throw too_many_fields();
    }
  }
  return values;
}
