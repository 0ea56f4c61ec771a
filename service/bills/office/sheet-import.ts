// The operator sheet comes in parts, is compared with the catalogue and waits in two files until it is applied.

import { createReadStream, existsSync } from 'node:fs';
import { appendFile, mkdir, rm } from 'node:fs/promises';
import { dirname } from 'node:path';
import { createInterface } from 'node:readline';
import type { NamedBiller, SheetApplied, SheetPreview } from '../../../contract/biller-desk.ts';
import { execute } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { data_file } from '../../frame/config.ts';
import { read_settings, save_failed, write_whole } from '../../frame/data-files.ts';
import { bad_input } from '../../frame/errors.ts';
import { write_json } from '../../frame/json.ts';
import { key_of, mkb_clean_row, type SheetRow } from './sheet-row.ts';
import { in_batches, places, type Stored, set_billers, stored_billers, unseen_billers } from './stored.ts';

/**
 * Caps each of the preview's three lists, while the counters go on: with 450 new billers, `new`
 * holds 300 names and `n_new` says 450.
 */
const MOST_LISTED = 300;

/**
 * The preview so far and what the next part needs from it: the keys of the rows already taken, and
 * the number of the part kept last.
 */
type Staged = SheetPreview & { seen: string[]; part: number };

const state_name = (admin_id: number) => `mkb_state_${admin_id}.json`;
const rows_file = (admin_id: number) => data_file(`mkb_stage_${admin_id}.ndjson`);
const staged = (admin_id: number) => read_settings(state_name(admin_id)) as Partial<Staged>;

/**
 * With `force` a file that does not exist is no error, so this may run before anything was
 * uploaded.
 */
const forget_sheet = (admin_id: number) =>
  Promise.all(
    [data_file(state_name(admin_id)), rows_file(admin_id)].map((file) => rm(file, { force: true })),
  );

const nothing_waits = () => bad_input('Upload the sheet again: nothing is waiting to be applied.');

const named = ({ op_id, name, category }: NamedBiller): NamedBiller => ({ op_id, name, category });

/**
 * The hash covers more columns than these three. When it differs and all three are equal, the
 * change lies elsewhere, for instance in `channel_limits` or `pay_modes`, and the last words stand
 * for that.
 */
function what_changed(row: SheetRow, old: Stored): string {
  const parts = { name: 'name', category: 'category', params: 'input fields' } as const;
  const changed = (['name', 'category', 'params'] as const).filter((column) => row[column] !== old[column]);
  return changed.map((column) => parts[column]).join(', ') || 'limits / modes';
}

/** Changes nothing in the catalogue. Of two rows for one biller the first counts. */
export async function mkb_preview_part(
  admin_id: number,
  sent: unknown[],
  part: number,
  last: boolean,
): Promise<SheetPreview> {
  // Removes rows and state together. Without a kept part `before` is -1, so only part 0 can
  // follow; after part 4 only part 5 can.
  if (part === 0) await forget_sheet(admin_id);
  const { seen: keys, part: before = -1, ...so_far } = staged(admin_id);
  // With a part lost, its billers would count as missing from the sheet.
  if (part !== before + 1) throw nothing_waits();
  // Later spreads win: zeros first, then the totals of earlier parts, then `done`, which becomes
  // true with the last part only. Applying refuses a sheet without it.
  const totals: SheetPreview = {
    ...{
      new: [],
      changed: [],
      missing: [],
      same: 0,
      bad: 0,
      n_new: 0,
      n_changed: 0,
      n_missing: 0,
      n_back: 0,
    },
    ...so_far,
    done: last,
  };
  const seen = new Set(keys);
  // The set is filled while the rows are read, so a repeat is dropped within this part as well as
  // across parts.
  const rows = sent.flatMap((one) => {
    const row = mkb_clean_row(one);
    if (!row || seen.has(key_of(row))) return [];
    seen.add(key_of(row));
    return [row];
  });
  // Unusable rows and repeats count alike: of 500 sent, 3 without an OpId and 2 repeats add 5.
  totals.bad += sent.length - rows.length;

  const stored = await stored_billers(rows);
  for (const row of rows) {
    const old = stored.get(key_of(row));
    if (!old) {
      if (++totals.n_new <= MOST_LISTED) totals.new.push(named(row));
    } else if (old.sheet_hash === row.sheet_hash) {
      totals.same += 1;
      // A biller that was marked as missing and returns unchanged counts in both `same` and
      // `n_back`.
      if (!old.in_sheet) totals.n_back += 1;
    } else if (++totals.n_changed <= MOST_LISTED)
      totals.changed.push({ ...named(row), what: what_changed(row, old) });
  }
  // Before the last part, billers still to come would look missing, so the comparison waits until
  // `seen` holds the keys of the whole sheet.
  const missing = last ? await unseen_billers(seen) : [];
  Object.assign(totals, { n_missing: missing.length, missing: missing.slice(0, MOST_LISTED).map(named) });

  await keep(admin_id, rows, { ...totals, part, seen: [...seen] }).catch(
    save_failed('Could not keep the sheet for the next step (folder not writable).', 'SERVER'),
  );
  return totals;
}

