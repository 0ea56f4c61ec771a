import { callApi } from '../frame/api.ts';
import { useAuth } from '../frame/session.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { setShopOn, setShopUsed } from '../menu.ts';

type ShopServices = { on: boolean; services: unknown[]; featured: unknown[] };

const CLOSED: ShopServices = { on: false, services: [], featured: [] };

const quietly = (action: string) => callApi('shop', action, { _quiet: true });

/** Whether the shop is open for this person, and what it shows on the home screen. */
export function useShopServices(): ShopServices {
  const { user } = useAuth();
  const { data } = useLoad(() => quietly('services'), [], `home_shop_${user?.username}`);
  const answer = data !== null && typeof data === 'object' && !Array.isArray(data) ? data : {};
  const services = { ...CLOSED, ...answer };
  services.on = Boolean(services.on);
  setShopOn(services.on);
  return services;
}

export const useShopOn = () => useShopServices().on;

/** Whether this person has ever sold or bought through the shop. */
export function useShopUsed(): boolean {
  const { user } = useAuth();
  const { data } = useLoad(() => quietly('history'), [], `shop_seen_${user?.username}`);
  const used = Array.isArray(data) && data.length > 0;
  setShopUsed(used);
  return used;
}
