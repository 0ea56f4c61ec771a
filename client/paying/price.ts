import { formatMoney } from '../kit/format.ts';

/** As the service writes them or a screen works them out; undefined while unknown. */
export type Rupees = string | number | undefined;

/** What the shop pays for a sale, and what it earns or is charged on it. */
export type Quote = { pay: Rupees; commission?: Rupees; charge?: Rupees };

const paise = (rupees: Rupees) => Math.round(Number(rupees) * 100);

/** What the wallet lacks, in rupees; 0 also while price or balance is unknown. */
export function shortage(debit: Rupees, balance: Rupees): number {
  const missing = paise(debit) - paise(balance);
  return missing > 0 && Number(debit) > 0 ? missing / 100 : 0;
}

/** Such a sale is refused. */
export const NO_PRICE = 'The price of this service is not set for your account. Please contact support.';

export const priceWords = (price: Rupees) => (Number(price) > 0 ? formatMoney(price) : 'Not set');
