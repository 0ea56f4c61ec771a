/*
 * Shows voucher codes with lines to copy them. `GooglePlayCodes` draws codes that the caller
 * already has, while `ViewCodeButton` asks for them by order id when tapped and then puts the same
 * section in its own place. The answer lives in the button's state, so it is asked for again only
 * after a failure or a new mount.
 */
import { useState } from 'react';
import type { Voucher } from '../../../contract/recharge.ts';
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { CopyLine } from '../../kit/CopyLine.tsx';
import { dateText } from '../../kit/format.ts';
import { useAction } from '../../kit/useAction.ts';
import type { OrderStatus } from '../answers.ts';

/** The codes that a Google Play recharge bought. */
export function GooglePlayCodes({ codes }: { codes: readonly Voucher[] }) {
  // Callers may pass an empty list for a recharge that brought no codes; then not even the heading
  // appears.
  if (codes.length === 0) return null;
  return (
    <section className="grid gap-2 rounded-card bg-sunk p-4 text-left">
      <h3 className="font-semibold">Your Google Play code</h3>
      {codes.map(({ cardPin, cardNumber, validTill }) => (
        <div key={`${cardPin} ${cardNumber}`} className="rounded-field bg-card px-3.5 py-1.5">
          <CopyLine label="Code" value={cardPin} />
          <CopyLine label="PIN" value={cardNumber} />
          {validTill && <p className="py-1 text-dense text-soft">Valid till {dateText(validTill)}</p>}
        </div>
      ))}
      <p className="text-dense text-soft">Open Google Play, then Redeem, and enter the code.</p>
    </section>
  );
}

/** Fetches the codes of an order that was paid for earlier. */
export function ViewCodeButton({ orderId }: { orderId: string }) {
  // Undefined means not fetched yet, an empty list means fetched but without codes. The check for
  // an empty list has to come first: such a list is truthy, and the next line would then draw
  // nothing.
  const [codes, setCodes] = useState<readonly Voucher[]>();
  const { run, busy, err } = useAction();
  if (codes?.length === 0) return <span className="text-dense text-soft">Code is not ready yet</span>;
  if (codes) return <GooglePlayCodes codes={codes} />;
  // When the call fails, `setCodes` is not reached, so the button remains for another try.
  const load = async () => {
    const order = await callApi<OrderStatus>('recharge', 'status', { order_id: orderId, _quiet: true });
    // An order without codes is stored as an empty list, which brings up "not ready yet" in place
    // of the button.
    setCodes(order.codes ?? []);
  };
  return (
    <span className="inline-flex flex-wrap items-center gap-2">
      <Button kind="plain" size="small" disabled={busy} onClick={() => run(load)}>
        View code
      </Button>
      {err && (
        <span role="alert" className="text-bad text-dense">
          {err}
        </span>
      )}
    </span>
  );
}
