/*
 * Lists the billers, fetches a customer's bill and takes its payment, each action reading its own
 * request parameters. A fetched bill is kept under a token together with the account and further
 * fields. The payment names that token, so it works from what was kept and not from values sent
 * again. Limits and price are worked out at the fetch for display, and once more at the payment.
 */
import {
  BBPS_CATEGORIES,
  type BbpsBill,
  type BbpsBiller,
  type BbpsCategory,
} from '../../../contract/bills.ts';
import { fetch_all } from '../../database/sql.ts';
import { bad_input, out } from '../../frame/answer.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { param } from '../../frame/input.ts';
import { text_in } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { auth_user } from '../../frame/session.ts';
import { require_service } from '../../frame/switches.ts';
import { type Operator, operator_row, operators_by_type } from '../../money/operators.ts';
import { told_bill } from '../amounts.ts';
import { keep_bill, required_bill } from '../bill-token.ts';
import { paid_lately } from '../earlier.ts';
import { bill_history } from '../history.ts';
import { bbps_fetch_bill } from './fetch.ts';
import { bill_limits } from './limits.ts';
import { invalid_operator, type KeptBill, pay_bbps_bill } from './pay.ts';
import { price_rule } from './price.ts';

/**
 * The order matters: the place in this list plus one is the number under which a value is kept and
 * sent on.
 */
const EXTRA_FIELDS = ['optional1', 'optional2', 'optional3', 'optional4'] as const;

const listed = (biller: Operator): BbpsBiller => ({
  operator_id: biller.operator_id,
  operator_name: biller.operator_name,
  category: biller.operator_type.toUpperCase(),
  account_label: String(biller.account_no ?? 'Account Number'),
  extra_fields: EXTRA_FIELDS.filter((key) => /^(1|yes)$/i.test(String(biller[`${key}_active`]))).map(
    (key) => ({
      key,
      label: String(biller[key] ?? ''),
    }),
  ),
});

/** Bills of the billers that stand among our operators. */
export const bbps = endpoint({
  async categories() {
    require_service('bills');
    await auth_user({ kyc: false });
    const counted = await fetch_all<BbpsCategory>(
      "SELECT UPPER(operator_type) AS category, COUNT(*) AS operators FROM operator_code WHERE is_active = '1' GROUP BY 1",
    );
    // Walking the constant fixes the order of the answer and drops operator types that are not
    // bill categories. A category without an active operator has no counted row and is left out.
    const offered = BBPS_CATEGORIES.flatMap((name) => counted.filter(({ category }) => category === name));
    return out(true, 'Successfully', offered);
  },

  async operators() {
    require_service('bills');
    await auth_user({ kyc: false });
    const category = param('category').toUpperCase();
    if (!BBPS_CATEGORIES.includes(category)) throw bad_input('Invalid category.');
    return out(true, 'Successfully', (await operators_by_type(category)).map(listed));
  },

  async fetch_bill() {
    require_service('bills');
    const user = await auth_user();
    await throttle(`fetchbill:${user.id}`, 30, 600);
    const biller = await operator_row(param('operator_id'));
    const category = biller?.operator_type.toUpperCase() ?? '';
    // An unknown id leaves biller undefined, which fails the first comparison, so it gets the same
    // answer as an inactive biller or one of another category.
    if (biller?.is_active !== '1' || !BBPS_CATEGORIES.includes(category)) throw invalid_operator();
    const account_no = param('account_no');
    // Counted in bytes: 60 digits pass, while 31 letters of two bytes each make 62 and are
    // refused.
    if (!account_no || Buffer.byteLength(account_no) > 60)
      throw bad_input('Enter a valid account / consumer number.');

    const too_long = EXTRA_FIELDS.find((key) => Buffer.byteLength(param(key)) > 120);
    if (too_long) throw bad_input(`${biller[too_long] || 'A further field'} is too long.`);

    const optional = EXTRA_FIELDS.map((key) => param(key));
    const { bill, message } = required_bill(await bbps_fetch_bill(biller, account_no, optional));
    // With inputs A and B in the first two fields, optional becomes 1: A, 2: B, 3 and 4 empty.
    // Empty values stay in, so that later ones do not move up.
    const kept: KeptBill = {
      operator_id: biller.operator_id,
      account_no,
      customer_name: text_in(bill, 'customer_name'),
      optional: Object.fromEntries(optional.map((value, at) => [at + 1, value])),
      bill,
    };
    // Priced before the bill is kept, so a failure here leaves no row behind.
    const { charge } = await price_rule(user, biller);
    const told = told_bill(await keep_bill(user, kept), bill, bill_limits(bill, category), charge);
    return out(true, message, {
      ...told,
      operator_name: biller.operator_name,
      account_no,
      bill,
      earlier: await paid_lately(biller.operator_id, account_no, kept.customer_name),
    } satisfies BbpsBill);
  },

  async pay_bill() {
    require_service('bills');
    return pay_bbps_bill(await auth_user());
  },

  async history() {
    const user = await auth_user({ kyc: false });
    const wanted = param('category').toUpperCase();
    // An unknown or absent category widens the list to all bill categories instead of being
    // refused.
    const types = BBPS_CATEGORIES.includes(wanted) ? [wanted] : BBPS_CATEGORIES;
    // A bill of 1000 debited at 990 shows a margin of 10; one debited at 1010 with a charge shows
    // -10.
    return bill_history(user, types, 'amount - debit_amt AS margin');
  },
});
