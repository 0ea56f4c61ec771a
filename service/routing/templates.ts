import { http_call } from '../frame/http.ts';
import { own, read_record, write_json } from '../frame/json.ts';
import type { Provider } from './providers.ts';

export type Values = Record<string, string>;

/** Fills all placeholders in one pass, so that a value never fills the next one; unknown ones stay. */
const fill_placeholders = (text: string, values: Values): string =>
  text.replace(/\{([A-Z_]+\d?)\}/g, (whole, name) => own(values, name) ?? whole);

/** Typed by a customer or given by a provider: in an address such a value must stay one value. */
const FROM_OUTSIDE = /^(NUMBER|OPTIONAL\d|TXID|APIREF_ID|DISPUTE_MESSAGE)$/;

const in_address = (values: Values): Values =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      FROM_OUTSIDE.test(name) ? encodeURIComponent(value.toWellFormed()) : value,
    ]),
  );

export const credentials = (provider: Provider): Values => ({
  API_KEY: provider.api_key,
  API_USERNAME: provider.api_username,
  API_PASSWORD: provider.api_password,
});

/** False while the template of an order asks for keys and none of them was typed. A single one may be meant to stay empty. */
export function has_credentials(provider: Provider): boolean {
  const template = provider.api_url + provider.headers + provider.payload;
  const asked = Object.entries(credentials(provider)).filter(([name]) => template.includes(`{${name}}`));
  return asked.length === 0 || asked.some(([, value]) => value !== '');
}

const HIDDEN: Values = { API_KEY: '***', API_PASSWORD: '***' };

export type Template = { method: string; address: string; headers: string; payload: string };

/** A request ready to be sent, and the same without its secrets for the order's log. */
export type Written = {
  method: 'GET' | 'POST';
  address: string;
  headers: string[];
  body: string | null;
  shown: { address: string; body: string };
};

/** Between quotes that stand in the template already, a quote in a value would begin another field. */
const in_json = (values: Values): Values =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, write_json(value).slice(1, -1)]));

const filled_fields = (template: string, values: Values): Array<[string, string]> =>
  Object.entries(read_record(template)).map(([name, value]) => [
    name,
    typeof value === 'string'
      ? fill_placeholders(value, values)
      : fill_placeholders(write_json(value), in_json(values)),
  ]);

function json_body(payload: string, values: Values): string {
  const fields = filled_fields(payload, values);
  // Providers know an empty payload in this form.
  return fields.length === 0 ? '[]' : write_json(Object.fromEntries(fields));
}

/** Writes a request from a provider's templates; null when a header would carry a line break. */
export function write_request(
  { method, address, headers, payload }: Template,
  values: Values,
): Written | null {
  const post = method.trim().toUpperCase() === 'POST';
  const lines = filled_fields(headers, values).map(([name, value]) => `${name}: ${value}`);
  if (lines.some((line) => /[\r\n\0]/.test(line))) return null;
  const hidden = { ...values, ...HIDDEN };
  return {
    method: post ? 'POST' : 'GET',
    address: fill_placeholders(address, in_address(values)),
    headers: lines,
    body: post ? json_body(payload, values) : null,
    shown: {
      address: fill_placeholders(address, in_address(hidden)),
      body: post ? json_body(payload, hidden) : '',
    },
  };
}

export const send_request = (
  { method, address, body, headers }: Written,
  { api_name }: Pick<Provider, 'api_name'>,
  seconds: number,
) => http_call(method, address, body, headers, seconds, { whose: api_name });
