// Reads Hubble's catalogue into ours. Whether we sell a brand stays our own switch.

import { maybe_paise, rupees } from '../../../contract/money.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, execute, fetch_all, type Row } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { is_record, number_in, text_in, value_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { hbl_call, hbl_why } from '../../routing/hubble/client.ts';
import { status_word } from '../../routing/hubble/orders.ts';
import { hbl_env } from '../../routing/hubble/store.ts';
import { is_brand_id } from './brands.ts';
import { hbl_fetch_logos } from './downloads.ts';
import { KINDS } from './pictures.ts';

const PRODUCTS = '/v1/partners/products';
const MOST_PAGES = 30;

const failed = (words: string) => new ApiException(words, 'PROVIDER');

/**
 * The first page is asked for without a query, and each later one by the cursor of the page
 * before: pageNo 2 with limit 50 gives "?pageNo=2&limit=50". An empty page or a cursor without a
 * next number ends the reading. One failed page throws away all that came before, so the caller
 * never takes a part for the whole.
 */
async function read_products(): Promise<unknown[]> {
  const products: unknown[] = [];
  for (let page = 1, path = PRODUCTS; page <= MOST_PAGES; page++) {
    const answer = await hbl_call('brands', path, undefined, 90);
    const sent = value_in(answer.data, 'data');
    if (answer.http !== 200 || !Array.isArray(sent))
      throw failed(`Could not read the brand list. ${hbl_why(answer)}`);
    products.push(...sent);
    const next = number_in(answer.data, 'nextCursor.pageNo');
    if (!next || sent.length === 0) break;
    path = `${PRODUCTS}?pageNo=${next}&limit=${number_in(answer.data, 'nextCursor.limit') ?? 100}`;
  }
  return products;
}

/** Null for what is missing or empty. */
const hbl_json = (value: unknown): string | null => {
  // A missing value is written as an empty list, so it ends as null like an empty list or object.
  const text = write_json(value ?? []);
  return ['[]', '{}'].includes(text) ? null : text;
};

type BrandRow = Row & { id: string; title: string; hubble_pct: string | null };

function brand_row(product: Record<string, unknown>): BrandRow {
  const text = (name: string, most: number) => cut(text_in(product, name).trim(), most);
  // The icon stands in for a missing thumbnail, and the thumbnail in turn for a missing logo.
  const thumb_src = text('thumbnailUrl', 600) || text('iconImageUrl', 600);
  // Fractions are cut off, and a number of 32,768 or more in either direction is stored as null.
  const months = number_in(product, 'voucherExpiryInMonths');
  // Counted in hundredths, so 4.5 percent is 450 and the upper bound 100_00 is 100 percent. Zero
  // and whatever lies outside become null, which leaves the discount of a known brand alone.
  const discount = maybe_paise(product.discountPercentage);
  return {
    id: text_in(product, 'id'),
    title: text('title', 150),
    status: status_word(product) === 'ACTIVE' ? 'ACTIVE' : 'INACTIVE',
    listed: 1,
    categories: hbl_json(product.category ?? product.categories),
    tags: hbl_json(product.tags),
    descr: text_in(product, 'brandDescription'),
    denom_type: text('denominationType', 12),
    card_type: text('cardType', 30),
    redemption: text('redemptionType', 20),
    amounts: is_record(product.amountRestrictions) ? hbl_json(product.amountRestrictions) : null,
    tnc_short: hbl_json(product.termsAndConditions),
    tnc_full: hbl_json(product.tncDetailed),
    howto: hbl_json(product.howToUseInstructions),
    store_url: text('storeLocatorUrl', 500),
    can_balance: Number(product.canBalanceBeFetched === true),
    expiry_months: months !== null && Math.abs(months) < 32_768 ? Math.trunc(months) : null,
    thumb_src,
    logo_src: text('logoUrl', 600) || thumb_src,
    icon_src: text('iconImageUrl', 600),
    hubble_pct: discount !== null && discount > 0 && discount <= 100_00 ? rupees(discount) : null,
    raw: write_json(product),
  };
}

/** The whole catalogue, or a failure. */
export async function read_brands(): Promise<BrandRow[]> {
  hbl_env('live');
  const products = await read_products();
  if (products.length === 0) throw failed('Hubble sent an empty brand list, so nothing was changed.');
  // Ids that do not fit are left out here, because the pictures' file names are built from them.
  const rows = products
    .filter(is_record)
    .map(brand_row)
    .filter(({ id, title }) => is_brand_id(id) && title !== '');
  // Without this the list of ids in `hbl_sync_brands` could be empty, and its NOT IN needs at
  // least one.
  if (rows.length === 0) throw failed('The brand list had no usable brand, so nothing was changed.');
  return rows;
}

/**
 * Inserts a new brand with the catalogue's discount or updates the known one. The update leaves
 * enabled and created_at alone, as neither is a column of the row, and touches discount_pct only
 * when the catalogue names a discount.
 */
async function store(row: Row, synced_at: string): Promise<void> {
  const [sql, values] = insertion('hubble_brands', {
    ...row,
    discount_pct: row.hubble_pct ?? null,
    created_at: synced_at,
    synced_at,
  });
  // The files come first: they are compared with the address that they were fetched from.
  const changes = [
    ...KINDS.map((kind) => `${kind}_file = IF(BINARY ${kind}_src = VALUES(${kind}_src), ${kind}_file, '')`),
    ...[...Object.keys(row), 'synced_at'].map((column) => `${column} = VALUES(${column})`),
    'discount_pct = COALESCE(VALUES(hubble_pct), discount_pct)',
  ];
  await execute(`${sql} ON DUPLICATE KEY UPDATE ${changes.join(', ')}`, values);
}

/** Nothing is stored before the last page has come. Gone is what this read did not bring, whatever another one does meanwhile. */
export async function hbl_sync_brands() {
  // Taken before the first page, so that all rows of a read bear the same time, that of its
  // beginning.
  const begun = now();
  const rows = await read_brands();
  // A brand that came on two pages is stored twice but counted once.
  const ids = [...new Set(rows.map(({ id }) => id))];
  // Asked before anything is stored, or no brand would count as new.
  const known = new Set(
    (await fetch_all<{ id: string }>('SELECT id FROM hubble_brands')).map(({ id }) => id),
  );
  // All rows and the unlisting take effect together or not at all. Brands that were unlisted
  // before are not counted again.
  const gone = await atomic(async () => {
    for (const row of rows) await store(row, begun);
    return execute(`UPDATE hubble_brands SET listed = 0 WHERE id NOT IN (${ids.map(() => '?').join()})`, ids);
  });
  const fresh = ids.filter((id) => !known.has(id)).length;
  // The pictures wait until the transaction is over, since fetching them may take 20 seconds or
  // more and would keep the rows locked.
  return { total: ids.length, new: fresh, gone, logos_left: await hbl_fetch_logos() };
}
