/*
 * Reads and saves the notice of a site and sends a push to all devices. The notice is stored raw
 * in the settings row of the current site, while the log gets only its beginning. A push is
 * checked completely before it goes out, then logged, and only then answered with success or
 * failure.
 */
import { characters, LONGEST } from '../../../contract/messages.ts';
import { update_of } from '../../database/insertion.ts';
import { execute } from '../../database/sql.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { param, raw_param } from '../../frame/input.ts';
import { site } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { BAD_PICTURE, is_https } from '../links.ts';
import { notify_push, push_ready } from '../push.ts';
import { typed_text } from './typed.ts';

export const notice_get = async () =>
  found({ note: (await site()).webnote ?? '', push_ready: await push_ready() });

export async function notice_save() {
  const note = raw_param('note');
  // Refused and not cut, so the saved notice stays whole.
  if (characters(note) > LONGEST.note) throw bad_input('The notice may have up to 3,000 letters.');
  await execute(...update_of('settings', (await site()).id, { webnote: note }));
  await admin_log(await acting(), 'notice_save', cut(note, 120));
  return out(true, 'Saved.');
}

/** A push to every phone, which leaves nothing in the inboxes. */
export async function push_send() {
  const admin = await confirmed();
  const [title, body] = [
    typed_text('headings', LONGEST.push_title),
    typed_text('contents', LONGEST.push_text),
  ];
  // A text that is too long arrives here as an empty one, hence one message for both cases.
  if (!title || !body) throw bad_input('Enter a title (up to 60 letters) and a message (up to 200 letters).');
  const [link, image] = [param('url'), param('big_picture')];
  if (link && !is_https(link)) throw bad_input('The link must be an https:// address.');
  if (image && !is_https(image)) throw bad_input(BAD_PICTURE);
  const { devices, note } = await notify_push({ title, body, link, image }, 'all');
  // Also when it failed: a push that got no answer may have gone out.
  await admin_log(admin, 'push_send', title, note ? { problem: note } : { recipients: devices });
  // Thrown only after the log entry. The code tells a refusal by the push service from a site
  // where push is not set up.
  if (note) throw new ApiException(note, (await push_ready()) ? 'PROVIDER' : 'CONFIG');
  return out(true, 'Sent.', { recipients: devices });
}
