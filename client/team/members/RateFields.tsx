/*
 * Draws one field for each of MEMBER_RATES, with the leader's own rate as a hint below. It holds
 * no state: the caller keeps the rates and gets a full new set on each change.
 */
import { MEMBER_RATES, type MemberRates } from '../../../contract/team.ts';
import { typedAmount } from '../../kit/AmountField.tsx';
import { TextField } from '../../kit/TextField.tsx';

interface Props {
  rates: MemberRates;
  onChange: (rates: MemberRates) => void;
  /** The leader's own, once they are known. */
  mine: MemberRates | undefined;
  /** Each must be above his own, and is marked while it is not. */
  strict?: boolean;
}

export const RateFields = ({ rates, onChange, mine, strict }: Props) => (
  <div className="grid grid-cols-[repeat(auto-fill,minmax(min(45%,150px),1fr))] gap-3">
    {MEMBER_RATES.map(({ key, label }) => {
      const hint = `Your rate: ${mine?.[key] ?? '-'}`;
      // An equal rate is too low as well: with 5 as his own, '5' is marked and '5.01' is not. The
      // negated comparison also marks text that is no number. An empty field is left to required,
      // and an unknown own rate counts as 0.
      const low = strict && rates[key] !== '' && !(Number(rates[key]) > Number(mine?.[key] ?? 0));
      return (
        <TextField
          key={key}
          label={label}
          inputMode="decimal"
          required
          value={rates[key]}
          onChange={(typed) => onChange({ ...rates, [key]: typedAmount(typed, true) })}
          hint={hint}
          error={low ? `Too low. ${hint}` : undefined}
        />
      );
    })}
  </div>
);
