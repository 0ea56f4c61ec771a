import type { CommissionMatch } from '../../../contract/biller-desk.ts';
import { maybe_paise, rupees } from '../../../contract/money.ts';
import { execute } from '../../database/sql.ts';
import { bad_input } from '../../frame/errors.ts';
import { write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { value_list } from '../catalogue/billers.ts';
import { cell, id_cell } from './sheet-row.ts';
import { set_billers, stored_billers } from './stored.ts';

/** Replaces a value list or adds to it, and tells how many items it has then. */
export async function mkb_list_save(given_name: string, sent: unknown[], append: boolean): Promise<number> {
  const name = cut(given_name.trim(), 100);
  if (!name) throw bad_input('The list has no name.');
  const fresh = sent
    .map((item) => ({ v: cell(item, 'v', 120), t: cell(item, 't', 200) || cell(item, 'v', 200) }))
    .filter(({ v }) => v);
  const items = append ? [...(await value_list(name)), ...fresh] : fresh;
  await execute('REPLACE INTO mkb_lists (name, items, n, updated_at) VALUES (?, ?, ?, NOW())', [
    name,
    write_json(items),
    items.length,
  ]);
  return items.length;
}

/** What a rate column holds; anything else, such as one rate for each circle, is for the administrator. */
export const is_rate = (text: string): boolean => /^(\d{1,5}(\.\d*)?|\.\d+)$/.test(text);

function commission_type(words: string): string {
  if (/^perc/i.test(words)) return 'percent';
  return /^(per|flat)/i.test(words) ? 'flat' : '';
}

/** Fills what the provider pays us, for every variant of an OpId. */
export async function mkb_comm_apply(sent: unknown[], write: boolean): Promise<CommissionMatch> {
  const rows = sent
    .map((row) => ({
      op_id: id_cell(row, 'op_id'),
      type: commission_type(cell(row, 'type', 40)),
      rate: cell(row, 'comm', 40),
      least: maybe_paise(cell(row, 'min_txn', 10)),
    }))
    .filter(({ op_id }) => op_id);
  const known = new Map(
    [...(await stored_billers(rows)).values()].map(({ op_id, name }) => [op_id.toLowerCase(), name]),
  );
  const ours = rows.filter(({ op_id }) => known.has(op_id.toLowerCase()));
  const matched = ours.filter(({ type, rate }) => type && is_rate(rate));

  // Thousands of billers share a few rates. Of two rows for one OpId the last holds.
  const last = new Map(matched.map((row) => [row.op_id.toLowerCase(), row]));
  const alike = Map.groupBy(
    write ? last.values() : [],
    ({ type, rate, least }) => `${type} ${rate} ${least}`,
  );
  for (const group of alike.values()) {
    const { type, rate, least } = group[0]!;
    await set_billers(
      'op_id',
      group.map(({ op_id }) => op_id),
      'comm_type = ?, comm_rate = ?, min_txn = ?, updated_at = NOW()',
      [type, rate, least === null ? null : rupees(least)],
    );
  }
  return {
    matched: matched.length,
    unmatched: rows.length - ours.length,
    circle: ours.length - matched.length,
    sample: matched.slice(0, 8).map(({ op_id, type, rate }) => ({
      op_id,
      name: known.get(op_id.toLowerCase()) ?? '',
      type,
      rate: Number(rate),
    })),
  };
}
