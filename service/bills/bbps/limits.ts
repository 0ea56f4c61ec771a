import { maybe_paise, NOTHING, type Paise, paise } from '../../../contract/money.ts';
import { is_yes } from '../../frame/json.ts';
import { type AmountRule, due_of, larger, options_of, smaller } from '../amounts.ts';
import type { BillRecord } from '../bill-token.ts';

/** These take no part payment. */
const BBPS_FIXED_AMOUNT = ['LPGCYLINDER', 'INSURANCEPAY'];

const MOST = paise(200_000);

/** What is due, and what it would be earlier or later. */
export const billed_amounts = (bill: BillRecord): Paise[] => [
  due_of(bill),
  ...Object.values(options_of(bill)).map((option) => maybe_paise(option) ?? NOTHING),
];

/** A bill takes up to the largest amount that it names. One of nothing is a top-up or an advance. */
export function bill_limits(bill: BillRecord, category: string): AmountRule {
  const due = due_of(bill);
  const named = larger(...billed_amounts(bill));
  const in_full = due > 0 && (BBPS_FIXED_AMOUNT.includes(category) || is_yes(bill.fixed));
  return { in_full, lowest: in_full ? due : paise(1), highest: named > 0 ? smaller(named, MOST) : MOST };
}
