// The services with a price per piece. Each price is asked of the room that charges it.

import { minus, money, NOTHING, type Paise, paise, rupees } from '../../../contract/money.ts';
import type { ServiceKey } from '../../../contract/services.ts';
import type { PlanPriceRow } from '../../../contract/team.ts';
import { imb_price_for } from '../../banking/accounts/settings.ts';
import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { service_on } from '../../frame/switches.ts';
import { find_price } from '../../pan/find/search.ts';
import { paam_price_for } from '../../pan/offline/settings.ts';
import { uti_wallet_rate } from '../../uti/agents/uti-wallet.ts';
import { epan_rate, pan2_rate } from '../../uti/pan2/prices.ts';
import { psa_fee } from '../../uti/psa/register.ts';
import { coupon_rate } from '../../uti/tokens/purchase.ts';
import { p2n_user_rates } from '../../wallet/pay2new/pool.ts';
import { p2n_settings } from '../../wallet/pay2new/settings.ts';
import { directly_under } from '../members/lists.ts';

/**
 * `price` is left empty where no single figure fits, and `text` then says what to show in its
 * place.
 */
type Told = Pick<PlanPriceRow, 'price' | 'note' | 'text'>;

/** Tells nothing where the member has no price. */
type Tell = (member: Account) => Told | undefined | Promise<Told | undefined>;

/**
 * Makes a `Tell` from a function that gives one price, which may answer at once or later. The note
 * is the same for every member.
 */
const priced =
  (price_of: (member: Account) => Paise | Promise<Paise>, note = ''): Tell =>
  async (member) => {
    const price = await price_of(member);
    // Zero or less counts as no price and gives no row: an account whose `p_nsdl` is null is read
    // as 0 and does not see NSDL.
    return price > 0 ? { price: rupees(price), note } : undefined;
  };

function atm_slabs({ usertype }: Account): Told {
  // A slab whose lowest and highest rates are equal shows the figure once, not as a range.
  const slabs = p2n_user_rates(usertype).map(
    ({ from, to, min, max }) =>
      `Rs.${from} to Rs.${to}: Rs.${money(min)}${min === max ? '' : ` to Rs.${money(max)}`}`,
  );
  const { activation_fee } = p2n_settings();
  // Kept as a list of one or none, so that without a fee the joined note does not end in a
  // separator.
  const fee = activation_fee > 0 ? [`One-time activation Rs.${money(activation_fee)}`] : [];
  return { price: '', text: 'Per withdrawal', note: [...slabs, ...fee].join('  |  ') };
}

/**
 * The highest rate among the plans of those directly under a leader. Each plan name is read once,
 * however many members have it, because the rate is asked per plan.
 */
async function highest_of_team(leader: Account, card: string): Promise<Paise> {
  const [where, ...values] = directly_under(leader);
  const plans = await fetch_all<{ plan_name: string }>(
    `SELECT DISTINCT plan_name FROM loginusers WHERE ${where}`,
    values,
  );
  // `NOTHING` is the floor: with nobody below, `Math.max` would otherwise be called without values
  // and give -Infinity.
  return Math.max(NOTHING, ...(await Promise.all(plans.map((plan) => uti_wallet_rate(plan, card))))) as Paise;
}

/**
 * Unlike `priced`, this gives a row even when no rate is set, so the member can see that the
 * service exists and that his plan lacks a price for it.
 */
const uti_wallet =
  (card: 'P' | 'E'): Tell =>
  async (member) => {
    const own = await uti_wallet_rate(member, card);
    if (own <= 0) return { price: '', text: 'Not set', note: 'No price is set for your plan yet.' };
    const price = rupees(own);
    if (member.usertype === 'retailer') return { price, note: 'Price of your plan per application' };
    // The most that one application can bring: if the dearest plan below pays 93.00 and the leader
    // 90.00, he earns up to 3.00. With no team, or one that pays no more than he does, the result
    // is not above zero and the note names no figure.
    const earn = minus(await highest_of_team(member, card), own);
    const earned =
      earn > 0
        ? `up to ${rupees(earn)} on every application of your team (their price - yours)`
        : 'the difference between your team price and yours';
    return { price, note: `Price of your plan. You earn ${earned}` };
  };

const insurance: Tell = () => ({
  price: '',
  text: 'RTO wise %',
  note: 'Motor, health and life policies. The percentage depends on the RTO.',
});

const EACH = 'per application';

// biome-ignore format: one service a line
const PRICES: Array<[key: string, label: string, unit: string, tell: Tell, when_on?: ServiceKey]> = [
  ['tokens', 'UTI PAN token', 'per token', priced(coupon_rate, 'Minimum 2 tokens per order')],
  ['findpan', 'Find PAN', 'per search', priced(find_price)],
  ['nsdl', 'NSDL', EACH, priced(({ p_nsdl }) => paise(p_nsdl ?? 0))],
  ['utipan', 'PAN 2.0 - physical card', EACH, priced((member) => pan2_rate(member, 'p_pan_card')), 'utipan'],
  ['utipan_e', 'PAN 2.0 - e-PAN', EACH, priced(epan_rate, 'Price of your plan'), 'utipan'],
  ['upiatm', 'UPI ATM (cash withdrawal)', 'commission', atm_slabs, 'upiatm'],
  ['bankacc', 'Bank account opening', 'per account',
    priced(imb_price_for, 'NSDL Payments Bank savings or current account'), 'bankacc'],
  ['panapi_new', 'NSDL Offline - new PAN', EACH,
    priced((member) => paam_price_for(member, 'new'), 'Paper application with e-sign / acknowledgement'), 'panapi'],
  ['panapi_csf', 'NSDL Offline - PAN correction', EACH,
    priced((member) => paam_price_for(member, 'csf'), 'Correction / reprint application'), 'panapi'],
  ['utiagent_p', 'UTI E-Wallet PAN - physical card', EACH, uti_wallet('P'), 'utiagent'],
  ['utiagent_e', 'UTI E-Wallet PAN - e-PAN', EACH, uti_wallet('E'), 'utiagent'],
  ['psa', 'PSA agent onboarding', 'one time', priced(psa_fee, 'Needed once to buy UTI tokens')],
  ['insurance_rto', 'Insurance', 'commission', insurance, 'insurance'],
];

/**
 * Gives the rows in the order of `PRICES`, which is therefore the order the member sees.
 */
export async function service_prices(member: Account): Promise<PlanPriceRow[]> {
  const rows: PlanPriceRow[] = [];
  for (const [key, label, unit, tell, when_on] of PRICES) {
    // The switch is looked at first, so a service that is off is not asked for its price. An entry
    // without `when_on` has no switch and is always asked. Both a switch that is off and a missing
    // price end as a falsy value, and the row is left out.
    const told = (!when_on || service_on(when_on)) && (await tell(member));
    if (told) rows.push({ key, label, unit, ...told });
  }
  return rows;
}
