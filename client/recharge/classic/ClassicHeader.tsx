/*
 * Heads the form with what is sold and the wallet balance. Google Play gets a coloured card with
 * its own text, while the other kinds share a plain layout filled from WORDS.
 */
import { formatMoney } from '../../kit/format.ts';
import type { Kind } from '../kinds.ts';
import { GiftCardArt } from '../number/HeroArt.tsx';

const WORDS = {
  MOBILE: ['Prepaid Recharge', 'Jio, Airtel, Vi & BSNL - all circles'],
  DTH: ['DTH Recharge', 'Tata Play, Airtel, Dish, Sun Direct'],
} as const;

/** What is sold here, and what the wallet can pay. */
export function ClassicHeader({ kind, balance }: { kind: Kind; balance: string | undefined }) {
  // Only undefined gives the dash, meaning that no balance is known. A balance of "0" is still
  // formatted as money, which a plain truth test on a number would not guarantee.
  const money = balance === undefined ? '–' : formatMoney(balance);
  if (kind === 'GOOGLEPLAY')
    return (
      <header className="rounded-card bg-linear-110 from-[#0b5d57] via-[#0f766e] to-[#1b4f7a] px-4 py-2.5 text-white wide:px-6 wide:py-4">
        <div className="flex items-center justify-between gap-2">
          <div>
            <p className="text-sm text-white/90">Google Play</p>
            <h2 className="font-semibold text-lg wide:text-2xl">Google Play recharge code</h2>
          </div>
          <GiftCardArt />
        </div>
        <p className="text-sm text-white/90">
          Pick an amount. The redeem code appears here, or comes to the customer’s mobile.
        </p>
        <p className="mt-0.5 text-dense">
          Wallet <b className="figures font-semibold">{money}</b>
        </p>
      </header>
    );
  // The return above has ruled out GOOGLEPLAY, which has no entry in WORDS. Without that
  // narrowing, or with a new kind that lacks an entry, this lookup fails the type check.
  const [title, text] = WORDS[kind];
  return (
    <header className="flex items-end justify-between gap-4">
      <div className="min-w-0">
        <h2 className="font-semibold text-xl">{title}</h2>
        <p className="text-dense text-soft">{text}</p>
      </div>
      <p className="shrink-0 text-right text-dense text-soft">
        Wallet <b className="figures block font-semibold text-ink text-lg">{money}</b>
      </p>
    </header>
  );
}
