/*
 * Takes a typed amount and proceeds on Enter or the button.
 */
import { AmountField } from '../../kit/AmountField.tsx';
import { Button } from '../../kit/Button.tsx';
import { isAmountReady } from '../kinds.ts';

interface Props {
  value: string;
  onChange: (amount: string) => void;
  onProceed: () => void;
  autoFocus?: boolean;
}

/** For whoever knows what he wants and needs no list. */
export const AmountRow = ({ value, onChange, onProceed, autoFocus }: Props) => (
  <form
    onSubmit={(event) => {
      // Keeps the browser from sending the form itself and reloading the page.
      event.preventDefault();
      // Repeats the button's condition, so `onProceed` is not called with an unready amount
      // however the form was submitted.
      if (isAmountReady(value)) onProceed();
    }}
  >
    <AmountField
      bare
      autoFocus={autoFocus}
      label="Amount"
      placeholder="Enter amount"
      value={value}
      onChange={onChange}
      end={
        <Button type="submit" disabled={!isAmountReady(value)} className="min-h-13">
          Proceed
        </Button>
      }
    />
  </form>
);
