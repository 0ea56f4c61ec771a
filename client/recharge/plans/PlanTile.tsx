/*
 * Draws one plan or offer as a single large button: price, validity, title, benefit chips and
 * description, with empty parts left out. The colour is set once as a CSS variable on the button,
 * and the parts inside take it from there. A tap hands the item to `onPick` unchanged.
 */
import { ChevronRight } from 'lucide-react';
import type { CSSProperties } from 'react';
import { CLASS } from '../../frame/classes.ts';
import { cx } from '../../kit/cx.ts';
import { formatCount } from '../../kit/format.ts';
import { planAmount } from '../kinds.ts';
import { type PlanOfferItem, planBenefitChips } from './offerFetch.ts';

/** Neighbours differ in colour, so that the eye keeps its line in a long list. */
const ACCENTS = ['#0f766e', '#1d4ed8', '#7c3aed', '#a64b06', '#be185d', '#157347'];
/**
 * Offers all share this colour, whatever their position.
 */
const OFFER_ACCENT = '#a64b06';

interface Props {
  item: PlanOfferItem;
  position: number;
  offer: boolean;
  onPick: (item: PlanOfferItem) => void;
}

export function PlanTile({ item, position, offer, onPick }: Props) {
  // The chips are read from title and description at each render. Each comes from a different
  // pattern, so no two are alike and the text can serve as React key.
  const chips = planBenefitChips(item);
  // The remainder keeps the index inside the six colours for a list of any length: position 7
  // gives 1, the same blue as position 1.
  const accent = offer ? OFFER_ACCENT : ACCENTS[position % ACCENTS.length];
  // The price on the tile is rounded up by `planAmount`, while the item keeps its own: for
  // "233.50" the customer sees 234, but `onPick` receives "233.50". Whoever charges for it must
  // round in the same way.
  return (
    <button
      type="button"
      onClick={() => onPick(item)}
      style={{ '--accent': accent } as CSSProperties}
      className={cx(
        CLASS.plan,
        'flex flex-col gap-2 rounded-card border border-transparent bg-card p-4 text-left shadow-card transition hover:border-accent',
      )}
    >
      <span className="flex w-full flex-wrap items-center gap-x-3">
        {/* What is sold, and so what the customer is asked for. */}
        <span className="figures font-semibold text-2xl">₹{formatCount(planAmount(item.rs))}</span>
        {item.validity && (
          <span className="whitespace-nowrap border-line border-l pl-3 font-semibold text-dense">
            {item.validity}
          </span>
        )}
        <span className="ml-auto flex shrink-0 items-center gap-0.5 font-semibold text-accent text-dense">
          {offer ? 'Get this offer' : 'Select plan'}
          <ChevronRight aria-hidden className="size-4.5" />
        </span>
      </span>
      {item.title && <span className="font-medium">{item.title}</span>}
      {chips.length > 0 && (
        <span className="flex flex-wrap gap-1.5">
          {chips.map((chip) => (
            <span
              key={chip}
              className="rounded-full bg-accent-tint px-2.5 py-0.5 font-semibold text-accent text-sm"
            >
              {chip}
            </span>
          ))}
        </span>
      )}
      {item.desc && <span className="text-dense text-soft">{item.desc}</span>}
    </button>
  );
}
