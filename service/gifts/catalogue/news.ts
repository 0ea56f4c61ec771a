// What Hubble announces about its brands between two reads of the catalogue.

import { money } from '../../../contract/money.ts';
import { atomic, execute, fetch_all, fetch_one, fetch_value } from '../../database/sql.ts';
import { is_day, now, today } from '../../frame/clock.ts';
import { as_number, is_record, number_in, read_record, text_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { status_word } from '../../routing/hubble/orders.ts';
import { is_brand_id } from './brands.ts';
import { read_brands } from './sync.ts';

type Body = Record<string, unknown>;

const day_in = (body: Body, name: string) => /^\d{4}-\d\d-\d\d/.exec(text_in(body, name))?.[0];

export async function gh_discount(body: Body): Promise<string> {
  const [id, percent] = [text_in(body, 'brandId'), number_in(body, 'subventionPercentage') ?? -1];
  const [from, to] = [day_in(body, 'validFrom') ?? today(), day_in(body, 'validTo')];
  if (!is_brand_id(id) || percent < 0 || percent > 100 || ![from, to ?? from].every(is_day))
    return 'bad discount data';
  await execute(
    'REPLACE INTO hubble_discounts (brand_id, valid_from, valid_to, pct, received_at) VALUES (?, ?, ?, ?, ?)',
    [id, from, to ?? null, money(percent), now()],
  );
  await gh_apply_discounts(id);
  return `discount of ${id}: ${percent}% from ${from}${to ? ` to ${to}` : ''}`;
}

/** Gives each brand with announced periods the discount of today, and tells how many changed. */
export async function gh_apply_discounts(brand_id?: string): Promise<number> {
  const brands = brand_id
    ? [{ brand_id }]
    : await fetch_all<{ brand_id: string }>('SELECT DISTINCT brand_id FROM hubble_discounts');
  let changed = 0;
  for (const brand of brands) changed += await atomic(() => apply_discount(brand.brand_id, today()));
  return changed;
}

async function apply_discount(id: string, day: string): Promise<number> {
  // The job and a webhook take turns, so that neither writes what the other has just outdated.
  await fetch_one('SELECT 1 FROM hubble_brands WHERE id = ? FOR UPDATE', [id]);
  const valid = await fetch_value<string>(
    `SELECT pct FROM hubble_discounts WHERE brand_id = ? AND ? BETWEEN valid_from AND COALESCE(valid_to, ?)
     ORDER BY valid_from DESC LIMIT 1`,
    [id, day, day],
  );
  if (valid !== undefined)
    return execute(
      `UPDATE hubble_brands SET usual_pct = IF(discount_pct <=> ?, usual_pct, COALESCE(usual_pct, discount_pct, 0)),
         discount_pct = ? WHERE id = ?`,
      [valid, valid, id],
    );
  // An ended period takes the brand off sale once, or it would wipe every discount that is given later.
  const ended = await execute(
    'UPDATE hubble_discounts SET is_over = 1 WHERE brand_id = ? AND valid_to < ? AND is_over = 0',
    [id, day],
  );
  return ended > 0 ? execute('UPDATE hubble_brands SET discount_pct = NULL WHERE id = ?', [id]) : 0;
}

/**
 * Puts the brands whose announced discount has ended back on sale, at what the catalogue says by now or else at what the
 * office had typed before, and tells how many there were. Until it can be read they stay off sale. All other brands keep
 * what the office has typed.
 */
export async function gh_usual_discounts(): Promise<number> {
  const over = await fetch_all<{ brand_id: string }>(
    'SELECT DISTINCT brand_id FROM hubble_discounts WHERE is_over = 1',
  );
  if (over.length === 0) return 0;
  const catalogue = new Map((await read_brands()).map(({ id, hubble_pct }) => [id, hubble_pct]));
  for (const { brand_id } of over)
    await atomic(async () => {
      const usual = catalogue.get(brand_id) ?? null;
      await execute(
        `UPDATE hubble_brands SET hubble_pct = ?, discount_pct = COALESCE(discount_pct, ?, NULLIF(usual_pct, 0)),
           usual_pct = NULL WHERE id = ?`,
        [usual, usual, brand_id],
      );
      await execute('DELETE FROM hubble_discounts WHERE brand_id = ? AND is_over = 1', [brand_id]);
    });
  return over.length;
}

export const BRAND_WORDS = ['ACTIVE', 'INACTIVE'];

/** Brands are added only by a read of the catalogue. */
export const gh_brand = (body: Body): Promise<string> =>
  atomic(async () => {
    const [id, word] = [text_in(body, 'id'), status_word(body)];
    const brand = await fetch_one<{ amounts: string | null }>(
      'SELECT amounts FROM hubble_brands WHERE id = ? FOR UPDATE',
      [is_brand_id(id) ? id : null],
    );
    if (!brand) return `brand ${cut(id, 40)} is not in the catalogue yet`;
    const sent = Object.entries(is_record(body.amountRestrictions) ? body.amountRestrictions : {});
    const bounds = sent.filter(([, value]) => value === null || as_number(value) !== null);
    const amounts = { ...read_record(brand.amounts ?? ''), ...Object.fromEntries(bounds) };
    if ('denominations' in body)
      amounts.denominations = Array.isArray(body.denominations)
        ? body.denominations.map(as_number).filter((amount) => amount !== null)
        : null;
    await execute(
      'UPDATE hubble_brands SET amounts = ?, status = COALESCE(?, status), denom_type = COALESCE(?, denom_type) WHERE id = ?',
      [
        write_json(amounts),
        BRAND_WORDS.includes(word) ? word : null,
        cut(text_in(body, 'denominationType'), 12) || null,
        id,
      ],
    );
    return `brand ${id} ${word}`.trim();
  });
