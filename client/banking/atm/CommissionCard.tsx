/*
 * Shows what a withdrawal earns in each band of amounts, with a bar that compares the band to the
 * best one. bestOf sets the scale.
 */
import type { AtmRate } from '../../../contract/banking.ts';
import { Card } from '../../kit/Card.tsx';
import { formatMoney } from '../../kit/format.ts';

/**
 * The leading 0 keeps an empty list from giving -Infinity.
 */
export const bestOf = (rates: readonly AtmRate[]) => Math.max(0, ...rates.map(({ max }) => max));

const whole = (amount: number) => formatMoney(amount).replace('.00', '');

/**
 * A band from 5 to 5 shows one amount, from 2 to 5 a range, and one with a max of 0 "No
 * commission".
 */
function earning({ min, max }: AtmRate) {
  if (max <= 0) return 'No commission';
  return min === max ? formatMoney(max) : `${formatMoney(min)} to ${formatMoney(max)}`;
}

export function CommissionCard({ rates }: { rates: readonly AtmRate[] }) {
  // With a best of 10, a rate of 4 fills 40% and one of 0.5 is raised from 5% to 8% to stay
  // visible. A best of 0 gives 0% and avoids dividing by it.
  const best = bestOf(rates);
  return (
    <Card title="Your commission">
      <ul className="grid gap-3">
        {rates.map((rate) => (
          <li key={rate.from}>
            <p className="figures mb-1.5 flex flex-wrap justify-between gap-x-3 text-dense">
              <span className="text-soft">
                {whole(rate.from)} to {whole(rate.to)}
              </span>
              <b className="font-semibold">{earning(rate)}</b>
            </p>
            <div className="h-1.5 rounded-full bg-sunk">
              <div
                className="h-full rounded-full bg-brand"
                style={{ width: `${best && Math.max(8, (rate.max / best) * 100)}%` }}
              />
            </div>
          </li>
        ))}
        {rates.length === 0 && <li className="text-soft">No commission</li>}
      </ul>
      <p className="mt-3 text-faint text-sm">
        Your commission on one withdrawal of that amount. It is credited to your wallet when the customer has
        paid.
      </p>
    </Card>
  );
}
