/*
 * Draws the PAN card of the dashboard from two lists of menu entries: the first becomes links in a
 * tinted panel, the second a grid of tiles below it. Each part appears only when its list has
 * entries. The lists arrive already chosen, so nothing is filtered or sorted here.
 */
import { ArrowRight, IdCard } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Link } from 'react-router';
import { CLASS } from '../../frame/classes.ts';
import { cx } from '../../kit/cx.ts';
import type { MenuEntry } from '../../menu.ts';
import { BlockHead, HomeCard, TileGrid } from './HomeBlock.tsx';
import { promoButton } from './Promo.tsx';

const COLOR = '#4338ca';

export function PanBlock({ fresh, others }: { fresh: MenuEntry[]; others: MenuEntry[] }) {
  // With both lists empty the heading would stand over nothing, so the card goes altogether.
  if (!fresh.length && !others.length) return null;
  return (
    <HomeCard>
      <BlockHead
        title="PAN & Identity Services"
        note="Apply, correct & find PAN"
        icon={IdCard}
        color={COLOR}
        badge="Popular"
      />
      {fresh.length > 0 && <NewPan entries={fresh} />}
      {others.length > 0 && <TileGrid tiles={others} />}
    </HomeCard>
  );
}

/**
 * Sets `--accent` for itself, for the accent classes inside. Links are keyed by `to`, so two
 * entries must not share a route.
 */
const NewPan = ({ entries }: { entries: MenuEntry[] }) => (
  <div
    style={{ '--accent': COLOR } as CSSProperties}
    className="mt-4 flex flex-wrap items-center gap-x-6 gap-y-3 rounded-field bg-accent-tint p-4"
  >
    <div className="min-w-0 flex-1 basis-60">
      <p className="font-semibold text-accent text-xs tracking-wide">PAN IN MINUTES</p>
      <p className="font-semibold text-xl">Apply for a New PAN Card</p>
      <p className="text-dense text-soft">Paperless Aadhaar e-KYC or scan based form</p>
    </div>
    <div className="flex flex-wrap gap-2">
      {entries.map(({ to, n }) => (
        <Link key={to} to={to} className={cx(CLASS.button, promoButton, 'bg-card shadow-card')}>
          {n}
          <ArrowRight aria-hidden className="size-4" />
        </Link>
      ))}
    </div>
  </div>
);
