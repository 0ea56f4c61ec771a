/*
 * Lets an order be set to success or failed by hand, after showing what that does to the money and
 * asking for a PIN. `effects` turns the order's present status and the wanted one into sentences,
 * and `decide` sends the request through `useAction`, whose state decides what is on screen. The
 * form gives way to the closing message once there is an `ok` text or the action is `late`; an
 * error alone leaves the form open with its entries.
 */
import { useEffect, useState } from 'react';
import type { DeskOrder } from '../../../contract/order-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Finished } from '../../kit/Finished.tsx';
import { formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { SheetActions } from '../../kit/SheetActions.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { useAction } from '../../kit/useAction.ts';
import { told } from '../../shell/callAdmin.ts';
import { OrderLine } from './OrderLine.tsx';
import { CODE_STAYS } from './orderWords.ts';

export type FinalState = 'success' | 'failed';

/** What the decision does to whose money. */
function effects({ status, debit_amt, has_code }: DeskOrder, to: FinalState): string[] {
  // The present status matters as much as the new one. Going from success to failed takes
  // commissions back, while a pending order has paid none yet.
  const amount = formatMoney(debit_amt);
  if (to === 'failed')
    return [
      `The user gets ${amount} back in the wallet (if it was not refunded already).`,
      status === 'success'
        ? 'Every commission paid to the up-line for this order is taken back.'
        : 'No commission was paid, so nothing to take back.',
      ...(has_code ? [CODE_STAYS] : []),
    ];
  // From here on the order is to become successful. A pending order still has its amount debited,
  // so nothing more is taken, but a failed one is charged again.
  return [
    status === 'failed'
      ? `The user is charged ${amount} again. If the wallet does not have it, nothing changes.`
      : 'The amount was already charged, so nothing more is taken.',
    'Up-line commissions are credited.',
    status === 'failed'
      ? 'Whatever its provider reports from now on changes nothing.'
      : 'Should its provider report later that it failed, the user is refunded all the same.',
  ];
}

interface Props {
  order: DeskOrder;
  to: FinalState;
  onClose: () => void;
}

export function ForceStatusDialog({ order, to, onClose }: Props) {
  const [note, setNote] = useState('');
  const [pin, setPin] = useState('');
  const { err, ok, busy, late, run } = useAction();
  // Closes by itself 1.4 seconds after success; a `late` end without `ok` stays until it is closed
  // by hand. A new `onClose` starts the wait over, and the cleanup stops the timer from firing
  // once the dialog is gone.
  useEffect(() => {
    if (!ok) return;
    const timer = setTimeout(onClose, 1_400);
    return () => clearTimeout(timer);
  }, [ok, onClose]);
  const decide = () =>
    run(async () => {
      // Sends along the status and provider that the decision was based on, as they stood on the
      // screen. An order without a provider is sent as 0.
      const seen = { seen: order.status, seen_api: order.api_id ?? 0 };
      const fields = { id: order.id, status: to, ...seen, note, t_pin: pin };
      return (await told('recharge_force', fields)) || 'Done.';
    });
  // The sheet can't be dismissed while the request runs, so its outcome is not missed.
  return (
    <Sheet
      onClose={() => busy || onClose()}
      title={`Make this ${to === 'success' ? 'successful' : 'failed'}`}
    >
      {ok || late ? (
        <Finished told={ok} err={err} onClose={onClose} />
      ) : (
        <form
          className="grid gap-4"
          onSubmit={(event) => {
            // Without this the browser would submit the form itself and load the page anew.
            // Nothing is sent unless the PIN has exactly four characters.
            event.preventDefault();
            if (pin.length === 4) decide();
          }}
        >
          <OrderLine order={order}>
            now <b>{order.status}</b>
          </OrderLine>
          <ul className="grid list-disc gap-1 rounded-field bg-sunk py-3 pr-4 pl-8 text-dense">
            {effects(order, to).map((effect) => (
              <li key={effect}>{effect}</li>
            ))}
          </ul>
          <TextField
            label="Reason (saved in the log)"
            placeholder="e.g. operator confirmed it on call"
            maxLength={100}
            value={note}
            onChange={setNote}
          />
          <PinField value={pin} onChange={setPin} failure={err} />
          <ErrorBox msg={err} />
          <SheetActions busy={busy} onClose={onClose}>
            <Button
              kind={to === 'failed' ? 'grave' : 'main'}
              type="submit"
              busy={busy}
              disabled={pin.length < 4}
            >
              {busy ? 'Please wait...' : `Confirm: make ${to}`}
            </Button>
          </SheetActions>
        </form>
      )}
    </Sheet>
  );
}
