// By which key the report reads. Asked for a month, the database would read the ledger of all time.

import { all_of, among, type Condition } from '../../database/conditions.ts';
import { fetch_all } from '../../database/sql.ts';
import { param } from '../../frame/input.ts';
import { ledger_by_mode, own_ledger } from '../../money/own-ledger.ts';

/** What follows FROM, up to the end of the WHERE, with its values. The ledger is `p`. */
export type Source = Condition;

const source = (table: string, conditions: Condition[]): Source => {
  const [where, ...values] = all_of(conditions);
  return [`${table} WHERE ${where}`, ...values];
};

/** The key of the modes finds days only under a mode and a status, so it is asked for all that there are. */
async function every_mode(): Promise<Condition[]> {
  const pairs = await fetch_all('SELECT mode, status FROM paymentreq GROUP BY mode, status');
  // An older portal may have left them out, and no list matches NULL.
  if (pairs.some(({ mode, status }) => mode === null || status === null)) return [];
  return ['mode', 'status'].map((column) =>
    among(column, [...new Set(pairs.map((pair) => String(pair[column])))]),
  );
}

const MOST_HITS = 5000;

/** `summed` needs no more than a key holds, or few modes; `listed` reads the entries themselves. */
export async function sources(days: Condition, filters: Condition[]) {
  const [by_mode, all_modes] = [await ledger_by_mode(), await every_mode()];
  const unfiltered = source(by_mode, [days, ...all_modes]);
  if (param('username')) {
    const own = source(await own_ledger(), [days, ...filters]);
    return { unfiltered, summed: own, listed: own };
  }
  const summed = source(by_mode, [days, ...all_modes, ...filters]);
  const finds_few = param('mode') || param('gateway') || !['', 'success'].includes(param('status'));
  const listed = finds_few ? summed : source('paymentreq p', [days, ...filters]);
  if (!param('search_input')) return { unfiltered, summed, listed };

  // A text is looked for once, and not again for every sum.
  const [from, ...values] = listed;
  const hits = await fetch_all<{ id: number }>(`SELECT id FROM ${from} LIMIT ${MOST_HITS}`, values);
  const found =
    hits.length < MOST_HITS
      ? source('paymentreq p', [
          among(
            'id',
            hits.map(({ id }) => id),
          ),
        ])
      : listed;
  return { unfiltered, summed: found, listed: found };
}
