import { hrc_recharge, hrc_row_is, hrc_status_order } from './hubble/recharge.ts';
import { hbl_ready } from './hubble/store.ts';
import { mk_pay_order, mk_status_order } from './mobikwik/orders.ts';
import { mk_is, mk_ready } from './mobikwik/settings.ts';
import type { Order } from './orders.ts';
import type { Errand, Provider, ProviderResult, StatusCheckResult, Untaken } from './providers.ts';
import { templated_recharge } from './templated-order.ts';
import { templated_dispute, templated_status } from './templated-questions.ts';
import { has_credentials } from './templates.ts';
import { tzx_row_is } from './tez/client.ts';
import { tzx_complaint, tzx_recharge, tzx_status_order } from './tez/orders.ts';

/** How one kind of provider is spoken to. What it leaves out is done with the provider's templates. */
type Adapter = {
  recognises(provider: Provider): boolean;
  /** Whether the keys and the address are there without which no order can leave. */
  is_set_up?(provider: Provider): boolean | Promise<boolean>;
  recharge(errand: Errand, provider: Provider): Promise<ProviderResult>;
  status?(order: Order, provider: Provider): Promise<StatusCheckResult>;
  dispute?(order: Order, provider: Provider): Promise<Untaken>;
};

const always =
  (status: ProviderResult['status'], message: string): Adapter['recharge'] =>
  async ({ order_id }) => ({ status, message, opid: '', txnid: order_id });

export const CONFIGURATION_MISSING = 'API configuration not found';

/** The kinds of provider; the first that recognises a row serves it. */
const ADAPTERS: Adapter[] = [
  { recognises: mk_is, is_set_up: mk_ready, recharge: mk_pay_order, status: mk_status_order },
  { recognises: ({ api_name }) => api_name === 'Disable', recharge: always('Failed', 'Recharge Failed') },
  // Orders that an administrator carries out by hand.
  { recognises: ({ api_name }) => api_name === 'ManualApi', recharge: always('Pending', 'Recharge Pending') },
  {
    recognises: hrc_row_is,
    is_set_up: () => hbl_ready('live'),
    recharge: hrc_recharge,
    status: hrc_status_order,
  },
  {
    recognises: ({ api_url }) => !api_url.trim(),
    is_set_up: () => false,
    recharge: always('Failed', CONFIGURATION_MISSING),
  },
  {
    recognises: tzx_row_is,
    is_set_up: ({ api_key }) => api_key.trim() !== '',
    recharge: tzx_recharge,
    status: tzx_status_order,
    dispute: tzx_complaint,
  },
  { recognises: () => true, is_set_up: has_credentials, recharge: templated_recharge },
];

export function adapter_of(provider: Provider): Required<Omit<Adapter, 'recognises'>> {
  const found = ADAPTERS.find((adapter) => adapter.recognises(provider))!;
  return { is_set_up: () => true, status: templated_status, dispute: templated_dispute, ...found };
}

/** True when the provider itself can say what became of an order; otherwise only its callbacks tell. */
export const can_be_asked = (provider: Provider): boolean =>
  adapter_of(provider).status !== templated_status || provider.status_check_url.trim() !== '';
