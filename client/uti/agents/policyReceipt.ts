/*
 * Gives each list row that carries a policy a ready receipt in `__receipt`, built from the
 * policy's own data. `asPrices` runs first and drops the row's `type`; rows without a policy then
 * pass as they are. The row serves as the fallback where the policy lacks a total or a number.
 */
import type { Policy } from '../../../contract/uti.ts';
import { dotted } from '../../kit/dotted.ts';
import { formatMoney } from '../../kit/format.ts';
import { formatDocDate } from '../../kit/loose-date.ts';
import type { Row } from '../../kit/records.ts';
import type { Receipt } from '../../receipt/receipt.ts';
import { asPrices } from '../columns.ts';

/**
 * '2025-03-09 10:15' is cut to '2025-03-09' and formatted. Text of another shape, or a date for
 * which the formatter returns nothing, is shown as it came.
 */
const day = (text = '') => (/^\d{4}-\d\d-\d\d/.test(text) && formatDocDate(text.slice(0, 10))) || text;
/**
 * An empty amount stays empty, so that its line is dropped from the receipt; the text '0' is not
 * empty and is formatted.
 */
const rupees = (amount = '') => amount && formatMoney(amount);

/**
 * The order of the keys in `lines` is the order on the receipt, and lines with empty text are left
 * out.
 */
function policyReceipt(policy: Policy, { amount, order_id }: Row): Receipt {
  const paid = policy.modeOfPayment?.replace(/^./, (first) => first.toUpperCase());
  const lines = {
    Customer: policy.customerName,
    'Policy number': policy.policyNumber,
    Insurer: policy.insurer,
    Cover: dotted(policy.policyType, policy.caseType),
    Vehicle: policy.vehicleName,
    'Registration no.': policy.regNo,
    'Policy start': day(policy.policyStartDate),
    'Policy end': day(policy.policyEndDate),
    'Premium before tax': rupees(policy.netPremium),
    Tax: rupees(policy.tax),
    Payment: dotted(paid, day(policy.paymentDate)),
    Order: order_id,
  };
  return {
    title: dotted(
      policy.vehicleType ? `${policy.vehicleType} insurance` : 'Insurance policy',
      policy.insurer,
    ),
    status: 'Success',
    amount: formatMoney(policy.totalPrem ?? amount),
    sign: '',
    id: policy.policyNumber ?? order_id,
    svc: '',
    rows: Object.entries(lines).filter(([, text]) => text),
  };
}

/** A policy that the insurer has issued is shared as the customer's receipt, not as the shop's debit. */
export const withPolicyReceipts = (rows: Row[]): Row[] =>
  asPrices(rows).map((row) => (row.policy ? { ...row, __receipt: policyReceipt(row.policy, row) } : row));
