import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Outcome } from './outcomes.ts';

export type Fields = Record<string, string>;

/** One request as a company sees it. */
export interface Visit {
  method: string;
  /** The path below the company's own address. */
  path: string;
  /** Query and body together; of a repeated name the last one counts. */
  fields: Fields;
  /** The files of a form. */
  files: Record<string, File>;
  /** The body as it came. */
  body: string;
  headers: IncomingHttpHeaders;
  /** What somebody chose for this request. */
  choice: Outcome | undefined;
}

export interface Answer {
  status?: number;
  headers?: Record<string, string>;
  body: string | Buffer;
  /** How the answer gets lost on its way; without it the choice for this request counts. */
  manner?: Outcome;
}

export const json = (data: unknown, status = 200): Answer & { body: string } => ({
  status,
  headers: { 'content-type': 'application/json; charset=utf-8' },
  body: JSON.stringify(data),
});

export const bytes = (body: Buffer | string, type: string): Answer => ({
  headers: { 'content-type': type },
  body,
});

export const redirect = (location: string): Answer => ({ status: 303, headers: { location }, body: '' });

/** What a control answers. The page shows the words of a refusal. */
export const done = () => json({ done: true });
export const refuse = (error: string, status = 400) => json({ error }, status);

const BODY_LIMIT = 32_000_000;
const LATE_MS = 3000;
const ERROR_PAGE =
  '<html><head><title>502 Bad Gateway</title></head><body><h1>502 Bad Gateway</h1></body></html>';

/** As a front server writes it that has lost patience with the one behind it. Every company's word for "failed" is in it. */
const BROKEN_DOWN = {
  status: 'FAILED',
  Status: 'Failed',
  success: false,
  message: 'Endpoint request timed out',
};

async function read_body(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > BODY_LIMIT) throw new Error('Body too large');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

/** The body's fields, whatever its content type says: many callers send none or a wrong one. */
function body_fields(body: string): Array<[string, string]> {
  if (!body.trimStart().startsWith('{')) return [...new URLSearchParams(body)];
  try {
    return Object.entries(JSON.parse(body)).map(([name, value]) => [
      name,
      typeof value === 'object' ? JSON.stringify(value) : String(value),
    ]);
  } catch {
    return [];
  }
}

export async function read_visit(request: IncomingMessage, url: URL): Promise<Visit> {
  const { method = 'GET', headers } = request;
  const raw = await read_body(request);
  const body = raw.toString('utf8');
  const type = headers['content-type'] ?? '';
  const sent = type.startsWith('multipart/form-data')
    ? await new Response(new Uint8Array(raw), { headers: { 'content-type': type } }).formData()
    : body_fields(body);
  const fields: Fields = {};
  const files: Visit['files'] = {};
  for (const [name, value] of [...url.searchParams, ...sent])
    if (typeof value === 'string') fields[name] = value;
    else files[name] = value;
  return { method, path: url.pathname, fields, files, body, headers, choice: undefined };
}

export function send(response: ServerResponse, answer: Answer) {
  response.writeHead(answer.status ?? 200, answer.headers).end(answer.body);
}

/** What a late answer waits for. A test that must come first puts its own doings here. */
export const late_answers = { wait: (): Promise<unknown> => sleep(LATE_MS, undefined, { ref: false }) };

/** Sends the answer as the outcome wants it: late, damaged, replaced by an error page or never. */
export function deliver(response: ServerResponse, answer: Answer, manner: Outcome | undefined) {
  if (manner === 'silent') return;
  if (manner === 'late') {
    void late_answers.wait().then(() => response.destroyed || send(response, answer));
  } else if (manner === 'cut-off') {
    response.destroy();
  } else if (manner === 'html') {
    const headers = { ...answer.headers, 'content-type': 'text/html' };
    send(response, { status: 502, headers, body: ERROR_PAGE });
  } else if (manner === 'broken-down') {
    send(response, json(BROKEN_DOWN, 504));
  } else if (manner === 'timed-out') {
    send(response, json(BROKEN_DOWN, 408));
  } else if (manner === 'notice') {
    send(response, json({ message: 'We are back at 6 o’clock' }));
  } else if (manner === 'rubbish') {
    send(response, { ...answer, body: Buffer.from(answer.body).subarray(3, -3) });
  } else {
    send(response, answer);
  }
}
