/*
 * Sells UTI tokens for one of the shop's PSA ids. The rate, the minimum and the ids are loaded
 * first; without an id the member is sent to onboarding, otherwise Purchase shows the form.
 * Submitting the form only starts the payment, and PayDialog then carries the purchase request.
 * One `payment` object links the button, the problem message and the dialog, and once it has a
 * result the form gives way to the result card until it is reset.
 */
import { Minus, Plus, ShoppingCart } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { digits_of } from '../../../contract/digits.ts';
import { paise, rupees, times } from '../../../contract/money.ts';
import { TOKENS_AT_ONCE } from '../../../contract/uti.ts';
import { callApi } from '../../frame/api.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { formatCount, formatMoney } from '../../kit/format.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { personName } from '../../kit/people.ts';
import { SelectField } from '../../kit/SelectField.tsx';
import { TextField } from '../../kit/TextField.tsx';
import { FeeLine } from '../../paying/FeeLine.tsx';
import { PayButton } from '../../paying/PayButton.tsx';
import { PayDialog } from '../../paying/PayDialog.tsx';
import { PaymentProblem } from '../../paying/PaymentProblem.tsx';
import { NO_PRICE, priceWords } from '../../paying/price.ts';
import { buying } from '../../paying/purchase.ts';
import { ResultCard } from '../../paying/ResultCard.tsx';
import { usePayment } from '../../paying/usePayment.ts';
import { usePrices } from '../../paying/usePrices.ts';

type Vle = { psanew_vle_id: string; owner_name: string; self: boolean };
/**
 * The rate stays text, so that Purchase can turn it into paise without passing through a fraction.
 */
type Terms = { rate: string; min_qty: number; vles: Vle[] };

async function loadTerms(): Promise<Terms> {
  // Both calls start together, and if either fails the whole load fails. The form therefore never
  // appears with a price but no ids, and a failed list is not mistaken for a shop without
  // onboarding.
  const [price, vles] = await Promise.all([
    callApi<Omit<Terms, 'vles'>>('tokens', 'rate', { _quiet: true }),
    callApi<Vle[]>('tokens', 'vle_list', { _quiet: true }),
  ]);
  return { ...price, vles };
}

/**
 * `waiting` changes only the wording of the button; either way it calls `onOnboard`.
 */
export function BuyTokens({ waiting, onOnboard }: { waiting: boolean; onOnboard: () => void }) {
  const terms = usePrices(loadTerms);
  return (
    <Loaded of={terms}>
      {(known) =>
        known.vles.length > 0 ? (
          <Purchase {...known} />
        ) : (
          <EmptyState
            title="Complete onboarding first"
            text="You need an active PSA ID before you can buy UTI tokens."
            action={
              <Button onClick={onOnboard}>{waiting ? 'Check onboarding status' : 'Start onboarding'}</Button>
            }
          />
        )
      }
    </Loaded>
  );
}

/**
 * A component of its own because the first value of `vle` depends on the loaded ids, and useState
 * reads its starting value only at the first render. Terms that arrive later change the rate and
 * the minimum, but not the id or quantity already chosen.
 */
