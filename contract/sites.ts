// What the office may change of a site: its row's columns, and the switches of the payment gateways.

/** With the most characters that each column holds. */
export const SITE_TEXTS = {
  webname: 150,
  webtag: 255,
  copyright: 255,
  webemail: 254,
  webmob1: 20,
  webmob2: 20,
  timings: 255,
  address1: 255,
  address2: 255,
  address3: 255,
};

export const LEVEL_PREFIXES = ['r', 'd', 'sd'] as const;
const PRICE_NAMES = ['pcoupon', 'ecoupon', 'p_nsdl', 'p_uti', 'find_pan'] as const;

/** What a new retailer, distributor and super distributor pay at first: "r_pcoupon" to "sd_find_pan". */
export const STARTING_PRICE_COLUMNS = LEVEL_PREFIXES.flatMap((level) =>
  PRICE_NAMES.map((price) => `${level}_${price}`),
);

/** A site that would sell below these takes nobody in. */
export const LOWEST_PRICES = { pcoupon: 94, ecoupon: 65, p_nsdl: 97 };

/** The amounts of the settings page; the fees have a page of their own. */
export const SITE_AMOUNTS = ['refer_rate', 'nsdl_ad', 'nsdl_md', 'payout_charge', ...STARTING_PRICE_COLUMNS];

/** Each is "Active" or "Inactive", or was never saved. */
export const GATEWAY_SWITCHES = [
  'addmoney_active',
  'razorpay_active',
  'upigateway_active',
  'payu_active',
  'smartupi_active',
  'phonepe_active',
  'tez_active',
  'recharge_active',
  'nsdl_active',
  'uti_active',
] as const;

/** Before there were switches, `mobile_add_gateway` chose one method by these codes. */
export const OLDER_CHOICES: Record<string, string> = {
  addmoneyUpiGateway: 'upigateway',
  addmoneySmartUPI: 'smartupi',
  addmoneySmartUPI2: 'smartupi',
  addmoneyPhonePe: 'phonepe',
  addmoneyPayU: 'payu',
  addmoneyPayU2: 'payu',
  addmoneyRazorpaySdk: 'razorpay',
  addmoneyTezGateway: 'tez',
};

export const GATEWAY_CODES = [...Object.keys(OLDER_CHOICES), 'addAll'];

export type Texts = Record<string, string>;

export type SiteSettings = {
  site: Texts;
  flags: Texts;
  /** The switches of payment gateways whose keys are missing: nobody can pay with them. */
  keyless: string[];
};

export type TypedKey = { key: string; label: string; set: boolean };

export type Charge = {
  key: string;
  label: string;
  /** Rupees. */
  value: number;
  /** Taken at every use. */
  every?: boolean;
  /** 0 is not free here: nobody can activate until the fee is set. */
  required?: boolean;
  group: string;
  when: string;
  where: string;
  /** How many have the service. */
  users?: number;
  link: string;
};

export type Charges = { items: Charge[]; bank_prices?: Record<string, number> };

export type WhiteLabel = {
  site_id: number;
  webname: string;
  weburl: string;
  site_status: string;
  users: number;
  /** The rest is the owner's. */
  owner_name: string | null;
  username: string | null;
  mobile_no: string | null;
  email_id: string | null;
  balance: string | null;
  plan_name: string | null;
  user_status: string | null;
};
