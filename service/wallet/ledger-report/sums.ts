import { paise, plus, rupees } from '../../../contract/money.ts';
import { type Flow, type GatewayFlow, OFFICE_LOAD, type UserFlow } from '../../../contract/wallet-desk.ts';
import { fetch_all } from '../../database/sql.ts';
import { MOVED } from '../../money/books.ts';
import { LOADED_BY_OFFICE, TOP_UP } from './filter.ts';
import type { Source } from './sources.ts';

/** The entries of one day that are alike in mode, status and type. */
type Heap = {
  day: string;
  mode: string;
  status: string;
  type: string;
  moved: number;
  n: number;
  amount: string;
};

const count = (heaps: Heap[]) => heaps.reduce((sum, { n }) => sum + n, 0);
const amount = (heaps: Heap[]) =>
  rupees(heaps.reduce((sum, heap) => plus(sum, paise(heap.amount)), paise(0)));

const those = (heaps: Heap[], status: string) => heaps.filter((heap) => heap.status === status);

const moved = (heaps: Heap[], type: string) => heaps.filter((heap) => heap.moved && heap.type === type);

const flow = (heaps: Heap[]): Flow => ({
  credit: amount(moved(heaps, 'credit')),
  debit: amount(moved(heaps, 'debit')),
  n: count(heaps),
});

const movement = ({ credit, debit }: Flow) => plus(paise(credit), paise(debit));

/**
 * The ledger is read once, from a key alone; the totals, days and modes are sums of those few heaps. The database
 * sorts a million entries into heaps in half the time when it compares numbers: a day's, and a checksum of the words.
 */
export async function ledger_sums([from, ...values]: Source) {
  const rows = await fetch_all<Omit<Heap, 'mode' | 'status'> & Record<'mode' | 'status', string | null>>(
    `SELECT FROM_DAYS(day) AS day, mode, status, type, ${MOVED} AS moved, n, amount FROM (
       SELECT TO_DAYS(date_time) AS day, mode, status, type, COUNT(*) AS n, SUM(amount) AS amount
       FROM ${from} GROUP BY day, CRC32(CONCAT_WS(' ', mode, status, type))
     ) heaps ORDER BY day DESC, mode`,
    values,
  );
  const heaps = rows.map((row) => ({
    ...row,
    mode: row.mode ?? '',
    status: row.status?.toLowerCase() ?? '',
    type: row.type.toLowerCase(),
  }));
  const by = (key: 'day' | 'mode') => [...Map.groupBy(heaps, (heap) => heap[key])];
  const [open, failed] = [those(heaps, 'process'), those(heaps, 'failed')];
  return {
    totals: {
      ...flow(heaps),
      credit_n: count(moved(heaps, 'credit')),
      debit_n: count(moved(heaps, 'debit')),
      pending_n: count(open),
      pending_amt: amount(open),
      failed_n: count(failed),
      failed_amt: amount(failed),
    },
    by_day: by('day').map(([day, some]) => ({ day, ...flow(some) })),
    by_mode: by('mode')
      .map(([mode, some]) => ({ mode, ...flow(some) }))
      .toSorted((one, other) => movement(other) - movement(one)),
  };
}

const summed = (which: string) => `SUM(IF(${which}, amount, 0))`;
const counted = (status: string) => `COUNT(IF(status = '${status}', 1, NULL))`;

/** To add nothing is quicker than to add 0. */
const moved_in_all = (type: string) => `COALESCE(SUM(IF(type = '${type}' AND ${MOVED}, amount, NULL)), 0)`;

/**
 * The hundred with the biggest movement, and how many there are in all. Names and times are compared as numbers, which
 * takes a third less of the whole; two checksums tell any two names apart. An entry stands for its user until the
 * hundred are known: with their names, more than 38,000 users would not fit into the database's memory for it.
 */
export async function user_sums([from, ...values]: Source) {
  const rows = await fetch_all<UserFlow & { users: number }>(
    `SELECT p.user AS username, owner_name, n, credit, debit, CAST(newest AS DATETIME) AS last_at, users FROM (
       SELECT *, COUNT(*) OVER () AS users FROM (
         SELECT MIN(id) AS entry, COUNT(*) AS n, MAX(date_time + 0) AS newest,
           ${moved_in_all('credit')} AS credit, ${moved_in_all('debit')} AS debit
         FROM ${from} GROUP BY CRC32(user), CRC32C(user)
       ) everybody ORDER BY credit + debit DESC, entry LIMIT 100
     ) top JOIN paymentreq p ON p.id = entry LEFT JOIN loginusers u ON u.username = p.user
     ORDER BY credit + debit DESC, username`,
    values,
  );
  return { users: rows[0]?.users ?? 0, by_user: rows.map(({ users: _, ...row }): UserFlow => row) };
}

export const gateway_sums = ([from, ...values]: Source): Promise<GatewayFlow[]> =>
  fetch_all<GatewayFlow>(
    `SELECT IF(mode = 'PORTAL', '${OFFICE_LOAD}', bank) AS gateway, COUNT(*) AS n, COUNT(DISTINCT user) AS users,
       ${counted('success')} AS ok_n, ${summed("status = 'success'")} AS ok_amt,
       ${counted('process')} AS pending_n, ${summed("status = 'process'")} AS pending_amt,
       ${counted('failed')} AS failed_n
     FROM ${from} AND mode IN ('ONLINE', 'PORTAL') AND (${TOP_UP} OR ${LOADED_BY_OFFICE})
     GROUP BY gateway ORDER BY ok_amt DESC, gateway`,
    values,
  );
