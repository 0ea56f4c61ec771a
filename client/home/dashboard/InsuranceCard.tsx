/*
 * Draws a dashboard card that offers insurance and leads to /user/insurance. The whole card works
 * as one link: an empty Link is laid over the finished content with `absolute inset-0`, which is
 * why the outer div must stay `relative` and the button inside is a mere span. COLOR reaches the
 * tinted parts through `--accent`, while the moving belt of kinds is decoration and hidden from
 * screen readers.
 */
import { ShieldCheck } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Link } from 'react-router';
import { IconTile } from '../../kit/Icon.tsx';
import { EarnTag, PromoButton } from './Promo.tsx';
import { MOVING } from './useRestOffScreen.ts';

const COLOR = '#be123c';
/**
 * Laid out four times in a row, so these six names make 24 chips. The names repeat there, hence
 * the chips are keyed by position.
 */
const KINDS = ['Car', 'Bike', 'Health', 'Life', 'Renewals', 'Instant issue'];

export const InsuranceCard = () => (
  <div
    {...MOVING}
    style={{ '--accent': COLOR } as CSSProperties}
    className="group relative grid min-w-0 content-between gap-4 rounded-card bg-card p-4 shadow-card"
  >
    <span className="flex items-center gap-3">
      <IconTile icon={ShieldCheck} color={COLOR} size={40} />
      <span className="min-w-0 flex-1">
        <b className="block font-semibold text-lg">Insurance</b>
        <span className="block text-sm text-soft">Sell car, bike, health & life policies</span>
      </span>
      <EarnTag />
    </span>
    <span aria-hidden className="belt-fade -mx-4 block overflow-hidden">
      <span className="animate-belt flex w-max">
        {[...KINDS, ...KINDS, ...KINDS, ...KINDS].map((kind, at) => (
          <span key={at} className="mr-2 rounded-full bg-accent-tint px-3.5 py-1 font-medium text-sm">
            {kind}
          </span>
        ))}
      </span>
    </span>
    <span className="flex items-center justify-between gap-3">
      <span className="text-sm text-soft">Commission on every policy, paid to your wallet</span>
      <PromoButton>Sell now</PromoButton>
    </span>
    <Link to="/user/insurance" aria-label="Open Insurance" className="absolute inset-0 rounded-card" />
  </div>
);
