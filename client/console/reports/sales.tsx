/*
 * Builds the sales reports from one shared component. `Report` loads the rows of an action for the
 * chosen days, numbers them and hands them to the office list; the exported components supply
 * little more than the action, the wording and the columns. A report without `by` also gets a sum
 * of its amounts.
 */
import { order_type_words } from '../../../contract/routing-desk.ts';
import { formatMoney } from '../../kit/format.ts';
import { type Row, sumOfAmounts } from '../../kit/records.ts';
import { Who } from '../../office/columns.tsx';
import { daysOf } from '../../office/controls.ts';
import type { Description } from '../../office/description.ts';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { count, DAYS, mainCount, USER_TYPE } from './columns.tsx';

/**
 * Label, columns, empty text and children pass through to `OfficeList` untouched.
 */
interface Props extends Pick<Description<Row, never>, 'label' | 'columns' | 'empty' | 'children'> {
  action: string;
  /**
   * Sent with the request, and its presence also marks the report as a ranking, which drops the
   * total.
   */
  by?: string;
}

/** The rows of one action for the chosen days. A ranking leaves rows out, so it has no total. */
function Report({ action, by, ...shown }: Props) {
  const list = useList({
    filters: { from: '', to: '' },
    async load(filter) {
      const rows = await callAdmin<Row[]>(action, { ...daysOf(filter), by, _quiet: true });
      // An answer that is not a list counts as no rows. The position is written last and so
      // replaces an `id` the row may have brought; it holds for this answer only.
      return Array.isArray(rows) ? rows.map((row, id): Row => ({ ...row, id })) : [];
    },
  });
  // Summed in the browser from the loaded rows, so it is right only if the action returns every
  // row of the period. It is false for a ranking, and empty until rows are there.
  const total = !by && list.rows && formatMoney(sumOfAmounts(list.rows));
  return <OfficeList {...shown} of={list} filters={DAYS} totals={[['Sales', total]]} step={50} />;
}

/**
 * Shared by the reports whose rows count their orders under `orders`; the ranking counts under `n`
 * instead.
 */
const ORDERS = mainCount('Orders', 'orders', 'order');

export const Business = () => (
  <Report
    label="Business"
    action="rep_business"
    columns={[
      { head: 'Service', key: 'service', phone: 'head' },
      ORDERS,
      { head: 'Amount', key: 'amount', phone: 'end' },
      { head: 'Note', key: 'extra', phone: 'under' },
    ]}
  />
);

export const Operators = () => (
  <Report
    label="Operators"
    action="rep_operator"
    empty="No orders in this period."
    columns={[
      { head: 'Operator', key: 'operator', phone: 'head' },
      { head: 'Type', cell: ({ operator_type }) => order_type_words(operator_type) },
      ORDERS,
      count('Success', 'success'),
      count('Failed', 'failed'),
      count('Pending', 'pending'),
      { head: 'Sales', key: 'amount', phone: 'end' },
      { head: 'Margin', key: 'margin' },
    ]}
  />
);

/**
 * The keys are the values sent as `by`, so renaming one changes the request. Each pair is the
 * title and the sentence under it.
 */
const RANKINGS = {
  sales: ['Top sellers', 'By their successful orders of every service.'],
  wallet: ['Top wallet users', 'By the money that came into their wallets, online or by transfer.'],
} as const;

/**
 * One action serves both rankings, and `n` counts credits or orders depending on `by`, so the
 * column's head changes with it.
 */
export const TopUsers = ({ by }: { by: keyof typeof RANKINGS }) => (
  <Report
    label={RANKINGS[by][0]}
    action="top_users"
    by={by}
    empty="Nothing in this period."
    columns={[
      {
        head: 'User',
        phone: 'head',
        cell: (row) => <Who name={row.owner_name} username={`@${row.username}`} />,
      },
      { ...USER_TYPE, phone: 'under' },
      count(by === 'wallet' ? 'Credits' : 'Orders', 'n'),
      { head: 'Amount', phone: 'end', figures: true, cell: ({ amt }) => formatMoney(amt) },
    ]}
  >
    <p className="text-dense text-soft">{RANKINGS[by][1]}</p>
  </Report>
);

export const States = () => (
  <Report
    label="States"
    action="state_report"
    columns={[
      {
        head: 'State',
        phone: 'head',
        // The style raises first letters but leaves the others alone, so the name is lowered
        // first: "TAMIL NADU" becomes "tamil nadu" and shows as "Tamil Nadu". `state` must be
        // text.
        cell: ({ state }) => <span className="capitalize">{state.toLowerCase()}</span>,
      },
      count('Users', 'users'),
      ORDERS,
      { head: 'Sales', key: 'amount', phone: 'end' },
    ]}
  />
);
