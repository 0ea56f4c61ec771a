// A visit to a store: the click that a sale will be matched to, and the link that carries its number.

import { VC_OFF } from '../../contract/shop.ts';
import { atomic, fetch_value, insert } from '../database/sql.ts';
import { ApiException, bad_input } from '../frame/errors.ts';
import { no_link } from './networks/call.ts';
import { cuelinks_link } from './networks/cuelinks.ts';
import { vc_link } from './networks/vcommission.ts';
import type { StoreRow } from './stores.ts';

const web_page = (text: string): URL | null => {
  const page = URL.parse(text);
  return page && /^https?:$/.test(page.protocol) ? page : null;
};

/** The store's home page, or a pasted page of it. The network gets the address as we have read it. */
export function cl_target(store: StoreRow, pasted: string): string {
  if (!pasted) return store.url;
  const [page, domain] = [web_page(pasted), store.domain.toLowerCase()];
  const belongs = domain && page && `.${page.hostname}`.endsWith(`.${domain}`);
  if (!store.deeplink_ok || !belongs || page.href.length > 500)
    throw bad_input(`Paste a page of this shop (${store.domain}).`);
  return page.href;
}

/** A member's visits since midnight: his own, or those of others through his links. */
export const visits_today = async (user_id: number, whose: 'own' | 'shared'): Promise<number> =>
  Number(
    await fetch_value(
      `SELECT COUNT(*) FROM cl_clicks k LEFT JOIN cl_share_clicks s ON s.click_id = k.id
       WHERE k.user_id = ? AND k.created_at >= CURDATE() AND s.click_id IS ${whose === 'own' ? '' : 'NOT'} NULL`,
      [user_id],
    ),
  );

export async function check_day_limit(user_id: number, most: number): Promise<void> {
  if ((await visits_today(user_id, 'own')) >= most)
    throw new ApiException('Too many shop visits today. Try tomorrow.', 'LIMIT', 429);
}

/** Saves a click of this member and gives its tracking link. The click stays, whatever the network says. */
export async function cl_link(
  user_id: number,
  store: StoreRow,
  target: string,
  share_id = 0,
): Promise<string> {
  const click = await atomic(async () => {
    const id = await insert(
      'INSERT INTO cl_clicks (user_id, campaign_id, target, created_at) VALUES (?, ?, ?, NOW())',
      [user_id, store.id, target],
    );
    if (share_id)
      await insert('INSERT INTO cl_share_clicks (click_id, share_id) VALUES (?, ?)', [id, share_id]);
    return id;
  });
  const link = web_page(
    await (store.id >= VC_OFF ? vc_link(click, store) : cuelinks_link(click, store, target)),
  );
  // The app opens whatever it is given, a script too.
  if (!link) throw no_link();
  return link.href;
}
