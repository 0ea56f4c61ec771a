/*
 * Reads the catalogue's billers, their input fields and their value lists from the database.
 * Listing, counting and the lookup of a single biller share one ON_SALE condition, so a biller
 * that drops out of the list can no longer be used by its id either.
 */
import type { Biller, BillerInput } from '../../../contract/biller-desk.ts';
import type { CatalogueCategory, Charge, ListItem } from '../../../contract/bills.ts';
import { exists, fetch_all, fetch_one, fetch_value } from '../../database/sql.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { like } from '../../frame/input.ts';
import { read_list } from '../../frame/json.ts';

/** The billers `b` that reach customers, with their categories `c`. */
const ON_SALE = `mkb_billers b JOIN mkb_categories c ON c.name = b.category
  WHERE c.active = 1 AND b.active = 1 AND b.needs_review = 0 AND b.in_sheet = 1`;

const MKBILL_PAGE = 40;

/** Nobody scrolls through more billers than these. */
const MOST_UNSEARCHED = 300;

export const categories_on_sale = (): Promise<CatalogueCategory[]> =>
  fetch_all(
    `SELECT c.name, c.label, c.sort, COUNT(*) AS billers FROM ${ON_SALE} GROUP BY c.name ORDER BY c.sort, c.label`,
  );

export async function billers_on_sale(category: string, search: string, page: number) {
  if (!(await exists('mkb_categories WHERE name = ? AND active = 1', [category])))
    throw bad_input('This category is not available now.');
  const total = await fetch_value<number>(`SELECT COUNT(*) FROM ${ON_SALE} AND c.name = ?`, [category]);
  // Answered as a success with need_search, so the caller can ask for a name. The length is in
  // bytes: a single letter of three bytes is enough.
  if (Number(total) > MOST_UNSEARCHED && Buffer.byteLength(search) < 3)
    return out(true, 'Type at least 3 letters of the name.', [], { total, need_search: true });
  // Page 3 skips 80 rows, and page 0 or below counts as page 1. The id breaks ties between equal
  // names, so that rows do not shift between pages.
  const rows = await fetch_all(
    `SELECT b.id, IF(b.label = '', b.name, b.label) AS name FROM ${ON_SALE}
       AND c.name = ? AND (b.name LIKE ? OR b.label LIKE ?) ORDER BY 2, b.id LIMIT ${MKBILL_PAGE} OFFSET ?`,
    [category, like(search), like(search), (Math.min(Math.max(page, 1), 10_000) - 1) * MKBILL_PAGE],
  );
  // total counts the whole category, not the matches. A last page of exactly 40 rows still says
  // more, and the next one is then empty.
  return out(true, 'Successfully', rows, { total, more: rows.length === MKBILL_PAGE });
}

export async function usable_biller(id: number): Promise<Biller> {
  const biller = await fetch_one<Biller>(`SELECT b.* FROM ${ON_SALE} AND b.id = ?`, [id]);
  if (!biller) throw new ApiException('This biller is not available now.', 'BAD_OPERATOR');
  return biller;
}

export const inputs_of = ({ params }: Pick<Biller, 'params'>) => read_list<BillerInput>(params);

export const value_list = async (name: string) =>
  read_list<ListItem>(
    (await fetch_value<string>('SELECT items FROM mkb_lists WHERE name = ?', [name])) ?? null,
  );

export const shown_name = ({ label, name }: Biller): string => label || name;

/**
 * Any other wording, an empty one included, means that the bill is fetched.
 */
export const mkbill_fetches = ({ fetch_req }: Biller): boolean =>
  !['not_supported', 'not required'].includes(fetch_req.toLowerCase());

export const charge_of = ({ cust_type, cust_rate }: Biller): Charge => ({
  charge_type: cust_type,
  charge_rate: Number(cust_rate),
});
