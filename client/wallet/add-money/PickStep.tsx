/*
 * Lets a member enter an amount and choose a method, then moves on to the pay step. Both choices
 * are kept in topUp, not here, so they are still there when the member comes back. The limits,
 * hint and quick amounts all depend on the chosen method, so another method can make the same
 * amount payable or not.
 */
import { X } from 'lucide-react';
import type { AddMoneyMethod } from '../../../contract/top-ups.ts';
import { AmountField } from '../../kit/AmountField.tsx';
import { Badge } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { cx } from '../../kit/cx.ts';
import { formatMoney, wholeRupees } from '../../kit/format.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import { amountFault, amountHint, isPayable, quickAmounts } from './amount.ts';
import { MethodIcon } from './MethodIcon.tsx';
import type { TopUp } from './useTopUp.ts';

/** What recommends a method when it is the first of the list. */
const TAGS: Record<string, string> = {
  upigateway: 'Fastest',
  razorpay: 'Cards & NetBanking',
  upiqr: 'Instant',
};

/**
 * Used directly as the callback of map, so at is the position in the list. A tag appears only at
 * position 0: upigateway reads "Fastest" when it comes first and has no badge further down.
 */
const option = ({ id, name, desc }: AddMoneyMethod, at: number) => ({
  value: id,
  label: (
    <span className="flex flex-wrap items-center gap-x-2">
      {name} {at === 0 && TAGS[id] && <Badge tone="ok">{TAGS[id]}</Badge>}
    </span>
  ),
  note: desc,
  icon: <MethodIcon id={id} />,
});

export function PickStep({
  topUp,
  method,
  methods,
}: {
  topUp: TopUp;
  method: AddMoneyMethod;
  methods: AddMoneyMethod[];
}) {
  const { amount, setAmount } = topUp;
  // One result decides the sticky bar, the button and its label, and whether submitting does
  // anything, so they cannot disagree.
  const payable = isPayable(amount, method);
  // The amount is kept as text, so a quick amount is stored as a string and compared as a number:
  // "500" and "0500" both mark the 500 chip. The clear button is there only while something is
  // typed.
  return (
    <form
      className="grid grid-cols-1 gap-3"
      onSubmit={(event) => {
        event.preventDefault();
        // Moving on starts no payment; it only changes the step.
        if (payable) topUp.go('pay');
      }}
    >
      <Card className="grid grid-cols-1 gap-1.5">
        <AmountField
          label="How much do you want to add?"
          value={amount}
          onChange={setAmount}
          maxLength={7}
          hint={amountHint(method)}
          error={amountFault(amount, method)}
          end={amount && <IconButton icon={X} label="Clear the amount" onClick={() => setAmount('')} />}
        />
        <Chips label="Quick amounts">
          {quickAmounts(method).map((quick) => (
            <Chip key={quick} selected={Number(amount) === quick} onClick={() => setAmount(String(quick))}>
              {wholeRupees(quick)}
            </Chip>
          ))}
        </Chips>
      </Card>
      <Card>
        <Choices
          label="Choose how to pay"
          value={method.id}
          onChange={topUp.choose}
          options={methods.map(option)}
        />
      </Card>
      {/* Below seven methods it would be out of sight just when it is wanted. It covers some, so it names the chosen one. */}
      <div
        className={cx(
          'grid grid-cols-1 gap-1.5',
          payable &&
            'sticky bottom-24 rounded-card bg-card p-2.5 shadow-lift side:bottom-4 [.kb-open_&]:bottom-2',
        )}
      >
        {payable && (
          <p className="text-center text-dense text-soft">
            Paying with <b className="font-semibold text-ink">{method.name}</b>
          </p>
        )}
        <Button type="submit" size="large" full disabled={!payable}>
          {payable ? `Continue · ${formatMoney(amount)}` : 'Enter an amount to continue'}
        </Button>
      </div>
    </form>
  );
}
