/*
 * Lays the brands out by category, with their discounts, to compare margins. They are sorted from
 * the highest discount down before `byCategory` groups them, and each group's note gives the range
 * of its discounts. Picking a brand hands its title, not its id, to the caller.
 */
import { type DeskBrand, sold_by_hubble } from '../../../../contract/gift-desk.ts';
import { Badge } from '../../../kit/Badge.tsx';
import { Card } from '../../../kit/Card.tsx';
import { chipLook } from '../../../kit/Chips.tsx';
import { EmptyState } from '../../../kit/EmptyState.tsx';
import { counted } from '../../../kit/format.ts';
import { byCategory } from '../../words.ts';
import { Category } from '../categories.tsx';
import { marginBand } from './brandFilter.ts';

/**
 * The keys are the bands that `marginBand` returns, so a new band there needs a tone here.
 */
const TONES = { none: 'bad', b1: 'none', b2: 'wait', b3: 'brand', b4: 'ok' } as const;

/**
 * A missing discount becomes -1, which sorts it behind a discount of 0.
 */
const discountOf = ({ discount_pct }: DeskBrand) => Number(discount_pct ?? -1);

/**
 * Missing and zero discounts are left out: null, 0, 2.5 and 6 give "2.5% to 6%". The check for an
 * empty list is needed because `Math.min()` without numbers is Infinity.
 */
function spread(brands: DeskBrand[]): string {
  const discounts = brands.map(discountOf).filter((percent) => percent > 0);
  return discounts.length > 0 ? `${Math.min(...discounts)}% to ${Math.max(...discounts)}%` : 'no margin set';
}

export function MarginView({ brands, onPick }: { brands: DeskBrand[]; onPick: (title: string) => void }) {
  if (brands.length === 0) return <EmptyState title="No brand here." />;
  // Sorted on a copy, because `sort` would reorder the caller's own array.
  const best = [...brands].sort((one, other) => discountOf(other) - discountOf(one));
  // A brand without categories goes under 'OTHER', so that it still has a group to appear in.
  return byCategory(best, ({ categories }) => (categories.length > 0 ? categories : ['OTHER'])).map(
    (group) => (
      <Card
        key={group.code}
        title={<Category code={group.code} />}
        note={`${counted(group.brands.length, 'brand')} · ${spread(group.brands)}`}
      >
        <div className="flex flex-wrap gap-2">
          {group.brands.map((brand) => (
            <button
              key={brand.id}
              type="button"
              title={sold_by_hubble(brand) ? 'Sold by Hubble' : 'Not sold now'}
              onClick={() => onPick(brand.title)}
              className={`${chipLook(false)} max-w-full pr-1.5!`}
            >
              <span className="truncate">{brand.title}</span>
              {!brand.enabled && <span className="text-faint">off</span>}
              <Badge tone={TONES[marginBand(brand)]}>
                {brand.discount_pct === null ? '–' : `${discountOf(brand)}%`}
              </Badge>
            </button>
          ))}
        </div>
      </Card>
    ),
  );
}
