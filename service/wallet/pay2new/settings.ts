import { is_decimal } from '../../../contract/digits.ts';
import { change_settings, read_settings, save_failed } from '../../frame/data-files.ts';
import { is_record, text_in } from '../../frame/json.ts';

/** No type of account earns more of the pool, in percent. */
export const P2N_MAX_SHARE = 95;

/** What Pay2New pays on amounts from one figure to another: a percentage, or rupees. */
export type Slab = { from: number; to: number; type: 'percent' | 'fixed'; value: number };

/** Amounts are rupees here, as they stand in the file. */
const p2n_default_settings = () => ({
  activation_fee: 0,
  product_code: '6001',
  chart: [
    { from: 200, to: 3000, type: 'percent', value: 0.33 },
    { from: 3000.01, to: 5000, type: 'fixed', value: 10 },
  ] as Slab[],
  shares: { retailer: 50, distributor: 60, supdistributor: 70, apipartner: 50, wluser: 80 } as Record<
    string,
    number
  >,
  /** The limits of one cash withdrawal; no file changes them. */
  min: 100,
  max: 5000,
  topup_on: false,
  topup_outlet: '',
  topup_lat: '',
  topup_lng: '',
  topup_min: 100,
  topup_max: 5000,
  topup_daily: 20_000,
});

export type P2nSettings = ReturnType<typeof p2n_default_settings>;

const FILE = 'p2n.json';

function number_in(record: unknown, name: string): number | undefined {
  const text = text_in(record, name).trim();
  return is_decimal(text) ? Number(text) : undefined;
}

function slab_of(entry: unknown): Slab[] {
  const [from, to, value] = ['from', 'to', 'value'].map((name) => number_in(entry, name));
  if (from === undefined || to === undefined || value === undefined) return [];
  return [
    { from, to, type: text_in(entry, 'type') === 'fixed' ? 'fixed' : 'percent', value: Math.max(0, value) },
  ];
}

function shares_of(given: unknown): Array<[string, number]> {
  return Object.keys(is_record(given) ? given : {}).flatMap((type) => {
    const share = number_in(given, type);
    return share === undefined ? [] : [[type, Math.min(P2N_MAX_SHARE, Math.max(0, share))]];
  });
}

/** The defaults, with what the file says in their place wherever it makes sense. */
export function p2n_settings(): P2nSettings {
  const file = read_settings(FILE);
  const usual = p2n_default_settings();
  const digits = (name: string, form: RegExp) => form.exec(text_in(file, name))?.[0];
  const limit = (name: 'topup_min' | 'topup_max' | 'topup_daily') =>
    Math.max(0, number_in(file, name) ?? 0) || usual[name];
  return {
    ...usual,
    activation_fee: Math.max(0, number_in(file, 'activation_fee') ?? 0),
    product_code: digits('product_code', /^\d{2,8}$/) ?? usual.product_code,
    chart: Array.isArray(file.chart) && file.chart.length > 0 ? file.chart.flatMap(slab_of) : usual.chart,
    shares: { ...usual.shares, ...Object.fromEntries(shares_of(file.shares)) },
    topup_on: Boolean(file.topup_on) && file.topup_on !== '0',
    topup_outlet: digits('topup_outlet', /^\d{1,20}$/) ?? '',
    topup_lat: number_in(file, 'topup_lat')?.toFixed(6) ?? '',
    topup_lng: number_in(file, 'topup_lng')?.toFixed(6) ?? '',
    topup_min: limit('topup_min'),
    topup_max: limit('topup_max'),
    topup_daily: limit('topup_daily'),
  };
}

/** Writes these settings and leaves the others as they are. */
export async function p2n_settings_save(changes: Partial<P2nSettings>): Promise<void> {
  await change_settings(FILE, (current) => ({ ...current, ...changes })).catch(
    save_failed('Could not save the settings (media folder is not writable).'),
  );
}

/** Whether top-ups by QR are on, and the company's outlet is known with its place. */
export const p2n_topup_ready = (settings = p2n_settings()): boolean =>
  settings.topup_on && Boolean(settings.topup_outlet && settings.topup_lat && settings.topup_lng);
