/*
 * Shows one gift card brand and lets its discount and on/off switch be edited and saved together.
 * The unsaved edit lives with the caller: each change goes up through `onEdit` and comes back as
 * `edit`, and undefined means the saved values are shown. Saving sends both values, waits for the
 * caller's refresh and then drops the edit. Ticks, categories and the user limit are handed to the
 * caller, while the picture panel opens and closes here.
 */
import { useState } from 'react';
import { type DeskBrand, sold_by_hubble } from '../../../../contract/gift-desk.ts';
import { Badge } from '../../../kit/Badge.tsx';
import { Button } from '../../../kit/Button.tsx';
import { Checkbox } from '../../../kit/Checkbox.tsx';
import { cx } from '../../../kit/cx.ts';
import { dotted } from '../../../kit/dotted.ts';
import { counted, wholeRupees } from '../../../kit/format.ts';
import { ErrorBox } from '../../../kit/MessageBox.tsx';
import { Switch } from '../../../kit/Switch.tsx';
import { TextField } from '../../../kit/TextField.tsx';
import { typedDecimal } from '../../../kit/typed-decimal.ts';
import { useAction } from '../../../kit/useAction.ts';
import type { Ticks } from '../../../office/useTicks.ts';
import { told } from '../../../shell/callAdmin.ts';
import { BrandArt } from '../../BrandArt.tsx';
import { nice } from '../../words.ts';
import { Category } from '../categories.tsx';

/**
 * The discount stays text, with '' for none, because it is the value of a text field and is
 * compared and sent in that form.
 */
export type BrandEdit = { discount: string; on: boolean };

/** A discount of 0 is none: typed again, it would be refused. */
const savedEdit = ({ discount_pct, enabled }: DeskBrand): BrandEdit => ({
  discount: Number(discount_pct) ? discount_pct! : '',
  on: enabled === 1,
});

/**
 * No edit means no difference, which keeps Save disabled. The discount is compared as text, so
 * with "5" saved, "5.0" counts as a change although the number is the same. Typing "5" again makes
 * it equal, even though the edit object is still there.
 */
export const differs = (brand: DeskBrand, edit: BrandEdit | undefined) =>
  edit !== undefined && (edit.discount !== savedEdit(brand).discount || edit.on !== savedEdit(brand).on);

interface Props {
  brand: DeskBrand;
  /** Kept by the page: a filter may hide the card before it is saved. */
  edit: BrandEdit | undefined;
  /**
   * Takes the whole edit, not just the changed field; undefined drops it and brings the saved
   * values back.
   */
  onEdit: (edit: BrandEdit | undefined) => void;
  ticks: Ticks;
  onCategory: (code: string) => void;
  onAccess: () => void;
  /**
   * Awaited by `save` before the edit is dropped, so its promise should end only when the fresh
   * brand is in place.
   */
  onSaved: () => Promise<unknown>;
}

/**
 * Without a maximum the range is left out. A missing minimum counts as 1, so null and 10000 read
 * as a range from 1 to 10000, while a minimum of 0 stays 0.
 */
function amounts({ denom_type, min, max }: DeskBrand): string {
  if (denom_type === 'FIXED') return 'Fixed amounts';
  return max ? `${wholeRupees(min ?? 1)} to ${wholeRupees(max)}` : '';
}

