// The rules that the books must keep: those of the ledger, and one line for what each room brings.

import type { Connection } from 'mariadb';
import { BANKING_RULES } from './banking/books.ts';
import { BILL_RULES } from './bills/books.ts';
import { GIFT_RULES } from './gifts/books.ts';
import { LEDGER_RULES, offences, order_rules, type Rule } from './money/books.ts';
import { PROMO_RULES } from './money/promo/books.ts';
import { open_books } from './money/taken-over-books.ts';
import { PAN_RULES } from './pan/books.ts';
import { PAN_OFFLINE_RULES } from './pan/offline/books.ts';
import { PARTNER_RULES } from './partners/books.ts';
import { INTENT_RULES } from './recharge/at-gateway/books.ts';
import { RECHARGES } from './routing/orders.ts';
import { SHOP_RULES } from './shop/books.ts';
import { UTI_RULES } from './uti/books.ts';
import { PAYOUT_RULES } from './wallet/payouts/books.ts';

// biome-ignore format: one room a line
const ROOMS: Rule[][] = [
  LEDGER_RULES,
  order_rules(RECHARGES), // early, for they take longest
  BANKING_RULES,
  GIFT_RULES,
  PAN_OFFLINE_RULES,
  PARTNER_RULES,
  PAYOUT_RULES,
  PAN_RULES,
  PROMO_RULES,
  UTI_RULES,
  SHOP_RULES,
  BILL_RULES,
  INTENT_RULES,
];

/** Which rules this database breaks, each with its first offenders; empty when the books balance. */
export const broken_rules = (at_once = 1): Promise<string[]> => offences(ROOMS.flat(), at_once);

/** From now on only what is new counts. False when that was said before. */
export const take_over_books = (reader: Connection): Promise<boolean> => open_books(reader, ROOMS.flat());
