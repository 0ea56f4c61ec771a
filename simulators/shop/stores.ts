// What the two affiliate networks list. Every domain is one that nobody can own.

import { safe } from '../html.ts';
import { type Answer, bytes } from '../visit.ts';

/**
 * A payout that ends in % is a share of the sale, otherwise a fixed sum. The last part replaces
 * default fields of the campaign.
 */
type CuelinksStore = [name: string, category: string, payout: string, other?: object];

const PRODUCT_LINKS = { deeplink_allowed: true };

/** Their ids count from 101. */
const CUELINKS: CuelinksStore[] = [
  ['Demomart', 'Department Stores', '8%', PRODUCT_LINKS],
  ['Flipkart', 'Department Stores', '7%', PRODUCT_LINKS],
  ['Amazon', 'Department Stores', '6%', PRODUCT_LINKS],
  ['Meesho', 'Department Stores', '12%'],
  ['Myntra', 'Fashion', '7.5%', PRODUCT_LINKS],
  ['Ajio', 'Fashion', '9%'],
  ['Shoebox', 'Fashion', '5%'],
  ['Saree Bazaar', 'Fashion', '11%'],
  ['Kurta House', 'Fashion', '10%'],
  ['Nykaa', 'Beauty', '6%'],
  ['Herbal Glow', 'Beauty', '14%'],
  ['Croma', 'Electronics', '2.5%'],
  ['Gadget Galli', 'Electronics', '4%'],
  ['Tiffin Express', 'Food', '40'],
  ['Rail and Road', 'Travel', '120'],
  ['Sunrise Stays', 'Travel', '6%'],
  ['Lotus Bank Card', 'Finance', '1400', { payout_type: 'Per Lead' }],
  ['Coupon Corner', 'Department Stores', '3%', { cashback_publishers_allowed: false }],
  ['Royal Watches', 'Fashion', '9%', { access_status: 'not_applied' }],
];

/**
 * Drops spaces and signs, so Saree Bazaar becomes sareebazaar.example.
 */
const domain_of = (name: string) => `${name.toLowerCase().replace(/\W/g, '')}.example`;

/**
 * Ids follow the position in the list: Demomart is 101, Royal Watches 119, and the first added
 * store 120. A store put in the middle would move the ids after it, and kept sales would then
 * point to other stores. The special fields are spread last so that they win, as with Lotus Bank
 * Card, which pays per lead.
 */
export const cuelinks_campaigns = (url: string, more: number) =>
  [
    ...CUELINKS,
    ...Array.from({ length: more }, (_, at): CuelinksStore => [`Store ${at}`, `Aisle ${at % 20}`, '3%']),
  ].map(([name, category, payout, other], at) => ({
    id: 101 + at,
    name,
    url: `https://${domain_of(name)}/`,
    domain: domain_of(name),
    image: `${url}/favicons/?domain=${domain_of(name)}`,
    categories: [{ name: category }],
    campaign_type: 'CPS',
    payout_type: payout.endsWith('%') ? 'Per Sale(%)' : 'Per Sale',
    payout: Number.parseFloat(payout),
    access_status: 'open',
    cashback_publishers_allowed: true,
    deeplink_allowed: false,
    ...other,
  }));

/**
 * The link is the tail of the tracking address. An empty one still leaves an address, while null
 * leaves the campaign without any.
 */
type TrackierStore = [title: string, category: string, link: string | null, fields: object];

/**
 * The words in braces stay in the link as they are, for the reader of the list to replace. What
 * arrives as p1 is the sub id of a sale made through the link.
 */
const MARKERS = '&p1={your-transaction-id}&source={your-sub-aff-id}';
/**
 * Also used for the stores that a test adds, with a payout of 4.
 */
const percent = (payout: number) => ({ payouts: [{ payout, payout_type: 'percent' }] });
const at_home = (name: string) => ({ preview_url: `https://www.${domain_of(name)}/` });

