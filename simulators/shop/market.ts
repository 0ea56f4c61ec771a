// What both affiliate networks know: their stores, and what was bought there.

import { VC_OFF } from '../../contract/shop.ts';
import type { World } from '../world.ts';
import { cuelinks_campaigns, trackier_campaigns } from './stores.ts';

export type Sale = {
  id: number;
  /** As the service counts: from `VC_OFF` up the sale is vCommission's. */
  store: number;
  sub_id: string;
  commission: string;
  currency: string;
  /** The network's own word. */
  status: string;
  made_at: string;
  changed_at: string;
};

/** What a test makes of the lists: a short page, stores added to each network, stores and deals taken out. */
export type Lists = { page_size: number; more: number; without: string[] };

export const is_cuelinks = ({ store }: Pick<Sale, 'store'>): boolean => store < VC_OFF;

export function open_market(world: World) {
  const kept = world.kept('shop', () => ({ sales: [] as Sale[], last_id: 0, postback: '' }));
  const lists: Lists = { page_size: 500, more: 0, without: [] };
  const is_listed = (id: number | string) => !lists.without.includes(String(id));
  const cuelinks = () => cuelinks_campaigns(world.url, lists.more).filter(({ id }) => is_listed(id));
  const trackier = () => trackier_campaigns(world.url, lists.more).filter(({ id }) => is_listed(VC_OFF + id));
  return {
    kept,
    lists,
    is_listed,
    cuelinks,
    trackier,

    name_of: (store: number): string | undefined =>
      cuelinks().find(({ id }) => id === store)?.name ??
      trackier()
        .find(({ id }) => VC_OFF + id === store)
        ?.title.replace(/(\.example)? (Android|Ecommerce|CP\w)\b.*/, ''),

    sell(sale: Pick<Sale, 'store'> & Partial<Sale>): Sale {
      // Counted from the clock, ids do not come again even when the memory is lost.
      kept.last_id = Math.max(kept.last_id + 1, Math.floor(Date.now() / 1000));
      const at = new Date().toISOString();
      const usual = { sub_id: '', commission: '100', currency: 'INR', status: 'pending' };
      const made = { ...usual, made_at: at, changed_at: at, ...sale, id: kept.last_id };
      kept.sales.push(made);
      return made;
    },

    /** The sales stand in the order of their last change. */
    change(id: string, changes: Partial<Sale>): Sale | undefined {
      const sale = kept.sales.find((one) => String(one.id) === id);
      if (!sale) return undefined;
      const changed = { ...sale, ...changes, id: sale.id, changed_at: new Date().toISOString() };
      kept.sales = [...kept.sales.filter((one) => one !== sale), changed];
      return changed;
    },
  };
}

export type Market = ReturnType<typeof open_market>;

export const indian_day = (at: string): string =>
  new Date(at).toLocaleDateString('sv', { timeZone: 'Asia/Kolkata' });

export function page_of<Entry>(all: Entry[], page: string | undefined, size: number) {
  const number = Number(page) || 1;
  return {
    entries: all.slice((number - 1) * size, number * size),
    next: number * size < all.length ? number + 1 : null,
  };
}
