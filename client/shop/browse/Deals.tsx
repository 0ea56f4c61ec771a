/*
 * Lists the day's offers as rows in which a tap nearly anywhere opens the store. `useStore`
 * supplies the props for shopping and, where selling is possible, the handler for a second button.
 */
import { Share2, ShoppingBag } from 'lucide-react';
import type { Deal } from '../../../contract/shop.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { StoreLogo } from '../StoreLogo.tsx';
import { useStore } from './counter.ts';

export const Deals = ({ deals }: { deals: Deal[] }) => (
  <>
    <p className="text-dense text-soft">
      Offers from the stores. Tap one to open the store: your cashback is tracked as usual.
    </p>
    <ul className="divide-y divide-line rounded-card bg-card shadow-card">
      {deals.map((deal) => (
        <DealRow key={deal.deal_id} deal={deal} />
      ))}
    </ul>
  </>
);

function DealRow({ deal }: { deal: Deal }) {
  const { shop, sell } = useStore(deal);
  // The row is `relative` so that the invisible layer of the shop button stretches over it. That
  // button must have no transform, or the layer would shrink to the button itself. The Sell button
  // is `relative` too, which puts it above the layer and lets it take its own taps.
  return (
    <li className="relative flex items-center gap-3 py-3 pr-2 pl-3">
      <StoreLogo store={deal} size={44} />
      <div className="min-w-0 flex-1">
        <p className="text-sm text-soft">{deal.name}</p>
        <p className="font-medium text-dense">{deal.title}</p>
        <p className="font-semibold text-brand text-xs">{deal.cb_text}</p>
      </div>
      <div className="flex">
        {/* Its area is the whole row. */}
        <IconButton
          icon={ShoppingBag}
          label={`Shop at ${deal.name}`}
          {...shop}
          className="transform-none! before:absolute before:inset-0 *:text-brand"
        />
        {sell && <IconButton icon={Share2} label={`Sell ${deal.name}`} onClick={sell} className="relative" />}
      </div>
    </li>
  );
}
