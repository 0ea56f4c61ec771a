/*
 * Asks the plan-data service and turns its newer addresses' answers into either records or an
 * error fit for the shop. `mplan_v2` finds a key, sends it in the query through `ask_mplan`, and
 * reads the JSON. `ask_mplan` hands back the raw result, so its direct callers must judge that
 * themselves.
 */
import { ApiException } from '../frame/answer.ts';
import { company_reason } from '../frame/company-words.ts';
import { outside } from '../frame/config.ts';
import { type HttpResult, http_call } from '../frame/http.ts';
import { is_record } from '../frame/json.ts';
import { secret } from '../frame/secrets.ts';
import { dth_norm, dth_pick, dth_record, type Fields, provider_json } from './provider-json.ts';

const SECONDS = 25;

/** The key of the service's older addresses. */
export const mplan_dth_key = async (): Promise<string> =>
  (await secret('mplan_dth_key')) || (await secret('mplan_key'));

/**
 * Falls back step by step: mplan_v2_key, then mplan_dth_key, then mplan_key.
 */
const mplan_v2_key = async (): Promise<string> => (await secret('mplan_v2_key')) || (await mplan_dth_key());

export const ask_mplan = (path: string, query: Record<string, string>): Promise<HttpResult> =>
  http_call(
    'GET',
    `${outside('mplan')}${path}?${new URLSearchParams(query)}`,
    null,
    ['Accept: application/json'],
    SECONDS,
  );

/** Asks one of the newer addresses; `what` begins every complaint. Gives the answer's records. */
export async function mplan_v2(what: string, path: string, fields: Record<string, string>): Promise<unknown> {
  const apikey = await mplan_v2_key();
  if (!apikey)
    throw new ApiException(
      'The plan-data key is not set. Add mplan_v2_key to the private local configuration.',
      'CONFIG',
    );
  const answer = provider_json(what, await ask_mplan(`/apiv2/${path}`, { apikey, ...fields }));
  // An answer that is no object counts as empty and so ends in the "no data" complaint.
  const found: Fields = is_record(answer) ? answer : {};
  if (String(found.status) === '1') return found.records;
  // The provider's reason may stand inside the records or beside them; the inner one is preferred.
  const reason =
    dth_pick(dth_norm(dth_record(found.records)), 'msg', 'desc', 'message') ||
    dth_pick(dth_norm(found), 'message', 'msg');
  const told = company_reason(`${what}: ${reason || 'the provider returned no data'}.`);
  throw new ApiException(told, 'NOT_FOUND');
}
