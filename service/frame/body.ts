import type { IncomingMessage } from 'node:http';
import { ApiException, bad_input } from './errors.ts';
import { is_record, read_json } from './json.ts';
import type { PortalRequest, SentFile } from './request.ts';

const MB = 1024 * 1024;

// Reading takes time and memory for every name and level, and meanwhile the process answers nobody else.
const MOST_FIELDS = 2000;
const MOST_VALUES = 500_000;
const DEEPEST = 32;

const too_much = (words: string) => new ApiException(words, 'BAD_INPUT', 413);
const too_many_fields = () => too_much('The request has too many fields.');

/** By events: to iterate over the parts takes longer than a plain read's other work. */
export function read_body(sent: IncomingMessage, most_mb: number): Promise<Buffer> {
  const most = most_mb * MB;
  const parts: Buffer[] = [];
  let size = Number(sent.headers['content-length']) > most ? most : 0;
  return new Promise((done, failed) => {
    sent.on('data', (part: Buffer) => {
      size += part.length;
      if (size <= most) parts.push(part);
      // A browser reads the refusal only when it has sent everything, so the rest is let pass.
      else failed(too_much(`The request is too large (max ${most_mb} MB).`));
    });
    sent.on('end', () => done(Buffer.concat(parts)));
    sent.on('error', () => failed(bad_input('The request broke off.')));
  });
}

/** Query, then form or JSON body: a later one replaces an earlier one. */
export async function read_input(
  query: URLSearchParams,
  type: string,
  raw: Buffer,
): Promise<Pick<PortalRequest, 'fields' | 'files'>> {
  const fields: Record<string, unknown> = Object.create(null);
  const files: Record<string, SentFile> = Object.create(null);
  for (const [key, value] of query) fields[key] = value;
  const json = json_object(raw);
  if (json) Object.assign(fields, json);
  else
    for (const [key, value] of await form(type, raw))
      if (typeof value === 'string') fields[key] = value;
      else files[key] = { name: value.name, bytes: Buffer.from(await value.arrayBuffer()) };
  return { fields, files };
}

async function form(type: string, raw: Buffer): Promise<Iterable<[string, string | File]>> {
  if (/^application\/x-www-form-urlencoded/i.test(type)) {
    count_fields(raw, /&/g);
    return new URLSearchParams(raw.toString('utf8'));
  }
  if (!/^multipart\/form-data/i.test(type)) return [];
  // The standard allows 70 characters. To look for one of thousands holds the process for seconds.
  if (/boundary=.{73}/i.test(type)) throw bad_input('The form cannot be read.');
  count_fields(raw, /content-disposition/gi);
  return new Response(new Uint8Array(raw), { headers: { 'content-type': type } }).formData().catch(() => []);
}

function count_fields(raw: Buffer, sign_of_one: RegExp): void {
  if (!raw.toString('latin1').matchAll(sign_of_one).drop(MOST_FIELDS).next().done) throw too_many_fields();
}

const BLANK = 32;

/** Whatever type its sender names. A list gives no fields, but is measured too: webhooks read the body themselves. */
function json_object(raw: Buffer): Record<string, unknown> | null {
  const first = String.fromCharCode(raw.find((byte) => byte > BLANK) ?? BLANK);
  if (first !== '{' && first !== '[') return null;
  const text = raw.toString('utf8');
  measure_json(text);
  const body = read_json(text);
  return is_record(body) ? body : null;
}

/** Refuses JSON that is too deep or too wide, before any of it is built. */
function measure_json(text: string): void {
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
}
