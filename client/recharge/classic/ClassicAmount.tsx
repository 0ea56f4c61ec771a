/*
 * Lets the shop set the amount by typing or by tapping one of the kind's preset amounts. Both ways
 * report a string through onAmount, and the parent's value comes back to field and presets alike,
 * so they cannot drift apart.
 */
import { AmountField } from '../../kit/AmountField.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { Choices } from '../../kit/Choices.tsx';
import { wholeRupees } from '../../kit/format.ts';
import { KINDS, type Kind } from '../kinds.ts';
import { StepTitle } from './ClassicNumber.tsx';

interface Props {
  kind: Kind;
  amount: string;
  onAmount: (amount: string) => void;
}

/** Step 2: how much. */
export function ClassicAmount({ kind, amount, onAmount }: Props) {
  const { amounts } = KINDS[kind];
  // Built once for both layouts: below the choices for gift codes, above the chips otherwise.
  const field = <AmountField label="Amount" value={amount} onChange={onAmount} />;
  if (kind === 'GOOGLEPLAY')
    return (
      <>
        <Choices
          label="Choose an amount"
          columns={4}
          value={amount}
          onChange={onAmount}
          options={amounts.map((one) => ({
            value: String(one),
            label: <span className="figures font-semibold text-xl">{wholeRupees(one)}</span>,
            note: 'Gift code',
          }))}
        />
        {field}
      </>
    );
  // Chips are matched as text: a preset of 199 is marked for "199" but not for "199.0".
  return (
    <>
      <StepTitle step={2}>Recharge amount</StepTitle>
      {field}
      <Chips label="Quick amounts">
        {amounts.map((one) => (
          <Chip key={one} selected={amount === String(one)} onClick={() => onAmount(String(one))}>
            {wholeRupees(one)}
          </Chip>
        ))}
      </Chips>
    </>
  );
}
