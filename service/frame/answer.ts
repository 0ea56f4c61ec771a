import { took_too_long } from '../database/connection.ts';
import { hide_provider_names } from './company-words.ts';
import { ApiException } from './errors.ts';
import { write_json } from './json.ts';
import { log, log_words } from './log.ts';
import type { PortalRequest } from './request.ts';

export { after_response } from '../database/after.ts';
export { ApiException, bad_input } from './errors.ts';

/** What a handler returns; the frame writes it. */
export type Answer = {
  ok: boolean;
  message: string;
  results: unknown;
  /** Keys beside the usual ones. */
  extra: Record<string, unknown>;
  http: number;
};

export const out = (
  ok: boolean,
  message: string,
  results: unknown = null,
  extra: Record<string, unknown> = {},
  http = 200,
): Answer => ({ ok, message, results, extra, http });

/** An answer whose results are the words themselves, for screens that show what became of it. */
export const saying = (words: string): Answer => out(true, words, words);

/** The answer of an action that only reads. */
export const found = (results: unknown, extra = {}): Answer => out(true, 'Successfully', results, extra);

/** The same for one page of a list. */
export const listed = (rows: unknown[], extra = {}): Answer => found(rows, { count: rows.length, ...extra });

/** An answer that is no envelope: a picture, a small page, a text for a provider. */
export class Page {
  readonly http: number;
  readonly body: string | Buffer;
  readonly headers: Record<string, string>;

  constructor(body: string | Buffer, type: string, http = 200, headers: Record<string, string> = {}) {
    this.http = http;
    this.body = body;
    this.headers = { 'Content-Type': type, ...headers };
  }
}

/** The bytes of an answer. */
export function written(answer: Answer, to: PortalRequest): string {
  // Extra keys replace none of the usual ones, except for a webhook's own word in place of true and false.
  const { status: word, message: _, results: __, ...extra } = answer.extra;
  const in_the_office = to.module === 'admin' && !to.staff_filter;
  const body: Record<string, unknown> = {
    status: typeof word === 'string' ? word : answer.ok,
    message: in_the_office ? answer.message : hide_provider_names(answer.message),
    results: answer.results,
    ...extra,
  };
  return write_json(answer.ok && to.staff_filter ? to.staff_filter(body) : body);
}

/** Every failure becomes an answer here; what was not foreseen is logged, with what was asked, and not told. */
export function refusal(error: unknown, asked = ''): Answer {
  if (error instanceof ApiException)
    return out(false, error.message, null, { code: error.errorCode, ...error.extra }, error.httpStatus);
  if (took_too_long(error))
    return out(false, 'That takes too long to find. Please choose fewer days.', null, { code: 'BUSY' });
  log('portal_api', `${log_words(error)}${asked && ` (${asked})`}`);
  return out(false, 'Server error. Please try again.', null, { code: 'SERVER_ERROR' }, 500);
}
