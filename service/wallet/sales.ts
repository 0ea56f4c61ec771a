import { order_page, sale_history } from '../../contract/recharge.ts';
import { among } from '../database/conditions.ts';
import { fetch_all, type Row } from '../database/sql.ts';
import { history_of_mode } from '../money/order-pages.ts';

type Paid = { order_id: string; day: string; operator_type: string | null };

/** A correction of a PAN application is paid for under that one's id, an "H" and its count. */
const order_of = ({ orderid, reference }: Row): string =>
  String(orderid || reference)
    .replace(/^TXN/, '')
    .replace(/^(P[NC][\dA-F]+)H\d+$/, '$1');

/** Adds to the ledger's rows of sales the page that shows the sale: `sale_page`. */
export async function with_sales<T extends Row>(rows: T[]): Promise<Array<T & { sale_page?: string }>> {
  const history_of = ({ mode }: T) => history_of_mode(String(mode));
  const sold = [...new Set(rows.filter(history_of).map(order_of))];
  if (sold.length === 0) return rows;
  // A refund may come days after its sale. The first movement of an order carries its id.
  const [ids, ...values] = among('p.orderid', sold);
  const paid = await fetch_all<Paid>(
    `SELECT p.orderid AS order_id, DATE(p.date_time) AS day, o.operator_type
     FROM paymentreq p LEFT JOIN recharges o ON o.order_id = p.orderid WHERE ${ids}`,
    values,
  );
  const orders = new Map(paid.map((order) => [order.order_id, order]));
  return rows.map((row) => {
    const [history, id] = [history_of(row), order_of(row)];
    if (!history) return row;
    const { day = String(row.date_time).slice(0, 10), operator_type = null } = orders.get(id) ?? {};
    const tab = operator_type === null ? history : sale_history(operator_type);
    return { ...row, sale_page: order_page(tab, id, day) };
  });
}
