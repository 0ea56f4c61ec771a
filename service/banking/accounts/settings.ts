import { maybe_paise, NOTHING, type Paise, paise, rupees } from '../../../contract/money.ts';
import { fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { change_settings, read_settings, save_failed } from '../../frame/data-files.ts';
import { is_record, own, text_in } from '../../frame/json.ts';

/** Amounts are rupees here, as they stand in the file. */
type ImbSettings = {
  agent_fee: number;
  /** One account, by the type of who opens it. That of `mainadmin` is what it costs us. */
  prices: Record<string, number>;
  account_types: Record<string, string>;
  /** What IMB calls the agent's id in a request. */
  agent_field: string;
};

const FILE = 'imb.json';

const PRICES = {
  retailer: 249,
  distributor: 220,
  supdistributor: 210,
  apipartner: 0,
  wluser: 200,
  mainadmin: 149,
};

function amount_in(value: unknown): number | undefined {
  const amount = maybe_paise(value);
  return amount === null ? undefined : Math.max(0, Number(rupees(amount)));
}

const entries = (map: unknown) => Object.entries(is_record(map) ? map : {});

/** The defaults, with what the file says in their place wherever it makes sense. */
export function imb_settings(): ImbSettings {
  const file = read_settings(FILE);
  const prices = entries(file.prices).map(([type, price]) => [type, amount_in(price)] as const);
  const types = entries(file.account_types).map(([code, name]) => [code, String(name)]);
  return {
    agent_fee: amount_in(file.agent_fee) ?? 0,
    prices: { ...PRICES, ...Object.fromEntries(prices.filter(([, price]) => price !== undefined)) },
    account_types: types.length > 0 ? Object.fromEntries(types) : { 1: 'Savings', 2: 'Current' },
    agent_field: /^[a-z_]{3,30}$/.exec(text_in(file, 'agent_field'))?.[0] ?? 'bc_agentid',
  };
}

/** Writes these settings, and of the prices those that are given. The others stay as they are. */
export async function imb_settings_save(changes: Partial<ImbSettings>): Promise<void> {
  await change_settings(FILE, (current) => ({
    ...current,
    ...changes,
    prices: { ...Object.fromEntries(entries(current.prices)), ...changes.prices },
  })).catch(save_failed('Could not save the settings (media folder is not writable).'));
}

export const imb_own_price = (member: Pick<Account, 'id'>): Promise<string | undefined | null> =>
  fetch_value<string>('SELECT price FROM imb_rates WHERE user_id = ?', [member.id]);

/** What one account costs a member: his own price or that of his type, and never less than it costs us. */
export async function imb_price_for(
  member: Pick<Account, 'id' | 'usertype'>,
  { prices } = imb_settings(),
): Promise<Paise> {
  const price = maybe_paise((await imb_own_price(member)) ?? own(prices, member.usertype)) ?? NOTHING;
  return Math.max(price, paise(prices.mainadmin)) as Paise;
}
