import { maybe_paise, NOTHING, type Paise } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { type Site, site, site_of } from '../../frame/site.ts';

const FEE_COLUMNS: Partial<Record<Account['usertype'], string>> = {
  retailer: 'retailer',
  distributor: 'distributor',
  supdistributor: 'supperdistributor',
  apipartner: 'apiuser',
};

/** The site whose fee an account pays and whose owner gets it: its own, wherever the payment is begun. */
export const site_of_fee = async (account: Account): Promise<Site> => (await site_of(account)) ?? site();

/** What this site asks of a new account of this type; nothing where none is set. */
export const activation_fee = (of: Site, { usertype }: Account): Paise =>
  maybe_paise(of[FEE_COLUMNS[usertype] ?? '']) ?? NOTHING;

export const awaits_fee = ({ status }: Account): boolean => status.toLowerCase() === 'paywait';
