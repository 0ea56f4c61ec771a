// What PAAM says to a new application, and what follows from it.

import { execute } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { NO_TIME_LIMIT } from '../../frame/http.ts';
import { text_in, write_json } from '../../frame/json.ts';
import { cut, without_markup } from '../../frame/text.ts';
import { change_order } from '../../money/order-life.ts';
import { type Application, OFFLINE_APPLICATIONS, stored_form } from './applications.ts';
import { type News, paam_settle } from './outcome.ts';
import { ack_in, paam_ack_data } from './paam/acknowledgement.ts';
import {
  type CallResult,
  data_of,
  paam_call,
  paam_message,
  paam_pick,
  state_of,
  status_of,
  was_json,
} from './paam/call.ts';
import { paam_log_view } from './paam/views.ts';

export const BEING_PROCESSED = 'Being processed';

function saved_answer(result: CallResult): string {
  const { ack_pdf: _one, ackPdf: _other, ...data } = data_of(result);
  return write_json({
    http: result.http,
    curl_error: result.error,
    message: text_in(result.json, 'message'),
    status: status_of(result),
    data,
    answer: paam_log_view(result.json),
  });
}

const REFUSING = [400, 401, 403, 422, 503];

const NOT_AVAILABLE = 'The service is not available right now. Please try again later.';

/** The member's words for a definite refusal; null for anything that leaves a doubt. */
function refusal(result: CallResult): string | null {
  if (!result.connected) return NOT_AVAILABLE;
  const failed = state_of(result) === 'failed';
  if (!failed && !(was_json(result) && REFUSING.includes(result.http))) return null;
  // A wrong key is our fault, and none of his business.
  if (result.http === 401) return NOT_AVAILABLE;
  if (!failed) return company_reason(paam_message(result, 'The application was not accepted.'));
  const reason = without_markup(paam_pick(data_of(result), 'message', 'remark', 'reason'));
  return company_reason(
    cut(reason, 200) ||
      paam_message(result, 'The application could not be processed. Please check the details.'),
  );
}

/** A link is fetched at once, since nobody knows how long it lives. */
async function acknowledgement(result: CallResult): Promise<News> {
  const data = data_of(result);
  const kept = ack_in(data);
  const { file } = await paam_ack_data(kept);
  return { ack_no: cut(paam_pick(data, 'ack_no', 'ackNo'), 40), ack_pdf: file || kept || undefined };
}

/** The desk has settled the application meanwhile: what the answer brings is kept, and decides nothing. */
const keep_late = ({ id }: Application, { response_log = '', ack_no = '', ack_pdf }: News) =>
  execute(
    `UPDATE paam_apps SET response_log = ?, ack_no = COALESCE(NULLIF(?, ''), ack_no), ack_pdf = COALESCE(?, ack_pdf),
       updated_at = ? WHERE id = ?`,
    [response_log, ack_no, ack_pdf ?? null, now(), id],
  );

/** Sends a paid application, the one and only time. */
export async function send_application(application: Application): Promise<void> {
  const { order_id, kind } = application;
  const result = await paam_call(
    'POST',
    `/application/${kind}`,
    { order_id, ...stored_form(application) },
    NO_TIME_LIMIT,
  );
  const status = state_of(result);
  const news = {
    response_log: saved_answer(result),
    ...(status === 'success' && (await acknowledgement(result))),
  };
  const refused = status === 'pending' ? null : refusal(result);

  async function first(): Promise<boolean> {
    if (status === 'success') return Boolean(await paam_settle(application, 'success', news));
    if (refused) return Boolean(await paam_settle(application, 'failed', { ...news, remark: refused }));
    const remark = status === 'pending' ? BEING_PROCESSED : 'Waiting for confirmation';
    return change_order({ kind: OFFLINE_APPLICATIONS, order_id }, 'pending', {
      set: { ...news, remark, updated_at: now() },
    });
  }
  if (!(await first())) await keep_late(application, news);
}
