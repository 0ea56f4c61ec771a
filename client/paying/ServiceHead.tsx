import type { ReactNode } from 'react';
import { Badge } from '../kit/Badge.tsx';
import { Card } from '../kit/Card.tsx';
import { formatMoney } from '../kit/format.ts';
import type { Rupees } from './price.ts';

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

/** What a service with a fixed price is, and what it costs. */
export const ServiceHead = ({ mark, title, text, per, price, badges }: Props) => (
  <Card className="grid gap-2">
    <div className="flex items-center justify-between gap-3">
      {mark}
      {price !== undefined && (
        <p className="text-right text-faint text-sm">
          {per}{' '}
          <b className="figures block font-semibold text-ink text-xl">
            {[price].flat().map(formatMoney).join(' / ')}
          </b>
        </p>
      )}
    </div>
    <div>
      <h2 className="font-semibold text-lg">{title}</h2>
      <p className="text-dense text-soft">{text}</p>
    </div>
    <p className="flex flex-wrap gap-1.5">
      {badges.map((badge) => (
        <Badge key={badge}>{badge}</Badge>
      ))}
    </p>
  </Card>
);
