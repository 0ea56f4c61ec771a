import { maybe_paise, NOTHING, type Paise } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import type { Site } from '../../frame/site.ts';

const FEE_COLUMNS: Partial<Record<Account['usertype'], string>> = {
  retailer: 'retailer',
  distributor: 'distributor',
  supdistributor: 'supperdistributor',
  apipartner: 'apiuser',
};

/** What this site asks of a new account of this type; nothing where none is set. */
export const activation_fee = (of: Site, { usertype }: Account): Paise =>
  maybe_paise(of[FEE_COLUMNS[usertype] ?? '']) ?? NOTHING;

export const awaits_fee = ({ status }: Account): boolean => status.toLowerCase() === 'paywait';
