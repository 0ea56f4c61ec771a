import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import type { Outcome } from './outcomes.ts';

/** One request as a company sees it. */
export interface Visit {
  method: string;
  /** The path below the company's own address. */
  path: string;
  /** Query and body together; of a repeated name the last one counts. */
  fields: Record<string, string>;
  /** The body as it came. */
  body: string;
  headers: IncomingHttpHeaders;
  /** What somebody chose for this request. */
  choice: Outcome | undefined;
}

export interface Answer {
  status?: number;
  headers?: Record<string, string>;
  body: string;
  /** How the answer gets lost on its way; without it the choice for this request counts. */
  manner?: Outcome;
}

export const json = (data: unknown, status = 200): Answer => ({
  status,
  headers: { 'content-type': 'application/json; charset=utf-8' },
  body: JSON.stringify(data),
});

const BODY_LIMIT = 2_000_000;
const LATE_MS = 3000;
const ERROR_PAGE =
  '<html><head><title>502 Bad Gateway</title></head><body><h1>502 Bad Gateway</h1></body></html>';

export async function read_body(request: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > BODY_LIMIT) throw new Error('Body too large');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks).toString('utf8');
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

export const read_fields = (url: URL, body: string): Record<string, string> =>
  Object.fromEntries([...url.searchParams, ...body_fields(body)]);

export function send(response: ServerResponse, answer: Answer) {
  response.writeHead(answer.status ?? 200, answer.headers).end(answer.body);
}

/** Sends the answer as the outcome wants it: late, damaged, replaced by an error page or never. */
export function deliver(response: ServerResponse, answer: Answer, manner: Outcome | undefined) {
  if (manner === 'silent') return;
  if (manner === 'late') {
    const timer = setTimeout(() => send(response, answer), LATE_MS);
    response.on('close', () => clearTimeout(timer));
  } else if (manner === 'html') {
    const headers = { ...answer.headers, 'content-type': 'text/html' };
    send(response, { status: 502, headers, body: ERROR_PAGE });
  } else if (manner === 'rubbish') {
    send(response, { ...answer, body: answer.body.slice(3, -3) });
  } else {
    send(response, answer);
  }
}
