import { outside } from '../../../frame/config.ts';
import { http_call } from '../../../frame/http.ts';
import { is_record, read_record, text_in, write_json } from '../../../frame/json.ts';
import { log } from '../../../frame/log.ts';
import { cut } from '../../../frame/text.ts';
import type { OrderState } from '../../../money/order-kind.ts';
import { state_said } from '../../said.ts';
import { paam_keys, require_paam } from './key.ts';
import { without_echo } from './views.ts';

type Json = Record<string, unknown>;

export type CallResult = {
  /** 0 when no answer came. */
  http: number;
  /** Empty when the answer was no JSON object. */
  json: Json;
  error: string;
  /** False when PAAM surely got nothing. */
  connected: boolean;
  raw: string;
};

/** One call to PAAM Connect, sent once. Whatever happens on the way is told in the result. */
export async function paam_call(
  method: string,
  path: string,
  body: Json | null,
  seconds: number,
): Promise<CallResult> {
  await require_paam();
  const { key } = await paam_keys();
  const headers = ['Accept: application/json', 'Content-Type: application/json', `x-api-key: ${key}`];
  const began = performance.now();
  const {
    code,
    error,
    connected,
    body: raw,
  } = await http_call(method, outside('paam') + path, body && write_json(body), headers, seconds, {
    follow: method === 'GET',
  });
  log(
    'paam',
    `${method} ${path} -> ${code} in ${((performance.now() - began) / 1000).toFixed(1)}s ${error}`.trim(),
  );
  return { http: code, error, connected, ...without_echo({ json: read_record(raw), raw }, key, body ?? {}) };
}

export const was_json = ({ json }: CallResult): boolean => Object.keys(json).length > 0;

export const data_of = ({ json }: Pick<CallResult, 'json'>): Json => (is_record(json.data) ? json.data : {});

/** "success", "pending" or "failed", if PAAM said any of them. */
export const status_of = ({ json }: CallResult): string => text_in(json, 'data.status').toLowerCase();

/** What it means for the application; nothing without a word that we know. */
export const state_of = (result: CallResult): OrderState | undefined => state_said(status_of(result));

/** The first of these fields that says something. PAAM puts some of them one level deeper. */
export const paam_pick = (data: unknown, ...keys: string[]): string =>
  [...keys, ...keys.map((key) => `paam.${key}`)].map((path) => text_in(data, path).trim()).find(Boolean) ??
  '';

export const paam_message = ({ json }: CallResult, fallback: string): string =>
  cut(text_in(json, 'message').trim(), 200) || fallback;
