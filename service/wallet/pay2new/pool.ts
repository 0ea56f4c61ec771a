// What Pay2New pays on a payment by QR, and what each type of account gets of it.

import { NOTHING, type Paise, paise, percent_of, rate, rupees } from '../../../contract/money.ts';
import { own } from '../../frame/json.ts';
import { p2n_settings } from './settings.ts';

/** Pay2New cuts a percentage down to the paisa: 250 at 0.33 gives 0.82. */
export function p2n_pool(amount: Paise, { chart } = p2n_settings()): Paise {
  const slab = chart.find(({ from, to }) => amount >= paise(from) && amount <= paise(to));
  if (!slab) return NOTHING;
  if (slab.type === 'fixed') return paise(slab.value);
  return paise(Math.floor((amount * rate(slab.value)) / 1_000_000) / 100);
}

const STEP = 100;

/** The least and the most that one withdrawal earns in each slab. Tells neither the pool nor the share. */
export function p2n_user_rates(usertype: string, settings = p2n_settings()) {
  const share = rate(own(settings.shares, usertype));
  const earned = (amount: number) => percent_of(p2n_pool(paise(amount), settings), share);
  return settings.chart.flatMap((slab) => {
    const from = Math.ceil(Math.max(slab.from, settings.min) / STEP) * STEP;
    const to = Math.floor(Math.min(slab.to, settings.max) / STEP) * STEP;
    if (from > to || earned(to) <= 0) return [];
    return [{ from, to, min: Number(rupees(earned(from))), max: Number(rupees(earned(to))) }];
  });
}
