/*
 * Fills the demo database with the `settings` rows of two sites and the `banklist` rows that go
 * with them. `make_sites` looks its owners up in `ids` by username, so the accounts must exist
 * first; `make_bank_accounts` stores the username itself. Both write on the caller's connection,
 * so within a transaction they stand or fall with the caller's other rows.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Connection } from 'mariadb';
import { STARTING_PRICES } from '../money/starting-prices.ts';
import { insert } from './rows.ts';

const GATEWAYS = {
  recharge_active: 'Active',
  nsdl_active: 'Active',
  uti_active: 'Active',
  // The simulated plan service takes any key.
  mplan_v2_key: 'demo',
  mplan_dth_key: 'demo',
};

export type MailServer = { host: string; port: number };

/**
 * Ledger rows of the white-label site take their `web_url` from here as well, so it stays equal to
 * that site's `weburl`: "localhost" gives "shop.localhost".
 */
export const white_label_host = (host: string): string => `shop.${host}`;

/** The main site, and a white-label site on its subdomain "shop". */
export async function make_sites(
  connection: Connection,
  host: string,
  ids: Map<string, number>,
  mail: MailServer | undefined,
): Promise<void> {
  // Each row spreads this first, so a key written after it wins.
  const both = {
    status: 'active',
    socket: 'http://',
    timings: '24 hours, 7 days a week',
    ...STARTING_PRICES,
  };
  // Only this row fixes its id, and only it carries gateways and mail settings. Without a mail
  // server `smtp` is null.
  await insert(connection, 'settings', {
    ...both,
    id: 1,
    weburl: host,
    users: ids.get('ADMIN')!,
    webname: 'Kavro',
    webtag: 'Every service your customers ask for',
    webemail: 'help@kavro.example',
    webmob1: '9820010001',
    address1: '4 Marine Lines',
    address2: 'Mumbai 400020',
    address3: 'Maharashtra',
    webnote: 'This is a demo: no payment, recharge or message leaves this computer.',
    gateway_api: JSON.stringify(GATEWAYS),
    smtp: mail
      ? JSON.stringify({
          smtp_login_host: mail.host,
          smtp_login_port: mail.port,
          smtp_login_secure: '',
          smtp_login_id: '',
          smtp_login_pwd: '',
          smtp_sender_id: 'no-reply@kavro.example',
        })
      : null,
  });
  // `refer_rate` must stay below the spread, or a starting price of that name would replace the
  // zero. The logo is read on each call and stored inside the row; a missing picture makes the
  // call fail.
  await insert(connection, 'settings', {
    ...both,
    weburl: white_label_host(host),
    users: ids.get('WL1000001')!,
    // The owner gets every activation fee, so a bonus would pay him for accounts that he makes up.
    refer_rate: 0,
    webname: 'Gaon Seva',
    weblogo: `data:image/png;base64,${readFileSync(join(import.meta.dirname, 'gaon-seva.png'), 'base64')}`,
    webtag: 'Digital services for every village',
    webemail: 'help@gaonseva.example',
    webmob1: '9820010002',
    address1: '4 Marine Lines',
    address2: 'Mumbai 400020',
    address3: 'Maharashtra',
  });
}

/** The accounts to which members transfer money by hand. */
export async function make_bank_accounts(connection: Connection): Promise<void> {
  const accounts = [
    ['ADMIN', 'State Bank of India', 'KAVRO SERVICES PRIVATE LIMITED', '00000031415926535', 'SBIN0000300'],
    ['ADMIN', 'HDFC Bank', 'KAVRO SERVICES PRIVATE LIMITED', '50200027182818', 'HDFC0000060'],
    ['WL1000001', 'Bank of Baroda', 'GAON SEVA', '01230200016180', 'BARB0MUMBAI'],
  ] as const;
  // The loop variables double as column names, so renaming one changes the insert.
  for (const [user, bank_name, ac_name, ac_no, bank_ifsc] of accounts)
    await insert(connection, 'banklist', { user, bank_name, ac_name, ac_no, bank_ifsc });
}
