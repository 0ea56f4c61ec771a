/*
 * Keeps the settings of the bill catalogue in a data file and decides who may use it. mkb_settings
 * turns whatever the file holds into complete settings, with a usual value for what is absent or
 * unusable. mkbill_gate reads them and either refuses or returns them, so that its caller can go
 * on with the same settings.
 */
import type { CatalogueSettings } from '../../../contract/biller-desk.ts';
import { maybe_paise } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { change_settings, read_settings, save_failed } from '../../frame/data-files.ts';
import { ApiException } from '../../frame/errors.ts';
import { is_yes } from '../../frame/json.ts';
import { require_service } from '../../frame/switches.ts';
import { mk_cfg } from '../../routing/mobikwik/settings.ts';

const FILE = 'mkbillers.json';

/**
 * maybe_paise serves as the test alone; the number returned stays in rupees. A value it cannot
 * read gives the usual one.
 */
const amount = (value: unknown, usual: number) => (maybe_paise(value) === null ? usual : Number(value));
const text = (value: unknown) => (typeof value === 'string' ? value : '');

/** The catalogue is closed until the administrator opens it. */
export function mkb_settings(): CatalogueSettings {
  const { on, order_max, day_max, roles, note, agent_id } = read_settings(FILE);
  // filter(text) drops roles that are empty or no strings. The three usual roles stand in when
  // there is no list at all; an empty list stays empty and lets nobody in.
  return {
    on: is_yes(on),
    order_max: amount(order_max, 50_000),
    day_max: amount(day_max, 200_000),
    roles: Array.isArray(roles) ? roles.filter(text) : ['retailer', 'distributor', 'supdistributor'],
    note: text(note),
    agent_id: text(agent_id).trim(),
  };
}

/**
 * The settings replace the whole content of the file, so they must be complete.
 */
export const mkb_settings_store = (settings: CatalogueSettings): Promise<unknown> =>
  change_settings(FILE, () => settings).catch(save_failed('Could not save (folder not writable).', 'SERVER'));

/** Refuses who may not buy from the catalogue now. */
export function mkbill_gate({ usertype }: Pick<Account, 'usertype'>): CatalogueSettings {
  const settings = mkb_settings();
  if (!settings.on) throw new ApiException('Bill payments are not open yet.', 'SERVICE_OFF', 503);
  if (!settings.roles.includes(usertype))
    throw new ApiException('Bill payments are not available for your account type.', 'FORBIDDEN', 403);
  require_service('bills');
  return settings;
}

export async function mkbill_agent({ agent_id }: CatalogueSettings): Promise<string> {
  // The catalogue's own agent id goes before the one in the provider's configuration.
  const agent = agent_id || (await mk_cfg('agent_id'));
  if (agent) return agent;
  throw new ApiException(
    'Bill payments are not ready: the MobiKwik agent id is not set (Admin > Billers & switches > Settings).',
    'SERVICE_OFF',
    503,
  );
}
