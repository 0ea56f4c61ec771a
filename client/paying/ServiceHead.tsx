import { ChevronDown } from 'lucide-react';
import type { ReactNode } from 'react';
import { Badge } from '../kit/Badge.tsx';
import { priceWords, type Rupees } from './price.ts';

interface Props {
  /** A partner's mark or the service's icon. */
  mark: ReactNode;
  title: string;
  text: string;
  /** What the price is for: "Per search". */
  per: string;
  /** Several stand side by side. */
  price: Rupees | Rupees[];
  badges: readonly string[];
}

/** What a service with a fixed price is, and what it costs. Who sells it every day needs no more than a line. */
export const ServiceHead = ({ mark, title, text, per, price, badges }: Props) => (
  <details className="group rounded-card bg-card shadow-card">
    <summary className="flex min-h-11 cursor-pointer list-none items-center gap-x-3 rounded-card px-4 py-1.5">
      <h2 className="min-w-0 flex-1 font-semibold">{title}</h2>
      {price !== undefined && (
        <b className="figures font-semibold">{[price].flat().map(priceWords).join(' / ')}</b>
      )}
      <ChevronDown aria-hidden className="size-4 shrink-0 text-faint transition group-open:rotate-180" />
    </summary>
    <div className="grid gap-2 px-4 pb-4">
      <div className="flex items-center justify-between gap-3">
        {mark}
        {price !== undefined && <p className="text-right text-faint text-sm">{per}</p>}
      </div>
      <p className="text-dense text-soft">{text}</p>
      <p className="flex flex-wrap gap-1.5">
        {badges.map((badge) => (
          <Badge key={badge}>{badge}</Badge>
        ))}
      </p>
    </div>
  </details>
);
