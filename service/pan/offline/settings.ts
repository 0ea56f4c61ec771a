/*
 * Keeps the prices, fees and switches of offline PAN applications in one data file and works out
 * what a member pays. Reading and saving share one overlay: the defaults lie beneath the values of
 * the file, and a save lays the given values over both. An amount that is missing or makes no
 * sense therefore falls back to the layer below.
 */
import { maybe_paise, type Paise, paise } from '../../../contract/money.ts';
import {
  type PaamKind,
  type PaamSettings,
  PRICED_TYPES,
  type PricedType,
} from '../../../contract/pan-offline.ts';
import { fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { change_settings, read_settings, save_failed } from '../../frame/data-files.ts';
import { own, value_in } from '../../frame/json.ts';

const FILE = 'paampan.json';

const USUAL_PRICES: Record<PricedType, number> = {
  retailer: 107,
  distributor: 105,
  supdistributor: 104,
  apipartner: 100,
  wluser: 100,
  mainadmin: 94,
};

const paam_default_settings = (): PaamSettings => ({
  prices: { new: USUAL_PRICES, csf: USUAL_PRICES },
  hold_fee: 1,
  prefill_cost: 0.5,
  font: 0,
  auto_probe: false,
});

/** What is given for a setting, by its path such as "prices.new.retailer". */
type Given = (path: string) => unknown;

/** The settings with those given values that make sense. */
function overlaid(before: PaamSettings, given: Given): PaamSettings {
  // Works in whole hundredths. A negative amount becomes 0, and one that maybe_paise answers with
  // null keeps the earlier value.
  const number = (path: string, otherwise: number) => {
    const hundredths = maybe_paise(given(path));
    return hundredths === null ? otherwise : Math.max(0, hundredths) / 100;
  };
  const prices = (kind: PaamKind) =>
    Object.fromEntries(
      PRICED_TYPES.map((type) => [type, number(`prices.${kind}.${type}`, before.prices[kind][type])]),
    ) as Record<PricedType, number>;
  // Forms send text, so "1" switches it on while "0" and an empty text switch it off. Only null or
  // undefined keeps the earlier choice.
  const probe = given('auto_probe') ?? before.auto_probe;
  // The font ends as a whole number from 0 to 5: 2.7 gives 2, and 7.9 gives 5.
  return {
    prices: { new: prices('new'), csf: prices('csf') },
    hold_fee: number('hold_fee', before.hold_fee),
    prefill_cost: number('prefill_cost', before.prefill_cost),
    font: Math.min(5, Math.trunc(number('font', before.font))),
    auto_probe: typeof probe !== 'object' && Boolean(probe) && probe !== '0',
  };
}

const of_file = (file: unknown) => overlaid(paam_default_settings(), (path) => value_in(file, path));

export const paam_settings = (): PaamSettings => of_file(read_settings(FILE));

/** Changes what is given, and leaves the rest as it is. */
export const paam_settings_save = (given: Given) =>
  change_settings(FILE, (file) => overlaid(of_file(file), given)).catch(
    save_failed('Could not save the settings (folder not writable).'),
  );

export const hold_fee = (): Paise => paise(paam_settings().hold_fee);

/** A member's own price, else that of his type; nobody pays less than the platform does. */
export async function paam_price_for(
  member: Pick<Account, 'id' | 'usertype'>,
  kind: PaamKind,
): Promise<Paise> {
  const prices = paam_settings().prices[kind];
  const own_price = await fetch_value('SELECT price FROM paam_rates WHERE user_id = ? AND kind = ?', [
    member.id,
    kind,
  ]);
  // A rate of 1 against a platform price of 94 still costs 94. A user type without a price counts
  // as 0 and so pays the platform price too.
  const [price, cost] = [paise(own_price ?? own(prices, member.usertype) ?? 0), paise(prices.mainadmin)];
  return Math.max(price, cost) as Paise;
}