function Purchase({ rate, min_qty, vles }: Terms) {
  // A shop with one id has nothing to choose.
  const [vle, setVle] = useState(vles.length === 1 ? vles[0]!.psanew_vle_id : '');
  // Starts at 2 whatever the minimum is. With a `min_qty` of 5 the button stays disabled until the
  // quantity is raised.
  const [qty, setQty] = useState(2);
  const payment = usePayment<Record<'order_id' | 'amount' | 'balance', string>>({
    thing: 'purchase',
    failedInForm: true,
  });
  // Multiplied in paise, so no rounding error of decimal fractions creeps in. At a rate of 107.25,
  // two tokens make 10725 × 2 = 21450 paise, shown as 214.50.
  const [total, sum] = [rupees(times(paise(rate), qty)), `${qty} × ${formatMoney(rate)}`];
  const { most } = TOKENS_AT_ONCE;
  // A rate of zero, or one that is not a number, counts as no price: the form shows NO_PRICE in
  // place of the sum and cannot be submitted.
  const priced = Number(rate) > 0;
  // Both limits are inclusive. They are needed here because the field accepts up to five digits
  // and the plus button has no upper stop, so `qty` can lie outside them while the form is edited.
  const ready = priced && vle !== '' && qty >= min_qty && qty <= most;

  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    // Checked here as well, so starting a payment does not depend on the button being disabled.
    if (ready) payment.start();
  }

  // This early return has to stay below the hooks, since React needs the same hooks in the same
  // order at every render.
  if (payment.result) {
    // Amount and balance come from the order that was answered, not from the total worked out in
    // the form.
    const { order, message } = payment.result;
    return (
      <ResultCard
        result={payment.result}
        words={{ success: ['Tokens purchased', message], pending: ['Request submitted', message] }}
        facts={[
          ['Order ID', order.order_id],
          ['Amount', formatMoney(order.amount)],
          ['Wallet balance', formatMoney(order.balance)],
        ]}
        next={{ label: 'Buy more', onClick: payment.reset }}
      />
    );
  }
  // The dialog stands outside the form, so a button in it cannot submit the form again. It shows
  // `total`, but the purchase request names only the id and the quantity. `soldIn` also says how a
  // row of the tokens module is read as an order: its `new_bal` becomes the `balance` that the
  // result card shows. An emptied quantity is kept as 0 and shown as an empty field, and the minus
  // button stops at `min_qty`.
  return (
    <Card>
      <form onSubmit={submit} noValidate autoComplete="off" className="grid grid-cols-1 gap-3">
        <p className="flex flex-wrap justify-between gap-x-3 text-dense text-soft">
          <span>
            Rate per token <b className="figures font-semibold text-ink">{priceWords(rate)}</b>
          </span>
          <span>Minimum {min_qty} tokens</span>
        </p>
        <SelectField
          label="Buy for (PSA / VLE)"
          placeholder="Select PSA"
          value={vle}
          onChange={setVle}
          options={vles.map(({ psanew_vle_id: value, owner_name, self }) => ({
            value,
            label: `${value} – ${personName(owner_name)}${self ? ' (me)' : ''}`,
          }))}
        />
        <TextField
          label="Quantity"
          inputMode="numeric"
          value={qty ? String(qty) : ''}
          onChange={(typed) => setQty(Number(digits_of(typed, 5)))}
          error={qty > most ? `${formatCount(most)} tokens at most in one order.` : undefined}
          end={
            <span className="flex">
              <IconButton icon={Minus} label="Less" onClick={() => setQty(Math.max(min_qty, qty - 1))} />
              <IconButton icon={Plus} label="More" onClick={() => setQty(qty + 1)} />
            </span>
          }
        />
        <Chips label="Usual quantities">
          {[2, 5, 10, 25, 50].map((usual) => (
            <Chip key={usual} selected={usual === qty} onClick={() => setQty(usual)}>
              {usual}
            </Chip>
          ))}
        </Chips>
        {priced ? (
          <FeeLine label={sum}>{formatMoney(total)}</FeeLine>
        ) : (
          <p className="text-center text-sm text-soft">{NO_PRICE}</p>
        )}
        <PaymentProblem problem={payment.problem} />
        <PayButton type="submit" icon={ShoppingCart} payment={payment} debit={total} disabled={!ready}>
          Buy now
        </PayButton>
      </form>
      <PayDialog
        payment={payment}
        send={buying('tokens', 'purchase', { psanew_vle_id: vle, qty })}
        soldIn={{ module: 'tokens', search: vle, order: (row) => ({ ...row, balance: row.new_bal }) }}
        title="Confirm token purchase"
        amount={total}
        lines={[
          ['PSA / VLE', vle],
          ['Tokens', sum],
        ]}
      />
    </Card>
  );
}
