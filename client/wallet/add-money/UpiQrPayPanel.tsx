/*
 * Shows a UPI QR code with its remaining time and asks the service about the order until it ends.
 * The countdown only changes what is shown: an expired code is faded and a new one offered, while
 * the questions go on. Once an end is known the card gives way to the result.
 */
import { useState } from 'react';
import { CLASS } from '../../frame/classes.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { useNowClock } from '../../kit/clock.ts';
import { formatMoney } from '../../kit/format.ts';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { QrCode } from '../../kit/QrCode.tsx';
import { useAskAgain } from '../../paying/useAskAgain.ts';
import { PaymentState } from './PaymentState.tsx';
import type { QrOrder } from './start.ts';
import { useInView } from './useInView.ts';
import { askOrder, type OrderStatus } from './watch.ts';

type Props = { order: QrOrder; onPaid: (orderId: string) => void; onDone: () => void; onAgain: () => void };

export function UpiQrPayPanel({ order, onPaid, onDone, onAgain }: Props) {
  const inView = useInView();
  // Taken once on mount, so the countdown runs from the moment the panel appeared.
  const [made] = useState(Date.now);
  const [end, setEnd] = useState<OrderStatus | null>(null);
  // The clock runs only while there is no end. With expires_in 60 and 12.4 seconds gone, 60 - 12
  // leaves 48. The value can fall below zero, so it is compared with 0 before it is shown.
  const left = (order.expires_in ?? 60) - Math.floor((useNowClock(!end) - made) / 1000);

  // Also after the code has expired, since a bank may confirm late, and when somebody comes back to a failed one.
  async function check() {
    const status = await askOrder(order.order_id);
    if (status.state !== 'pending') setEnd(status);
    if (status.state === 'success') onPaid(order.order_id);
  }
  // Asks every 3 seconds while the order is open. After a failure the pause is null but the order
  // is still passed, so a return can find a late success; after a success null stops it
  // altogether.
  useAskAgain(end?.state === 'success' ? null : order.order_id, check, () => (end ? null : 3000));

  // A later success replaces a failed end, and with it the button: onDone after a payment, onAgain
  // to make another attempt.
  if (end) {
    const paid = end.state === 'success';
    return (
      <PaymentState
        state={end.state}
        title={paid ? `${formatMoney(order.amount)} added to your wallet` : 'Payment failed'}
        text={paid ? undefined : end.message || 'Nothing was charged.'}
      >
        <Button size="large" full onClick={paid ? onDone : onAgain}>
          {paid ? 'Done' : 'Try again'}
        </Button>
      </PaymentState>
    );
  }
  return (
    <Card
      ref={inView}
      className={`${CLASS.paymentWatch} grid animate-rise justify-items-center gap-2 text-center`}
    >
      <h2 className="flex items-baseline gap-3 font-semibold text-lg">
        Scan & pay <MoneyText value={order.amount} size="large" />
      </h2>
      <QrCode
        text={order.qr_string}
        label="UPI QR code"
        width={240}
        margin={1}
        className={left > 0 ? '' : 'opacity-15'}
      />
      <p className="text-dense text-soft tabular-nums">
        {left > 0 ? `Open any UPI app, scan this QR and pay. Valid for ${left}s.` : 'This QR has expired.'}
      </p>
      {left <= 0 && <Button onClick={onAgain}>Make a new QR</Button>}
    </Card>
  );
}
