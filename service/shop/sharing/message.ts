// What a member sends with his link. It speaks of the store, never of his cashback.

import { type CategoryKind, category_kind } from '../../../contract/shop.ts';
import { fetch_all } from '../../database/sql.ts';
import { cut } from '../../frame/text.ts';
import { offer_of } from '../deals.ts';
import type { StoreRow } from '../stores.ts';

/** By how a word of the store's name begins; the first that fits. */
const BY_NAME: Array<[beginnings: string, line: string]> = [
  ['flipkart', 'Mobiles, electronics, fashion, home & more'],
  ['amazon', 'Millions of products with fast delivery'],
  ['myntra', 'Fashion & lifestyle brands'],
  ['ajio', 'Fashion, footwear & accessories'],
  ['nykaa', 'Beauty, makeup & personal care'],
  ['meesho', 'Affordable fashion & home finds'],
  ['tata cliq|tatacliq', 'Fashion, electronics & luxury brands'],
  ['croma', 'Electronics & home appliances'],
  ['swiggy', 'Food delivery & Instamart groceries'],
  ['zomato', 'Food delivery & dining'],
  ['bigbasket', 'Online grocery delivery'],
  ['blinkit', 'Groceries in minutes'],
  ['makemytrip', 'Flights, hotels & holiday packages'],
  ['cleartrip', 'Flights, hotels & buses'],
  ['yatra', 'Flights, hotels & holidays'],
  ['firstcry', 'Baby, kids & maternity products'],
  ['lenskart', 'Eyeglasses, sunglasses & contact lenses'],
  ['decathlon', 'Sports & fitness gear'],
  ['pharmeasy', 'Medicines & healthcare'],
  ['1mg', 'Medicines & lab tests'],
  ['purplle', 'Beauty & personal care'],
  ['bookmyshow', 'Movie & event tickets'],
  ['domino', 'Pizza delivery'],
  ['kfc', 'Chicken meals & delivery'],
  ['lifestyle', 'Fashion, footwear & home'],
  ['pepperfry', 'Furniture & home decor'],
  ['healthkart', 'Nutrition & fitness supplements'],
  ['muscleblaze', 'Protein & fitness supplements'],
  ['boat', 'Earbuds, speakers & smartwatches'],
  ['lenovo', 'Laptops & electronics'],
  ['oppo', 'Smartphones & accessories'],
  ['marks', 'Fashion & lifestyle'],
  ['dotandkey|dot & key', 'Skincare & body care'],
  ['moglix', 'Tools, hardware & industrial supplies'],
  ['google play', 'Apps, games & entertainment'],
];

/**
 * Kinds without an entry fall through to the general line in shop_about.
 */
const BY_CATEGORY: Partial<Record<CategoryKind, string>> = {
  fashion: 'Fashion, footwear & accessories',
  beauty: 'Beauty & personal care',
  food: 'Food & delivery',
  electronics: 'Electronics & gadgets',
  travel: 'Travel & bookings',
  home: 'Home, kitchen & decor',
  grocery: 'Daily groceries',
  health: 'Health & wellness',
  books: 'Books & learning',
  gifts: 'Gifts & celebrations',
  kids: 'Kids, toys & games',
  vehicles: 'Cars, bikes & accessories',
};

/**
 * Each beginning is used as a regular expression, so "|" parts alternatives and other special
 * characters would need escaping. It must stand at the start of the name or after a space: "boat"
 * fits "Boat Audio" but not "Speedboat". The name wins over the category.
 */
const shop_about = ({ name, category }: StoreRow): string =>
  BY_NAME.find(([beginnings]) => new RegExp(`(^| )(${beginnings})`, 'i').test(name))?.[1] ??
  BY_CATEGORY[category_kind(category)] ??
  'Shop online and find great deals';

/**
 * The condition becomes part of the SQL text, so it must be a fixed phrase from the code; whatever
 * comes from a request belongs in values. Newest deals come first, with the id settling ties, and
 * deals that give no text are dropped.
 */
async function offers_where(condition: string, values: Array<string | number>): Promise<string[]> {
  const deals = await fetch_all<{ name: string; descr: string }>(
    `SELECT name, descr FROM vc_deals WHERE ${condition} ORDER BY created DESC, id LIMIT 12`,
    values,
  );
  return deals.map(offer_of).filter(Boolean);
}

/** The chosen deal, then two more of the store. Texts with the trade's own words are not for customers. */
async function offer_lines(store: StoreRow, deal: string): Promise<string[]> {
  // The store is part of the condition, so the id of another store's deal finds nothing and the
  // message goes out with ordinary offers only.
  const chosen = await offers_where('campaign_id = ? AND id = ?', [store.id, deal]);
  // The chosen deal usually turns up again in the second query. Standing first here, it makes that
  // later copy a duplicate, which is_first rejects.
  const all = [...chosen, ...(await offers_where('campaign_id = ?', [store.id]))];
  const is_first = (text: string, at: number) =>
    all.findIndex((other) => other.toLowerCase() === text.toLowerCase()) === at;
  // With one chosen text, ['Sandals', 'Socks', 'sandals', 'Shoes'] leaves Socks and Shoes: the
  // first is the chosen one, and the third repeats it apart from its capitals. CPS, CPA and CPL
  // are matched as whole words only.
  const others = all.filter(
    (text, at) => at >= chosen.length && is_first(text, at) && !/\bCP[SAL]\b/i.test(text),
  );
  // The two are taken after filtering, so a rejected text does not cost a place. At most three
  // offers result when one was chosen, otherwise two.
  return [...chosen.map((text) => cut(text, 120)), ...others.slice(0, 2).map((text) => cut(text, 90))];
}

/**
 * A store without offers still gets its first line, the blank line and the link. The link is shown
 * without its scheme.
 */
export const shop_share_text = async (store: StoreRow, url: string, deal: string): Promise<string> =>
  [
    `🛍️ ${store.name} - ${shop_about(store)}`,
    ...(await offer_lines(store, deal)).map((offer) => `✅ ${offer}`),
    '',
    `Shop here: ${url.replace(/^https?:\/\//, '')}`,
  ].join('\n');
