/*
 * Holds the arithmetic between a fetched bill and its payment. Amounts stay in paise while they
 * are compared and become rupees where they are told. A rule made elsewhere serves twice:
 * `told_bill` shows its limits, and `chosen_amount` holds the request to them.
 */
import type { Bill, Charge } from '../../contract/bills.ts';
import { maybe_paise, NOTHING, type Paise, rupees } from '../../contract/money.ts';
import { ApiException } from '../frame/errors.ts';
import { param } from '../frame/input.ts';
import { is_record, text_in } from '../frame/json.ts';
import type { BillRecord } from './bill-token.ts';

export type Limits = { lowest: Paise; highest: Paise };

/** What may be paid of a bill; one that is paid `in_full` takes its highest amount only. */
export type AmountRule = Limits & { in_full: boolean };

/**
 * Give at least one amount: of none, `Math.max` makes -Infinity and `Math.min` Infinity.
 */
export const larger = (...amounts: Paise[]) => Math.max(...amounts) as Paise;
export const smaller = (...amounts: Paise[]) => Math.min(...amounts) as Paise;
export const in_rupees = (amount: Paise): number => Number(rupees(amount));

export const due_of = (bill: BillRecord): Paise => maybe_paise(bill.amount) ?? NOTHING;

/**
 * Anything but a record counts as no options, so callers can read the result without a check.
 */
export const options_of = ({ amountOptions }: BillRecord) => (is_record(amountOptions) ? amountOptions : {});

/** The amount of the request, if the rule allows it. */
export function chosen_amount({ in_full, lowest, highest }: AmountRule): Paise {
  const amount = maybe_paise(param('amount')) ?? NOTHING;
  // A missing or unreadable amount ends here as well. With limits of 900 and 950 and `in_full`,
  // 900 is refused and 950 passes.
  if (amount > 0 && amount >= lowest && amount <= highest && (!in_full || amount === highest)) return amount;
  throw new ApiException(
    in_full
      ? `This bill must be paid in full: Rs.${rupees(highest)}`
      : `Enter an amount between Rs.${rupees(lowest)} and Rs.${rupees(highest)}.`,
    'BAD_AMOUNT',
  );
}

/** What both modules tell of a fetched bill. */
export const told_bill = (
  bill_token: string,
  bill: BillRecord,
  rule: AmountRule,
  charge: Charge,
): Omit<Bill, 'account_no'> => ({
  ...charge,
  bill_token,
  customer_name: text_in(bill, 'customer_name'),
  amount: text_in(bill, 'amount') || '0',
  due_date: text_in(bill, 'due_date') || text_in(bill, 'dueDate') || null,
  amount_options: options_of(bill),
  amount_fixed: rule.in_full,
  min_amount: in_rupees(rule.lowest),
  max_amount: in_rupees(rule.highest),
});
