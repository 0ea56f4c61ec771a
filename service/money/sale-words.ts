import { type Paise, short_rupees } from '../../contract/money.ts';
import { operator_words } from '../../contract/recharge.ts';

/** How the wallet's history names a recharge or bill. */
export const sale_words = (number: string, operator: string, amount: Paise): string =>
  `${number}, Opt:${operator_words(operator)}, Amt Rs.${short_rupees(amount)}`;
