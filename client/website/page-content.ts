/*
 * Keeps the wording of the public pages apart from their layout, as constants that are built once
 * when the module loads. Most cards go through one small helper, which gives them the same shape
 * of title, text, icon and optional colour; shorter facts are plain strings or pairs. The icons
 * are component references, so this module renders nothing and the page that uses an entry decides
 * how it is drawn. Several facts are told in more than one list, so a change to one of them has to
 * be carried through the others.
 */
import {
  BadgeCheck,
  BadgePercent,
  Banknote,
  Boxes,
  Building2,
  Car,
  CirclePlus,
  CodeXml,
  Coins,
  Crown,
  FilePen,
  FileText,
  Fingerprint,
  Flame,
  Handshake,
  Headset,
  HeartPulse,
  IdCard,
  Landmark,
  type LucideIcon,
  MonitorSmartphone,
  Network,
  Nfc,
  Palette,
  QrCode,
  ReceiptText,
  Search,
  Send,
  ShieldCheck,
  Smartphone,
  Sprout,
  Store,
  Target,
  Telescope,
  Tickets,
  TrendingUp,
  Trophy,
  Tv,
  UserPlus,
  Users,
  Wallet,
  Zap,
} from 'lucide-react';

// The words of the landing, about and contact pages. What people say here is neutral until somebody has said more:
// put their own words and names in place of it, never invented ones.

export interface Item {
  title: string;
  text: string;
  /**
   * The component itself, not a rendered element: whoever draws the item creates it and sets its
   * size and classes.
   */
  icon: LucideIcon;
  /**
   * A CSS colour in hex. It may be missing, as in STEPS, so a reader of it needs an answer for
   * undefined.
   */
  color?: string;
}

/**
 * Takes its parts by position, and title and text are both strings, so swapping them passes the
 * type check. Without a colour the key still exists, with the value undefined.
 */
const item = (title: string, text: string, icon: LucideIcon, color?: string): Item => ({
  ...{ title, text, icon, color },
});

export const HERO_WORDS = ['Recharge', 'Bill payment', 'PAN card', 'UPI cash', 'Multi-service'];

/**
 * Ticker lays this list out twice in a row, so these 16 names become 32 entries and "Google Play"
 * is followed by "Mobile Recharge" again. A name added here appears in both copies. The two inner
 * arrays only split the source into lines; the result is one flat list.
 */
export const TICKER = [
  ...['Mobile Recharge', 'DTH', 'Electricity', 'Gas', 'FASTag', 'EMI', 'Insurance', 'NSDL PAN'],
  ...['PAN 2.0', 'e-PAN', 'Find PAN', 'UTI Tokens', 'UPI ATM', 'UPI QR', 'Bank Account', 'Google Play'],
];

/**
 * Pairs of figure and label. The figures are text, because "20+" and "24/7" are not numbers, and
 * nothing computes them: the lists in SERVICE_GROUPS hold 8 + 6 + 4 + 4 = 22 entries, which bears
 * out "20+". Removing three of them would make it untrue without any error.
 */
export const STATS = [
  ['20+', 'Services in one app'],
  ['3', 'Earning levels in your team'],
  ['24/7', 'Support and wallet'],
  ['2', 'Android app and web'],
] as const;

/**
 * Each group is an Item with a list of its own added: the spread brings title, text, icon and
 * colour, and `items` holds pairs of label and icon. The order inside a pair matters, since the
 * label is read from the first place and the icon from the second.
 */
export const SERVICE_GROUPS: readonly (Item & { items: readonly (readonly [string, LucideIcon])[] })[] = [
  {
    ...item('Recharge & bills', 'What your customers pay every month.', Smartphone, '#0f766e'),
    items: [
      ['Mobile', Smartphone],
      ['DTH', Tv],
      ['Electricity', Zap],
      ['Gas booking', Flame],
      ['FASTag', Car],
      ['EMI & loans', Banknote],
      ['Insurance', HeartPulse],
      ['LIC & postpaid', ReceiptText],
    ],
  },
  {
    ...item('PAN & documents', 'New cards and corrections, without a trip to an office.', IdCard, '#4338ca'),
    items: [
      ['NSDL PAN', Fingerprint],
      ['PAN 2.0 & e-PAN', IdCard],
      ['NSDL Offline', FilePen],
      ['Find PAN', Search],
      ['UTI tokens', Tickets],
      ['UTI e-wallet PAN', BadgeCheck],
    ],
  },
  {
    ...item('Cash & banking', 'Cash, QR payments and new accounts at your counter.', Landmark, '#0369a1'),
    items: [
      ['UPI ATM cash', Nfc],
      ['Your shop QR', QrCode],
      ['Wallet to bank', Send],
      ['Open bank account', Landmark],
    ],
  },
  {
    ...item('Grow your business', 'Earn with others, or under your own name.', TrendingUp, '#be185d'),
    items: [
      ['My team', Users],
      ['Refer & earn', Trophy],
      ['API access', CodeXml],
      ['White label', Palette],
    ],
  },
];

