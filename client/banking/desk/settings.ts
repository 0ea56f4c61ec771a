/*
 * Types the UPI ATM settings and loads them from the admin service through a hook.
 */
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * With another Figure, such as string, the same slab can hold the bounds and value as text.
 */
export type Slab<Figure = number> = Record<'from' | 'to' | 'value', Figure> & { type: string };

export type AtmSettings = {
  activation_fee: number;
  product_code: string;
  chart: Slab[];
  shares: Record<string, number>;
  topup_on: boolean;
} & Record<`topup_${'outlet' | 'lat' | 'lng' | 'min' | 'max' | 'daily'}`, string | number>;

export const useAtmSettings = () =>
  useLoad(() => callAdmin<AtmSettings>('upiatm_settings_get', { _quiet: true }));
