// What is asked of PAAM after an application was sent. An update is free; every new form costs the platform a fee.

import { money } from '../../../../contract/money.ts';
import { CORRECTED } from '../../../../contract/pan-offline.ts';
import { execute } from '../../../database/sql.ts';
import { now } from '../../../frame/clock.ts';
import { ApiException } from '../../../frame/errors.ts';
import { NO_TIME_LIMIT } from '../../../frame/http.ts';
import { cut } from '../../../frame/text.ts';
import { type Application, stored_form } from '../applications.ts';
import { all_there, paam_docs_get } from '../files.ts';
import { paam_settings } from '../settings.ts';
import { paam_ack_from_url } from './acknowledgement.ts';
import { type CallResult, data_of, paam_message, paam_pick, state_of } from './call.ts';
import { paam_call_order } from './call-log.ts';

const refused = (result: CallResult, fallback: string) =>
  new ApiException(paam_message(result, fallback), 'PROVIDER_REFUSED');

/** Gives PAAM the application's form and files as they are stored now. */
export async function paam_push_update(application: Application): Promise<void> {
  const { id, order_id } = application;
  const files = await paam_docs_get(order_id);
  if (!all_there(files))
    throw new ApiException(
      'The customer has not uploaded the photo, signature and documents for this application.',
      'NO_DOCS',
    );
  const { pan_number: _, ...form } = stored_form(application);
  const body = {
    ...Object.fromEntries(Object.entries(form).map(([field, value]) => [field, value ?? ''])),
    order_id,
    photo_image: files.photo,
    signature_image: files.signature,
    documents_pdf: files.documents,
  };
  const result = await paam_call_order('/application/update', body, NO_TIME_LIMIT);
  if (state_of(result) !== 'success') throw refused(result, 'PAAM did not accept the update.');
  await execute('UPDATE paam_apps SET docs_sent = 1, prefill_dirty = 1, updated_at = ? WHERE id = ?', [
    now(),
    id,
  ]);
}

/** "from_pdf" is how PAAM spells it. The desk's browser will open the link, so it must be a web address. */
function form_link(result: CallResult): string {
  const link = paam_pick(data_of(result), 'from_pdf');
  return state_of(result) === 'success' && /^https?:\/\//i.test(link) ? link : '';
}

/** Orders the handwritten form and gives its link. Unless forced, PAAM answers with the one that it has. */
export async function paam_make_prefill(
  { id, order_id, kind }: Application,
  force: boolean,
  ticked: readonly string[],
): Promise<string> {
  const { font, prefill_cost } = paam_settings();
  const ticks = CORRECTED.map((field) => [`${field}_checked`, String(ticked.includes(field))]);
  const body = {
    order_id,
    force_generate: String(force),
    ...(font > 0 && { font: String(font) }),
    ...(kind === 'csf' && Object.fromEntries(ticks)),
  };
  const result = await paam_call_order('/prefill/generate', body, NO_TIME_LIMIT);
  const link = form_link(result);
  if (!link) throw refused(result, 'The prefilled form could not be made.');
  await execute(
    `UPDATE paam_apps SET cost_extra = cost_extra + IF(? OR prefill_gen = 0, ?, 0), prefill_gen = prefill_gen + 1,
       prefill_url = ?, prefill_dirty = 0, updated_at = ? WHERE id = ?`,
    [Number(force), money(prefill_cost), cut(link, 500), now(), id],
  );
  return link;
}

/** PAAM has no status call: an application that yields a form was accepted, and anything else decides nothing. */
export async function paam_probe({
  order_id,
}: Application): Promise<{ ack_no: string; link: string } | null> {
  const link = form_link(
    await paam_call_order('/prefill/generate', { order_id, force_generate: 'false' }, 45),
  );
  return link ? { ack_no: paam_ack_from_url(link), link } : null;
}
