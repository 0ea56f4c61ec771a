/*
 * Reads brands out of `hubble_brands` and decides which of them a user may see or buy. Rows come
 * through `brands_where` or `gc_brand`, which both add the categories and the smallest and largest
 * amount. The access lists are applied afterwards in code, by `brands_for` to a list and by
 * `go_sellable` to one brand.
 */
import { fetch_all, fetch_one, type Value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { read_list } from '../../frame/json.ts';
import { amount_rules } from '../../routing/hubble/lines.ts';
import { SOLD_BY_HUBBLE } from '../../routing/hubble/orders.ts';
import { hbl_allowed } from './access.ts';

/** What lists read of a row of `hubble_brands`: its long texts are left where they are. */
const COLUMNS = `id, title, status, listed, categories, tags, denom_type, card_type, redemption, amounts,
  thumb_file, logo_file, icon_file, enabled, discount_pct, hubble_pct, synced_at`;

type BrandRow = Record<'id' | 'title' | 'status' | 'denom_type' | 'card_type' | 'redemption', string> &
  Record<'thumb_file' | 'logo_file' | 'icon_file', string> &
  Record<'categories' | 'tags' | 'amounts' | 'discount_pct' | 'hubble_pct' | 'synced_at', string | null> &
  Record<'listed' | 'enabled', number>;

export type Brand = BrandRow & { cats: string[]; min: number; max: number };

/** It becomes part of a file's name. */
export const is_brand_id = (text: string): boolean => /^[\w-]{6,40}$/.test(text);

/** Hubble's own advertising, which stands among the categories. */
const MARKETING = ['POPULAR_BRANDS', 'TOP_BRANDS'];

/**
 * Empty texts, zeros and nested values fall out, and numbers become texts: ["A", 7, 0, {}] gives A
 * and 7.
 */
export const texts_in = (json: string | null): string[] =>
  read_list(json).flatMap((one) => (one && typeof one !== 'object' ? String(one) : []));

const gc_cats = (json: string | null): string[] => texts_in(json).filter((code) => !MARKETING.includes(code));

function gc_brand_row(row: BrandRow): Brand {
  // A bound for a single card goes before one for the whole order; 0 means that neither is known.
  const { min_card, min_order, max_card, max_order } = amount_rules(row.amounts);
  return {
    ...row,
    cats: gc_cats(row.categories),
    min: min_card ?? min_order ?? 0,
    max: max_card ?? max_order ?? 0,
  };
}

/** By title. */
export async function brands_where(condition: string, values: Value[] = [], most = 900): Promise<Brand[]> {
  // The condition is put into the SQL as it stands, and its question marks take the values in
  // order. The id settles the order of equal titles.
  const rows = await fetch_all<BrandRow>(
    `SELECT ${COLUMNS} FROM hubble_brands WHERE ${condition} ORDER BY title, id LIMIT ${most}`,
    values,
  );
  return rows.map(gc_brand_row);
}

/**
 * Only the id is bound, so the condition must have no question mark of its own.
 */
export async function gc_brand(id: string, condition = 'TRUE'): Promise<Brand | undefined> {
  const row = await fetch_one<BrandRow>(
    `SELECT ${COLUMNS} FROM hubble_brands WHERE id = ? AND ${condition}`,
    [id],
  );
  return row && gc_brand_row(row);
}

export const SWITCHED_ON = `${SOLD_BY_HUBBLE} AND enabled = 1`;
/**
 * A discount of NULL fails this comparison too, which is how an ended period takes a brand off
 * sale.
 */
export const ON_SALE = `${SWITCHED_ON} AND discount_pct > 0`;

/** The brands that the access lists leave to the user. */
export async function brands_for(user: Pick<Account, 'id'>, condition: string, values: Value[] = []) {
  // The limit of 700 counts before the access lists do, so fewer may come back.
  const allowed = await hbl_allowed(user);
  return (await brands_where(condition, values, 700)).filter(({ id }) => allowed(id));
}

/** The brand, if this user can buy it now. */
export async function go_sellable(user: Pick<Account, 'id'>, id: string): Promise<Brand> {
  // A brand that is closed to the user gives the same 404 as one that is off sale or unknown.
  const brand = await gc_brand(id, ON_SALE);
  if (brand && (await hbl_allowed(user))(brand.id)) return brand;
  throw new ApiException('This gift card is not available now.', 'NOT_FOUND', 404);
}
