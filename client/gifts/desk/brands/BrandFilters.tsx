/*
 * Offers the search, category, state and margin by which the list of brands is narrowed. It holds
 * no state: the current filter comes in, and each control reports only the field it changes, which
 * the parent merges into the rest.
 */
import type { DeskBrand } from '../../../../contract/gift-desk.ts';
import { Chip, Chips } from '../../../kit/Chips.tsx';
import { SearchField } from '../../../kit/SearchField.tsx';
import { byCategory } from '../../words.ts';
import { Category } from '../categories.tsx';
import { type BrandFilter, marginBand, marginBands, needsDiscount, SEGMENTS } from './brandFilter.ts';

interface Props {
  brands: readonly DeskBrand[];
  filter: BrandFilter;
  onChange: (changes: Partial<BrandFilter>) => void;
}

/**
 * Counts are taken over the brands as given, not over those the filter leaves, so they stay put
 * while chips are pressed. A category showing 3/10 has 3 of its 10 brands in the On segment.
 */
export function BrandFilters({ brands, filter, onChange }: Props) {
  /** Pressed again, it lets go. */
  const choice = (key: 'category' | 'band', value: string) => ({
    selected: filter[key] === value,
    // An empty string means no restriction. The All and Any margin chips carry that value
    // themselves, so pressing them twice changes nothing.
    onClick: () => onChange({ [key]: filter[key] === value ? '' : value }),
  });
  // Added to the chip's label only when above 0, so the number shows as a call to act and is gone
  // once nothing needs a discount.
  const needing = brands.filter(needsDiscount).length;
  return (
    <div className="grid grid-cols-1">
      <SearchField
        placeholder="Search brand, category, tag, Fixed, Online…"
        value={filter.search}
        onChange={(search) => onChange({ search })}
        className="mb-1.5"
      />
      <Chips many label="Category">
        <Chip {...choice('category', '')} count={brands.length}>
          All
        </Chip>
        {byCategory(brands, ({ categories }) => categories).map(({ code, brands: members }) => (
          <Chip key={code} {...choice('category', code)}>
            <Category code={code} />
            <span className="tabular-nums opacity-70">
              {members.filter(SEGMENTS.On).length}/{members.length}
            </span>
          </Chip>
        ))}
      </Chips>
      <Chips label="State">
        {(Object.keys(SEGMENTS) as BrandFilter['segment'][]).map((segment) => (
          <Chip key={segment} selected={segment === filter.segment} onClick={() => onChange({ segment })}>
            {segment === 'Needs discount' && needing > 0 ? `${segment} (${needing})` : segment}
          </Chip>
        ))}
      </Chips>
      <Chips label="Margin">
        <Chip {...choice('band', '')}>Any margin</Chip>
        {Object.entries(marginBands).map(([band, label]) => (
          <Chip
            key={band}
            {...choice('band', band)}
            count={brands.filter((brand) => marginBand(brand) === band).length}
          >
            {label}
          </Chip>
        ))}
      </Chips>
    </div>
  );
}
