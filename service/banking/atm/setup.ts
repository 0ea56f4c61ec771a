// What the administrator sets for Pay2New. A value that the settings' reader would drop or bend is refused here.

import { ATM_STEP, MOST_SLABS } from '../../../contract/banking.ts';
import { is_decimal } from '../../../contract/digits.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, param_map, param_rows, was_sent } from '../../frame/input.ts';
import { typed_rupees } from '../../frame/typed-amount.ts';
import {
  P2N_MAX_SHARE,
  type P2nSettings,
  p2n_settings,
  p2n_settings_save,
  type Slab,
} from '../../wallet/pay2new/settings.ts';
import { is_outlet_id } from './agents.ts';
import { p2n_coord } from './applicant.ts';

/**
 * A missing text counts as empty and has to pass `is_decimal` like any other. The result keeps
 * four decimals: 12.34567 becomes 12.3457.
 */
function typed_percent(text = '', what: string, most: number): number {
  if (!is_decimal(text) || Number(text) < 0 || Number(text) > most)
    throw bad_input(`${what} must be from 0 to ${most} percent.`);
  return Number(Number(text).toFixed(4));
}

/**
 * Slabs are numbered from 1 in the messages, as the administrator counts them.
 */
function typed_chart(): Slab[] {
  const rows = param_rows('chart');
  if (rows.length < 1 || rows.length > MOST_SLABS) throw bad_input(`The chart has 1 to ${MOST_SLABS} slabs.`);
  return rows.map((row, at) => {
    const slab = `Slab ${at + 1}`;
    const [from, to] = [
      typed_rupees(row.get('from'), `${slab}: From`),
      typed_rupees(row.get('to'), `${slab}: To`),
    ];
    // Equal ends are allowed and make a slab for a single amount.
    if (from > to) throw bad_input(`${slab} ends before it begins.`);
    const [type, value] = [row.get('type'), row.get('value')];
    // The type decides what `value` means: rupees if fixed, otherwise a percentage of at most 100.
    if (type === 'fixed') return { from, to, type, value: typed_rupees(value, `${slab}: its value`) };
    if (type === 'percent') return { from, to, type, value: typed_percent(value, `${slab}: its value`, 100) };
    throw bad_input(`${slab} is either percent or fixed.`);
  });
}

/**
 * Begins with the shares in force and writes the sent ones over them, so the result is the whole
 * table, and a type that was not sent keeps its share.
 */
function typed_shares(): Record<string, number> {
  const { shares } = p2n_settings();
  for (const [type, share] of param_map('shares')) {
    if (!Object.hasOwn(shares, type)) throw bad_input('Unknown user type.');
    shares[type] = typed_percent(share, 'A share', P2N_MAX_SHARE);
  }
  return shares;
}

function typed_product(): string {
  if (!/^\d{2,8}$/.test(param('product_code'))) throw bad_input('The product code has 2 to 8 digits.');
  return param('product_code');
}

/**
 * Fields that were not sent are filled from the settings in force and checked along with the
 * others. A new maximum sent alone is thus still held against the present minimum.
 */
function typed_topup(): Partial<P2nSettings> {
  const [sent, now] = [param_map('topup'), p2n_settings()];
  // Only a missing field falls back to the present setting. An empty one stays empty, which is how
  // the outlet or a coordinate is cleared.
  const typed = (key: 'outlet' | 'lat' | 'lng' | 'min' | 'max' | 'daily') =>
    sent.get(key)?.trim() ?? String(now[`topup_${key}`]);
  const topup = {
    topup_on: sent.has('on') ? !['', '0'].includes(sent.get('on')!) : now.topup_on,
    topup_outlet: typed('outlet'),
    topup_lat: typed('lat') && p2n_coord(typed('lat'), 90),
    topup_lng: typed('lng') && p2n_coord(typed('lng'), 180),
    topup_min: typed_rupees(typed('min'), 'The minimum'),
    topup_max: typed_rupees(typed('max'), 'The maximum'),
    topup_daily: typed_rupees(typed('daily'), 'The daily limit'),
  };
  const { topup_outlet: outlet, topup_min: min, topup_max: max, topup_daily: daily } = topup;
  if (outlet && !is_outlet_id(outlet)) throw bad_input('The Pay2New id has 1 to 20 digits.');
  // Zero needs its own test, because 0 is a multiple of every step.
  if (min === 0 || min % ATM_STEP !== 0) throw bad_input(`The minimum must be a multiple of ${ATM_STEP}.`);
  if (max < min || daily < min)
    throw bad_input('Neither the maximum nor the daily limit can be below the minimum.');
  return topup;
}

export const atm_setup: Actions = {
  upiatm_settings_get: () => out(true, 'Successfully', p2n_settings()),

  async upiatm_settings_set() {
    const admin = await confirmed();
    // What was not sent adds no key, so `changes` holds only the groups that were. Each value is
    // checked while this is built, so one bad field stops the request before anything is saved.
    const changes = {
      ...(was_sent('activation_fee') && {
        activation_fee: typed_rupees(param('activation_fee'), 'The activation fee'),
      }),
      ...(was_sent('product_code') && { product_code: typed_product() }),
      ...(was_sent('shares') && { shares: typed_shares() }),
      ...(was_sent('chart') && { chart: typed_chart() }),
      ...(was_sent('topup') && typed_topup()),
    };
    // Saved first, so that a save that throws leaves no entry in the administrator's log.
    await p2n_settings_save(changes);
    await admin_log(admin, 'upiatm_settings_set', '', changes);
    return out(true, 'Saved.');
  },
};
