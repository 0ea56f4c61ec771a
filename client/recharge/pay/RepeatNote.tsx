/*
 * Warns about an earlier recharge of the same number, and renders nothing when the quote is absent
 * or reports none.
 */
import { dateText, formatMoney } from '../../kit/format.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import type { RechargeQuote } from './useRechargeQuote.ts';

/** Said before the PIN, and not only by the refusal after it. */
export function RepeatNote({ quote }: { quote: RechargeQuote | undefined }) {
  const waiting = quote?.waiting;
  // Checked first, so a number that is blocked shows only this warning even if `waiting` is set
  // too.
  if (quote?.repeated)
    return (
      <WarningBox>
        This number had a recharge less than 10 minutes ago. Wait 10 minutes before the next one.
      </WarningBox>
    );
  return (
    waiting && (
      <WarningBox>
        A recharge of {formatMoney(waiting.amount)} from {dateText(waiting.at)} is still being confirmed. If
        you recharge again, the customer may get both.
      </WarningBox>
    )
  );
}
