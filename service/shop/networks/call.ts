// How either network is asked.

import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { decoded, http_call } from '../../frame/http.ts';
import { is_record, text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { type Secret, secret } from '../kept.ts';

type Network = {
  /** In lower case it is the name of its address in `local.json`. */
  name: string;
  root: string;
  key: Secret;
  key_header: (key: string) => string;
  /** Where its answers say what is wrong. */
  reasons: string[];
};

export type Reply = { ok: boolean; code: number; data: unknown; message: string };
export type Query = Record<string, string | number>;

const not_asked = (message: string): Reply => ({ ok: false, code: 0, data: {}, message });

/** A GET, or with a body a POST. */
const caller =
  ({ name, root, key, key_header, reasons }: Network) =>
  async (path: string, query: Query = {}, body?: object): Promise<Reply> => {
    const [saved, base] = [await secret(key), outside(name.toLowerCase())];
    if (!saved) return not_asked(`The ${name} API key is not saved yet.`);
    if (!base)
      return not_asked(`The address of ${name} is missing: addresses.${name.toLowerCase()} in local.json.`);
    const search = String(new URLSearchParams(query as Record<string, string>));
    const result = await http_call(
      body ? 'POST' : 'GET',
      `${base}${root}${path}${search && `?${search}`}`,
      body && JSON.stringify(body),
      [key_header(saved), 'Accept: application/json', ...(body ? ['Content-Type: application/json'] : [])],
      40,
    );
    const { code } = result;
    const data = decoded(result) ?? {};
    if (code >= 200 && code < 300 && Object.keys(data).length > 0)
      return { ok: true, code, data, message: '' };
    const why =
      reasons.map((field) => text_in(data, field)).find(Boolean) ||
      result.error ||
      `${name} answered HTTP ${code}`;
    const message = code === 401 || code === 403 ? `${name} refused the key (HTTP ${code}): ${why}` : why;
    return { ok: false, code, data, message: cut(message.replaceAll(saved, '***'), 200) };
  };

export const cl_call = caller({
  name: 'Cuelinks',
  root: '/pub_api/v3',
  key: 'api_key',
  key_header: (key) => `Authorization: Token ${key}`,
  reasons: ['error', 'message'],
});

export const vc_call = caller({
  name: 'vCommission',
  root: '/v2',
  key: 'vc_key',
  key_header: (key) => `X-Api-Key: ${key}`,
  reasons: ['message', 'error'],
});

export const network_failed = (words: string) => new ApiException(words, 'PROVIDER', 502);

export const no_link = () => network_failed('The shop link could not be made now. Try again later.');

/** The entries of one page. Without its list it has failed: taken for empty, it would empty the shop. */
export function entries_of(
  { ok, message }: Reply,
  list: unknown,
  network: string,
): Array<Record<string, unknown>> {
  if (!ok || !Array.isArray(list)) throw network_failed(message || `${network} did not answer.`);
  return list.map((entry) => (is_record(entry) ? entry : {}));
}

/** A network's number for something, where it is one below this limit; else 0. */
export function number_in(entry: unknown, field: string, limit: number): number {
  const text = text_in(entry, field);
  return /^\d+$/.test(text) && Number(text) < limit ? Number(text) : 0;
}
