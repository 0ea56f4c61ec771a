/*
 * Asks which other providers could take an order, lets the administrator choose one, and sends the
 * order there with a PIN. The options load when the dialog opens, and they decide between a reason
 * why it cannot be done, a notice that no provider is available, and the form itself. A choice,
 * four characters of PIN and, unless the order was never sent, a ticked confirmation make the form
 * ready. After success the form gives way to the server's words.
 */
import { type ReactNode, useState } from 'react';
import type { DeskOrder, ResendOptions } from '../../../contract/order-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { Finished } from '../../kit/Finished.tsx';
import { focusFirstField } from '../../kit/focusFirstField.ts';
import { formatMoney } from '../../kit/format.ts';
import { isAwaited } from '../../kit/loads.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { PinField } from '../../kit/PinField.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { Sheet } from '../../kit/Sheet.tsx';
import { SheetActions } from '../../kit/SheetActions.tsx';
import { LoadingBlock } from '../../kit/Spinner.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin, told } from '../../shell/callAdmin.ts';
import { OrderLine } from './OrderLine.tsx';

/** Sends a stuck order through another provider. Its danger is that both carry it out, at our cost. */
export function ResendDialog({ order, onClose }: { order: DeskOrder; onClose: () => void }) {
  const options = useLoad(() =>
    callAdmin<ResendOptions>('recharge_resend_options', { id: order.id, _quiet: true }),
  );
  // The provider's id as a string, because the select's values are strings; empty means that none
  // is chosen yet.
  const [api, setApi] = useState('');
  const [risk, setRisk] = useState(false);
  const [pin, setPin] = useState('');
  const { err, ok, busy, run } = useAction();
  // The defaults hold until the options arrive. never_sent starts as false, so the order counts as
  // possibly sent until the server says otherwise.
  const { apis = [], never_sent = false, reason = '' } = options.data ?? {};
  // With api "7", pin "1234" and never_sent false this stays false until the risk is ticked. With
  // never_sent true the checkbox is not shown and its tick is not needed.
  const ready = api !== '' && pin.length === 4 && (risk || never_sent);
  const send = () =>
    run(async () => {
      // Tells the server which provider the order had when this dialog showed it, next to the one
      // now chosen; 0 stands for none.
      const seen = { id: order.id, seen_api: order.api_id ?? 0 };
      // The risk goes out as "1" only if the box was ticked. An order that was never sent
      // therefore goes out with an empty risk, as it has no box.
      const fields = { ...seen, api_id: api, risk: risk ? '1' : '', t_pin: pin };
      return (await told('recharge_resend', fields)) || 'Sent.';
    });

  // While the request runs, closing the sheet does nothing, so the outcome of a resend is not lost
  // from view.
  return (
    <Sheet onClose={() => busy || onClose()} title="Send to another API">
      {ok ? (
        <Finished told={ok} onClose={onClose} />
      ) : (
        <form
          className="grid gap-4"
          onSubmit={(event) => {
            // Without this the browser would submit the form itself and reload the page. Readiness
            // is tested again in the handler because the button is not disabled while busy, even
            // if a field has been emptied since.
            event.preventDefault();
            if (ready) send();
          }}
        >
          <OrderLine order={order}>
            now with <b>{order.api_name || 'no API'}</b>
          </OrderLine>
          {isAwaited(options) && <LoadingBlock />}
          {reason && <Notice>{reason}</Notice>}
          {options.data && !reason && apis.length === 0 && (
            <Notice>
              No other live API has a code for this operator. Switch one on in Admin &gt; APIs and fill its
              operator code.
            </Notice>
          )}
          {!reason && apis.length > 0 && (
            <div ref={focusFirstField} className="grid gap-4">
              <SelectField
                label="Send through"
                value={api}
                onChange={setApi}
                placeholder="Choose an API"
                options={apis.map(({ api_id, name, code }) => ({
                  value: String(api_id),
                  label: `${name} (code ${code})`,
                }))}
              />
              <ul className="grid list-disc gap-1 rounded-field bg-sunk py-3 pr-4 pl-8 text-dense">
                <li>Success: the order becomes successful and commissions are paid.</li>
                <li>
                  Failed: the order becomes failed and {formatMoney(order.debit_amt)} goes back to the user.
                </li>
                <li>No clear answer: it stays pending with the new API.</li>
              </ul>
              {!never_sent && (
                <div className="rounded-field bg-bad-tint px-3.5 py-1.5 text-bad text-dense">
                  <Checkbox
                    checked={risk}
                    onChange={setRisk}
                    label={`I have confirmed that ${order.api_name || 'the old API'} will not complete this order. If it does, the number is recharged twice and the loss is ours.`}
                  />
                </div>
              )}
              <PinField value={pin} onChange={setPin} failure={err} />
            </div>
          )}
          <ErrorBox msg={options.error || err} />
          <SheetActions busy={busy} onClose={onClose}>
            {apis.length > 0 && !reason && (
              <Button type="submit" busy={busy} disabled={!ready && !busy}>
                {busy ? 'Please wait...' : 'Send now'}
              </Button>
            )}
          </SheetActions>
        </form>
      )}
    </Sheet>
  );
}

const Notice = ({ children }: { children: ReactNode }) => (
  <p className="rounded-field bg-wait-tint px-3.5 py-3 font-medium text-dense text-wait">{children}</p>
);
