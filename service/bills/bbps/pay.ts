/*
 * Pays a bill that was fetched earlier, taking account, customer and bill from what the token
 * keeps. Amount, route, PIN, price and balance are checked in that order, and then pay_bill_once
 * gets the debit along with a callback that sends the order. None of the checks written here
 * deletes the token, so after a refusal the same bill can be tried again until it expires.
 */
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException } from '../../frame/answer.ts';
import { param, raw_param } from '../../frame/input.ts';
import { write_json } from '../../frame/json.ts';
import { verify_pin } from '../../frame/pin.ts';
import { cut } from '../../frame/text.ts';
import { require_funds } from '../../money/ledger.ts';
import { operator_row } from '../../money/operators.ts';
import { dispatch_recharge, require_route } from '../../routing/dispatch.ts';
import { chosen_amount } from '../amounts.ts';
import { type BillRecord, kept_bill } from '../bill-token.ts';
import { pay_bill_once } from '../payment.ts';
import { bill_limits, billed_amounts } from './limits.ts';
import { price_rule } from './price.ts';

/** What a fetch keeps under its token. `optional` has the four further fields by their numbers. */
export type KeptBill = {
  operator_id: string;
  account_no: string;
  customer_name: string;
  optional: Record<string, string>;
  bill: BillRecord;
};

export const invalid_operator = () => new ApiException('Invalid operator.', 'BAD_OPERATOR');

export async function pay_bbps_bill(user: Account): Promise<Answer> {
  const token = param('bill_token');
  const kept = await kept_bill<KeptBill>(user, token);
  // Tokens of the catalogue live in the same table but carry no operator_id, so they are refused
  // here. This check is also what makes the cast below hold.
  const operator = kept.operator_id ? await operator_row(kept.operator_id) : undefined;
  if (!operator) throw invalid_operator();
  const { account_no: number, customer_name, optional: fields, bill } = kept as KeptBill;
  const { operator_id, operator_name } = operator;
  const category = operator.operator_type.toUpperCase();
  const amount = chosen_amount(bill_limits(bill, category));
  await require_route(operator);
  await verify_pin(user, raw_param('t_pin'));

  const { column, type, price_of } = await price_rule(user, operator);
  // With a flat commission of 10, a payment of 8 would come to a debit of -2.
  const debit = price_of(amount);
  // A flat commission can be more than a small part payment.
  if (debit <= 0)
    throw new ApiException('This amount is too small. Please pay more of the bill.', 'BAD_AMOUNT');
  require_funds(user, debit);

  // Integer-like keys are walked in ascending order, so the values come out as fields 1 to 4 and
  // optional[0] is the first.
  const optional = Object.values(fields);
  return pay_bill_once(user, {
    token,
    type: category,
    biller: operator_name,
    account: number,
    customer: customer_name,
    amount,
    debit,
    words: `${category} ${number} (${cut(customer_name, 100)})`,
    row: { operator_id, customer_mobile: cut(optional[0] ?? '', 255) },
    sale: { number, operator: operator_name, amount, column, type },
    // as_billed is true for the due amount or a listed option: with 1200 due and an option of 200,
    // paying 200 counts and 700 does not.
    send: (order_id) =>
      dispatch_recharge(operator, {
        order_id,
        number,
        amount,
        optional,
        bill: encodeURIComponent(write_json(bill)),
        as_billed: billed_amounts(bill).includes(amount),
      }),
    waiting: 'Operator has received your bill payment request. It may take up to 24 hours.',
  });
}
