// Every fee that a user pays to start a service, and where that service reads it.

import type { Charge, Texts } from '../../../contract/sites.ts';
import { imb_settings, imb_settings_save } from '../../banking/accounts/settings.ts';
import { site } from '../../frame/site.ts';
import { p2n_settings, p2n_settings_save } from '../../wallet/pay2new/settings.ts';
import { read_columns, write_columns } from './site-columns.ts';

/**
 * Where fees are stored. `read` gives a number, while `write` takes the texts of all changed fees
 * of this place, by key. charges_save calls it only when there is at least one.
 */
type Place = { read(key: string): number | Promise<number>; write(fees: Texts): Promise<void> };

/** There a fee's key is its column. */
const row_of = (site_id: () => number | Promise<number>): Place => ({
  // The key goes into the statement as a column name, so it has to come from FEES and not from a
  // request. A missing row or a NULL column reads as '', which becomes 0.
  read: async (key) => Number((await read_columns(await site_id(), [key]))[key]),
  write: async (fees) => write_columns(await site_id(), fees),
});

/**
 * The site is asked for at each read and write, not once when the module loads.
 */
const THIS_SITE = row_of(async () => (await site()).id);
/**
 * Row 1, whichever site the request is for: a fee kept here is the same on all of them.
 */
const MAIN_SITE = row_of(() => 1);

/**
 * This place knows one fee, so `read` needs no key and `write` picks out its own: '61.25' is
 * stored as the number 61.25. A second fee put here would be dropped without an error.
 */
const ATM_FILE: Place = {
  read: () => p2n_settings().activation_fee,
  write: ({ upiatm_fee }) => p2n_settings_save({ activation_fee: Number(upiatm_fee) }),
};

const BANK_FILE: Place = {
  read: () => imb_settings().agent_fee,
  write: ({ bank_agent_fee }) => imb_settings_save({ agent_fee: Number(bank_agent_fee) }),
};

/** The files come first: they are the likelier to fail, and then no column has changed. */
export const PLACES = [ATM_FILE, BANK_FILE, THIS_SITE, MAIN_SITE];

/** `active` names the rows of those who have the service. */
type Fee = Omit<Charge, 'value' | 'users'> & { place: Place; active: string };

/**
 * The fee's column and the user type are given apart because they can differ: 'supperdistributor'
 * holds the fee of the type 'supdistributor'. The type is put straight into SQL and into the link,
 * so pass literals only.
 */
const account_fee = (key: string, usertype: string, label: string): Fee => ({
  key,
  label: `${label} account`,
  required: true,
  group: 'Account',
  when: 'Paid online after registering, before the first sale.',
  where: 'Home, "Activate"',
  link: `/admin/users?usertype=${usertype}`,
  place: THIS_SITE,
  active: `loginusers WHERE usertype = '${usertype}' AND status = 'approved'`,
});

/**
 * charges_get answers in this order. Keys must be unique, since a request names a fee by its key
 * alone. A `place` must be one of the objects in PLACES: charges_save compares them by identity,
 * and a fee with any other would be shown but never written.
 */
export const FEES: Fee[] = [
  account_fee('retailer', 'retailer', 'Retailer'),
  account_fee('distributor', 'distributor', 'Distributor'),
  account_fee('supperdistributor', 'supdistributor', 'Super distributor'),
  account_fee('apiuser', 'apipartner', 'API partner'),
  {
    key: 'nsdl_rt',
    label: 'NSDL e-KYC PAN',
    group: 'PAN & identity',
    when: 'Taken before the first e-KYC application, and shared with the up-line.',
    where: 'NSDL PAN page',
    link: '/admin/orders/nsdl',
    place: THIS_SITE,
    active: "loginusers WHERE nsdl_active = 'YES'",
  },
  {
    key: 'pancard_charge',
    label: 'PAN 2.0',
    group: 'PAN & identity',
    when: 'Taken before the first application. The same on every site.',
    where: 'UTI PAN page',
    link: '/admin/orders/uti',
    place: MAIN_SITE,
    active: "loginusers WHERE pancard_active = 'YES'",
  },
  {
    key: 'psanew_vle_id_charge',
    label: 'PSA agent',
    group: 'PAN & identity',
    when: 'Taken when the user asks for his PSA id. The same on every site.',
    where: 'UTI tokens page',
    link: '/admin/psa',
    place: MAIN_SITE,
    active: "loginusers WHERE psanew_vle_id_status = 'success'",
  },
  {
    key: 'insurance_charge',
    label: 'Insurance',
    group: 'Services',
    when: 'Taken when the user becomes an agent; returned if he is refused.',
    where: 'Insurance page',
    link: '/admin/insurance',
    place: THIS_SITE,
    active: "loginusers WHERE insurance_active = 'YES'",
  },
  {
    key: 'upiatm_fee',
    label: 'UPI ATM agent',
    group: 'Banking',
    when: 'Taken when the shop is made an outlet; returned if it is refused.',
    where: 'UPI ATM page',
    link: '/admin/upi-atm',
    place: ATM_FILE,
    active: "p2n_agents WHERE status = 'success'",
  },
  {
    key: 'bank_agent_fee',
    label: 'Bank agent',
    group: 'Banking',
    when: 'Taken at the onboarding for opening accounts; returned if it fails.',
    where: 'Bank account page',
    link: '/admin/bank',
    place: BANK_FILE,
    active: "imb_agents WHERE status = 'success'",
  },
];
