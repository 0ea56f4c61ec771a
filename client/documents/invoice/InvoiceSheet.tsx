/*
 * Turns an order into the rows of an invoice and shows them on the shared invoice paper, with the
 * site as sender and the member's name, shop, address and mobile as its content. Small helpers
 * choose the words for the service and for the final amount from the order's own fields.
 */
import { operator_words } from '../../../contract/recharge.ts';
import { order_type_words } from '../../../contract/routing-desk.ts';
import { formatMoney } from '../../kit/format.ts';
import { InvoicePaper } from '../../receipt/InvoicePaper.tsx';

export interface InvoiceOrder {
  order_id: string;
  date_time: string;
  number: string;
  operator: string;
  operator_type: string | null;
  amount: string;
  debit_amt: string;
  ref_id: string | null;
  customer: string | null;
  status: string;
  user: Record<'name' | 'shop' | 'address' | 'mobile', string>;
  site: Record<'name' | 'logo' | 'email' | 'mobile', string>;
}

/** Nobody is billed for an order that failed. */
const totalOf = ({ status }: InvoiceOrder) => (status.toLowerCase() === 'failed' ? 'Returned' : 'Charged');

/**
 * An order whose type is null or empty is called "Recharge".
 */
const serviceOf = ({ operator_type }: InvoiceOrder) =>
  operator_type ? order_type_words(operator_type).toUpperCase() : 'Recharge';

/**
 * The customer's row is left out when there is no name, while a missing reference keeps its row
 * with a dash. "Amount" is the order's value and the last row is what was debited: "failed" in any
 * case of letters labels it "Returned", another status "Charged".
 */
const rowsOf = (order: InvoiceOrder) => [
  ['Service', `${serviceOf(order)} - ${operator_words(order.operator)}`],
  ['Number / account', order.number],
  ...(order.customer ? [['Customer', order.customer]] : []),
  ['Reference', order.ref_id || '-'],
  ['Status', order.status.replace(/^./, (first) => first.toUpperCase())],
  ['Amount', formatMoney(order.amount)],
  [totalOf(order), formatMoney(order.debit_amt)],
];

/**
 * The paper gets its total label from the same function as the last row, so the two stay equal.
 */
export function InvoiceSheet({ order }: { order: InvoiceOrder }) {
  const { user, site } = order;
  return (
    <InvoicePaper
      site={site}
      contact={`${site.email} ${site.mobile}`}
      number={`Order ${order.order_id}`}
      time={order.date_time}
      rows={rowsOf(order)}
      total={totalOf(order)}
    >
      <p>{user.shop ? `${user.name} (${user.shop})` : user.name}</p>
      <p className="text-soft">{user.address}</p>
      <p className="text-soft">{user.mobile}</p>
    </InvoicePaper>
  );
}
