// The one door to PAN Mitra, which delivers UTI tokens and makes PSA agents. Our key travels in the address.

import { api_credentials } from '../../frame/api-credentials.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { answered_with, http_call, without_key } from '../../frame/http.ts';
import { text_in } from '../../frame/json.ts';

const SERVICE = 56;

const panmitra_base = async (): Promise<string> =>
  String((await api_credentials(SERVICE)).api_url ?? '')
    .trim()
    .replace(/\/$/, '') || outside('panmitra');

/** Empty while key or address are missing. */
const key_if_set = async (): Promise<string> =>
  (await panmitra_base()) && String((await api_credentials(SERVICE)).api_key ?? '').trim();

export const panmitra_configured = async (): Promise<boolean> => (await key_if_set()) !== '';

/** A sale asks this before the PIN, so that nothing is debited in vain. */
export async function panmitra_key(): Promise<string> {
  const key = await key_if_set();
  if (!key) throw new ApiException('PAN Mitra API configuration missing.', 'CONFIG');
  return key;
}

export type PanMitraAnswer = {
  /** 0 without an answer. */
  http: number;
  /** Null when none could be read. */
  json: object | null;
  error: string;
  /** False: the request surely did not arrive. */
  connected: boolean;
  /** In capitals. */
  status: string;
  message: string;
  /** The first of these fields that is filled: the provider spells them differently from call to call. */
  said(...names: string[]): string;
};

/** Sends one call with our key, once. */
export async function panmitra_get(
  path: string,
  fields: Record<string, string | number>,
): Promise<PanMitraAnswer> {
  const api_key = await panmitra_key();
  const query = Object.entries({ api_key, ...fields })
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value).toWellFormed())}`)
    .join('&');
  const address = `${await panmitra_base()}/apiekyc/${path}?${query}`;
  const result = await http_call('GET', address, null, ['Accept: application/json'], 45);
  const hidden = without_key(api_key);
  const json = answered_with(result, hidden);
  const said = (...names: string[]) => names.map((name) => text_in(json, name).trim()).find(Boolean) ?? '';
  return {
    http: result.code,
    json,
    error: hidden(result.error),
    connected: result.connected,
    status: said('status', 'Status').toUpperCase(),
    message: said('message', 'Message', 'msg', 'error'),
    said,
  };
}
