/*
 * Hands the desk the files of an application and lets it replace them. Reading gives a data URL
 * with a file name, or the acknowledgement from the stored answer. Replacing checks who acts and
 * what was sent, then in one transaction empties proc, keeps the old file in a history table and
 * stores the new one; the application must be processed again afterwards.
 */
import type { StoredFile } from '../../../../contract/pan-offline.ts';
import { insertion } from '../../../database/insertion.ts';
import { atomic, execute, insert } from '../../../database/sql.ts';
import type { Account } from '../../../frame/account.ts';
import { acting, confirmed } from '../../../frame/acting.ts';
import { admin_log } from '../../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../../frame/answer.ts';
import { now } from '../../../frame/clock.ts';
import { param, raw_param } from '../../../frame/input.ts';
import { type Application, first_answer_of } from '../applications.ts';
import { paam_docs_get, paam_docs_save, paam_file, type_of_file } from '../files.ts';
import { paam_ack_data } from '../paam/acknowledgement.ts';
import { named_application } from './work.ts';

export async function paam_doc() {
  const application = await named_application();
  const [which, { order_id }] = [param('which'), application];
  if (which === 'ack') {
    const { ack_pdf, response_log } = await first_answer_of(application);
    const { file, reason } = await paam_ack_data(ack_pdf, response_log);
    if (reason) throw new ApiException(reason, 'NOT_FOUND');
    return out(true, 'OK', { file, name: `${order_id}-acknowledgement.pdf` });
  }
  if (which !== 'photo' && which !== 'signature' && which !== 'documents') throw bad_input('Unknown file.');
  const content = (await paam_docs_get(order_id))[which];
  // A picture's type is read from its content, with JPEG where that tells nothing. The ending
  // follows from it: image/jpeg becomes jpg, application/pdf becomes pdf.
  const type = which === 'documents' ? 'application/pdf' : (type_of_file(content) ?? 'image/jpeg');
  const ending = type.replace(/^.*\//, '').replace('jpeg', 'jpg');
  // An absent file is given as its empty value, not as a data URL with nothing in it.
  return out(true, 'OK', {
    file: content && `data:${type};base64,${content}`,
    name: `${order_id}-${which}.${ending}`,
  });
}

/** The old file is kept, and the application goes back into the queue. */
async function replace_file(
  { id, order_id, status }: Application,
  which: StoredFile,
  content: string,
  by: Account,
) {
  if (status !== 'Success')
    throw bad_input('Files can be replaced only on a successful (submitted) application.');
  await atomic(async () => {
    // First, for its lock on the row: everybody who changes the files holds it.
    await execute("UPDATE paam_apps SET proc = '', prefill_dirty = 1, updated_at = ? WHERE id = ?", [
      now(),
      id,
    ]);
    // Read only under the lock. An earlier copy could put the wrong file into the history, and
    // saving it below would bring back an older version of the two files that are not being
    // replaced.
    const files = await paam_docs_get(order_id);
    const replaced = { order_id, replaced_by: by.id, replaced_at: now() };
    const history =
      which === 'documents'
        ? insertion('paam_docs_history', { ...replaced, documents: files.documents })
        : insertion('paam_pic_history', { ...replaced, which, picture: files[which] });
    // Where nothing was stored before, there is nothing to keep.
    if (files[which]) await insert(...history);
    await paam_docs_save(order_id, { ...files, [which]: content });
  });
}

/** A picture says who the applicant is, and needs the PIN. The documents are only saved again in a form that PAAM reads. */
export async function paam_doc_put() {
  // If both are sent, the picture wins and the documents are ignored, so adding documents to a
  // picture does not get round the PIN.
  const documents = raw_param('picture') ? '' : raw_param('documents_pdf');
  const by = await (documents ? acting() : confirmed());
  const application = await named_application();
  const which = documents
    ? 'documents'
    : (['photo', 'signature'] as const).find((picture) => picture === param('which'));
  if (!which) throw bad_input('Unknown file.');
  // Done before the transaction, so an unusable file is refused without touching the row and the
  // lock is not held meanwhile.
  const content = await paam_file(documents || raw_param('picture'), which);
  await replace_file(application, which, content, by);
  await admin_log(by, 'paam_doc_put', application.order_id, { which });
  return out(true, 'Saved. Now press Process.');
}
