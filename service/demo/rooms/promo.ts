/*
 * Adds two promo codes, a flat one and a percentage one with a cap.
 */
import { insertion } from '../../database/insertion.ts';
import { insert, type Row } from '../../database/sql.ts';
import type { DemoPart } from '../part.ts';

// biome-ignore format: a table
const CODES: Row[] = [
  { code: 'WELCOME50', title: 'Welcome gift on your first Add Money', tag: 'NEW', services: 'addmoney', btype: 'flat', value: 50, min_amount: 500, first_only: 1 },
  { code: 'RECHARGE1', title: '1% back on mobile and DTH', services: 'mobile,dth', btype: 'percent', value: 1, max_bonus: 20, per_user: 0 },
];

/** They run, and pay nothing until somebody applies one. */
export const promo_demo: DemoPart = {
  // `is_public` and `active` are spread last, so they hold for both codes. One percent reaches the
  // cap of 20 at an amount of 2,000.
  async fill() {
    for (const code of CODES) await insert(...insertion('promo_codes', { ...code, is_public: 1, active: 1 }));
  },
};
