/*
 * Answers the gift desk's requests about Hubble brands: it lists them with counts, starts the
 * brand and picture syncs, sets discounts and switches, and edits the list of users kept for a
 * brand. The single and the bulk change both end in hbl_brand_set, which returns a refusal as
 * text; the single change throws that text, the bulk change counts the brand as skipped. The
 * functions that change something write the admin log after the change, so an error thrown before
 * that point skips the log.
 */
import { type BrandsState, type DeskBrand, sold_by_hubble } from '../../../contract/gift-desk.ts';
import { maybe_paise, rupees } from '../../../contract/money.ts';
import { atomic, execute, fetch_all, fetch_one } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { bad_input, found, out } from '../../frame/answer.ts';
import { outside } from '../../frame/config.ts';
import { param, param_list, search_param } from '../../frame/input.ts';
import { SOLD_BY_HUBBLE } from '../../routing/hubble/orders.ts';
import { hbl_keys } from '../../routing/hubble/store.ts';
import { ALL_BRANDS, hbl_access_map } from '../catalogue/access.ts';
import { type Brand, brands_where, gc_brand, texts_in } from '../catalogue/brands.ts';
import { hbl_fetch_logos, hbl_small_sweep } from '../catalogue/downloads.ts';
import { FAILED, hbl_logo_url } from '../catalogue/pictures.ts';
import { hbl_sync_brands } from '../catalogue/sync.ts';

/**
 * Spreads the stored row into the answer, after taking out amounts, cats and the three file names
 * so that they don't travel with it. The file names come back as picture addresses, and a min or
 * max of 0 becomes null.
 */
function listed(
  { amounts: _, cats, thumb_file, logo_file, icon_file, ...brand }: Brand,
  users: number,
): DeskBrand {
  const whole = (file: string) => hbl_logo_url(file, false);
  return {
    ...brand,
    categories: cats,
    tags: texts_in(brand.tags).slice(0, 12),
    min: brand.min || null,
    max: brand.max || null,
    logo: hbl_logo_url(thumb_file),
    pics: { thumb: whole(thumb_file), logo: whole(logo_file), icon: whole(icon_file) },
    users,
  };
}

export async function hubble_brands() {
  const [lists, keys] = [await hbl_access_map(), await hbl_keys('live')];
  // Aggregates without GROUP BY return one row even from an empty table, which is why the "!"
  // holds; the counts are then 0 and last_sync is null. COUNT skips NULL, so each IF or NULLIF
  // turns the rows that must not count into NULL. A picture marked FAILED counts as missing, just
  // like an empty name.
  const { last_sync, ...counts } = (await fetch_one<BrandsState['counts'] & { last_sync: string | null }>(
    `SELECT COUNT(*) AS total, COUNT(IF(${SOLD_BY_HUBBLE}, 1, NULL)) AS active, COUNT(NULLIF(enabled, 0)) AS enabled,
       COUNT(IF(thumb_file IN ('', '${FAILED}'), 1, NULL)) AS nologo, MAX(synced_at) AS last_sync FROM hubble_brands`,
  ))!;
  // A brand without an entry in the access map shows 0 users. The live secret itself stays out of
  // the answer, which says only whether one is stored.
  const state: BrandsState = {
    rows: (await brands_where('TRUE')).map((brand) => listed(brand, lists.get(brand.id)?.size ?? 0)),
    counts: { ...counts, small_left: await hbl_small_sweep(0) },
    last_sync: last_sync ?? '',
    users_all: lists.get(ALL_BRANDS)?.size ?? 0,
    live_client_id: keys.clientId,
    has_live_secret: keys.clientSecret !== '',
  };
  return found(state);
}

function pictures_left(count: number): string {
  if (count === 0) return 'No picture is waiting.';
  const next = outside('hubble_pictures') ? 'press Pictures' : 'local.json needs the address hubble_pictures';
  return `Pictures still waiting: ${count} (${next}).`;
}

export async function hubble_sync() {
  const read = await hbl_sync_brands();
  // The whole result of the sync goes into the log and the answer, while the sentence names just
  // its counts.
  await admin_log(await acting(), 'hubble_sync', '', read);
  const words = `${read.total} brands stored, ${read.new} new, ${read.gone} no longer sent.`;
  return out(true, `${words} ${pictures_left(read.logos_left)}`, read);
}

export async function hubble_logos() {
  const left = await hbl_fetch_logos();
  await admin_log(await acting(), 'hubble_logos', '', { left });
  return out(true, pictures_left(left), { left });
}

/**
 * Throws for an unknown id, so callers get a real brand and need no null check of their own.
 */
async function known_brand(id: string): Promise<Brand> {
  const brand = await gc_brand(id);
  if (!brand) throw bad_input('Brand not found.');
  return brand;
}

/** Null when none is typed. */
function typed_discount(): string | null {
  // An empty field returns null here, but a typed "0" goes on to the range check and is refused.
  if (!param('discount_pct')) return null;
  const percent = maybe_paise(param('discount_pct'));
  // The percentage is read by the money parser and so counted in hundredths: 7.5 becomes 750, and
  // 100_00 is 100 percent. Text the parser can't read gives null and is refused too.
  if (percent === null || percent <= 0 || percent > 100_00)
    throw bad_input('Discount must be more than 0 and at most 100.');
  return rupees(percent);
}

