/*
 * Lets the admin choose the place whose rules are edited: all gift cards, one category or one
 * brand. The chosen place belongs to the parent: every pick goes out through `onPick` and comes
 * back as `place`, which decides what is shown as selected. Only the brand search and its category
 * filter are kept here, and they never change the place by themselves.
 */
import { useState } from 'react';
import type { RatesState } from '../../../../contract/gift-desk.ts';
import type { Place } from '../../../../contract/gift-rules.ts';
import { Card } from '../../../kit/Card.tsx';
import { Chip, Chips } from '../../../kit/Chips.tsx';
import { cx } from '../../../kit/cx.ts';
import { SearchField } from '../../../kit/SearchField.tsx';
import { Tabs } from '../../../kit/Tabs.tsx';
import { BrandArt } from '../../BrandArt.tsx';
import { Category } from '../categories.tsx';
import { holdsWords } from '../typing.ts';
import { rulesAt } from './places.ts';

/**
 * `as const` keeps the values as literal types, so the scope a tab reports can go straight into a
 * `Place`.
 */
const SCOPES = [
  { value: 'all', label: 'All gift cards' },
  { value: 'cat', label: 'A category' },
  { value: 'brand', label: 'A brand' },
] as const;

/** A place without its key is one that is still being chosen. */
type Props = { state: RatesState; place: Place; onPick: (place: Place) => void };

/**
 * Counts only rules saved at exactly this place. A brand that merely follows its category or the
 * general rules gets no dot, and typed but unsaved rules do not show either.
 */
const RulesDot = ({ state, place, says }: { state: RatesState; place: Place; says: string }) =>
  rulesAt(state, place).length > 0 && (
    <span role="img" aria-label={says} title={says} className="size-2 shrink-0 rounded-full bg-brand" />
  );

/**
 * Changing the tab picks the new scope with its key cleared, because a category key means nothing
 * among brands. Pressing the tab that is already open does nothing; otherwise it would throw away
 * the chosen key.
 */
export function PlacePicker(props: Props) {
  const { state, place, onPick } = props;
  return (
    <Card title="1. Where does the rule apply?">
      <div className="grid grid-cols-1 gap-3 [&_[role=tab]]:px-2">
        <Tabs
          label="Place"
          tabs={SCOPES}
          value={place.scope}
          onChange={(scope) => scope === place.scope || onPick({ scope, skey: '' })}
        />
        {place.scope === 'cat' && (
          <div className="flex flex-wrap gap-2">
            {state.categories.map(({ name: skey, brands }) => (
              <Chip
                key={skey}
                selected={skey === place.skey}
                count={brands}
                onClick={() => onPick({ scope: 'cat', skey })}
              >
                <Category code={skey} />
                <RulesDot state={state} place={{ scope: 'cat', skey }} says="Has rules" />
              </Chip>
            ))}
          </div>
        )}
        {place.scope === 'brand' && <BrandPicker {...props} />}
      </div>
    </Card>
  );
}

/**
 * Mounted only while the brand tab is open, so the search and the category filter start afresh
 * when the admin comes back to it.
 */
function BrandPicker({ state, place, onPick }: Props) {
  const [search, setSearch] = useState('');
  // Empty means all categories. Pressing the selected chip again clears it, just as the "All" chip
  // does.
  const [category, setCategory] = useState('');
  // A brand must pass both the category filter and the word search, which looks at its title and
  // its category codes together. At most the first 40 matches are drawn, so a brand further down
  // appears only after the search is narrowed. The chosen brand can be among the hidden ones and
  // still stays chosen.
  const found = state.brands.filter(
    ({ title, cats }) => (!category || cats.includes(category)) && holdsWords([title, ...cats], search),
  );
  return (
    <>
      <SearchField placeholder="Search a brand or category" value={search} onChange={setSearch} />
      <Chips label="Category">
        <Chip selected={!category} onClick={() => setCategory('')}>
          All
        </Chip>
        {state.categories.map(({ name }) => (
          <Chip
            key={name}
            selected={name === category}
            onClick={() => setCategory(name === category ? '' : name)}
          >
            <Category code={name} />
          </Chip>
        ))}
      </Chips>
      {found.length === 0 && <p className="text-soft">No brand found.</p>}
      <div className="scroll-thin grid max-h-72 grid-cols-[repeat(auto-fill,minmax(min(100%,210px),1fr))] gap-2 overflow-y-auto">
        {found.slice(0, 40).map(({ id: skey, title, logo, discount_pct, enabled }) => (
          <button
            key={skey}
            type="button"
            aria-pressed={skey === place.skey}
            onClick={() => onPick({ scope: 'brand', skey })}
            className={cx(
              'flex items-center gap-2.5 rounded-field border p-2 pr-3 text-left -outline-offset-2',
              skey === place.skey ? 'border-brand bg-brand-tint' : 'border-line hover:border-edge',
            )}
          >
            <BrandArt title={title} logo={logo} className="h-9 w-14 rounded-small" />
            <span className="min-w-0 flex-1">
              <span className="block truncate font-medium text-dense">{title}</span>
              <span className="block text-soft text-xs">
                {discount_pct ? `Hubble ${Number(discount_pct)}%` : 'no discount'}
                {!enabled && ' · off'}
              </span>
            </span>
            <RulesDot state={state} place={{ scope: 'brand', skey }} says="Has its own rules" />
          </button>
        ))}
      </div>
    </>
  );
}
