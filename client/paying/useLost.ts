import { useRef } from 'react';
import { callApi } from '../frame/api.ts';
import { rightTime } from '../frame/time.ts';
import { daysAgo } from '../kit/dates.ts';
import type { Row } from '../kit/records.ts';
import { type Paid, paidAs } from './purchase.ts';
import { useAskAgain } from './useAskAgain.ts';

/** The history in which the service lists the order. */
export interface SoldIn {
  module: string;
  /** Where it is not "history". */
  action?: string;
  /** Whose order it is, where the history can be searched. */
  search?: string;
  /** Where it cannot: whether a row may be it. Two may be selling at once. */
  mayBe?: (row: Row) => boolean;
  /** One of its rows as the payment itself would have answered, where the two differ. */
  order?: (row: Row) => unknown;
}

/** A payment whose answer never came: when it was sent, and when it was given up. */
export type Lost = { soldIn: SoldIn; sentAt: number; lostAt: number };

const EVERY_MS = 4_000;
/** A payment that is still on its way to the service has become an order by then. */
const SURE_MS = 30_000;
/** So far may two clocks be apart. */
const CLOCKS_MS = 60_000;

const known = new Set<unknown>();

/** A screen has told how this order ended or stands, so it is not the one that somebody looks for. */
export const orderIsKnown = (order: unknown) => void known.add((order as Row | null)?.order_id);

const madeAt = ({ time, date_time, created_at }: Row) =>
  Date.parse(`${String(time ?? date_time ?? created_at).replace(' ', 'T')}+05:30`);

async function find<Order>({ soldIn, sentAt, lostAt }: Lost): Promise<Paid<Order> | 'none' | undefined> {
  const now = new Date(rightTime());
  const isSure = now.getTime() - lostAt > SURE_MS;
  const { module, action = 'history', search = '', mayBe = () => true, order = (row) => row } = soldIn;
  const days = { from_date: daysAgo(1, now), to_date: daysAgo(0, now) };
  const rows = await callApi<Row[]>(module, action, { ...days, search_input: search, _quiet: true });
  const row = rows.find(
    (row) => !known.has(row.order_id) && !(madeAt(row) < sentAt - CLOCKS_MS) && mayBe(row),
  );
  if (row) return paidAs<Order>(row.status, await order(row), String(row.remark ?? ''));
  return isSure ? 'none' : undefined;
}

/** Looks for its order until that is found, or there surely is none. */
export function useLost<Order>(lost: Lost | undefined, onEnd: (end: Paid<Order> | 'none') => void) {
  const newest = useRef({ lost, onEnd });
  newest.current = { lost, onEnd };
  async function ask() {
    const end = lost && (await find<Order>(lost));
    // The person may have gone on meanwhile.
    if (end && newest.current.lost === lost) newest.current.onEnd(end);
  }
  useAskAgain(lost ?? null, ask, () => EVERY_MS);
}
