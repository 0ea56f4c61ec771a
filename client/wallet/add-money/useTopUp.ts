import { useEffect, useRef, useState } from 'react';
import type { AddMoneyMethod, OpenTopUp, UpiAppOrder } from '../../../contract/top-ups.ts';
import { callApi } from '../../frame/api.ts';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { type QrOrder, startTopUpPayment } from './start.ts';
import { forgetWatch, hideWatch, keepWatch, keptWatch, type Watch, watchOf, worthWatching } from './watch.ts';

/** "sent" is the pay step after its payment has begun: it has no button for a second one. */
type Step = 'pick' | 'pay' | 'sent' | 'paid';

const loadPending = () => callApi<OpenTopUp[] | null>('addmoney', 'pending', { _quiet: true });

/** One top-up, from the amount to its end. */
export function useTopUp(methods: AddMoneyMethod[], onEnded: () => void) {
  const [amount, setAmount] = useState('');
  const [mobile, setMobile] = useState('');
  const [chosen, choose] = useState('');
  const [step, setStep] = useState<Step>('pick');
  const [apps, setApps] = useState<UpiAppOrder | null>(null);
  const [qr, setQr] = useState<QrOrder | null>(null);
  const [watch, setWatch] = useState(keptWatch);
  const { run, err, busy } = useAction();
  const pending = useLoad(loadPending);
  const method = methods.find(({ id }) => id === chosen) ?? methods[0];

  const follow = (order: Omit<Watch, 't'>) => setWatch(keepWatch(order));

  // Only the first list is looked at: a later one holds the checkout that the member has just closed.
  const looked = useRef(watch !== null);
  useEffect(() => {
    if (looked.current || !pending.data) return;
    looked.current = true;
    const young = worthWatching(pending.data);
    if (young) setWatch(keepWatch(watchOf(young)));
  }, [pending.data]);

  function go(to: Step) {
    setStep(to);
    setApps(null);
    setQr(null);
    void run(() => {});
  }

  function startOver() {
    setAmount('');
    go('pick');
  }

  async function pay({ id, name }: AddMoneyMethod) {
    looked.current = true;
    const watchOrder = (orderId: string, paid = false) => {
      follow({ orderId, gateway: name, amount, paid });
      setStep('sent');
    };
    const showQr = (order: QrOrder) => {
      // For a page that begins anew, which would follow an earlier payment.
      keepWatch({ orderId: order.order_id, gateway: name, amount });
      setQr(order);
    };
    await run(() =>
      startTopUpPayment({ method: id, amount, mobile }, { watch: watchOrder, apps: setApps, qr: showQr }),
    );
    void pending.reload();
  }

  function ended(paid: boolean) {
    // Of the two, the followed payment may be an older one.
    if (paid && step === 'sent') setStep('paid');
    setApps(null);
    void run(() => {});
    void pending.reload();
    onEnded();
  }

  function qrPaid(orderId: string) {
    forgetWatch({ orderId });
    setStep('paid');
    ended(true);
  }

  function closeWatch() {
    if (watch) hideWatch(watch);
    setWatch(null);
    if (step === 'sent' || step === 'paid') startOver();
  }

  const form = { amount, setAmount, mobile, setMobile, method, choose };
  const shown = { step, apps, qr, watch, err, busy, pending: pending.data ?? [] };
  return { ...form, ...shown, go, startOver, pay, follow, ended, qrPaid, closeWatch };
}

export type TopUp = ReturnType<typeof useTopUp>;
