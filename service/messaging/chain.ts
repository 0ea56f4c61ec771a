import type { ChainItem } from '../../contract/messages.ts';
import { fetch_all } from '../database/sql.ts';
import { smsch_cfg } from './chain-settings.ts';
import { type GatewayRow, success_rule, unset_as_empty } from './gateway-row.ts';
import { pns_address } from './pns-chat.ts';

/** One way to deliver a message. */
export type Channel = Omit<ChainItem, 'off'> & { row: GatewayRow | null };

export const host_of = (address: string): string => URL.parse(address.trim())?.hostname ?? '';

function gateway_channel(row: GatewayRow): Channel {
  return {
    key: `row:${row.id}`,
    label: `SMS API #${row.id} (${row.api_type}, ${row.method.toUpperCase()})`,
    kind: /whatsapp/i.test(row.api_type) ? 'WHATSAPP' : 'TEXT',
    enabled: row.status.toUpperCase() === 'ACTIVE',
    note: row.url.trim() ? host_of(row.url) : 'No URL set: it is skipped.',
    row,
    judge: success_rule(row),
  };
}

function pns_channels(): Channel[] {
  const enabled = smsch_cfg().pns.authkey !== '';
  const note = enabled ? host_of(pns_address()) : 'Enter the PNS auth key below to use it.';
  return [
    { key: 'pns_sms', label: 'PNS Chat SMS', kind: 'TEXT', enabled, note, row: null },
    { key: 'pns_wa', label: 'PNS Chat WhatsApp', kind: 'WHATSAPP', enabled, note, row: null },
  ];
}

/** Every channel in the order in which messages are offered: the administrator's, then text before WhatsApp. */
export async function smsch_all(): Promise<Channel[]> {
  const rows = await fetch_all<GatewayRow>('SELECT * FROM sms_apis ORDER BY id');
  const gateways = rows.map((row) => gateway_channel({ ...unset_as_empty(row), type: row.type ?? 'JSON' }));
  const found = [...gateways, ...pns_channels()];
  const usual = (['TEXT', 'WHATSAPP'] as const).flatMap((kind) => found.filter((one) => one.kind === kind));
  const { order, off } = smsch_cfg();
  const wanted = order.flatMap((key) => usual.find((one) => one.key === key) ?? []);
  return [...new Set([...wanted, ...usual])].map((one) =>
    off.includes(one.key) ? { ...one, enabled: false } : one,
  );
}

export const smsch_chain = async (kinds: Array<Channel['kind']>): Promise<Channel[]> =>
  (await smsch_all()).filter(({ enabled, kind }) => enabled && kinds.includes(kind));
