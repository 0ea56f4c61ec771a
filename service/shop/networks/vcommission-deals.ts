/*
 * Follows the page tokens through the list of deals, writes each active one that names a store,
 * and then deletes the rows this run did not keep. `kept` holds the ids written, and `began` is
 * stamped on their rows. A page that throws ends the run before any deletion and before the time
 * is saved.
 */
import { execute, fetch_all } from '../../database/sql.ts';
import { moment, now } from '../../frame/clock.ts';
import { text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { cl_put } from '../kept.ts';
import { store_in, vc_page } from './vcommission.ts';

const MOST_PAGES = 20;

/** A time without a zone is ours. */
function created_of(deal: unknown): string | null {
  const text = text_in(deal, 'created');
  const at = /^\d{4}-\d\d-\d\d[ T][\d:]+$/.test(text) ? moment(text) : Date.parse(text);
  // A text that is no time gives NaN, fails both comparisons and is stored as null.
  return at > 0 && at < Date.UTC(9999, 0) ? now(at) : null;
}

/** Reads the stores' offers and tells how many it kept. Those that have ended go only when the whole list was read. */
export async function vc_sync_deals(over?: AbortSignal): Promise<number> {
  const began = now();
  const kept = new Set<string>();
  let token = '';
  for (let page = 1; page <= MOST_PAGES; page++) {
    const { entries, beside } = await vc_page(
      '/publishers/deals',
      token ? { pageToken: token } : {},
      'deals',
    );
    for (const deal of entries) {
      const [id, store] = [cut(text_in(deal, 'id'), 60), store_in(deal, 'campaign_id')];
      // A deal without a status counts as active.
      if (!id || !store || (deal.status ?? 'active') !== 'active') continue;
      await execute(
        'REPLACE INTO vc_deals (id, campaign_id, name, descr, created, seen_at) VALUES (?, ?, ?, ?, ?, ?)',
        [
          id,
          store,
          cut(text_in(deal, 'name'), 255),
          cut(text_in(deal, 'description'), 600),
          created_of(deal),
          began,
        ],
      );
      kept.add(id);
    }
    token = String(beside('pageToken') || '');
    if (!token) break;
    // Stopped early, it leaves before the deletions and the saved time.
    if (over?.aborted) return kept.size;
  }
  // A token left over means that the page limit ended the loop, so nothing is deleted. Rows of
  // this run can match `<=` as well, which is why `kept` is asked.
  if (!token)
    for (const { id } of await fetch_all<{ id: string }>('SELECT id FROM vc_deals WHERE seen_at <= ?', [
      began,
    ]))
      if (!kept.has(id)) await execute('DELETE FROM vc_deals WHERE id = ?', [id]);
  await cl_put('vc_deals_at', began);
  return kept.size;
}
