import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';

// The pieces of the cards that recommend a service, in its colour (`--accent`).

export const EarnTag = () => (
  <span className="self-start rounded-full bg-accent-tint px-2.5 py-0.5 font-semibold text-accent text-xs">
    Earn
  </span>
);

/** Looks like a button where the whole card is the link. */
export const promoButton =
  'inline-flex min-h-11 shrink-0 items-center gap-2 rounded-field px-4 font-semibold text-accent text-dense transition';

export const PromoButton = ({ children }: { children: ReactNode }) => (
  <span className={`${promoButton} bg-accent-tint`}>
    {children}
    <ArrowRight aria-hidden className="size-4 transition group-hover:translate-x-0.5" />
  </span>
);
