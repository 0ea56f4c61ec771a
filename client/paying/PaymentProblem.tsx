import { CircleAlert, CircleHelp } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { Link } from 'react-router';
import { CLASS } from '../frame/classes.ts';
import { scrollBehavior } from '../frame/motion.ts';
import { cx } from '../kit/cx.ts';
import { ADD_MONEY } from './PayButton.tsx';
import type { Problem } from './purchase.ts';

export const RETURNED = 'The amount has been returned to your wallet.';

interface Props {
  problem: Problem | undefined;
  /** It is not scrolled to, for a page that says it in a second place. */
  still?: boolean;
}

/** Why a purchase has no result, and where its money is. Comes into view, above whatever bars a phone has below. */
export function PaymentProblem({ problem, still }: Props) {
  const box = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (problem && !still) box.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }, [problem, still]);
  if (!problem) return null;

  const { money, message, code } = problem;
  const open = money === 'unknown' || code === 'DOUBT';
  const Icon = open ? CircleHelp : CircleAlert;
  return (
    <div
      ref={box}
      role="alert"
      className={cx(
        CLASS.keptWhileLocked,
        'flex animate-rise scroll-mt-28 scroll-mb-48 gap-2.5 rounded-field px-3.5 py-3 text-left font-medium text-dense',
        open ? 'bg-wait-tint text-wait' : 'bg-bad-tint text-bad',
      )}
    >
      <Icon aria-hidden className="size-5 shrink-0" />
      <p className="wrap-anywhere min-w-0">
        {message} {/* Some refusals say so themselves. */}
        {money === 'returned' && !/your wallet/i.test(message) && (
          <b className="block font-semibold text-ink">{RETURNED}</b>
        )}
        {code === 'LOW_BALANCE' && (
          <Link to={ADD_MONEY} className="reach whitespace-nowrap font-semibold underline underline-offset-2">
            Add money
          </Link>
        )}
      </p>
    </div>
  );
}
