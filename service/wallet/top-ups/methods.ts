import { OLDER_CHOICES } from '../../../contract/sites.ts';
import type { AddMoneyMethod } from '../../../contract/top-ups.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { own, text_in } from '../../frame/json.ts';
import { gateway } from '../../frame/site.ts';
import { setting } from '../gateways/gateway.ts';
import { tez_token } from '../gateways/tez.ts';
import { p2n_settings, p2n_topup_ready } from '../pay2new/settings.ts';

/** Each has the switch "<id>_active", and is of no use without its key. */
// biome-ignore format: a table
const CATALOGUE: Array<AddMoneyMethod & { key?: string }> = [
  { id: 'razorpay', name: 'Razorpay', desc: 'UPI / Card / Net Banking', min: 100, max: 2000, key: 'razorpay_keyId' },
  { id: 'upigateway', name: 'UPI QR', desc: 'Scan & Pay with any UPI app', min: 100, max: 2000, key: 'upigateway_token' },
  { id: 'payu', name: 'PayU', desc: 'UPI payments, cards, net banking', min: 100, max: 5000, key: 'payu_merchant_key' },
  { id: 'smartupi', name: 'Smart UPI', desc: 'Fast UPI transfer', min: 100, max: 5000, key: 'smartupi_token' },
  { id: 'phonepe', name: 'PhonePe', desc: 'PhonePe, UPI, cards', min: 1, max: 5000, key: 'phonepe_mid' },
  { id: 'tez', name: 'UPI Apps', desc: 'PhonePe, Google Pay, Paytm, BHIM', min: 100, max: 2000 },
];

const OTHERWISE = 'Cards and net banking';

/** The settings that hold what a payment costs. */
const FEES: Record<string, Array<[by: string, key: string]>> = {
  razorpay: [
    ['UPI', 'razorpay_upi_charges'],
    [OTHERWISE, 'razorpay_charges'],
  ],
  payu: [
    ['UPI', 'payu__upi_charges'],
    [OTHERWISE, 'payu_charges'],
  ],
  smartupi: [[OTHERWISE, 'smartupi_charges']],
  phonepe: [[OTHERWISE, 'phonepe_charges']],
};

const UPI_QR = { id: 'upiqr', name: 'UPI QR Pay', desc: 'Scan the QR with any UPI app' } as const;

export const ALL_METHODS = [...CATALOGUE, UPI_QR];

/** The method of a top-up, by the label of its row. */
export function method_of(label: string): string {
  if (/tez/i.test(label)) return 'tez';
  const name = label.toLowerCase();
  return name === UPI_QR.name.toLowerCase() ? UPI_QR.id : name;
}

export const older_choice = (settings: Record<string, unknown>): string | undefined =>
  own(OLDER_CHOICES, text_in(settings, 'mobile_add_gateway'));

/** The methods of the catalogue that these settings of the gateways offer. */
export function offered_methods(settings: Record<string, unknown>): AddMoneyMethod[] {
  const saved = (id: string) => Object.hasOwn(settings, `${id}_active`);
  const has_switches = CATALOGUE.some(({ id, key }) => key && saved(id));
  const offered = ({ id, key }: (typeof CATALOGUE)[number]) => {
    const has_key = key !== undefined && text_in(settings, key) !== '';
    if (!has_switches)
      return settings.mobile_add_gateway === 'addAll' ? has_key : older_choice(settings) === id;
    if (key) return has_key && settings[`${id}_active`] === 'Active';
    return saved(id) ? settings[`${id}_active`] === 'Active' : older_choice(settings) === id;
  };
  const fees = (id: string) =>
    own(FEES, id)?.map(([by, key]) => ({ by, percent: Number(text_in(settings, key)) || 0 }));
  return CATALOGUE.filter(offered).map(({ key: _, ...method }) => ({ ...method, fees: fees(method.id) }));
}

/** What is offered now, whether or not top-ups are on: for that, callers ask `top_ups_on`. */
export async function add_money_methods(): Promise<AddMoneyMethod[]> {
  const methods = offered_methods(await gateway());
  const settings = p2n_settings();
  if (!p2n_topup_ready(settings)) return methods;
  const limits = { min: Math.trunc(settings.topup_min), max: Math.trunc(settings.topup_max) };
  return [...methods, { ...UPI_QR, ...limits }];
}

/** What a gateway needs beside its key: a secret, or an address where it has no usual one. */
const FURTHER: Record<string, () => string | Promise<string>> = {
  razorpay: () => setting('razorpay_keySecret'),
  payu: () => setting('payu_merchant_salt'),
  phonepe: () => setting('phonepe_apikey'),
  upigateway: () => outside('upigateway'),
  smartupi: () => outside('smartupi'),
  tez: async () => outside('tez') && (await tez_token()),
};

/** Whether a method's gateway can be asked, be it offered now or not. */
export async function has_keys(id: string): Promise<boolean> {
  const key = CATALOGUE.find((method) => method.id === id)?.key;
  return (!key || (await setting(key)) !== '') && (await own(FURTHER, id)?.()) !== '';
}

export async function require_method(
  id: string,
  refusal = 'This payment method is not available right now.',
): Promise<AddMoneyMethod> {
  const method = (await add_money_methods()).find((offered) => offered.id === id);
  if (!method) throw new ApiException(refusal, 'SERVICE_DOWN');
  if ((await own(FURTHER, id)?.()) === '') throw new ApiException('Gateway is not configured.', 'CONFIG');
  return method;
}

export const top_ups_on = async (): Promise<boolean> => (await setting('addmoney_active')) === 'Active';

export async function require_top_ups(): Promise<void> {
  if (!(await top_ups_on())) throw new ApiException('Service Temporarily Unavailable', 'SERVICE_DOWN');
}
