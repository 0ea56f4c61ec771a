import type { Broadcast } from '../../contract/messages.ts';
import { fetch_one } from '../database/sql.ts';
import { in_blocks } from '../frame/blocks.ts';
import { seconds_since } from '../frame/clock.ts';
import { outside } from '../frame/config.ts';
import { http_post_json } from '../frame/http.ts';
import { number_in, text_in, value_in, write_json } from '../frame/json.ts';
import { cut_bytes } from '../frame/text.ts';
import { is_https } from './links.ts';

const ONESIGNAL = 'https://onesignal.com/api/v1';
const BLOCK = 2000;
const MOST_BLOCKS = 10;
const LONGEST_LIFE = 30 * 86_400;

type PushAccount = { appid: string; apikey: string };

type Push = Pick<Broadcast, 'title' | 'body' | 'link' | 'image'> &
  Partial<Pick<Broadcast, 'id' | 'expires_at'>>;

async function push_account(): Promise<PushAccount | null> {
  const row = await fetch_one('SELECT appid, apikey FROM notification_api ORDER BY id LIMIT 1');
  const [appid, apikey] = [row?.appid, row?.apikey].map((text) => String(text ?? '').trim());
  return appid && apikey ? { appid, apikey } : null;
}

export const push_ready = async (): Promise<boolean> => (await push_account()) !== null;

function content({ id, title, body, link, image, expires_at }: Push) {
  const life = expires_at ? Math.floor(-seconds_since(expires_at)) : 0;
  return {
    target_channel: 'push',
    headings: { en: title },
    contents: { en: body },
    data: { path: link, notice_id: id },
    ...(is_https(link) && { url: link }),
    ...(image && { big_picture: image }),
    ...(life > 60 && { ttl: Math.min(life, LONGEST_LIFE) }),
  };
}

/** Errors come as a list of sentences, or as an object that names whom it does not know. */
function complaint(answer: unknown): string {
  const errors = [value_in(answer, 'errors') ?? []].flat();
  const said = errors.map((error) => (typeof error === 'string' ? error : write_json(error))).join(', ');
  return said || (text_in(answer, 'id') ? '' : 'no answer');
}

/** Pushes to the phones of these members, or of everybody. The note tells the last problem. */
export async function notify_push(push: Push, members: number[] | 'all') {
  const account = await push_account();
  if (!account) return { devices: 0, note: 'Push is not set up for this site.' };
  const targets =
    members === 'all'
      ? [{ included_segments: ['All'] }]
      : in_blocks(members, BLOCK)
          .slice(0, MOST_BLOCKS)
          .map((ids) => ({ include_aliases: { external_id: ids.map(String) } }));
  const pushed = { devices: 0, note: '' };
  for (const target of targets) {
    const answer = await http_post_json(
      `${outside('push', ONESIGNAL)}/notifications`,
      { app_id: account.appid, ...content(push), ...target },
      [`Authorization: Bearer ${account.apikey}`],
    );
    const said = complaint(answer).replaceAll(account.apikey, '***');
    if (said) pushed.note = cut_bytes(`The push service said: ${said}`, 190);
    else pushed.devices += number_in(answer, 'recipients') ?? 0;
  }
  return pushed;
}
