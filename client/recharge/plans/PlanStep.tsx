import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { Tabs } from '../../kit/Tabs.tsx';
import { useMedia } from '../../kit/useMedia.ts';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import type { usePurchase } from '../pay/usePurchase.ts';
import { AmountRow } from './AmountRow.tsx';
import { countItems, type PlanOfferGroup } from './offerFetch.ts';

export interface Lists {
  /** Names the load that the lists come from. */
  load: string;
  loading: boolean;
  offers: PlanOfferGroup[];
  plans: PlanOfferGroup[];
}

interface Props {
  /** Whose plans these are, for a screen reader. */
  label: string;
  header: ReactNode;
  purchase: ReturnType<typeof usePurchase>;
  /** Under the amount. */
  shortcut?: ReactNode;
  /** What is known about the customer. */
  customer?: ReactNode;
  lists: Lists;
  children: (tab: 'offers' | 'plans') => ReactNode;
}

/** The number is known: what shall it get? On a desk the question stays in view beside the plans. */
export function PlanStep({ label, header, purchase, shortcut, customer, lists, children }: Props) {
  const { load, loading, offers, plans } = lists;
  const [choice, setChoice] = useState({ load, tab: '' });
  const chosen = choice.load === load && choice.tab;
  const tab = chosen === 'offers' || (!chosen && offers.length > 0) ? 'offers' : 'plans';
  const count = (groups: PlanOfferGroup[]) => (loading ? undefined : countItems(groups));

  // The number field had the focus and is gone. On a phone an amount field with focus would open the keyboard.
  const hasMouse = useMedia('(pointer: fine)');
  const section = useRef<HTMLElement>(null);
  useEffect(() => {
    scrollTo({ top: 0 });
    if (!section.current?.contains(document.activeElement)) section.current?.focus({ preventScroll: true });
  }, []);

  return (
    <section ref={section} tabIndex={-1} aria-label={label} className="@container animate-rise outline-none">
      <div className="grid grid-cols-1 gap-3 @3xl:grid-cols-[340px_minmax(0,1fr)] @3xl:items-start @3xl:gap-5">
        <div className="grid grid-cols-1 gap-3 @3xl:sticky @3xl:top-5">
          {header}
          <PaymentProblem problem={purchase.payment.problem} />
          <AmountRow
            value={purchase.amount}
            onChange={purchase.setAmount}
            onProceed={purchase.proceed}
            autoFocus={hasMouse}
          />
          {shortcut}
          {customer}
        </div>
        <div className="grid grid-cols-1 gap-3">
          <Tabs
            label="Offers and plans"
            tabs={[
              { value: 'offers', label: 'Offers', count: count(offers) },
              { value: 'plans', label: 'Browse plans', count: count(plans) },
            ]}
            value={tab}
            onChange={(tab) => setChoice({ load, tab })}
          >
            {loading ? <TilesToCome /> : children(tab)}
          </Tabs>
        </div>
      </div>
    </section>
  );
}

const TilesToCome = () => (
  <div
    role="status"
    aria-label="Loading"
    className="grid grid-cols-[repeat(auto-fill,minmax(min(100%,270px),1fr))] gap-2.5"
  >
    {[1, 2, 3, 4].map((tile) => (
      <div key={tile} className="grid gap-2.5 rounded-card bg-card p-4 shadow-card">
        <Skeleton className="h-7 w-2/5" />
        <Skeleton className="h-6 w-3/4" />
        <Skeleton className="h-5 w-full" />
      </div>
    ))}
  </div>
);
