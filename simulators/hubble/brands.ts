// What Hubble sells, as its catalogue tells it.

/** Title, categories, discount in percent, colour, and the fixed amounts or the bounds of a free one. */
type Brand = [
  title: string,
  categories: string,
  discount: number,
  colour: string,
  amounts: number[] | string,
];

/**
 * A text in the last place is a range, "lowest-highest", and a list holds the only amounts sold.
 * Categories are parted by single spaces, and the first one also becomes the tag, so their order
 * matters. Other code finds rows by title: product() gives "Demo Store" a higher order limit, and
 * sandbox_products() needs "Flipkart" and "Myntra" spelt as in SANDBOX.
 */
const BRANDS: Brand[] = [
  ['Demo Store', 'SHOPPING', 5, '#0f766e', '10-10000'],
  ['Google Play', 'GAMING ENTERTAINMENT POPULAR_BRANDS', 3, '#15803d', '10-10000'],
  ['Amazon pay', 'SHOPPING TOP_BRANDS', 1.5, '#1e293b', '100-10000'],
  ['Flipkart', 'SHOPPING ELECTRONICS TOP_BRANDS', 2.5, '#1d4ed8', '50-10000'],
  ['Myntra', 'FASHION POPULAR_BRANDS', 6, '#be185d', [500, 1000, 2000, 5000]],
  ['Swiggy', 'FOOD POPULAR_BRANDS', 4, '#c2410c', '100-5000'],
  ['Zomato', 'FOOD', 4.5, '#b91c1c', [250, 500, 1000, 2000]],
  ['Ajio', 'FASHION', 7, '#334155', '500-10000'],
  ['BigBasket', 'GROCERY', 3.5, '#4d7c0f', '250-10000'],
  ['Blinkit', 'GROCERY', 2.5, '#a16207', [250, 500, 1000]],
  ['BookMyShow', 'ENTERTAINMENT', 6.5, '#9f1239', '100-5000'],
  ['PVR', 'ENTERTAINMENT', 12, '#854d0e', [500, 1000]],
  ['Dominos', 'FOOD', 14, '#0369a1', [100, 250, 500, 1000]],
  ['KFC', 'FOOD', 8, '#991b1b', [250, 500, 1000]],
  ['Barbeque Nation', 'FOOD', 7.5, '#9a3412', '500-10000'],
  ['Lenskart', 'ACCESSORIES HEALTH', 9, '#1e1b4b', [500, 1000, 2000]],
  ['Lifestyle', 'FASHION', 6, '#6d28d9', '500-10000'],
  ["Levi's", 'FASHION', 10, '#7f1d1d', [1000, 2000, 5000]],
  ['Nykaa', 'BEAUTY', 5.5, '#db2777', '250-10000'],
  ['Decathlon', 'SPORTS', 4, '#075985', '500-10000'],
  ['Croma', 'ELECTRONICS', 2, '#115e59', '500-25000'],
  ['boAt', 'ELECTRONICS ACCESSORIES', 8, '#18181b', [500, 1000, 2000]],
  ['IKEA', 'HOME_FURNISHING', 3, '#1e40af', '500-20000'],
  ['MakeMyTrip', 'TRAVEL HOTELS', 7, '#1e3a8a', '1000-25000'],
  ['Cleartrip', 'TRAVEL', 6, '#ea580c', [1000, 2500, 5000]],
  ['JioHotstar', 'OTT', 10, '#312e81', [299, 899, 1499]],
  ['Amazon Prime', 'OTT', 8, '#0e7490', [299, 599, 1499]],
  ['Reel Box', 'OTT ENTERTAINMENT', 15, '#581c87', [199, 699]],
  ['Arena Coins', 'GAMING', 4, '#4338ca', [100, 500, 1000]],
  ['8 Ball Club', 'GAMING', 6, '#166534', [80, 400, 800]],
];

/**
 * Capitals only, without spaces or punctuation, filled with zeros to six characters: "KFC" gives
 * KFC000, "Levi's" gives LEVIS0 and "8 Ball Club" gives 8BALLCLUB. What remains fits the \w+ that
 * draw_picture() expects in a path. Two titles that shrink to the same id would share one entry in
 * LOOKS.
 */
const id_of = (title: string): string => title.toUpperCase().replace(/\W/g, '').padEnd(6, '0');

/**
 * Keyed by the id that live products carry in their picture addresses, so the picture host can
 * draw a brand without building its product.
 */
