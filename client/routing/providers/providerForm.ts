/*
 * Turns the raw column names of a provider into a form: which tab, label, hint and control each
 * gets, and whether an edit moves to another host. It is made of fixed tables and pure functions,
 * with no state. ProviderForm groups the columns with `tabOf`, and ProviderField picks the control
 * from `CHOICES` and `isLong`. A column unknown to the tables still appears: it lands on 'other'
 * with a label made from its name and no hint.
 */
import { PROVIDER_TYPES } from '../../../contract/routing-desk.ts';
import { first_capital } from '../../../contract/text.ts';

export type TabKey =
  'connect' | 'login' | 'reply' | 'statuscheck' | 'balance' | 'dispute' | 'callback' | 'other';

/**
 * The order of the entries is the order of the tabs on screen.
 */
export const TABS: Record<TabKey, { label: string; hint: string }> = {
  connect: { label: 'Connection', hint: 'Where and how the order is sent.' },
  login: {
    label: 'Login & keys',
    hint: 'Saved safely. They are never shown again, leave a box empty to keep the old one.',
  },
  reply: {
    label: 'Reading the reply',
    hint: "Which words in the provider's answer mean success, failed or the operator id.",
  },
  statuscheck: { label: 'Status check', hint: 'Asked again when an order stays pending.' },
  balance: { label: 'Balance', hint: "How we read this provider's wallet balance." },
  dispute: { label: 'Dispute', hint: 'Used when a customer disputes a successful recharge.' },
  callback: { label: 'Callback', hint: 'What this provider sends back when an order finishes.' },
  other: { label: 'Other', hint: 'Other settings of this provider.' },
};

/** A column stands on the first tab whose rule it meets. */
const RULES: ReadonlyArray<readonly [TabKey, RegExp]> = [
  ['callback', /^callback/],
  ['balance', /^(balance(?!_status$)|bal_)/],
  ['dispute', /^dispute/],
  ['statuscheck', /^status_(check|method|headers|payload)/],
  ['reply', /(_value|_remark)$|^(remark|response)/],
  ['login', /^(api_username|api_password|api_key)$|^optional\d/],
  ['connect', /^(api_name|api_type|api_url|api_method|api_format|headers|payload)$/],
];

/**
 * The first match wins, so the order of RULES matters: 'callback_status_value' would also fit
 * 'reply', but 'callback' is tested earlier. The balance rule leaves out exactly 'balance_status',
 * which meets no other rule and falls to 'other', while 'balance_status_key' would still go to
 * 'balance'.
 */
export const tabOf = (column: string): TabKey => RULES.find(([, rule]) => rule.test(column))?.[0] ?? 'other';

/** Where addresses and bodies are written, which may hold these. */
export const WITH_PLACEHOLDERS: readonly TabKey[] = ['connect', 'statuscheck', 'balance', 'dispute'];
export const PLACEHOLDERS = [
  '{API_USERNAME}',
  '{API_PASSWORD}',
  '{API_KEY}',
  '{NUMBER}',
  '{AMOUNT}',
  '{PROVIDER_CODE}',
  '{ORDER_ID}',
  '{APIREF_ID}',
  '{OPTIONAL1}',
  '{OPTIONAL2}',
  '{OPTIONAL3}',
  '{OPTIONAL4}',
];

const METHODS = ['GET', 'POST'];
/**
 * ProviderField looks here first, so a column listed here becomes a select whatever else holds for
 * it.
 */
export const CHOICES: Record<string, readonly string[]> = {
  api_method: METHODS,
  callback_api_method: METHODS,
  status_method: METHODS,
  api_format: ['JSON', 'XML'],
  api_type: PROVIDER_TYPES,
};

/**
 * Matches whole names: 'headers', 'status_headers' and 'dispute_payload' fit, 'callback_payload'
 * does not.
 */
const LONG =
  /^(api_url|balance_check_url|status_check_url|dispute_url|((status|dispute)_)?(headers|payload))$/;
/**
 * Other columns get the large box by length: 70 characters still fit the single line, 71 do not.
 */
export const isLong = (column: string, value: string) => LONG.test(column) || value.length > 70;

/** "api_url" reads "Url". */
export const labelOf = (column: string): string =>
  first_capital(column.replace(/^api_/, '').replaceAll('_', ' '));

const SUCCESS = 'Words that mean SUCCESS, separated by commas.';
const FAILED = 'Words that mean FAILED, separated by commas.';

export const HINTS: Record<string, string> = {
  api_url: 'The address the order is sent to.',
  api_method: 'How the order is sent.',
  api_format: 'How the provider answers.',
  headers: 'JSON, e.g. {"Authorization":"Bearer {API_KEY}"}',
  payload: 'JSON body for POST orders.',
  status_value: 'Name of the status field in the answer, e.g. status or data.status.',
  success_value: SUCCESS,
  callback_success_value: SUCCESS,
  failed_value: FAILED,
  callback_failed_value: FAILED,
  operator_id_value: 'Field with the operator reference number.',
  remark_value: "Field with the provider's message.",
  status_check_url: 'Needed for safe callbacks and the Check status button.',
  callback_status_value: 'Name of the status field the provider sends back.',
  callback_order_id_value: 'Name of the field that carries OUR order id.',
  callback_operator_id_value: 'Field with the operator reference.',
  callback_remark: 'Field with the message.',
};

/**
 * Laid over the usual label and hint for the TezExchange row. Its `api_password` column holds the
 * webhook signing secret, so the general label would mislead. Columns not listed keep their usual
 * words.
 */
export const TEZ_WORDS: Record<string, { label: string; hint: string }> = {
  api_key: { label: 'API key', hint: 'From your TezExchange API Docs page.' },
  api_password: {
    label: 'Webhook signing secret',
    hint: 'Used to check that a callback really comes from TezExchange.',
  },
  api_url: { label: 'Url', hint: 'Leave it as it is.' },
};

const hostOf = (address: unknown): string | undefined =>
  /^\s*https?:\/\/([^/?#]+)/i.exec(String(address ?? ''))?.[1]?.toLowerCase();

/** Whether an edit sends orders, or questions about them, to another host than the saved one. */
export const leadsElsewhere = (saved: Record<string, unknown>, edits: Record<string, string>): boolean =>
  ['api_url', 'status_check_url'].some((column) => {
    // An untouched column is missing from `edits`, so its `after` is undefined and it does not
    // count.
    const [before, after] = [hostOf(saved[column]), hostOf(edits[column])];
    // Both hosts must be known, so filling in a first address or emptying one raises no warning. A
    // change from http to https on the same host raises none either.
    return before !== undefined && after !== undefined && before !== after;
  });
