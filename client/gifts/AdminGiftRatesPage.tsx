/*
 * Edits which commission each plan earns, for one place at a time: all gift cards, a category or a
 * brand. The chosen place is the shared state; PlacePicker and the list of places with rules both
 * change it through pick, and PlaceRules edits the rules there. Saved rules come from a single
 * load, which PlaceRules can repeat.
 */
import { useState } from 'react';
import type { RatesState } from '../../contract/gift-desk.ts';
import { EVERYWHERE, type Place } from '../../contract/gift-rules.ts';
import { scrollBehavior } from '../frame/motion.ts';
import { Badge } from '../kit/Badge.tsx';
import { Card } from '../kit/Card.tsx';
import { Loaded } from '../kit/Loaded.tsx';
import { mayLeave } from '../kit/useUnsaved.ts';
import { Tiles } from '../office/Tiles.tsx';
import { useDesk } from './desk/calls.ts';
import { PlacePicker } from './desk/rates/PlacePicker.tsx';
import { PlaceRules } from './desk/rates/PlaceRules.tsx';
import { placeName, placesWithRules, rulesAt, ruleText, samePlace } from './desk/rates/places.ts';

const KINDS = { all: 'All', cat: 'Category', brand: 'Brand' };

/**
 * Joins both parts because an skey alone could occur under two scopes: 'cat 7' and 'brand 7' stay
 * distinct.
 */
const keyOf = ({ scope, skey }: Place) => `${scope} ${skey}`;

export default function AdminGiftRates() {
  const page = useDesk<RatesState>('gc_rates');
  // Starts at the place for all gift cards, so the rules form is open at once. A category or brand
  // scope whose skey is still empty shows no form until one is picked.
  const [place, setPlace] = useState(EVERYWHERE);
  const pick = (other: Place) => {
    // The order matters: picking the current place again stops at the first test, so mayLeave
    // isn't consulted when nothing would be left. A real change goes ahead only if mayLeave
    // agrees; PlaceRules is keyed by place, so it is then mounted anew and drops its local state.
    if (!samePlace(other, place) && mayLeave()) setPlace(other);
  };
  return (
    <div className="grid grid-cols-1 gap-3">
      <Loaded of={page}>
        {(state) => (
          <>
            <p className="text-dense text-soft">
              <b className="block font-medium text-ink">What every plan earns on every brand</b>
              Hubble discount → Buyer's plan → Up-line difference → Company keeps rest
            </p>
            <Tiles
              tiles={[
                ['Plans', state.plans.length],
                ['Places with rules', placesWithRules(state).length],
                ['Rules', state.rules.length],
                ['Brands on', state.brands.filter(({ enabled }) => enabled).length],
              ]}
            />
            <PlacePicker state={state} place={place} onPick={pick} />
            {(place.scope === 'all' || place.skey) && (
              <PlaceRules key={keyOf(place)} state={state} place={place} reload={page.reload} />
            )}
            <RuledPlaces state={state} onPick={pick} />
          </>
        )}
      </Loaded>
    </div>
  );
}

/**
 * Lists each place that has rules as a button, with its rules on one line, in the form 'plan:
 * rule' joined by dots. It gets the same pick as the picker, so unsaved edits are guarded here
 * too.
 */
const RuledPlaces = ({ state, onPick }: { state: RatesState; onPick: (place: Place) => void }) => (
  <Card title="Places with rules">
    {state.rules.length === 0 && <p className="text-soft">No rules yet. Start with "All gift cards".</p>}
    <div className="grid grid-cols-1 divide-y divide-line">
      {placesWithRules(state).map((place) => (
        <button
          key={keyOf(place)}
          type="button"
          className="py-2.5 text-left hover:bg-sunk"
          onClick={() => {
            onPick(place);
            // Runs whether or not the pick was accepted, because the form sits above this list:
            // the user is brought to the new place, or back to the one being edited.
            scrollTo({ top: 0, behavior: scrollBehavior() });
          }}
        >
          <Badge tone="brand">{KINDS[place.scope]}</Badge>{' '}
          <b className="font-semibold">{placeName(state, place)}</b>
          <span className="mt-1 block text-sm text-soft">
            {rulesAt(state, place)
              .map((rule) => `${rule.plan}: ${ruleText(rule)}`)
              .join(' · ')}
          </span>
        </button>
      ))}
    </div>
  </Card>
);
