import { type Paise, paise } from '../../../contract/money.ts';
import { among } from '../../database/conditions.ts';
import { fetch_all } from '../../database/sql.ts';
import { type Source, source } from './sources.ts';

/** The largest amount of some entries that are alike in mode and status. */
export type Peak = { mode: string | null; status: string | null; largest: string };

/**
 * So many of the largest entries, and some more. Most of a ledger are commissions, which are never among them: so the
 * modes are read one after another, that with the highest peak first, until no other reaches what was found.
 */
export async function largest_entries([from, ...values]: Source, peaks: Peak[], most: number) {
  const read = new Set<string>();
  const found = new Map<number, Paise>();
  for (const { mode, status, largest } of peaks.toSorted((a, b) => paise(b.largest) - paise(a.largest))) {
    const lowest = [...found.values()].sort((a, b) => b - a)[most - 1];
    if (lowest !== undefined && lowest > paise(largest)) break;
    const pair = `${mode} ${status}`;
    if (read.has(pair)) continue;
    read.add(pair);
    const entries = await fetch_all<{ id: number; amount: string }>(
      `SELECT id, amount FROM ${from} AND mode <=> ? AND status <=> ? ORDER BY amount DESC, id DESC LIMIT ${most}`,
      [...values, mode, status],
    );
    for (const { id, amount } of entries) found.set(id, paise(amount));
  }
  return source('paymentreq p', [among('id', [...found.keys()])]);
}