export function GiftBrandCard({ brand, edit, onEdit, ticks, onCategory, onAccess, onSaved }: Props) {
  const [pictures, setPictures] = useState(false);
  const { err, busy, run } = useAction();
  const { id, title, users, hubble_pct } = brand;
  // An edit replaces the saved values as a whole. For this reason the discount field passes `on`
  // along and the switch passes `discount` along; leaving one out would lose it.
  const [sold, { discount, on }] = [sold_by_hubble(brand), edit ?? savedEdit(brand)];
  // The order matters: if the edit were dropped before the refresh, the card would show the old
  // saved values until the new ones came. If the call or the refresh rejects, the edit stays and
  // can be saved again.
  const save = async () => {
    // Both values are sent even if only one changed. An empty discount goes out as '', not as 0.
    await told('hubble_brand_set', { id, discount_pct: discount, enabled: on ? '1' : '0' });
    await onSaved();
    onEdit(undefined);
  };
  // Not being sold wins over on and off in the card's tint. The switch is disabled only when the
  // brand is not sold and the edit is off, so such a brand can still be switched off but not on.
  // At most three categories are shown, and a user count of 0 reads as "All users".
  return (
    <article
      aria-label={title}
      className={cx(
        'grid grid-cols-1 gap-3 rounded-card p-4 shadow-card',
        !sold ? 'tint-bad' : brand.enabled ? 'tint-ok' : 'bg-card',
      )}
    >
      <header className="flex items-center gap-2">
        <Checkbox
          label={<span className="sr-only">Tick {title}</span>}
          checked={ticks.keys.has(id)}
          onChange={(ticked) => ticks.set([id], ticked)}
        />
        <BrandArt title={title} logo={brand.logo} className="-ml-2 h-10 w-16 rounded-small" />
        <h3 className="min-w-0 flex-1 font-semibold">{title}</h3>
        <Badge tone={sold ? 'ok' : 'bad'}>{sold ? 'Sold' : 'Not sold'}</Badge>
      </header>
      <p className="-mt-2 text-sm text-soft">{dotted(amounts(brand), nice(brand.redemption))}</p>
      <div className="flex flex-wrap gap-x-3 gap-y-1 text-sm">
        {brand.categories.slice(0, 3).map((code) => (
          <button key={code} type="button" className="reach" onClick={() => onCategory(code)}>
            <Category code={code} />
          </button>
        ))}
      </div>
      <div className="flex items-end gap-3">
        <TextField
          label="Discount %"
          placeholder="e.g. 5"
          inputMode="decimal"
          value={discount}
          onChange={(typed) => onEdit({ discount: typedDecimal(typed), on })}
          className="w-24"
        />
        <span title="Sent by Hubble at the last read" className="flex-1 pb-3 text-sm text-soft">
          {hubble_pct && `Hubble: ${Number(hubble_pct)}%`}
        </span>
        <Switch
          label={on ? 'On' : 'Off'}
          checked={on}
          disabled={!sold && !on}
          onChange={(to) => onEdit({ discount, on: to })}
        />
      </div>
      <footer className="flex flex-wrap gap-2">
        <Button kind="plain" size="small" onClick={onAccess}>
          {users > 0 ? `${counted(users, 'user')} only` : 'All users'}
        </Button>
        <Button kind="plain" size="small" aria-expanded={pictures} onClick={() => setPictures(!pictures)}>
          Pictures
        </Button>
        <Button
          size="small"
          className="ml-auto"
          busy={busy}
          disabled={!differs(brand, edit)}
          onClick={() => run(save)}
        >
          Save
        </Button>
      </footer>
      <ErrorBox msg={err} />
      {pictures && <Pictures brand={brand} />}
    </article>
  );
}

/**
 * The first word of each row is a key of `brand.pics`, followed by the caption's name and use. `as
 * const` keeps those words as literal types, which lets `pics[kind]` be type-checked.
 */
const KINDS = [
  ['thumb', 'Card picture', 'shown big to users'],
  ['logo', 'Logo', 'small badge on the card'],
  ['icon', 'Icon', 'kept for later'],
] as const;

/**
 * A kind without a picture keeps its frame, with 'none' inside and 'not saved' in place of the
 * link. The last figure puts the thumb and the logo together through `BrandArt`, unlike the card's
 * header, which draws `brand.logo` alone.
 */
const Pictures = ({ brand: { title, pics } }: { brand: DeskBrand }) => (
  <div className="grid grid-cols-2 gap-3 border-line border-t pt-3 text-sm">
    {KINDS.map(([kind, name, use]) => (
      <figure key={kind}>
        <div className="grid aspect-[8/5] place-items-center overflow-hidden rounded-small bg-sunk text-soft">
          {pics[kind] ? (
            <img src={pics[kind]} alt={name} className="size-full min-h-0 object-contain" />
          ) : (
            'none'
          )}
        </div>
        <figcaption className="text-soft">
          <b className="block font-medium text-ink">{name}</b>
          {use} ·{' '}
          {pics[kind] ? (
            <a href={pics[kind]} target="_blank" rel="noreferrer" className="reach font-medium text-brand">
              Open
            </a>
          ) : (
            'not saved'
          )}
        </figcaption>
      </figure>
    ))}
    <figure>
      <BrandArt title={title} logo={pics.thumb} mark={pics.logo} className="aspect-[8/5] rounded-small" />
      <figcaption className="font-medium">How users see it</figcaption>
    </figure>
  </div>
);
