import { WarningBox } from '../../kit/MessageBox.tsx';
import type { RechargeQuote } from './useRechargeQuote.ts';

/** Said before the PIN, and not only by the refusal after it. */
export const RepeatNote = ({ quote }: { quote: RechargeQuote | undefined }) =>
  quote?.repeated && (
    <WarningBox>
      This number has had a recharge in the last 10 minutes. It can have the next one after that.
    </WarningBox>
  );
