import type { DeskOrder, DeskTotals, OrderLogs } from '../../../contract/order-desk.ts';
import { callApiEnvelope } from '../../frame/api.ts';
import { useAuth } from '../../frame/session.tsx';
import { ALWAYS, todayIso } from '../../kit/dates.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/** What the address may say; an empty date is today. */
export const NO_FILTER = {
  from: '',
  to: '',
  status: '',
  api: '',
  operator: '',
  dispute: '',
  user: '',
  q: '',
  /** The order whose story is open. */
  open: '',
} as const;

export type Filter = Record<keyof typeof NO_FILTER, string>;

export type DeskList = {
  rows: DeskOrder[];
  total_txns: number;
  total_amount?: string;
  sum: DeskTotals;
};

/** Whoever looks for something looks through all days. */
const deskRequest = (filter: Filter, disputes: boolean) => {
  const searching = Boolean(filter.q || filter.user);
  return {
    from_date: disputes || searching ? ALWAYS : filter.from || todayIso(),
    to_date: searching ? todayIso() : filter.to || todayIso(),
    status: filter.status,
    api_id: filter.api,
    operator: filter.operator,
    dispute: disputes ? 'open' : filter.dispute,
    username: filter.user,
    search_input: filter.q,
  };
};

export async function loadOrders(request: Record<string, unknown>): Promise<DeskList> {
  const { results, ...more } = await callApiEnvelope('admin', 'recharges', { ...request, _quiet: true });
  return { ...(more as unknown as DeskList), rows: results as DeskOrder[] };
}

export function useDesk(filter: Filter, disputes: boolean, limit: number) {
  const request = { ...deskRequest(filter, disputes), limit };
  return useLoad(() => loadOrders(request), [JSON.stringify(request)]);
}

/** An order's story as it loads; without data for staff, who see neither money nor providers. */
export type Logs = ReturnType<typeof useLoad<OrderLogs | null>>;

/** The order whose story is open, as it stands now: it may have left the list that it was opened from. */
export function useOpened(order_id: string, rows: DeskOrder[]) {
  const admin = useAuth().user?.usertype !== 'staff';
  const fresh = useLoad(
    async () =>
      order_id ? (await loadOrders({ from_date: ALWAYS, search_input: order_id, limit: 5 })).rows : [],
    [order_id],
  );
  const is = (row: DeskOrder) => row.order_id === order_id;
  const order = fresh.data?.find(is) ?? rows.find(is) ?? null;
  const logs = useLoad<OrderLogs | null>(
    async () =>
      admin && order ? callAdmin<OrderLogs>('recharge_logs', { id: order.id, _quiet: true }) : null,
    [order?.id],
  );
  const reload = () => {
    fresh.reload();
    logs.reload();
  };
  return { order, logs, admin, reload };
}
