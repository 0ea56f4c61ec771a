/*
 * Shows what each service costs to start and stores changed fees. Both actions walk the FEES
 * table, in which each fee carries the place that reads and writes it, so a form key leads to a
 * settings row or a file without any case for it here.
 */
import type { Charges, Texts } from '../../../contract/sites.ts';
import { imb_settings } from '../../banking/accounts/settings.ts';
import { fetch_value } from '../../database/sql.ts';
import { confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { found, out } from '../../frame/answer.ts';
import { raw_param, was_sent } from '../../frame/input.ts';
import { FEES, PLACES } from './fees.ts';
import { amount } from './site-columns.ts';

export async function charges_get() {
  // `place` holds functions and `active` is SQL text, so both are left out of the answer.
  const items = FEES.map(async ({ place, active, ...fee }) => ({
    ...fee,
    value: await place.read(fee.key),
    users: Number(await fetch_value(`SELECT COUNT(*) FROM ${active}`)),
  }));
  return found({ items: await Promise.all(items), bank_prices: imb_settings().prices } satisfies Charges);
}

export async function charges_save() {
  const admin = await confirmed();
  // Each amount is checked before the first write, so one bad fee stores none.
  const typed = FEES.filter(({ key }) => was_sent(key)).map((fee) => ({
    ...fee,
    value: amount(raw_param(fee.key), `The fee for "${fee.label}"`),
  }));
  if (typed.length === 0) return out(true, 'Nothing was changed.');
  const saved: Texts = {};
  try {
    for (const place of PLACES) {
      const fees = typed.filter((fee) => fee.place === place).map(({ key, value }) => [key, value]);
      if (fees.length > 0) await place.write(Object.fromEntries(fees));
      // Reached only once the place has taken its fees.
      Object.assign(saved, Object.fromEntries(fees));
    }
  } finally {
    // No transaction spans files and rows: what was written before a failure holds, so the log tells it.
    const keys = Object.keys(saved);
    if (keys.length > 0) await admin_log(admin, 'charges_save', keys.join(', '), saved);
  }
  return out(true, 'Saved.');
}
