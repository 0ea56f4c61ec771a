/*
 * Draws the shop block: a heading with a link to the shop, a moving belt of stores and three
 * numbered steps. The belt needs at least three stores; with fewer the heading and the steps stand
 * alone. The belt holds the list twice, and the second copy is kept from screen readers and the
 * Tab key, so each store is met once there. Every link leads to /user/shop, whichever store it
 * names.
 */
import { ArrowRight, ShoppingBag } from 'lucide-react';
import { Link } from 'react-router';
import { BlockHead, HomeCard } from './HomeBlock.tsx';
import { ItemMark } from './ServicesSlider.tsx';

export interface Store {
  name: string;
  image: string;
}

/**
 * The numbers come from the order here, and the texts serve as keys, so they must differ.
 */
const STEPS = ['Pick a store', 'Buy as usual', 'Cashback in wallet'];
/**
 * The belt's time grows with its length, which keeps the pace about the same: 6 stores take 6 ×
 * 3.5 = 21 seconds, 10 take 35.
 */
const SECONDS_FOR_EACH = 3.5;

/**
 * With 4 stores the belt has 8 links, and places 4 to 7 are the hidden copy. Names occur twice
 * there, so the position is the key.
 */
export const ShopStrip = ({ brands }: { brands: Store[] }) => (
  <HomeCard className="overflow-hidden" label="Shop and earn" moving>
    <div className="flex items-start justify-between gap-3">
      <BlockHead
        title="Shop or Sell & Earn"
        note="Shop, or share a store link and earn cashback"
        icon={ShoppingBag}
        color="#a21caf"
      />
      <Link
        to="/user/shop"
        className="reach flex shrink-0 items-center gap-1 pt-0.5 font-semibold text-brand text-dense"
      >
        Shop now
        <ArrowRight aria-hidden className="size-4" />
      </Link>
    </div>
    {brands.length > 2 && (
      <div className="belt-fade -mx-4 mt-4 overflow-hidden">
        <div
          className="animate-belt flex w-max"
          style={{ animationDuration: `${brands.length * SECONDS_FOR_EACH}s` }}
        >
          {[...brands, ...brands].map(({ name, image }, at) => (
            <Link
              key={at}
              to="/user/shop"
              aria-hidden={at >= brands.length || undefined}
              tabIndex={at >= brands.length ? -1 : undefined}
              className="mr-2 flex items-center gap-2 rounded-full bg-sunk py-1 pr-4 pl-1 font-medium text-dense"
            >
              <ItemMark name={name} image={image} first />
              {name}
            </Link>
          ))}
        </div>
      </div>
    )}
    <ol className="mt-4 grid grid-cols-3 gap-2 text-center text-soft text-xs">
      {STEPS.map((step, at) => (
        <li key={step} className="grid justify-items-center gap-1">
          <span className="grid size-6 place-items-center rounded-full bg-brand-tint font-semibold text-brand">
            {at + 1}
          </span>
          {step}
        </li>
      ))}
    </ol>
  </HomeCard>
);
