/*
 * Draws the home screen's card of gift brands as a row that scrolls by itself and ends in a link
 * to the full catalogue. Each brand becomes a chip that leads to its own page, with a picture, a
 * title and, where buying earns something, a badge. A chip remembers which of its pictures failed
 * and falls back step by step to the first letter of the title.
 */
import { LayoutGrid } from 'lucide-react';
import { type CSSProperties, useState } from 'react';
import { Link } from 'react-router';
import { AutoScrollRow } from '../../kit/AutoScrollRow.tsx';
import { formatMoney } from '../../kit/format.ts';
import { HomeCard } from './HomeBlock.tsx';

export interface GiftBrand {
  id: string;
  title: string;
  effect: string;
  mode: string;
  rate: number | string;
  logo: string;
  mark: string;
}

const chip =
  'home-chip relative grid w-28 content-start gap-1.5 rounded-field text-center font-medium text-xs outline-offset-2';

/** As the brands' own card pictures are: another shape would cut off their names. */
const art = 'relative grid aspect-[8/5] place-items-center overflow-hidden rounded-field';

export const GiftVouchers = ({ brands }: { brands: GiftBrand[] }) => (
  <HomeCard className="overflow-hidden" moving>
    <header className="mb-3 flex items-start justify-between gap-3">
      <div>
        <h2 className="font-semibold text-lg">Gift vouchers</h2>
        <p className="text-soft text-sm">Buy and earn on every card</p>
      </div>
      <Link to="/user/giftcards" className="reach font-semibold text-brand text-dense">
        See all
      </Link>
    </header>
    <AutoScrollRow>
      {brands.map((brand, place) => (
        <GiftChip key={brand.id} g={brand} i={place} />
      ))}
      <Link to="/user/giftcards" className={chip}>
        <span className={`${art} bg-sunk text-soft`}>
          <LayoutGrid aria-hidden className="size-6" />
        </span>
        All brands
      </Link>
    </AutoScrollRow>
  </HomeCard>
);

/** What the member earns; a charge is no reason to buy. */
function giftBadge({ effect, mode, rate }: GiftBrand): string {
  // An empty text means no badge, which also covers a commission with a rate of 0.
  if (effect !== 'commission' || !rate) return '';
  return mode === 'flat' ? formatMoney(rate) : `${rate}%`;
}

function GiftChip({ g, i }: { g: GiftBrand; i: number }) {
  // A missing address counts as failed from the start, so no image is requested for it. The
  // handlers below change one flag and copy the other, since both pictures may fail independently.
  const [failed, setFailed] = useState({ logo: !g.logo, mark: !g.mark });
  const badge = giftBadge(g);
  // Gives a brand the same colour each time: "A" is 65 * 47 = 3055, which leaves 175, and "B"
  // lands 47 degrees further at 222. An empty title yields NaN, which becomes 0.
  const hue = ((g.title.charCodeAt(0) || 0) * 47) % 360;
  // The layers lie over each other: letter, logo, then mark. The mark is a small corner sign over
  // a logo but fills the space when the logo is gone, and the letter shows if both fail. Chips
  // start their animation 70ms apart, at 120, 190, 260.
  return (
    <Link
      to={`/user/giftcards/${g.id}`}
      className={chip}
      style={{ '--hue': hue, animationDelay: `${120 + 70 * i}ms` } as CSSProperties}
    >
      <span className={`${art} home-chip-art font-semibold text-2xl`}>
        <span aria-hidden>{g.title.charAt(0)}</span>
        {!failed.logo && (
          <img
            src={g.logo}
            alt=""
            width={112}
            height={112}
            loading="lazy"
            onError={() => setFailed((before) => ({ ...before, logo: true }))}
            className="absolute inset-0 size-full object-cover"
          />
        )}
        {!failed.mark && (
          <img
            src={g.mark}
            alt=""
            width={40}
            height={40}
            loading="lazy"
            onError={() => setFailed((before) => ({ ...before, mark: true }))}
            className={
              failed.logo
                ? 'absolute inset-0 size-full bg-white object-contain p-2.5'
                : 'absolute bottom-1 left-1 size-6 rounded-small bg-white object-contain p-0.5'
            }
          />
        )}
      </span>
      {badge && (
        <span className="absolute top-1 right-1 rounded-full bg-ok px-1.5 font-semibold text-card text-xs">
          {badge}
        </span>
      )}
      <span className="line-clamp-2">{g.title}</span>
    </Link>
  );
}
