import { Plus } from 'lucide-react';
import type { ComponentProps } from 'react';
import { Link } from 'react-router';
import { Button, buttonLook } from '../kit/Button.tsx';
import { formatMoney } from '../kit/format.ts';
import { type Rupees, shortage } from './price.ts';
import type { Payment } from './usePayment.ts';

export const ADD_MONEY = '/user/wallet?tab=add';

interface Props extends Omit<ComponentProps<typeof Button>, 'kind' | 'size' | 'full'> {
  payment: Pick<Payment, 'balance' | 'start'>;
  /** What would leave the wallet. Nothing when another way to pay is chosen. */
  debit: Rupees;
}

/**
 * Starts a payment, unless it submits a form or is given another `onClick`. A short wallet is said before the PIN,
 * while the customer has not paid yet. The button then steps back but stays: money may have come in meanwhile.
 */
export function PayButton({ payment, debit, ...button }: Props) {
  const missing = shortage(debit, payment.balance);
  return (
    <div className="grid grid-cols-1 gap-2">
      {missing > 0 && (
        <>
          <p role="status" className="text-center text-bad text-dense">
            Your wallet is <b className="figures font-semibold">{formatMoney(missing)}</b> short.
          </p>
          <Link to={ADD_MONEY} className={buttonLook({ size: 'large', full: true })}>
            <Plus aria-hidden className="size-5" />
            Add money
          </Link>
        </>
      )}
      <Button
        kind={missing > 0 ? 'plain' : 'main'}
        size={missing > 0 ? 'normal' : 'large'}
        full
        onClick={button.type === 'submit' ? undefined : payment.start}
        {...button}
      />
    </div>
  );
}
