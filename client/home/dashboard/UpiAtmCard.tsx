/*
 * Draws the UPI ATM card with what a withdrawal can earn. The rates come from the parent and go
 * through the helpers in rates.ts, which turn them into text: one highest figure for the headline
 * and one pair of slab and earning for each listed rate. An empty Link laid over the card makes
 * all of it clickable, so the content holds no link of its own.
 */
import { Nfc } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Link } from 'react-router';
import type { AtmRate } from '../../../contract/banking.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { EarnTag, PromoButton } from './Promo.tsx';
import { earningText, slabText, topEarning } from './rates.ts';
import { MOVING } from './useRestOffScreen.ts';

const COLOR = '#6d28d9';

/**
 * The headline looks at all the rates but the list shows the first four, in the order given, so
 * the highest figure may belong to a rate that isn't listed. Without rates the list is left out.
 * `from` is the key, so no two rates may start at the same amount.
 */
export const UpiAtmCard = ({ rates }: { rates: readonly AtmRate[] }) => (
  <div
    {...MOVING}
    style={{ '--accent': COLOR } as CSSProperties}
    className="group relative grid content-between gap-4 rounded-card bg-card p-4 shadow-card"
  >
    <span className="flex items-center gap-3">
      <IconTile icon={Nfc} color={COLOR} size={40} />
      <span className="min-w-0 flex-1">
        <b className="block font-semibold text-lg">UPI ATM</b>
        <span className="block text-sm text-soft">Cash withdrawal for your customers</span>
      </span>
      <EarnTag />
    </span>
    <span className="flex flex-wrap items-end justify-between gap-3">
      <span className="text-sm text-soft">
        You earn up to
        <b className="figures block font-semibold text-2xl text-ink">{topEarning(rates)}</b>
        on every withdrawal
      </span>
      <PromoButton>Withdraw cash</PromoButton>
    </span>
    {rates.length > 0 && (
      <ul aria-label="Commission by amount" className="flex flex-wrap gap-2 *:flex-1">
        {rates.slice(0, 4).map((rate) => (
          <li key={rate.from} className="rounded-field bg-accent-tint px-3 py-2">
            <span className="figures block text-soft text-xs">{slabText(rate)}</span>
            <b className="figures font-semibold">{earningText(rate)}</b>
          </li>
        ))}
      </ul>
    )}
    <Link to="/user/upi-atm" aria-label="Open UPI ATM" className="absolute inset-0 rounded-card" />
  </div>
);