export const LOOKS = new Map(BRANDS.map(([title, , , colour]) => [id_of(title), { title, colour }]));

/** Some of the texts name Hubble, as the real ones do. */
function texts(title: string, in_store: boolean) {
  // Used twice below: as the flat list, and wrapped into { text } items under "Good to know", so
  // both tell the same terms.
  const terms = [
    'The card cannot be exchanged for cash.',
    'A lost card is not replaced.',
    'Write to Hubble for help.',
  ];
  const online = [
    `Open the ${title} app or website.`,
    'Choose "Gift card" when you pay.',
    'Enter the card number and PIN.',
  ];
  // The entry for the till appears only with in_store, the flag that also sets redemptionType in
  // product(), so the two agree.
  return {
    brandDescription: `A ${title} gift card pays for anything that ${title} sells. Issued by Hubble.`,
    termsAndConditions: terms,
    tncDetailed: {
      sections: [
        {
          title: 'Using the card',
          items: [
            { text: 'What is not spent stays on the card.', subItems: [{ text: 'It ends with the card.' }] },
          ],
        },
        { title: 'Good to know', items: terms.map((text) => ({ text })) },
        { title: 'Issuer', items: [{ text: 'Hubble issues this card.' }] },
      ],
    },
    howToUseInstructions: [
      { retailModeName: 'Online', instructions: online },
      ...(in_store
        ? [{ retailModeName: 'In the store', instructions: ['Show the card number at the till.'] }]
        : []),
    ],
  };
}

/**
 * The fourth place, the colour, is skipped because only the pictures use it. The id comes from the
 * title unless the caller passes one, as staging does.
 */
function product([title, categories, discount, , amounts]: Brand, site: string, id = id_of(title)) {
  // Null marks a free amount, and several fields below hang on it: FLEXIBLE, a balance that can be
  // fetched, a store address and null denominations.
  const fixed = Array.isArray(amounts) ? amounts : null;
  // "10-10000" becomes [10, 10000], while a list stays as it is. The minimum and maximum below
  // work on both: [500, 1000, 2000, 5000] gives 500 and 5000.
  const bounds = fixed ?? String(amounts).split('-').map(Number);
  // One matching category is enough: "FOOD POPULAR_BRANDS" is sold in stores too, "OTT" is online
  // only.
  const in_store = /FASHION|FOOD|ELECTRONICS/.test(categories);
  return {
    id,
    title,
    status: 'ACTIVE',
    category: categories.split(' '),
    tags: [categories.split(' ')[0]!.toLowerCase()],
    discountPercentage: discount,
    denominationType: fixed ? 'FIXED' : 'FLEXIBLE',
    cardType: 'CARD_AND_PIN',
    redemptionType: in_store ? 'ONLINE_AND_OFFLINE' : 'ONLINE',
    voucherExpiryInMonths: 12,
    canBalanceBeFetched: !fixed,
    storeLocatorUrl: fixed ? null : `${site}/gift-store/${id}`,
    thumbnailUrl: `${site}/gift-pictures/${id}/card.png`,
    logoUrl: `${site}/gift-pictures/${id}/logo.png`,
    amountRestrictions: {
      denominations: fixed,
      minVoucherAmount: Math.min(...bounds),
      maxVoucherAmount: Math.max(...bounds),
      maxVouchersPerOrder: title === 'Demo Store' ? 10 : 5,
    },
    ...texts(title, in_store),
  };
}

/**
 * Derived from what product() returns, so a field added there is part of the type at once. Its
 * status is a plain string, which lets a control set something other than ACTIVE.
 */
export type Product = ReturnType<typeof product>;

/**
 * Builds new objects on each call, so changing a returned product has no lasting effect; lasting
 * changes are laid over the result by the caller.
 */
export const live_products = (site: string): Product[] => BRANDS.map((brand) => product(brand, site));

/**
 * The ids also steer fate_of(), which gives these two products a fixed ending whatever the amount.
 */
export const SANDBOX = { Flipkart: '01GMMNJECTDZAG2YS61K58HVG8', Myntra: '01GMAW9HTBB70C8WQQTHW6R8SR' };

/**
 * A name in SANDBOX without a row in BRANDS would make product() throw, because the "!" only
 * silences the type check.
 */
export const sandbox_products = (site: string): Product[] =>
  Object.entries(SANDBOX).map(([name, id]) => product(BRANDS.find(([title]) => title === name)!, site, id));