async function keep(admin_id: number, rows: SheetRow[], state: Staged): Promise<void> {
  await mkdir(dirname(rows_file(admin_id)), { recursive: true });
  // The rows go first and the state after them, so the part number moves on only once its rows are
  // in the file.
  await appendFile(rows_file(admin_id), rows.map((row) => `${write_json(row)}\n`).join(''), { mode: 0o640 });
  await write_whole(data_file(state_name(admin_id)), write_json(state), 0o640);
}

/**
 * Reads from the top and skips `offset` lines. One line beyond a full batch tells that more
 * follows: with offset 1500 and most 1500, a file of 3000 lines gives done, one of 3001 does not.
 */
async function staged_rows(admin_id: number, offset: number, most: number) {
  const file = createReadStream(rows_file(admin_id));
  const rows: SheetRow[] = [];
  let at = 0;
  try {
    for await (const line of createInterface({ input: file })) {
      if (rows.length === most) return { rows, done: false };
      if (at++ >= offset) rows.push(JSON.parse(line));
    }
    return { rows, done: true };
  } finally {
    // Leaving the loop early closes the line reader but not the stream under it, which would keep
    // the file open.
    file.destroy();
  }
}

/** Writes the sheet's columns and never the administrator's. Doing a part again changes nothing. */
export async function mkb_apply_part(admin_id: number, offset: number, batch = 1500): Promise<SheetApplied> {
  const { done: whole, seen } = staged(admin_id);
  if (!whole || !seen?.length || !existsSync(rows_file(admin_id))) throw nothing_waits();
  const { rows, done } = await staged_rows(admin_id, offset, batch);
  const stored = await stored_billers(rows);
  const applied = { added: 0, updated: 0, flagged: 0, next: offset + rows.length, done };
  const [fresh, returned]: [SheetRow[], number[]] = [[], []];
  for (const row of rows) {
    const old = stored.get(key_of(row));
    // A row written by an earlier run has the same hash now and is passed over. The hash does not
    // cover `in_sheet`, so a returned biller needs only that mark.
    if (old?.sheet_hash === row.sheet_hash) {
      if (!old.in_sheet) returned.push(old.id);
      continue;
    }
    fresh.push(row);
    applied[old ? 'updated' : 'added'] += 1;
    // Counts known billers whose input fields differ, the same condition that sets `needs_review`
    // in `write_rows`.
    if (old && old.params !== row.params) applied.flagged += 1;
  }
  for (const some of in_batches(fresh)) await write_rows(some);
  await set_billers('id', returned, 'in_sheet = 1');
  return applied;
}

/**
 * Needs at least one row, for the first gives the columns. All rows come from `mkb_clean_row`, so
 * their values stand in the same order.
 */
function write_rows(rows: SheetRow[]): Promise<number> {
  const columns = [...Object.keys(rows[0]!), 'updated_at'];
  // The two times fill `updated_at` and `created_at`. The latter is not among the updated columns,
  // so a known biller keeps its own.
  const values = rows.map((row) => [...Object.values(row), now(), now()]);
  // MySQL assigns from left to right, so `needs_review` must come before `params` is overwritten;
  // after it, old and new would always be equal. BINARY compares bytes, so a change of case counts
  // too. A flag once set stays set.
  return execute(
    `INSERT INTO mkb_billers (${columns.join()}, created_at) VALUES ${values.map(places).join()}
     ON DUPLICATE KEY UPDATE needs_review = needs_review OR BINARY params <> BINARY VALUES(params), in_sheet = 1,
       ${columns.map((column) => `${column} = VALUES(${column})`).join()}`,
    values.flat(),
  );
}

/** Billers are never deleted. Tells how many were marked as missing. */
export async function mkb_apply_finish(admin_id: number, mark_missing: boolean): Promise<number> {
  // Without `done`, `seen` may hold only some parts, and every biller of the others would be
  // marked as missing.
  const { seen, done } = staged(admin_id);
  const missing = mark_missing && done ? await unseen_billers(new Set(seen)) : [];
  await set_billers(
    'id',
    missing.map(({ id }) => id),
    'in_sheet = 0',
  );
  await execute(
    "INSERT IGNORE INTO mkb_categories (name, label) SELECT DISTINCT category, category FROM mkb_billers WHERE category <> ''",
  );
  // Comes last, since `seen` is read from these files; after it a further `mkb_apply_part` is
  // refused until a new upload.
  await forget_sheet(admin_id);
  return missing.length;
}
