import { Check, Clock, type LucideIcon, X } from 'lucide-react';
import { CLASS } from '../frame/classes.ts';
import { cx } from '../kit/cx.ts';
import type { PaidState } from './purchase.ts';

const LOOKS: Record<PaidState, { icon: LucideIcon; look: string }> = {
  success: { icon: Check, look: 'bg-ok-tint text-ok' },
  failed: { icon: X, look: 'bg-bad-tint text-bad' },
  pending: { icon: Clock, look: 'bg-wait-tint text-wait' },
};

/** How an order stands, as a round sign beside the words that say it. The app lock keeps the page that shows it. */
export function StateMark({ state, size = 'size-12' }: { state: PaidState; size?: string }) {
  const { icon: Icon, look } = LOOKS[state];
  return (
    <span className={cx(CLASS.keptWhileLocked, 'grid shrink-0 place-items-center rounded-full', size, look)}>
      <Icon aria-hidden className="size-1/2" strokeWidth={2.5} />
    </span>
  );
}
