// How a plan's rates read.

import type { BillWords } from '../../../contract/bills.ts';
import { EXAMPLE_AMOUNT, type PlanRateRow } from '../../../contract/team.ts';
import { formatMoney } from '../../kit/format.ts';

/**
 * Keyed by the category code of a bill row. A code that is not listed here still gets a title
 * through rateTitle.
 */
const BILL_CATEGORY_LABELS: BillWords = {
  ELECTRICITY: 'Electricity bill',
  FASTAG: 'FASTag recharge',
  LPGCYLINDER: 'LPG cylinder booking',
  POSTPAID: 'Postpaid mobile bill',
  LOANPAY: 'Loan EMI',
  INSURANCEPAY: 'Insurance premium',
  BROADBAND: 'Broadband bill',
  CREDITCARD: 'Credit card bill',
  GAS: 'Gas bill',
};

/**
 * Only bills are titled by category. An unlisted category shows its own code, and a bill without
 * one reads "Bills".
 */
export const rateTitle = ({ service, name, category = '' }: PlanRateRow) =>
  service === 'BILL' ? (BILL_CATEGORY_LABELS[category] ?? (category || 'Bills')) : name;

/** Google Play codes are sold like a mobile recharge. */
export const tabOf = ({ service }: PlanRateRow) => (service === 'GOOGLEPLAY' ? 'MOBILE' : service);

/** `text` is in lower case. */
export const rateMatches = (row: PlanRateRow, text: string) =>
  [rateTitle(row), row.category, row.sample].join(' ').toLowerCase().includes(text);

/**
 * Number turns a null rate into 0, so rates that are unset or zero are not counted, whatever their
 * effect.
 */
export const countOf = (rows: PlanRateRow[], wanted: PlanRateRow['effect']) =>
  rows.filter(({ effect, rate }) => effect === wanted && Number(rate) > 0).length;

/** "3" or "1.50" */
export const shortNumber = (value: number) => value.toFixed(2).replace(/\.00$/, '');

interface RateExample {
  tone: PlanRateRow['effect'];
  tag: string;
  big: string;
  unit?: string;
  /** "Flat" or "Percent", where the rate does something. */
  kind?: string;
  /**
   * Left out only when the rate is not set.
   */
  example?: string;
}

/**
 * Null is handled first because it means "not set", while 0 is a real rate that brings no margin.
 */
export function rateExample({ rate, effect, mode, example }: PlanRateRow): RateExample {
  if (rate === null) return { tone: 'none', tag: 'Not set', big: '—' };
  const amount = example?.amount ?? EXAMPLE_AMOUNT;
  const on = `On ${formatMoney(amount)}`;
  // Any one of the three is enough, so a row with effect "none" reads as no margin even when its
  // rate is 2.
  if (effect === 'none' || mode === 'none' || rate === 0) {
    const same = `${on} you pay ${formatMoney(amount)}: nothing is added or cut.`;
    return { tone: 'none', tag: 'No margin', big: '₹0', example: same };
  }

  const flat = mode === 'flat';
  // A margin given with the example wins over the computed one: 2.12% of ₹100 would be 2.12, but a
  // given "2.13" is used. Number matters because adding a text margin to the amount would join the
  // two as text.
  const margin = Number(example?.margin ?? (flat ? rate : (rate * amount) / 100));
  const figure = flat
    ? { big: `₹${shortNumber(rate)}`, unit: 'per order', kind: 'Flat' }
    : { big: `${shortNumber(rate)}%`, unit: 'of amount', kind: 'Percent' };
  // Effect "none" has already returned, so what is not a commission is a charge. At 2.5% on
  // ₹1,000, a commission leaves 975 to pay and a charge makes it 1,025.
  const [tag, told] =
    effect === 'commission'
      ? ['Commission', `you earn ${formatMoney(margin)}, so you pay only ${formatMoney(amount - margin)}`]
      : ['Charge', `a charge of ${formatMoney(margin)} is added, so you pay ${formatMoney(amount + margin)}`];
  return { tone: effect, tag, ...figure, example: `${on} ${told}.` };
}
