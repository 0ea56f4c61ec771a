/*
 * Tells how much the wallet lacks for the quoted price and links to adding money.
 */
import { Link } from 'react-router';
import { formatMoney } from '../../kit/format.ts';
import type { Quote } from '../answers.ts';

interface Props {
  quote: Quote | undefined;
  balance: string | undefined;
}

/** Said before the PIN, while the customer has not paid yet. */
export function Shortage({ quote, balance }: Props) {
  const missing = Number(quote?.pay) - Number(balance);
  // An unknown price or balance makes `missing` NaN, which this form catches and `missing <= 0`
  // would not. Paying 193 from 150 shows 43.
  if (!(missing > 0)) return null;
  return (
    <p role="status" className="text-bad text-dense">
      Your wallet is <b className="figures font-semibold">{formatMoney(missing)}</b> short.{' '}
      <Link to="/user/wallet?tab=add" className="reach font-semibold underline underline-offset-2">
        Add money
      </Link>
    </p>
  );
}
