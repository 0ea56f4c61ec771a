import { ApiException, Page } from '../frame/answer.ts';
import { hide_provider_names } from '../frame/company-words.ts';
import { local_config } from '../frame/config.ts';
import { write_json } from '../frame/json.ts';
import { header } from '../frame/request.ts';
import { state_said } from '../pan/said.ts';

export type Word = 'Success' | 'Pending' | 'Failed';

/** What a partner's program reads. Only a refusal has a `code`, and it means that nothing was charged. */
export type Reply = { status: Word; message: string; [field: string]: unknown };

export const reply = (status: Word, message: string, fields: object = {}): Reply => ({
  status,
  message,
  ...fields,
});

export const successfully = (fields: object): Reply => reply('Success', 'Successfully', fields);

const WORDS = { success: 'Success', pending: 'Pending', failed: 'Failed' } as const;

/** Whatever is no clear end is pending. */
export const partner_word = (status: string): Word => WORDS[state_said(status) ?? 'pending'];

export const partner_reply = (answer: { status: string; message: string }, http = 200): Page =>
  new Page(
    write_json({ ...answer, message: hide_provider_names(answer.message) }),
    'application/json; charset=utf-8',
    http,
  );

/** A demo has no front server. What is sent to this name stays on its machine. */
const is_at_home = () => Boolean(local_config().demo) && /^localhost(:\d+)?$/i.test(header('host'));

/** The front server ends HTTPS, and says so. */
export function require_https(words: string): void {
  if (header('x-forwarded-proto').trim().toLowerCase() !== 'https' && !is_at_home())
    throw new ApiException(words, 'HTTPS_REQUIRED', 403);
}
