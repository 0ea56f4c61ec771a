// The catalogue as one buyer sees it: with what he earns himself, and nothing of anybody else's.

import type { GiftBrandDetail, GiftBrandSummary } from '../../contract/gifts.ts';
import { fetch_one, type Value } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { read_list, read_record } from '../frame/json.ts';
import { service_on } from '../frame/switches.ts';
import { amount_rules } from '../routing/hubble/lines.ts';
import { type Brand, brands_for, go_sellable, ON_SALE, SWITCHED_ON, texts_in } from './catalogue/brands.ts';
import { go_clean } from './catalogue/clean.ts';
import { hbl_logo_url } from './catalogue/pictures.ts';
import { gc_effect, gc_load_rules, gc_pick, type Rules } from './rules/prices.ts';

type Buyer = Pick<Account, 'id' | 'plan_name'>;

/**
 * The plan and the brand decide which rule gc_pick takes, and gc_effect turns it into the effect,
 * mode and rate that the functions below pick out. Brand fields are copied one by one, so a new
 * field on Brand does not reach a buyer until it is named here.
 */
const summary = (brand: Brand, user: Buyer, rules: Rules): GiftBrandSummary => ({
  id: brand.id,
  title: brand.title,
  cats: brand.cats,
  denom: brand.denom_type,
  redemption: brand.redemption,
  min: brand.min,
  max: brand.max,
  ...gc_effect(gc_pick(rules, user.plan_name, brand), brand.discount_pct),
  logo: hbl_logo_url(brand.thumb_file),
  mark: hbl_logo_url(brand.logo_file),
});

/**
 * The condition becomes part of the SQL text, so a caller puts question marks in it and hands over
 * the values in the same order.
 */
export async function go_catalog(user: Buyer, condition = ON_SALE, values: Value[] = []) {
  // The rules are loaded once for the whole list, side by side with the brands, and not once for
  // each brand.
  const [brands, rules] = await Promise.all([brands_for(user, condition, values), gc_load_rules()]);
  return brands.map((brand) => summary(brand, user, rules));
}

/** The titles that the home screen shows, the best known first. */
const FEATURED =
  `google play, amazon pay, amazon shopping, flipkart, myntra, swiggy, ajio, bigbasket, blinkit,
  bookmyshow, dominos, kfc, lenskart, lifestyle, decathlon, croma, boat, ikea, goibibo, cleartrip, jiohotstar,
  amazon prime, cafe coffee day, barbeque nation, ferns n petals, levi's`.split(/,\s+/);

/**
 * Asks for the 26 featured titles in one query and gives back at most 16 of them.
 */
export async function go_featured(user: Buyer) {
  const brands = await go_catalog(
    user,
    `${ON_SALE} AND LOWER(title) IN (${FEATURED.map(() => '?').join()})`,
    FEATURED,
  );
  // IN promises no order, so the walk over FEATURED restores it. A title that is not on sale
  // yields an empty list, which flatMap drops before the cut: with one of the first 16 missing,
  // the 17th name moves up.
  return FEATURED.flatMap((name) => brands.find(({ title }) => title.toLowerCase() === name) ?? [])
    .slice(0, 16)
    .map(({ id, title, effect, mode, rate, logo, mark }) => {
      return { id, title: title.replace(/^amazon pay$/i, 'Amazon Pay'), effect, mode, rate, logo, mark };
    });
}

export async function go_slides(user: Buyer) {
  // REGEXP finds the words anywhere in the stored text, so it only narrows the rows. The exact
  // test is cats.includes below, and a brand in both categories counts in both slides.
  const brands = await go_catalog(user, `${ON_SALE} AND categories REGEXP 'OTT|GAMING'`);
  const slide = (category: string) => {
    const found = brands.filter(({ cats }) => cats.includes(category));
    // The count is taken before the cut: nine brands found give a count of 9 and four items.
    return {
      count: found.length,
      items: found.slice(0, 4).map(({ id, title, logo }) => ({ id, title, logo })),
    };
  };
  return { OTT: slide('OTT'), GAMING: slide('GAMING') };
}

type Texts = Record<'descr' | 'tnc_short' | 'tnc_full' | 'howto' | 'store_url', string | null> & {
  expiry_months: number | null;
};

export async function go_detail(user: Buyer, id: string): Promise<GiftBrandDetail> {
  const brand = await go_sellable(user, id);
  const short = summary(brand, user, await gc_load_rules());
  // The `!` takes the row for granted, because go_sellable above has already delivered the brand
  // of this id. Keep that order.
  const texts = (await fetch_one<Texts>(
    'SELECT descr, tnc_short, tnc_full, howto, store_url, expiry_months FROM hubble_brands WHERE id = ?',
    [id],
  ))!;
  // Limits that come back as null go out as 0 below, so 0 there means that none was given.
  const { denominations, per_order, per_denom, denoms, min_order, max_order } = amount_rules(brand.amounts);
  return {
    ...short,
    logo_big: hbl_logo_url(brand.logo_file, false) || short.logo,
    art: hbl_logo_url(brand.thumb_file, false) || short.logo,
    description: go_clean(texts.descr ?? ''),
    tnc: go_clean(texts_in(texts.tnc_short)),
    tnc_full: go_clean(read_record(texts.tnc_full ?? '')),
    howto: go_clean(read_list(texts.howto)),
    // It becomes a link on our page.
    store_url: /^https?:\/\//i.test(texts.store_url ?? '') ? texts.store_url! : '',
    expiry: texts.expiry_months,
    card_type: brand.card_type,
    denominations,
    limits: {
      per_order: per_order ?? 0,
      per_denom,
      denoms,
      min_order: min_order ?? 0,
      max_order: max_order ?? 0,
    },
  };
}

/** The gift cards among a member's plans and rates. */
export async function gc_user_rates(user: Buyer) {
  // With the service switched off nothing is queried, and the member's list simply has no gift
  // cards.
  if (!service_on('giftcards')) return [];
  // A brand without a discount of its own has no place among the rates, so null is left out here
  // already.
  const brands = await go_catalog(user, `${SWITCHED_ON} AND discount_pct IS NOT NULL`);
  return brands.map(({ id, title, rate, effect, mode, cats, logo }) => {
    // The first category serves as both note and category; a brand without any gets an empty text.
    const [category = ''] = cats;
    return {
      service: 'GIFT',
      name: title,
      operator_id: id,
      rate,
      effect,
      mode,
      note: category,
      category,
      logo_url: logo,
      cats,
    };
  });
}
