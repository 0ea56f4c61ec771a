/*
 * Puts together the administration's list of orders, and the same list narrowed to open disputes.
 * Filters held by useList pass through orderRequest into loadOrders; the answer feeds the count,
 * the totals and the rows, and a row that is opened becomes an OrderStory. That story is keyed by
 * the order's id, so opening another order starts it with new state. Whether the user is staff
 * decides the provider column, the filters offered and the parts of the story.
 */
import { useAuth } from '../../frame/session.tsx';
import { StatusPill } from '../../kit/Badge.tsx';
import { counted, formatMoney } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { OrderStory } from './OrderStory.tsx';
import { orderColumns } from './orderColumns.tsx';
import { NO_FILTER, orderRequest, useOrderFilters } from './orderFilters.ts';
import { findOrder, loadOrders } from './orders.ts';

/** Staff are told no sums. */
const money = (sum: unknown) => sum !== undefined && formatMoney(sum);

/** Everybody's orders; with `disputes` only those whose members say that nothing came. */
export function RechargeDesk({ disputes = false }: { disputes?: boolean }) {
  const admin = useAuth().user?.usertype !== 'staff';
  const list = useList({
    filters: NO_FILTER,
    // The dispute view is no filter that the user could clear: it is added to each request here.
    // The limit comes from useList and not from the filter.
    load: (filter, { limit }) => loadOrders({ ...orderRequest(filter, disputes), limit }),
    limit: 200,
    most: 1000,
    // The same field that findOrder compares, so a row and an order looked up singly are known by
    // one key.
    keyOf: ({ order_id }) => order_id,
    find: findOrder,
    fresh: true,
  });
  // Before the first answer the count is 0 and the sums are undefined, which money() turns into
  // false instead of a formatted amount.
  const { total_txns = 0, total_amount, sum } = list.data ?? {};
  return (
    <OfficeList
      label="Orders"
      of={list}
      search={{ key: 'q', placeholder: 'Search number / order / ref / name' }}
      filters={useOrderFilters(list.filter, admin, disputes)}
      count={counted(total_txns, 'order')}
      totals={[
        ['Total', money(total_amount)],
        ['Success', money(sum?.success)],
        ['Pending', money(sum?.pending)],
        ['Failed', money(sum?.failed)],
        ["Sellers' margin", money(sum?.profit)],
      ]}
      columns={orderColumns(admin)}
      receipt={[
        { head: 'Order', key: 'order_id' },
        { head: 'Reference', key: 'ref_id' },
      ]}
      empty="No transactions for this filter."
      story={(order) => ({
        title: formatMoney(order.amount),
        note: (
          <>
            {order.operator} · <GroupedNumber number={order.number} />
          </>
        ),
        badge: <StatusPill s={order.status} />,
        body: <OrderStory key={order.id} order={order} admin={admin} list={list} />,
      })}
    >
      {disputes && <HowToDecide />}
    </OfficeList>
  );
}

const HowToDecide = () => (
  <p className="text-dense text-soft">
    Successful recharges the user says did not reach the customer. <b>Accept</b> refunds the user and takes
    the commissions back. <b>Reject</b> keeps the recharge as successful.
  </p>
);
