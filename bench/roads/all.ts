import { activations } from './activations.ts';
import { banking } from './banking.ts';
import { cashback } from './cashback.ts';
import { fees } from './fees.ts';
import { gift_cards } from './gift-cards.ts';
import { pan } from './pan.ts';
import { partners } from './partners.ts';
import { portals } from './portals.ts';
import { promotions } from './promotions.ts';
import { recharges } from './recharges.ts';
import type { Roads } from './road.ts';
import { top_ups } from './top-ups.ts';
import { uti } from './uti.ts';
import { wallets } from './wallets.ts';

/** Every way on which money moves. */
// biome-ignore format: a list to read
export const ROADS: Roads[] = [
  recharges, top_ups, activations, wallets, promotions, pan, uti, portals, fees, banking, gift_cards, cashback, partners,
];
