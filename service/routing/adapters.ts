import { HRC_NAME, hrc_logged_words, hrc_recharge, hrc_row_is, hrc_status_order } from './hubble/recharge.ts';
import { hbl_ready } from './hubble/store.ts';
import { mk_pay_order, mk_status_order } from './mobikwik/orders.ts';
import { MOBIKWIK, mk_is, mk_ready } from './mobikwik/settings.ts';
import { STORY_PATHS } from './mobikwik/wire.ts';
import type { Order } from './orders.ts';
import type { Errand, Provider, ProviderResult, StatusCheckResult, Untaken } from './providers.ts';
import { templated_recharge } from './templated-order.ts';
import { templated_dispute, templated_status } from './templated-questions.ts';
import { has_credentials } from './templates.ts';
import { LOGGED_ANSWER, TEZEXCHANGE, tzx_row_is } from './tez/client.ts';
import { tzx_complaint, tzx_recharge, tzx_status_order } from './tez/orders.ts';

/** Where a logged answer holds its word for the state and its message, or a function that finds both. */
export type Reading =
  | Partial<Pick<Provider, 'api_format' | 'status_value' | 'remark_value' | 'dispute_status_key'>>
  | ((came: string) => { word: string; message: string });

/** How one kind of provider is spoken to. What it leaves out is done with the provider's templates. */
type Adapter = {
  recognises(provider: Provider): boolean;
  /** Its name in the logs of orders, whatever its row is called, and how its answers are read there. */
  logged?: { as: string; reading: Reading };
  /** Whether its reports are refused without its signature. */
  signs?(provider: Provider): boolean;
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
  {
    recognises: mk_is,
    logged: { as: MOBIKWIK, reading: STORY_PATHS },
    is_set_up: mk_ready,
    recharge: mk_pay_order,
    status: mk_status_order,
  },
  { recognises: ({ api_name }) => api_name === 'Disable', recharge: always('Failed', 'Recharge Failed') },
  // Orders that an administrator carries out by hand.
  { recognises: ({ api_name }) => api_name === 'ManualApi', recharge: always('Pending', 'Recharge Pending') },
  {
    recognises: hrc_row_is,
    logged: { as: HRC_NAME, reading: hrc_logged_words },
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
    logged: { as: TEZEXCHANGE, reading: LOGGED_ANSWER },
    signs: ({ api_password }) => api_password.trim() !== '',
    is_set_up: ({ api_key }) => api_key.trim() !== '',
    recharge: tzx_recharge,
    status: tzx_status_order,
    dispute: tzx_complaint,
  },
  { recognises: () => true, is_set_up: has_credentials, recharge: templated_recharge },
];

export function adapter_of(provider: Provider): Required<Omit<Adapter, 'recognises'>> {
  const found = ADAPTERS.find((adapter) => adapter.recognises(provider))!;
  return {
    logged: { as: provider.api_name, reading: provider },
    signs: () => false,
    is_set_up: () => true,
    status: templated_status,
    dispute: templated_dispute,
    ...found,
  };
}

/** How the answers of a provider are read that has this name in the logs. Its row may have got another one since. */
export const reading_of = (name: string, providers: Provider[]): Reading | undefined =>
  ADAPTERS.find(({ logged }) => logged?.as === name)?.logged?.reading ??
  providers.find(({ api_name }) => api_name === name);

/** True when the provider itself can say what became of an order; otherwise only its callbacks tell. */
export const can_be_asked = (provider: Provider): boolean =>
  adapter_of(provider).status !== templated_status || provider.status_check_url.trim() !== '';
