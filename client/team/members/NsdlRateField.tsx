import { HIGHEST_RATES } from '../../../contract/team.ts';
import { typedAmount } from '../../kit/AmountField.tsx';
import { TextField } from '../../kit/TextField.tsx';

interface Props {
  rate: string;
  onChange: (rate: string) => void;
  /** The leader's own, once it is known. */
  mine: string | undefined;
  /** It must be above his own, and is marked while it is not. */
  strict?: boolean;
}

/** The one price that a leader sets for a user. */
export function NsdlRateField({ rate, onChange, mine, strict }: Props) {
  const own = Number(mine ?? 0);
  const hint = `Your rate: ${mine ?? '-'}`;
  // Who pays the highest rate himself may give it to others.
  const least = own < HIGHEST_RATES.p_nsdl ? own + 0.01 : own;
  const low = strict && rate !== '' && Number(rate) < least;
  return (
    <TextField
      label="NSDL PAN"
      inputMode="decimal"
      required
      value={rate}
      onChange={(typed) => onChange(typedAmount(typed, true))}
      hint={hint}
      error={low ? `Too low. ${hint}` : undefined}
    />
  );
}