/** Their ids count from 1. Each writes its payout or its link in another way. Shoebox is in both networks. */
const VCOMMISSION: TrackierStore[] = [
  ['Shoebox.example Ecommerce CPS - India', 'Fashion', MARKERS, percent(7)],
  [
    'Chaiwala.example Ecommerce CPS - India',
    'Food',
    '&p1=&p2=',
    { payouts: [{ payout: 12, fixedPayout: 0 }] },
  ],
  ['Sky Tickets CPS - India', 'Travel', '', { ...at_home('Sky Tickets'), payouts: [{ fixedPayout: 250 }] }],
  [
    'Quick Rupee Android CPL - India',
    'Loans',
    MARKERS,
    {
      model: 'cpl',
      preview_url: 'https://play.google.example/app',
      payouts: [{ payout: 300, fixedPayout: 300 }],
    },
  ],
  [
    'Peacock Card CPL - India',
    'Credit Card',
    MARKERS,
    {
      ...at_home('Peacock Card'),
      model: 'cpl',
      goals: [{ payout_model: 'fixed', payouts: [{ payout: 900 }] }],
    },
  ],
  [
    'Bookworm.example CPS - India',
    'Books',
    MARKERS,
    { goals: [{ payout_model: 'revshare', payouts: [{ payout: 10 }] }] },
  ],
  ['Learnly.example CPA - India', 'Books', MARKERS, { currency: 'USD', payouts: [{ payout: 2 }] }],
  ['Furnish.example Ecommerce CPS - India', 'Home', null, percent(9)],
  ['Faraway.example Ecommerce CPS - US', 'Fashion', MARKERS, { ...percent(9), countries: ['US'] }],
];

/**
 * The position gives the id here too, and the same number goes into the tracking link, so the two
 * have to change together. Nine campaigns are fixed, and added ones start at 10. The special
 * fields come last and replace the defaults, such as USD for INR or US for IN.
 */
export const trackier_campaigns = (url: string, more: number) =>
  [
    ...VCOMMISSION,
    ...Array.from(
      { length: more },
      (_, at): TrackierStore => [`Store${at}.example CPS`, `Aisle ${at % 20}`, '', percent(4)],
    ),
  ].map(([title, category, link, fields], at) => ({
    id: 1 + at,
    title,
    countries: ['IN'],
    categories: [category],
    model: 'cps',
    currency: 'INR',
    description: '<p>Terms of this campaign</p>',
    ...(link !== null && { tracking_link: `${url}/vcommission/store?campaign_id=${1 + at}${link}` }),
    ...fields,
  }));

/**
 * The number is a campaign id, counted from 1 in VCOMMISSION: 3 is Sky Tickets and 8 is Furnish.
 * Reordering that list would hang these offers on other stores. An offer without a status is
 * active.
 */
const OFFERS: Array<[campaign: number, description: string, status?: string]> = [
  [1, 'Flat 40% off on MenÕs running shoes'],
  [1, 'Sandals &amp; slippers from _499'],
  [1, 'Best CPS payout of the season'],
  [1, 'Buy 2 pairs, get socks free'],
  [2, 'Masala chai sampler at _199'],
  [2, 'Last monsoon’s offer', 'expired'],
  [3, 'Up to _1500 off on domestic flights'],
  [8, 'Sofas at half price'],
];

/**
 * The name is the first word of the campaign's title, so campaign 1 gives Shoebox.example but
 * campaign 3 only Sky. Each deal is created a day before the one above it, which puts the newest
 * first. New offers belong at the end, or the deal ids shift.
 */
export const DEALS = OFFERS.map(([campaign_id, description, status = 'active'], at) => ({
  id: `deal${1 + at}`,
  campaign_id,
  name: VCOMMISSION[campaign_id - 1]![0].split(' ')[0],
  description,
  status,
  created: new Date(Date.UTC(2026, 0, 20 - at)).toISOString(),
}));

/** A store's picture: two letters on a colour of its own. */
export function picture(domain: string): Answer {
  // The same domain gets the same colour each time. The remainder at each step keeps the hue from
  // 0 to 359: for ab, 97 comes first, then 97 × 31 + 98 = 3105, which leaves 225. An empty domain
  // gives 0.
  const hue = [...domain].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 360, 0);
  // For demomart.example this is De. Slices of an empty domain are empty, so the circle is then
  // drawn without letters. The letters come from the address of the request and are escaped below.
  const letters = domain.slice(0, 1).toUpperCase() + domain.slice(1, 2);
  return bytes(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128"><circle cx="64" cy="64" r="54" fill="hsl(${hue} 65% 38%)"/>
<text x="64" y="81" text-anchor="middle" font-family="sans-serif" font-size="48" font-weight="700" fill="#fff">${safe(letters)}</text></svg>`,
    'image/svg+xml',
  );
}
