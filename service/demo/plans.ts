import type { Connection } from 'mariadb';
import { insert } from './rows.ts';

const PLANS = ['Retailer', 'Distributor', 'Super Distributor', 'White Label', 'Administrator', 'API Partner'];

/** Each plan's rate in the order above. A commission rises towards the top of the chain, a price falls. */
const RATES: Record<string, number[]> = {
  Airtel: [2.5, 3, 3.2, 3.5, 4, 3],
  Airtel_Small: [1.5, 1.8, 2, 2.2, 2.5, 1.8],
  Idea: [2.5, 3, 3.2, 3.5, 4, 3],
  Vodafone: [2.5, 3, 3.2, 3.5, 4, 3],
  Vodafone_Small: [1.5, 1.8, 2, 2.2, 2.5, 1.8],
  Jio: [2, 2.4, 2.6, 2.8, 3.2, 2.4],
  Jio_Small: [1, 1.2, 1.4, 1.6, 2, 1.2],
  BSNL: [3, 3.5, 3.8, 4, 4.5, 3.5],
  BSNL_Special: [3, 3.5, 3.8, 4, 4.5, 3.5],
  Airtel_DTH: [3, 3.4, 3.6, 3.8, 4.2, 3.4],
  Dish_TV: [3, 3.4, 3.6, 3.8, 4.2, 3.4],
  Sun: [3, 3.4, 3.6, 3.8, 4.2, 3.4],
  TataPlay: [3, 3.4, 3.6, 3.8, 4.2, 3.4],
  Videocon: [3, 3.4, 3.6, 3.8, 4.2, 3.4],
  googleplay: [1.5, 1.8, 2, 2.2, 2.5, 1.8],
  electricity: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  fastag: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  lpgcylinder: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  postpaid: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  loanpay: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  insurancepay: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  broadband: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  creditcard: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  gas: [0.2, 0.25, 0.3, 0.35, 0.4, 0.25],
  insurance: [10, 11, 12, 13, 15, 11],
  panfind: [45, 40, 37, 35, 30, 40],
  uti_coupon: [107, 104, 102, 101, 99, 104],
  p_pan_card: [107, 104, 102, 100, 97, 104],
  e_pan_card: [90, 87, 85, 83, 80, 87],
  uti_ewallet_physical: [107, 104, 102, 100, 97, 104],
  uti_ewallet_epan: [90, 87, 85, 83, 80, 87],
};

/** Puts plans with rates in the place of those that every database has, and adds those that only a chain's top and partners need. */
export async function make_plans(connection: Connection): Promise<void> {
  await connection.query('DELETE FROM plans');
  for (const [level, name] of PLANS.entries()) {
    const rates = Object.entries(RATES).map(([column, rates]) => [column, rates[level]!]);
    await insert(connection, 'plans', { id: level + 1, name, ...Object.fromEntries(rates) });
  }
}
