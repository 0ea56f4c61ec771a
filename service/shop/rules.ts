/*
 * Reads the shop's settings from a JSON file and decides who may use the shop. Each read goes
 * through cl_settings, which replaces missing or odd values and forces numbers into their bounds,
 * so callers need not check them again. cl_gate builds on it and either returns the rules or
 * throws the reason for refusal.
 */
import type { ShopRules } from '../../contract/shop-desk.ts';
import { UP_TYPES } from '../../contract/shop-split.ts';
import type { Account } from '../frame/account.ts';
import { change_settings, read_settings, save_failed } from '../frame/data-files.ts';
import { ApiException } from '../frame/errors.ts';
import { value_in } from '../frame/json.ts';

const FILE = 'shop.json';

/** A yes as files and networks write it. */
export const is_true = (value: unknown): boolean => Boolean(value) && value !== '0' && value !== 'false';

/** No wallet takes more at once. */
const MOST_RUPEES = 10_000_000;

/**
 * Blank text, null and booleans count as not given, because Number() would turn them into 0 or 1.
 * For hold_days, '120' becomes 90, while 'soon' gives the usual 7.
 */
function between(least: number, most: number, value: unknown, usual: number): number {
  const given = typeof value === 'number' || (typeof value === 'string' && value.trim() !== '');
  return given && Number.isFinite(Number(value)) ? Math.min(most, Math.max(least, Number(value))) : usual;
}

/** The rules within their bounds, whatever the file says. */
export function cl_settings(): ShopRules {
  const file = read_settings(FILE);
  const up = UP_TYPES.map((type) => [type, between(0, 100, value_in(file, `up.${type}`), 0)] as const);
  // A missing auto_pay or share_on means yes, a missing on means no. Types with 0 percent are left
  // out of up.
  return {
    on: is_true(file.on),
    roles: Array.isArray(file.roles)
      ? file.roles.filter((role) => typeof role === 'string')
      : ['retailer', 'distributor', 'supdistributor'],
    pct: between(0, 100, file.pct, 50),
    min_credit: between(0.01, MOST_RUPEES, file.min_credit, 1),
    max_credit: between(0, MOST_RUPEES, file.max_credit, 0),
    day_clicks: Math.trunc(between(1, 1000, file.day_clicks, 100)),
    hold_days: Math.trunc(between(0, 90, file.hold_days, 7)),
    note: typeof file.note === 'string' ? file.note : '',
    auto_pay: !('auto_pay' in file) || is_true(file.auto_pay),
    share_on: !('share_on' in file) || is_true(file.share_on),
    up: Object.fromEntries(up.filter(([, pct]) => pct > 0)),
  };
}

/**
 * The merge is shallow: a given up replaces the whole stored one. Bounds are applied on reading,
 * not here.
 */
export const cl_settings_store = (rules: Partial<ShopRules>) =>
  change_settings(FILE, (stored) => ({ ...stored, ...rules })).catch(
    save_failed('Could not save (folder not writable).', 'SERVER'),
  );

type Member = Pick<Account, 'usertype'>;

export const is_open_for = (member: Member, { on, roles }: ShopRules): boolean =>
  on && roles.includes(member.usertype);

/** The rules, for a member to whom the shop is open. */
export function cl_gate(member: Member): ShopRules {
  const rules = cl_settings();
  // The closed shop is reported first, so the refusal below can only be about the role.
  if (!rules.on) throw new ApiException('Shop & Earn is not open yet.', 'SERVICE_OFF', 503);
  if (!is_open_for(member, rules))
    throw new ApiException('Shop & Earn is not available for your account type.', 'FORBIDDEN', 403);
  return rules;
}
