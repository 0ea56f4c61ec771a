import { fetch_one } from '../../database/sql.ts';
import { outside } from '../../frame/config.ts';
import { read_record, text_in } from '../../frame/json.ts';
import { per_request } from '../../frame/request.ts';
import type { Provider } from '../providers.ts';
import { read_public_key } from './wire.ts';

/** The name by which its row of `apis` is known. */
export const MOBIKWIK = 'MobiKwik';

export const mk_is = ({ api_name }: Pick<Provider, 'api_name'>): boolean =>
  api_name.toLowerCase() === MOBIKWIK.toLowerCase();

export const mk_row = (): Promise<Provider | undefined> =>
  per_request('mobikwik', () =>
    fetch_one<Provider>('SELECT * FROM apis WHERE api_name = ? ORDER BY api_id LIMIT 1', [MOBIKWIK]),
  );

export const mk_api_id = async (): Promise<number | null> => (await mk_row())?.api_id ?? null;

export const mk_base = async (): Promise<string> =>
  ((await mk_row())?.api_url ?? '').trim().replace(/\/+$/, '');

export const mk_test_host = (): string => outside('mobikwik_test');

export const on_test_host = async (): Promise<boolean> =>
  mk_test_host() !== '' && (await mk_base()) === mk_test_host();

/** What has no column of its own stands in the row's payload, under these names. */
const IN_PAYLOAD = {
  agent_id: 'agentId',
  key_version: 'keyVersion',
  member_id: 'memberId',
  paymode: 'paymentMode',
};
const IN_COLUMN = {
  client_id: 'api_username',
  client_secret: 'api_password',
  public_key: 'api_key',
} as const;

type Setting = keyof typeof IN_PAYLOAD | keyof typeof IN_COLUMN;

const USUAL: Partial<Record<Setting, string>> = { key_version: '1.0', paymode: 'Cash' };

export async function mk_cfg(key: Setting, absent = USUAL[key] ?? ''): Promise<string> {
  const row = await mk_row();
  const value =
    key in IN_COLUMN
      ? row?.[IN_COLUMN[key as keyof typeof IN_COLUMN]]
      : text_in(read_record(row?.payload ?? ''), IN_PAYLOAD[key as keyof typeof IN_PAYLOAD]);
  return value?.trim() || absent;
}

/** The names of what a call needs and the row lacks. */
export async function mk_missing(): Promise<string[]> {
  const needed = {
    address: await mk_base(),
    'client id': await mk_cfg('client_id'),
    'client secret': await mk_cfg('client_secret'),
    'public key': read_public_key(await mk_cfg('public_key')),
  };
  return Object.entries(needed).flatMap(([name, value]) => (value ? [] : [name]));
}

export const mk_ready = async (): Promise<boolean> => (await mk_missing()).length === 0;

export const NOT_READY = 'MobiKwik credentials are not set.';

/** The part of a body that names the agent; empty when none is set. */
export async function mk_agent(): Promise<{ agentId?: string }> {
  const agentId = await mk_cfg('agent_id');
  return agentId ? { agentId } : {};
}
