/*
 * Renders the UPI ATM part of a plan's rates as one list: a line for each withdrawal band, then
 * the activation fee and the amount limit. All figures come from the status handed in, and nothing
 * is loaded here. Without bands an empty state takes the place of the whole list.
 */
import { ArrowLeftRight, BadgeCheck } from 'lucide-react';
import { ATM_STEP, type AtmStatus } from '../../../contract/banking.ts';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { formatMoney, wholeRupees } from '../../kit/format.ts';
import { Line, Lines, Mark } from './Lines.tsx';
import { PLAN_TABS } from './tabs.ts';
import { shortNumber } from './words.ts';

/**
 * Drops the decimals only where they are .00, so 100 reads ₹100 and 1.5 reads ₹1.50.
 */
const short = (rupees: number) => `₹${shortNumber(rupees)}`;

export function UpiAtmRates({ status }: { status: AtmStatus | null }) {
  // Catches both a null status and an empty list of bands, so the code below can read status
  // freely.
  if (!status?.rates.length) return <EmptyState title="UPI ATM rates are not available for your plan." />;
  const { icon, color } = PLAN_TABS.UPIATM;
  // Each band is keyed by its lower bound, so two bands must not share one. The earnings are
  // compared after rounding: 1.999 and 2 both read ₹2 and show once, not as a range. A step of 0
  // falls back to ATM_STEP.
  return (
    <>
      <Lines>
        {status.rates.map(({ from, to, min, max }) => (
          <li key={from}>
            <Line
              mark={<Mark icon={icon} color={color} />}
              title={`Withdrawal ${short(from)} - ${short(to)}`}
              note="Commission · per withdrawal"
              tone="commission"
              figure={short(min) === short(max) ? short(min) : `${short(min)} - ${short(max)}`}
              unit="you earn"
            />
          </li>
        ))}
        <li>
          <Line
            mark={<Mark icon={BadgeCheck} color={color} />}
            title="One-time activation fee"
            note="Charged once when you start UPI ATM"
            figure={formatMoney(status.activation_fee)}
          />
        </li>
        <li>
          <Line
            mark={<Mark icon={ArrowLeftRight} color={color} />}
            title="Amount limit"
            note={`Per withdrawal, in steps of ₹${status.step || ATM_STEP}`}
            figure={`${wholeRupees(status.min)} - ${wholeRupees(status.max)}`}
          />
        </li>
      </Lines>
      <p className="px-1 text-sm text-soft">
        The commission is credited to your wallet after each successful withdrawal. It grows with the
        withdrawal amount.
      </p>
    </>
  );
}
