import type { DemoPart } from './part.ts';
import { banking_demo } from './rooms/banking.ts';
import { bills_demo } from './rooms/bills.ts';
import { documents_demo } from './rooms/documents.ts';
import { gifts_demo } from './rooms/gifts.ts';
import { kyc_demo } from './rooms/kyc.ts';
import { messages_demo } from './rooms/messages.ts';
import { pan_demo } from './rooms/pan.ts';
import { pan_offline_demo } from './rooms/pan-offline.ts';
import { partners_demo } from './rooms/partners.ts';
import { promo_demo } from './rooms/promo.ts';
import { recharge_demo } from './rooms/recharge.ts';
import { shop_demo } from './rooms/shop.ts';
import { top_ups_demo } from './rooms/top-ups.ts';
import { uti_demo } from './rooms/uti.ts';

/** The rooms' parts of a demo, filled from top to bottom. */
export const DEMO_PARTS: Record<string, DemoPart> = {
  pan_offline_demo,
  recharge_demo,
  top_ups_demo,
  promo_demo,
  gifts_demo,
  shop_demo,
  kyc_demo,
  pan_demo,
  uti_demo,
  partners_demo,
  banking_demo,
  documents_demo,
  messages_demo,
  bills_demo,
};