/**
 * The order is the order in which a new member goes through them, so a step has to be inserted at
 * its place and not at the end.
 */
export const STEPS: readonly Item[] = [
  item('Create your account', 'Your mobile number, a code and a few details.', UserPlus),
  item('Complete KYC', 'Verify yourself once with Aadhaar and PAN.', ShieldCheck),
  item('Add money', 'By UPI, card or net banking, from your phone.', CirclePlus),
  item('Serve and earn', 'Your commission comes with every successful order.', Coins),
];

/**
 * The first point names the three levels that STATS counts. The last line but one needs double
 * quotes because of its straight apostrophe.
 */
export const TEAM_POINTS = [
  'Retailer, distributor and super distributor levels',
  'Commission is credited to the wallet at once',
  "See your team's business in clear reports",
  'Refer a friend and earn a referral bonus',
];

export const FEATURES: readonly Item[] = [
  item('Instant wallet', 'One balance pays for every service.', Wallet, '#0f766e'),
  item('Safe by design', 'A code for new sign-ins, a PIN for every payment.', ShieldCheck, '#157347'),
  item(
    'Clear statements',
    'Each order, refund and commission, with its date and balance.',
    FileText,
    '#4338ca',
  ),
  item('Real support', 'Ask about an order in the app and read the answer there.', Headset, '#be185d'),
  item('App and web', 'Start on the phone and carry on at the computer.', MonitorSmartphone, '#0369a1'),
  item('Fair rates', 'See what you earn on a service before you sell it.', BadgePercent, '#a64b06'),
];

/**
 * These promises come back in longer sentences in QUESTIONS and in the privacy and refund
 * policies, for instance that a failed order returns to the wallet. Keep them in agreement.
 */
export const SAFETY_POINTS = [
  'OTP on every new sign-in',
  'Separate transaction PIN, with fingerprint or phone lock on the app',
  'Automatic sign-out when you are away',
  'Every wallet movement recorded in your ledger',
  'Failed orders return to your wallet',
];

/**
 * Four roles, although STATS speaks of three earning levels: the API partner sells through his own
 * software and is not a level of the team.
 */
export const ROLES: readonly Item[] = [
  item('Retailer', 'Serve the customers at your counter and earn on each sale.', Store, '#0f766e'),
  item('Distributor', 'Bring shops together and earn on what they sell.', Network, '#4338ca'),
  item('Super distributor', 'Lead distributors and earn across the whole chain.', Crown, '#a64b06'),
  item('API partner', 'Sell through your own software with one simple API.', CodeXml, '#6d28d9'),
];

/**
 * A tuple and not an object: the question comes first, and swapping the two strings would pass the
 * type check.
 */
export type Question = readonly [question: string, answer: string];

export const QUESTIONS: readonly Question[] = [
  [
    'Who can join?',
    'Anybody in India who serves customers or leads a team of shops: retailers, distributors, super distributors and firms with software of their own. You need a mobile number, Aadhaar and PAN.',
  ],
  [
    'How do I earn?',
    'Every service has a rate for your plan, which you can read before you sell. You earn on your own orders, and as a distributor also on the orders of your team. The money is in your wallet as soon as an order succeeds.',
  ],
  [
    'What happens to my money when an order fails?',
    'It goes back to your wallet. While an order is pending we follow it up with the provider until it has either succeeded or failed.',
  ],
  [
    'Is my wallet safe?',
    'A new sign-in needs a one-time code, and every payment your transaction PIN or the lock of your phone. Every movement of your money stands in your ledger.',
  ],
  [
    'Can I work on the phone and on the computer?',
    'Yes. The Android app and the website open the same account, with the same wallet and the same history.',
  ],
  [
    'Can I connect my own software?',
    'Yes. An API partner gets a key for a JSON API. Its documentation is open, so you can read it before you join.',
  ],
];

/** What a day at the counter brings, on the phone in the picture. */
export const ACTIVITY = [
  ['Recharge ₹299', 'Success', 'text-ok'],
  ['Commission', '+ ₹48.50', 'text-ok'],
  ['NSDL PAN', 'Submitted', 'text-wait'],
  ['UPI ATM ₹2,000', 'Done', 'text-brand'],
] as const;

/**
 * Both samples are template strings, so their line breaks and spaces are part of the text.
 * Indenting the following lines to match the code would shift the sample on the page. The key and
 * part of the mobile number are masked, and have to stay so in an example that everybody can read.
 */
