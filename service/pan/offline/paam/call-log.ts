import { now } from '../../../frame/clock.ts';
import { data_file } from '../../../frame/config.ts';
import { read_private, with_file, write_whole } from '../../../frame/data-files.ts';
import { is_record, read_json, text_in, write_json } from '../../../frame/json.ts';
import { log } from '../../../frame/log.ts';
import { cut, without_markup } from '../../../frame/text.ts';
import { type CallResult, paam_call, was_json } from './call.ts';
import { paam_request_view } from './views.ts';

const FILE = 'paam_calls.json';
const KEPT = 30;

type About = { order_id: string } & Record<string, unknown>;

/** The last calls about all applications, oldest first. */
export function noted_calls(): Record<string, unknown>[] {
  const calls = read_json(read_private(FILE));
  return Array.isArray(calls) ? calls.filter(is_record) : [];
}

function paam_call_note(path: string, body: About, result: CallResult): Promise<void> {
  const entry = {
    time: now(),
    call: path,
    order_id: body.order_id,
    request: paam_request_view(body),
    http: result.http,
    curl_error: result.error,
    answer: was_json(result) ? paam_request_view(result.json) : cut(without_markup(result.raw), 600),
  };
  const append = () =>
    write_whole(data_file(FILE), write_json([...noted_calls(), entry].slice(-KEPT)), 0o640);
  return with_file(FILE, append).catch((error) => log('paam', error, 'The call was not noted:'));
}

/** A call about an application that PAAM has already. It knows each by our order id, not by its own reference. */
export async function paam_call_order(path: string, body: About, seconds: number): Promise<CallResult> {
  const result = await paam_call('POST', path, body, seconds);
  await paam_call_note(path, body, result);
  return result;
}

/** PAAM's own reference of an application, from the saved answer: what its support asks for. */
export const paam_own_ref = (saved: unknown): string =>
  ['data.order_id', 'answer.data.order_id']
    .map((path) => text_in(saved, path))
    .find((id) => /^[\w-]{5,40}$/.test(id)) ?? '';
