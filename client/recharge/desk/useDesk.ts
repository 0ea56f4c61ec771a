import type { DeskOrder, DeskTotals, OrderLogs } from '../../../contract/order-desk.ts';
import { callApiEnvelope } from '../../frame/api.ts';
import { ALWAYS, todayIso } from '../../kit/dates.ts';
import { useLoad } from '../../kit/useLoad.ts';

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