export const API_SAMPLE = {
  request: `POST /portal_api/partner.php
X-API-Key: ••••••••••••••••

{
  "action": "recharge",
  "mobile": "98XXXXXX10",
  "opt": "1",
  "amount": 299,
  "orderid": "ORD1001"
}`,
  answer: `{
  "status": "Success",
  "message": "Success! RefID: BR000123456"
}`,
};

/**
 * `lang` is set only where the text is not in the language of the page. With "bn" a browser or
 * screen reader treats the second text as Bengali; without it, it would be taken for the page's
 * own language.
 */
export const REVIEWS: readonly { name: string; role: string; text: string; lang?: string }[] = [
  {
    name: 'City distributor',
    role: 'Distributor',
    text: 'I see what every shop of my team sells, and my share of it, on one page.',
  },
  {
    name: 'State team',
    role: 'Super Distributor',
    text: 'নিজের টিমের হিসাব, কমিশন আর ওয়ালেট এক জায়গাতেই দেখা যায়।',
    lang: 'bn',
  },
  {
    name: 'Neighbourhood shop',
    role: 'Retailer',
    text: 'Recharges, bills and PAN cards are paid from one balance, so the evening count is short.',
  },
  {
    name: 'Regional team',
    role: 'Super Distributor',
    text: 'New distributors start on their own: they register, complete KYC and read their rates.',
  },
];

/**
 * There are as many colours as REVIEWS has entries, four of each. When a fifth review is added,
 * index 4 has no colour here unless the reader wraps round.
 */
export const REVIEW_COLORS = ['#0f766e', '#4338ca', '#be185d', '#a64b06'];

export const FOUNDER = {
  name: 'Kavro',
  initials: 'K',
  quote:
    'A shop should earn on everything its customers ask for, and see every rupee of it in one place. That is what we build.',
};

export const PILLARS: readonly Item[] = [
  item(
    'Comprehensive solutions',
    'Recharges, bills, PAN, cash and banking from one wallet.',
    Boxes,
    '#0f766e',
  ),
  item('Reliable support', 'People who know your order and answer every day.', Headset, '#be185d'),
  item('Innovative technology', 'An app that opens at once and works on a simple phone.', Zap, '#6d28d9'),
  item('Business growth', 'More services for your customers, more income for you.', TrendingUp, '#a64b06'),
];

export const WHY_JOIN: readonly Item[] = [
  item('Minimum investment to start', 'A phone is enough: no machine, no stock.', Sprout, '#157347'),
  item(
    'A big bunch of products and services',
    'Your customers find what they need in your shop.',
    Boxes,
    '#0369a1',
  ),
  item('Commission on every transaction', 'It is credited as soon as the order succeeds.', Coins, '#a64b06'),
  item('Prestige and customer loyalty', 'Who solves small problems is asked again.', Handshake, '#be185d'),
];

export const VALUES: readonly Item[] = [
  item(
    'Our mission',
    'To let every shop in India offer the services of a bank and a payment office.',
    Target,
    '#0f766e',
  ),
  item('Our vision', 'No customer walks far to pay a bill or get a document.', Telescope, '#4338ca'),
  item('Our promise', 'Clear rates, quick answers, and every rupee accounted for.', ShieldCheck, '#157347'),
];

/**
 * Three of these figures also stand in STATS, with partly different labels: "20+", "24/7" and "3".
 * Change them in both lists.
 */
export const ABOUT_FIGURES = [
  ['10000+', 'Agents in our family'],
  ['20+', 'Services in one app'],
  ['24/7', 'Support, 365 days'],
  ['3', 'Earning levels'],
] as const;

export const STORY_POINTS = [
  'Mobile, DTH, bills, PAN, UPI cash and more in one wallet',
  'Retailer, distributor, super distributor and API partner plans',
  'Android app and website, the same account everywhere',
];

/**
 * Icons without words, so they carry no meaning for somebody who cannot see them. The readonly
 * type keeps users from changing the shared list.
 */
export const ORBIT: readonly LucideIcon[] = [
  ...[Smartphone, Tv, Zap, IdCard, Nfc, Landmark, HeartPulse, Building2],
];

/**
 * Has the same shape as QUESTIONS, so one component can show either list, but it stays a list of
 * its own: an entry added here does not appear there.
 */
export const CONTACT_QUESTIONS: readonly Question[] = [
  [
    'How fast do you answer?',
    'Calls at once during support hours. Messages are answered in the order in which they came, usually on the same day.',
  ],
  [
    'Something is wrong with an order. What do I do?',
    'Sign in, open Help & Support and write to us with the order number. We then see the order and can answer straight away.',
  ],
  [
    'How do I become a distributor?',
    'Register, complete your KYC and write us a message. We call you back about the plan and your area.',
  ],
];
