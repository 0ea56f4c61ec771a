/*
 * Gives the office its views of the biller catalogue: totals with settings, a paged list, one
 * biller in detail, and an export. List and export build their condition with the same filter, so
 * the file holds what the list finds. The FLAGS fragments serve both that filter and the totals,
 * which keeps the two in step. The queries here only read; named_biller is exported for handlers
 * that need the biller behind a sent id.
 */
import {
  type Biller,
  type BillerDetail,
  type CatalogueState,
  type DeskCategory,
  EXPORTED_COLUMNS,
} from '../../../contract/biller-desk.ts';
import { BBPS_CATEGORIES } from '../../../contract/bills.ts';
import { all_of, type Condition } from '../../database/conditions.ts';
import { fetch_all, fetch_one, fetch_value } from '../../database/sql.ts';
import { count_if } from '../../database/sums.ts';
import { ApiException, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { like, param, param_int } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { inputs_of } from '../catalogue/billers.ts';
import { mkb_settings } from '../catalogue/settings.ts';
import { places } from './stored.ts';

const PAGE = 50;

/**
 * These fragments go into the SQL unchanged. The nocomm one holds an OR, so it needs brackets when
 * joined by AND, as mkb_state does.
 */
const FLAGS = {
  review: 'needs_review = 1',
  missing: 'in_sheet = 0',
  nocomm: "comm_type = '' OR comm_rate IS NULL",
  linked: "link_operator <> ''",
};

export async function named_biller(): Promise<Biller> {
  const biller = await fetch_one<Biller>('SELECT * FROM mkb_billers WHERE id = ?', [param_int('id')]);
  if (!biller) throw new ApiException('Biller not found.', 'NOT_FOUND', 404);
  return biller;
}

/**
 * An unknown flag is ignored. Values stay apart from the SQL as placeholders, and callers must
 * pass them in the same order.
 */
function filter(): Condition {
  const [search, category, active, flag] = [
    param('q'),
    param('category'),
    param('active'),
    own(FLAGS, param('flag')),
  ];
  const conditions: Condition[] = [];
  // CONCAT_WS skips NULL columns, so a biller without a label can still be found by name.
  if (search) conditions.push(["CONCAT_WS(' ', name, label, op_id, biller_id) LIKE ?", like(search)]);
  if (category) conditions.push(['category = ?', category]);
  // The text "0" is not empty, so it does filter, for inactive billers; only an empty value means
  // both.
  if (active) conditions.push(['active = ?', Number(active === '1')]);
  if (flag) conditions.push([flag]);
  return all_of(conditions);
}

export const list_actions: Actions = {
  async mkb_state() {
    // no_comm counts active billers only, whereas the nocomm flag alone finds inactive ones too.
    const counts = await fetch_one<CatalogueState['counts']>(
      `SELECT COUNT(*) AS billers, ${count_if('active')} AS active, ${count_if(FLAGS.review)} AS review,
         ${count_if(FLAGS.missing)} AS missing, ${count_if(FLAGS.linked)} AS linked,
         ${count_if(`active AND (${FLAGS.nocomm})`)} AS no_comm
       FROM mkb_billers`,
    );
    // The left join keeps categories without billers, and COUNT(b.id) gives them 0.
    const categories = await fetch_all<DeskCategory>(
      `SELECT c.name, c.label, c.sort, c.active, COUNT(b.id) AS total, ${count_if('b.active')} AS on_count
       FROM mkb_categories c LEFT JOIN mkb_billers b ON b.category = c.name GROUP BY c.name ORDER BY c.sort, c.name`,
    );
    // An aggregate without GROUP BY returns one row even for an empty table, so counts is there.
    return out(true, 'Successfully', {
      counts: counts!,
      settings: mkb_settings(),
      categories,
    } satisfies CatalogueState);
  },

  async mkb_list() {
    const [where, ...values] = filter();
    const total = Number(await fetch_value(`SELECT COUNT(*) FROM mkb_billers WHERE ${where}`, values));
    // 101 billers make 3 pages, and none still make 1. A page past the end falls back to the last.
    const pages = Math.max(1, Math.ceil(total / PAGE));
    const page = Math.min(pages, Math.max(1, param_int('page', 1)));
    // The id settles equal names, so a biller does not slip between pages.
    const rows = await fetch_all(
      `SELECT id, op_id, name, label, category, fetch_req, exactness, comm_type, comm_rate, cust_type, cust_rate,
         link_operator, active, needs_review, in_sheet
       FROM mkb_billers WHERE ${where} ORDER BY name, id LIMIT ${PAGE} OFFSET ?`,
      [...values, (page - 1) * PAGE],
    );
    return out(true, 'Successfully', rows, { page, pages, total });
  },

  async mkb_get() {
    const biller = await named_biller();
    // The comparison with 0 is false, and so sorts first, for operators whose name holds the first
    // word of the biller's name. "Gas g1" brings names with "Gas" to the top.
    const suggest = await fetch_all<BillerDetail['suggest'][number]>(
      `SELECT operator_id, operator_name, operator_type FROM operator_code WHERE operator_type IN ${places(BBPS_CATEGORIES)}
       ORDER BY LOCATE(SUBSTRING_INDEX(?, ' ', 1), operator_name) = 0, operator_name LIMIT 200`,
      [...BBPS_CATEGORIES, biller.name],
    );
    return out(true, 'Successfully', {
      ...biller,
      params: inputs_of(biller),
      suggest,
    } satisfies BillerDetail);
  },

  /** All that the list's filter finds, which is every biller where none is sent. */
  async mkb_export() {
    const [where, ...values] = filter();
    const columns = EXPORTED_COLUMNS.join();
    const rows = await fetch_all(
      `SELECT ${columns} FROM mkb_billers WHERE ${where} ORDER BY category, name`,
      values,
    );
    return out(true, 'Successfully', rows);
  },
};
