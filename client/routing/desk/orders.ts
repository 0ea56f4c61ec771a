/*
 * Fetches orders for the desk, as a list or one by its order_id. Both ways pass through
 * loadOrders, so the operator's name reads the same in each.
 */
import type { DeskCounts, DeskOrder, DeskTotals, OrderLogs } from '../../../contract/order-desk.ts';
import { operator_words } from '../../../contract/recharge.ts';
import { ALWAYS } from '../../kit/dates.ts';
import type { useLoad } from '../../kit/useLoad.ts';
import { callAdminEnvelope } from '../../shell/callAdmin.ts';

type DeskList = {
  rows: DeskOrder[];
  total_txns: number;
  total_amount?: string;
  sum: DeskTotals;
  counts: DeskCounts;
};

export async function loadOrders(request: Record<string, unknown>): Promise<DeskList> {
  // The rows are taken out so that their reworded copies can replace them; totals and counts pass
  // through unchanged.
  const { results, ...more } = await callAdminEnvelope('recharges', { ...request, _quiet: true });
  const rows = (results as DeskOrder[]).map((row) => ({ ...row, operator: operator_words(row.operator) }));
  return { ...(more as unknown as DeskList), rows };
}

/**
 * The search may bring other orders as well, so only an exact order_id counts. With no match the
 * result is undefined.
 */
export const findOrder = async (wanted: string) =>
  (await loadOrders({ from_date: ALWAYS, search_input: wanted, limit: 5 })).rows.find(
    ({ order_id }) => order_id === wanted,
  );

/** An order's story as it loads; without data for staff, who see neither money nor providers. */
export type Logs = ReturnType<typeof useLoad<OrderLogs | null>>;
