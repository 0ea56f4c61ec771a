// What the service answers a buyer of gift cards. Amounts in texts are rupees with two decimals.

import type { Voucher } from './recharge.ts';

/** What the buyer's own plan means for him. */
export type GiftEffect = {
  effect: 'commission' | 'charge' | 'none';
  mode: 'flat' | 'percent' | 'none';
  rate: number;
};

export type GiftBrandSummary = GiftEffect & {
  id: string;
  title: string;
  cats: string[];
  denom: string;
  redemption: string;
  /** 0 where Hubble names no bound. */
  min: number;
  max: number;
  /** The card's picture, and the brand's own sign. */
  logo: string;
  mark: string;
};

type Term = { text: string; subItems?: Array<{ text: string }> };

export type GiftBrandDetail = GiftBrandSummary & {
  logo_big: string;
  art: string;
  description: string;
  tnc: string[];
  tnc_full: { sections?: Array<{ title?: string; items?: Term[] }> };
  howto: Array<{ retailModeName?: string; instructions?: string[] }>;
  store_url: string;
  /** Months. */
  expiry: number | null;
  card_type: string;
  /** Empty where the amount is free. */
  denominations: number[];
  limits: {
    per_order: number;
    per_denom: number | null;
    denoms: number | null;
    min_order: number;
    max_order: number;
  };
};

/** So many cards of so many whole rupees. */
export type GiftOrderLine = { denomination: number; quantity: number };

export type GiftQuote = Pick<GiftEffect, 'effect'> & {
  face: string;
  qty: number;
  pay: string;
  amount: string;
};

export type GiftOrderView = {
  order_id: string;
  brand: string;
  qty: number;
  face: string;
  paid: string;
  /** What came back to the wallet, once it has failed. */
  paid_back?: string;
  amount: string;
  logo: string;
  commission: string;
  charge: string;
  discount_pct: number;
  status: 'success' | 'failed' | 'pending';
  date_time: string;
  lines: GiftOrderLine[];
  note: string;
  /** Only of a successful order that was asked for by itself. */
  cards?: Voucher[];
};
