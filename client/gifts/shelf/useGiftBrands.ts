import { useMemo } from 'react';
import type { GiftBrandDetail, GiftBrandSummary } from '../../../contract/gifts.ts';
import { callApi, callApiCached } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { localStore, parsed } from '../../frame/storage.ts';
import { useLoad } from '../../kit/useLoad.ts';

function keptList(key: string): GiftBrandSummary[] | null {
  const kept = parsed(localStore.get(key));
  const readable =
    Array.isArray(kept) && kept.every((one) => typeof one?.title === 'string' && Array.isArray(one.cats));
  return readable ? kept : null;
}

/** The signed-in person's catalogue: at once as it was last time, then as it is. An error only where there is neither. */
export function useGiftBrands() {
  const key = `gc_brands_${useAuth().user?.username}`;
  const kept = useMemo(() => keptList(key), [key]);
  const load = async () => {
    const brands = await callApi<GiftBrandSummary[]>('gift', 'brands', { _quiet: true });
    localStore.set(key, JSON.stringify(brands));
    return brands;
  };
  const { data, error, reload } = useLoad(load, [], key);
  const list = data ?? kept;
  return { list, err: list ? '' : error, reload };
}

export const brandDetail = (id: string) =>
  callApiCached<GiftBrandDetail>('gift', 'brand', { id, _quiet: true });

/** Asked while the finger is still on its way, so that the brand's page opens full. */
export const prefetchBrand = (id: string) => void brandDetail(id).catch(() => {});
