/*
 * Serves a member's inbox: polling for news, listing by page, and marking messages as read or
 * removed. Each action first learns the member from the session and binds his id into its SQL, so
 * an id from the request cannot touch another's message. Removing only sets a time, and the shared
 * conditions keep such rows out of later answers. Counts stop at a limit, and marking many rows
 * goes in steps, so that a huge inbox stays bearable.
 */
import { type InboxMessage, MOST_COUNTED } from '../../contract/inbox.ts';
import { forced_key } from '../database/forced-key.ts';
import { execute, fetch_all, fetch_value } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { at_stop } from '../frame/cron.ts';
import { endpoint } from '../frame/endpoint.ts';
import { param, param_int, report_page } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import { auth_user } from '../frame/session.ts';

type InboxRow = Omit<InboxMessage, 'read' | 'admin'> & { read_at: string | null; notice_id: number | null };

/** A message as the app receives it; `admin` marks a broadcast. */
const notif_row = ({ read_at, notice_id, ...message }: InboxRow): InboxMessage => ({
  ...message,
  read: read_at !== null,
  admin: notice_id !== null,
});

const COLUMNS = 'id, kind, title, body, link, image, created_at, read_at, notice_id';
/**
 * Holds one placeholder, the member's id, which has to be bound at that place.
 */
const THERE = 'user_id = ? AND deleted_at IS NULL';
/**
 * Expired messages are neither listed nor counted as unread, but they are still there to be
 * cleared.
 */
const LIVE = '(expires_at IS NULL OR expires_at > NOW())';

/** A top account's notices are so many of all that the database would walk the table for them. */
const by_member = async () => `app_notif ${await forced_key('app_notif', 'idx_user_sources')}`;

/**
 * The inner LIMIT ends the search after `most` rows, so the result means "at least this many" when
 * it equals `most`.
 */
const count_of = async (rows: string, id: number, most: number) =>
  (await fetch_value<number>(`SELECT COUNT(*) FROM (SELECT 1 FROM ${rows} LIMIT ?) counted`, [id, most])) ??
  0;

const unread_of = (id: number) =>
  count_of(`app_notif WHERE ${THERE} AND read_at IS NULL AND ${LIVE}`, id, MOST_COUNTED);

/** The app shows five of what is new. More of it than a busy minute brings is not looked through. */
const MOST_NEW = 1000;

/**
 * Any other kind finds no entry and lists both sorts.
 */
const SOURCES = new Map([
  ['admin', 'AND notice_id IS NOT NULL'],
  ['activity', 'AND notice_id IS NULL'],
]);

const STEP = 500;

/** In steps, and by ids: a change of the key by which it reads would make the database collect all of them each time. */
async function mark_all(id: number, column: 'read_at' | 'deleted_at', which: string): Promise<number> {
  for (let marked = 0; ; ) {
    // `which` must leave out rows that are already marked. Each round then finds the next ones;
    // otherwise it would read the same 500 for ever.
    const some = await fetch_all<{ id: number }>(`SELECT id FROM ${which} LIMIT ${STEP}`, [id]);
    if (some.length > 0)
      marked += await execute(
        `UPDATE app_notif SET ${column} = NOW() WHERE id IN (${some.map(() => '?').join()}) AND ${column} IS NULL`,
        some.map((notice) => notice.id),
      );
    // A short step was the last: 1200 rows take 500, 500 and 200. At a stop of the server the rest
    // stays unmarked, and the number tells only what was done.
    if (some.length < STEP || at_stop.aborted) return marked;
  }
}

export const notify = endpoint(
  {
    /** The first poll of an app start learns the counts; later ones bring what is new. */
    async poll() {
      const { id } = await auth_user({ kyc: false });
      await throttle(`npoll:${id}`, 90, 60);
      // A negative id counts as 0, the first poll.
      const after = Math.max(0, param_int('after_id'));
      const [unread, latest] = await Promise.all([
        unread_of(id),
        fetch_value<number | null>(`SELECT MAX(id) FROM app_notif WHERE ${THERE}`, [id]),
      ]);
      const latest_id = latest ?? 0;
      // Without anything newer the costly query is skipped. Otherwise the newest ids are picked
      // first, and of these five are shown, unread before read, so that a run of read messages
      // cannot hide an unread one.
      const items =
        after > 0 && latest_id > after
          ? await fetch_all<InboxRow>(
              `SELECT ${COLUMNS} FROM (SELECT id FROM ${await by_member()} WHERE ${THERE} AND id > ? AND ${LIVE}
                 ORDER BY id DESC LIMIT ?) newest
               JOIN app_notif USING (id) ORDER BY read_at IS NOT NULL, id DESC LIMIT 5`,
              [id, after, MOST_NEW],
            )
          : [];
      return out(true, 'Successfully', { unread, latest_id, items: items.map(notif_row) });
    },

    async list() {
      const { id } = await auth_user({ kyc: false });
      const { limit, offset } = report_page();
      // Page and total are built from the same text, so they cannot differ in what they include.
      const which = `${await by_member()} WHERE ${THERE} AND ${LIVE} ${SOURCES.get(param('kind')) ?? ''}`;
      const [items, unread] = await Promise.all([
        fetch_all<InboxRow>(
          `SELECT ${COLUMNS} FROM (SELECT id FROM ${which} ORDER BY id DESC LIMIT ? OFFSET ?) page
           JOIN app_notif USING (id) ORDER BY id DESC`,
          [id, limit, offset],
        ),
        unread_of(id),
      ]);
      // A first page that is not full is the whole inbox: 6 rows at a limit of 20 make a total of
      // 6 without a count.
      const is_all = offset === 0 && items.length < limit;
      // Counts from the offset onwards, so a later page still learns whether another follows.
      const total = is_all ? items.length : await count_of(which, id, offset + MOST_COUNTED);
      return out(true, 'Successfully', { items: items.map(notif_row), unread, total });
    },

    async read() {
      const { id } = await auth_user({ kyc: false });
      // Expired messages are marked as well, since the condition does not ask for live ones.
      if (param('all') === '1') await mark_all(id, 'read_at', `app_notif WHERE ${THERE} AND read_at IS NULL`);
      else
        await execute(
          'UPDATE app_notif SET read_at = NOW() WHERE id = ? AND user_id = ? AND read_at IS NULL',
          [param_int('id'), id],
        );
      return out(true, 'Marked as read');
    },

    async delete() {
      const { id } = await auth_user({ kyc: false });
      // The message id is bound before the member's. A foreign or removed id changes nothing and
      // gets the same answer.
      await execute(`UPDATE app_notif SET deleted_at = NOW() WHERE id = ? AND ${THERE}`, [
        param_int('id'),
        id,
      ]);
      return out(true, 'Removed');
    },

    async clear() {
      const { id } = await auth_user({ kyc: false });
      const removed = await mark_all(id, 'deleted_at', `${await by_member()} WHERE ${THERE}`);
      return out(true, 'Cleared', { removed });
    },
  },
  { message: 'Unknown action.' },
);
