import { HIGHEST_NSDL_RATE } from '../../../contract/team.ts';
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
  const low = strict && rate !== '' && !(Number(rate) > own);
  const stuck = `Your own rate is ${mine}, and ${HIGHEST_NSDL_RATE} is the highest. Ask who created you to lower yours.`;
  return (
    <TextField
      label="NSDL PAN"
      inputMode="decimal"
      required
      value={rate}
      onChange={(typed) => onChange(typedAmount(typed, true))}
      hint={hint}
      error={low ? (own >= HIGHEST_NSDL_RATE ? stuck : `Too low. ${hint}`) : undefined}
    />
  );
}
