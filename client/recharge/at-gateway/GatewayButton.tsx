import type { AddMoneyMethod } from '../../../contract/top-ups.ts';
import { Button } from '../../kit/Button.tsx';
import { formatMoney } from '../../kit/format.ts';
import { useAction } from '../../kit/useAction.ts';
import type { Payment } from '../../paying/usePayment.ts';
import { type Sale, startGatewayPayment } from './intent.ts';

interface Props {
  gateway: AddMoneyMethod;
  sale: Sale;
  /** A refusal is told where those of the wallet are. */
  payment: Pick<Payment, 'reset' | 'refuse'>;
  disabled?: boolean | undefined;
  onStart?: () => void;
}

/** Stands in place of the wallet's button while a gateway is chosen. */
export function GatewayButton({ gateway, sale, payment, disabled, onStart }: Props) {
  const { busy, run } = useAction();
  function start() {
    onStart?.();
    payment.reset();
    return startGatewayPayment(sale, gateway.id).catch(payment.refuse);
  }
  return (
    <Button size="large" full busy={busy} disabled={disabled} onClick={() => run(start)}>
      Pay {formatMoney(sale.amount)}
    </Button>
  );
}
