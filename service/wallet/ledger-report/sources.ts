// By which key the report reads. Asked for a month, the database would read the ledger of all time.

import { all_of, among, type Condition } from '../../database/conditions.ts';
import { fetch_all, fetch_one } from '../../database/sql.ts';
import { param } from '../../frame/input.ts';
import { ledger_by_day, ledger_by_mode, own_ledger } from '../../money/own-ledger.ts';

/** What follows FROM, up to the end of the WHERE, with its values. The ledger is `p`. */
export type Source = Condition;

const source = (table: string, conditions: Condition[]): Source => {
  const [where, ...values] = all_of(conditions);
  return [`${table} WHERE ${where}`, ...values];
};

/** The modes of these days with their states: of each pair, the key of the modes knows the newest entry at once. */
const pairs_of = ([, from, to]: Condition) =>
  fetch_all<{ mode: string | null; status: string | null }>(
    'SELECT mode, status FROM paymentreq WHERE date_time <= ? GROUP BY mode, status HAVING MAX(date_time) >= ?',
    [to!, from!],
  );

/** To walk past an entry takes a sixth of fetching one by its day. */
const MOST_PASSED = 6;

/** For those who read the entries themselves. They lie in the order of their ids, which is nearly that of their days. */
async function whole_entries(days: Condition, filters: Condition[]): Promise<Source> {
  const table = await ledger_by_day();
  const [rows, ...values] = source(table, [days]);
  const { n, first, last } = (await fetch_one<Record<'n' | 'first' | 'last', number>>(
    `SELECT COUNT(*) AS n, MIN(id) AS first, MAX(id) AS last FROM ${rows}`,
    values,
  ))!;
  if (last - first > MOST_PASSED * n) return source(table, [days, ...filters]);
  const between: Condition = ['id BETWEEN ? AND ?', first, last];
  return source('paymentreq p FORCE INDEX (PRIMARY)', [between, days, ...filters]);
}

const MOST_NAMED = 5000;

/** The same entries by their ids, unless they are too many. */
async function named([rows, ...values]: Source): Promise<Source | undefined> {
  const found = await fetch_all<{ id: number }>(`SELECT id FROM ${rows} LIMIT ${MOST_NAMED}`, values);
  const ids = found.map(({ id }) => id);
  return ids.length < MOST_NAMED ? source('paymentreq p', [among('id', ids)]) : undefined;
}

/** `all` is what the filter finds, and `by_mode` the same for who needs a few modes of it. */
export async function sources(days: Condition, filters: Condition[]) {
  const pairs = await pairs_of(days);
  const modes = [...new Set(pairs.flatMap(({ mode }) => mode || []))];
  // The key of the modes finds days only under a mode and a status. An older portal may have left them out.
  const every_mode = pairs.some(({ mode, status }) => mode === null || status === null)
    ? []
    : [
        among('mode', [...new Set(pairs.map(({ mode }) => mode))]),
        among('status', [...new Set(pairs.map(({ status }) => status))]),
      ];
  const of_modes = await ledger_by_mode();
  const unfiltered = source(of_modes, [days, ...every_mode]);
  const found = (all: Source, by_mode = all) => ({ modes, unfiltered, all, by_mode });

  const by_mode = source(of_modes, [days, ...every_mode, ...filters]);
  const finds_few = param('mode') || param('gateway') || !['', 'success'].includes(param('status'));
  const few = param('username') ? source(await own_ledger(), [days, ...filters]) : finds_few && by_mode;
  if (!param('search_input'))
    return few ? found(few) : found(source(await ledger_by_day(), [days, ...filters]), by_mode);

  // A text is looked for once, and not again for every sum.
  const all = few || (await whole_entries(days, filters));
  return found((await named(all)) ?? all);
}
