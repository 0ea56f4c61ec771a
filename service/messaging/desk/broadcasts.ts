import { type BroadcastSent, LONGEST, NOTIF_KINDS } from '../../../contract/messages.ts';
import { insertion } from '../../database/insertion.ts';
import { execute, fetch_all, insert } from '../../database/sql.ts';
import { in_steps } from '../../database/steps.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { is_day, moment, now } from '../../frame/clock.ts';
import { param, param_int } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { notify_audience_count, notify_audience_options } from '../broadcasts/audience.ts';
import { broadcast_by_id, notice_deliver } from '../broadcasts/delivery.ts';
import { BAD_LINK, BAD_PICTURE, is_https, notify_link_ok } from '../links.ts';
import { push_ready } from '../push.ts';
import { typed_text } from './typed.ts';

const HOUR = 3_600_000;
const MOST_HOURS = 90 * 24;

export const notif_options = async () =>
  found({ ...(await notify_audience_options()), push_ready: await push_ready() });

export const notif_audience = async () =>
  found(await notify_audience_count(param('audience', 'all'), param('audience_val')));

function asked_message() {
  const [title, body] = [typed_text('title', LONGEST.title), typed_text('body', LONGEST.body)];
  if (!title || !body) throw bad_input('Enter a title (up to 80 letters) and a message (up to 500 letters).');
  const [link, image] = [param('link'), param('image')];
  if (!notify_link_ok(link)) throw bad_input(BAD_LINK);
  if (image && !is_https(image)) throw bad_input(BAD_PICTURE);
  return { title, body, link, image, kind: NOTIF_KINDS.find((kind) => kind === param('kind')) ?? 'info' };
}

function asked_channels(): string {
  const names = param('channels').split(',');
  const more = names.map((name) => name.trim()).filter((name) => name === 'push' || name === 'email');
  return ['inapp', ...new Set(more)].join(',');
}

/** The moment that was asked for in Indian time; null for now, which a time within the next minute also means. */
function asked_moment(): number | null {
  const typed = param('send_at');
  if (!typed) return null;
  const [, day = '', time = '00:00'] = /^(.{10})(?:[ T](\d\d:\d\d(?::\d\d)?))?$/.exec(typed) ?? [];
  const at = is_day(day) ? moment(`${day} ${time}`) : Number.NaN;
  if (Number.isNaN(at) || at > Date.now() + 30 * 24 * HOUR)
    throw bad_input('Choose a time within the next 30 days.');
  return at > Date.now() + 60_000 ? at : null;
}

export async function notif_send() {
  const admin = await confirmed();
  await throttle(`notif_send:${admin.id}`, 30, 3600);
  const message = asked_message();
  const audience = param('audience', 'all');
  const audience_val = audience === 'all' ? '' : param('audience_val');
  const { count } = await notify_audience_count(audience, audience_val);
  if (count === 0) throw bad_input('No customer matches this choice.');
  const channels = asked_channels();
  const later = asked_moment();
  const at = now(later ?? Date.now());
  const hours = Math.min(param_int('expires_hours'), MOST_HOURS);
  const id = await insert(
    ...insertion('app_notices', {
      ...message,
      audience,
      audience_val,
      channels,
      status: 'scheduled',
      send_at: at,
      expires_at: hours > 0 ? now(moment(at) + hours * HOUR) : null,
      created_by: admin.username,
      created_at: now(),
    }),
  );
  await admin_log(admin, 'notif_send', message.title, { id, audience, channels, at });
  if (later) return out(true, 'Scheduled.', { id, scheduled: true, at, recipients: count });
  const sent: BroadcastSent = { id, scheduled: false, ...(await notice_deliver(id)) };
  return out(true, 'Sent.', sent);
}

export const notif_list = async () =>
  found(
    await fetch_all(
      `SELECT n.*, COALESCE(opened, 0) AS \`reads\`, COALESCE(cleared, 0) AS cleared FROM app_notices n LEFT JOIN (
         SELECT notice_id, COUNT(read_at) AS opened, COUNT(deleted_at) AS cleared FROM app_notif
         WHERE notice_id IS NOT NULL GROUP BY notice_id) copies ON notice_id = n.id
       ORDER BY id DESC LIMIT 100`,
    ),
  );

export async function notif_delete() {
  const id = param_int('id');
  // Either this or a sender gets a waiting broadcast. The row goes last, so that a removal can be tried again.
  await execute(
    "UPDATE app_notices SET status = 'failed', push_note = 'Cancelled.' WHERE id = ? AND status = 'scheduled'",
    [id],
  );
  const { status, title } = await broadcast_by_id(id);
  if (status === 'sending')
    throw new ApiException('It is being sent right now. Try again in a moment.', 'BUSY');
  await in_steps('DELETE FROM app_notif WHERE notice_id = ?', [id]);
  await execute('DELETE FROM app_notices WHERE id = ?', [id]);
  await admin_log(await acting(), 'notif_delete', title, { id });
  return out(true, 'Removed.');
}
