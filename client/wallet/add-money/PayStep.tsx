/*
 * Shows the chosen method and amount and, while the step is pay, the form that starts the payment.
 * All values live in the shared topUp object, so going back to change the amount or method loses
 * nothing held there. The form adapts to the method: upiqr asks for a mobile number first, and
 * methods with costly ways list what arrives after the fee.
 */
import { ArrowLeft, Check } from 'lucide-react';
import { useEffect } from 'react';
import { paise, rupees } from '../../../contract/money.ts';
import { is_mobile } from '../../../contract/numbers.ts';
import { type AddMoneyMethod, costlyWays, less_fee } from '../../../contract/top-ups.ts';
import { CLASS } from '../../frame/classes.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { formatMoney } from '../../kit/format.ts';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { typedMobile } from '../../kit/mobile-number.ts';
import { TextField } from '../../kit/TextField.tsx';
import { PromoBox } from '../../paying/PromoBox.tsx';
import { MethodIcon } from './MethodIcon.tsx';
import type { TopUp } from './useTopUp.ts';

/**
 * A third promise, about hidden charges, is added in the form only when the method has no costly
 * ways, so it never stands beside a fee.
 */
const PROMISES = ['Secure payment', 'Instant credit'];

function PayForm({ topUp, method }: Props) {
  const { amount, mobile, busy } = topUp;
  const byQr = method.id === 'upiqr';
  // Only upiqr needs the number. Until it is valid the button is disabled and its label says what
  // to enter.
  const missing = byQr && !is_mobile(mobile);
  // One line is shown for each way that costs extra. The fee is worked out in paise and the result
  // turned back into rupees for display.
  const costly = costlyWays(method);
  const words = byQr ? `Show QR for ${formatMoney(amount)}` : `Pay ${formatMoney(amount)} securely`;
  return (
    <form
      className="grid grid-cols-1 gap-3"
      onSubmit={(event) => {
        event.preventDefault();
        // Repeats the button's condition, so pay is not called without a valid number however the
        // form is submitted.
        if (!missing) void topUp.pay(method);
      }}
    >
      {byQr && (
        <TextField
          label="Your mobile number"
          inputMode="numeric"
          placeholder="10-digit mobile number"
          hint="The QR is made for this number. Amounts are in multiples of ₹100."
          value={mobile}
          onChange={(typed) => topUp.setMobile(typedMobile(typed, mobile))}
        />
      )}
      <PromoBox service="addmoney" amount={Number(amount)} method={method.id} />
      {costly.map(({ by, percent }) => (
        <p key={by} className="text-balance text-center text-dense text-soft">
          {by}: {percent} % fee,{' '}
          <b className="figures font-semibold text-ink">
            {formatMoney(rupees(less_fee(paise(amount), percent)))}
          </b>{' '}
          arrives
        </p>
      ))}
      <Button type="submit" size="large" full busy={busy} disabled={missing}>
        {missing ? 'Enter your mobile number' : words}
      </Button>
      <ul className="flex flex-wrap justify-center gap-x-4 gap-y-1 text-faint text-sm">
        {(costly.length > 0 ? PROMISES : [...PROMISES, 'No hidden charges']).map((promise) => (
          <li key={promise} className="flex items-center gap-1">
            <Check aria-hidden className="size-3.5 text-ok" />
            {promise}
          </li>
        ))}
      </ul>
    </form>
  );
}

type Props = { topUp: TopUp; method: AddMoneyMethod };

export function PayStep({ topUp, method }: Props) {
  // The step before is much longer.
  useEffect(() => void scrollTo({ top: 0 }), []);
  // In the sent step the form is gone and the summary stays, so the same payment cannot be
  // submitted again from here. The way back to picking remains in both steps.
  return (
    <Card className="grid animate-rise grid-cols-1 gap-3">
      <Button
        kind="quiet"
        size="small"
        icon={ArrowLeft}
        className={`${CLASS.stepBack} -mt-1 -ml-2 justify-self-start`}
        onClick={() => topUp.go('pick')}
      >
        Change amount or method
      </Button>
      <div className="flex items-center gap-3 rounded-field bg-sunk p-3">
        <MethodIcon id={method.id} />
        <p className="min-w-0 flex-1">
          <span className="block text-sm text-soft">Paying with</span>
          <b className="font-semibold">{method.name}</b>
        </p>
        <p className="text-right">
          <span className="block text-sm text-soft">You add</span>
          <MoneyText value={topUp.amount} size="large" />
        </p>
      </div>
      {topUp.step === 'pay' && <PayForm topUp={topUp} method={method} />}
    </Card>
  );
}
