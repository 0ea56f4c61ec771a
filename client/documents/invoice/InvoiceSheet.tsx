import { operator_words } from '../../../contract/recharge.ts';
import { dateText, formatMoney } from '../../kit/format.ts';
import './invoice.css';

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

const rowsOf = (order: InvoiceOrder) => [
  ['Service', `${order.operator_type || 'Recharge'} - ${operator_words(order.operator)}`],
  ['Number / account', order.number],
  ...(order.customer ? [['Customer', order.customer]] : []),
  ['Reference', order.ref_id || '-'],
  ['Status', order.status.replace(/^./, (first) => first.toUpperCase())],
  ['Amount', formatMoney(order.amount)],
  ['Charged', formatMoney(order.debit_amt)],
];

/** White paper in both themes. */
export function InvoiceSheet({ order }: { order: InvoiceOrder }) {
  const { user, site } = order;
  return (
    <article
      data-theme="light"
      className="invoice selectable rounded-small bg-white p-5 shadow-card wide:p-10 print:p-10"
    >
      <header className="flex flex-wrap justify-between gap-x-8 gap-y-4 border-line border-b pb-5">
        <div className="min-w-0">
          {site.logo && <img src={site.logo} alt="" className="mb-2 max-h-15 max-w-full" />}
          <h2 className="font-bold text-2xl">{site.name}</h2>
          <p className="text-dense text-soft">
            {site.email} {site.mobile}
          </p>
        </div>
        <div className="text-dense text-soft wide:text-right print:text-right">
          <p className="font-bold text-2xl text-ink tracking-wider">INVOICE</p>
          <p>Order {order.order_id}</p>
          <p>{dateText(order.date_time)}</p>
        </div>
      </header>
      <section className="py-5">
        <h3 className="font-bold">Billed to:</h3>
        <p>{user.shop ? `${user.name} (${user.shop})` : user.name}</p>
        <p className="text-soft">{user.address}</p>
        <p className="text-soft">{user.mobile}</p>
      </section>
      <table className="w-full">
        <tbody>
          {rowsOf(order).map(([label, value]) => (
            <tr
              key={label}
              className="border-line border-t align-baseline last:border-ink last:font-bold last:text-xl"
            >
              <th scope="row" className="whitespace-nowrap py-2.5 pr-4 text-left [font-weight:inherit]">
                {label}
              </th>
              <td className="wrap-anywhere py-2.5 text-right">{value}</td>
            </tr>
          ))}
        </tbody>
      </table>
      <p className="mt-6 text-faint text-sm">This is a computer generated invoice and needs no signature.</p>
    </article>
  );
}