/** Stores the two switches, or tells why it must not. Switching off is always allowed. */
async function hbl_brand_set(brand: Brand, discount: string | null, enabled: boolean): Promise<string> {
  // Number(null) is 0, so a missing discount and a stored zero are both refused by this one test.
  if (enabled && !Number(discount)) return 'Enter the Hubble discount of this brand before turning it on.';
  if (enabled && !sold_by_hubble(brand))
    return 'Hubble does not sell this brand now, it cannot be turned on.';
  // Both columns are written each time. A caller that means to change one must pass the present
  // value of the other, and a null discount wipes the stored one.
  await execute('UPDATE hubble_brands SET discount_pct = ?, enabled = ? WHERE id = ?', [
    discount,
    Number(enabled),
    brand.id,
  ]);
  // The empty text means the change was stored; both callers test for it.
  return '';
}

export async function hubble_brand_set() {
  const [brand, discount, enabled] = [
    await known_brand(param('id')),
    typed_discount(),
    param('enabled') === '1',
  ];
  // With the switch off, an empty discount field clears the stored discount. With the switch on,
  // the same empty field is refused.
  const refusal = await hbl_brand_set(brand, discount, enabled);
  if (refusal) throw bad_input(refusal);
  await admin_log(await acting(), 'hubble_brand_set', brand.title, { discount, enabled });
  return out(true, 'Saved.');
}

export async function hubble_bulk() {
  // Repeated ids are dropped because the skipped count is taken from the length of this list. The
  // ids 7, 7 and 9 count as two brands.
  const [ids, op] = [[...new Set(param_list('ids'))], param('op')];
  // The check for an empty list also protects the query below, since IN () is not valid SQL.
  if (ids.length === 0 || !['on', 'off', 'discount'].includes(op))
    throw bad_input('Choose the brands and what to do.');
  const discount = op === 'discount' ? typed_discount() : null;
  // typed_discount accepts an empty field as "none", but this operation can't do without a number.
  if (op === 'discount' && !discount) throw bad_input('Discount must be more than 0 and at most 100.');
  // A refusal is a returned text and not an exception, so one refused brand doesn't stop the
  // others in the same atomic block.
  const done = await atomic(async () => {
    let changed = 0;
    for (const brand of await brands_where(`id IN (${ids.map(() => '?').join()})`, ids, ids.length)) {
      // Setting a discount keeps the present switch, and switching keeps the stored discount. A
      // brand that is on but no longer sold is therefore refused even when only its discount would
      // change.
      const enabled = op === 'discount' ? brand.enabled === 1 : op === 'on';
      if (!(await hbl_brand_set(brand, discount ?? brand.discount_pct, enabled))) changed += 1;
    }
    return changed;
  });
  // Ids that match no brand land here too: with 5 different ids, 4 rows found and 1 of them
  // refused, done is 3 and skipped is 2.
  const skipped = ids.length - done;
  await admin_log(await acting(), 'hubble_bulk', op, { done, skipped, discount });
  const what = op === 'discount' ? `set to ${Number(discount)}%` : `turned ${op}`;
  const left = skipped > 0 ? ` ${skipped} skipped: no discount, or not sold by Hubble.` : '';
  return out(true, `${done} ${done === 1 ? 'brand' : 'brands'} ${what}.${left}`, { done, skipped });
}

/**
 * ALL_BRANDS is no brand id but the mark for the list that covers all brands, so it passes without
 * a lookup.
 */
const named_scope = async (): Promise<string> =>
  param('brand_id') === ALL_BRANDS ? ALL_BRANDS : (await known_brand(param('brand_id'))).id;

/**
 * The inner join leaves out access rows whose user is not in loginusers.
 */
export const hubble_access_get = async () =>
  found(
    await fetch_all(
      `SELECT u.username, u.owner_name AS name FROM hubble_access a JOIN loginusers u ON u.id = a.user_id
       WHERE a.brand_id = ? ORDER BY u.username`,
      [await named_scope()],
    ),
  );

export async function hubble_access_set() {
  const [scope, what, username] = [await named_scope(), param('what'), search_param('username')];
  // Clearing empties the list of this scope alone and needs no username.
  if (what === 'clear') await execute('DELETE FROM hubble_access WHERE brand_id = ?', [scope]);
  else if (what === 'add' || what === 'del') {
    const user = await account_by_username(username);
    if (!user) throw bad_input('User not found.');
    // Both statements take the brand first and the user second, so one list of values serves
    // either. IGNORE lets an insert that meets an existing unique key pass without an error.
    await execute(
      what === 'add'
        ? 'INSERT IGNORE INTO hubble_access (brand_id, user_id, added_at) VALUES (?, ?, NOW())'
        : 'DELETE FROM hubble_access WHERE brand_id = ? AND user_id = ?',
      [scope, user.id],
    );
  } else throw bad_input('Choose what to do with the list.');
  await admin_log(await acting(), 'hubble_access_set', scope, { what, username });
  return out(true, 'Saved.');
}
