/*
 * Joins the console's banking actions into one table. If two parts shared a name, the one spread
 * later would win.
 */
import type { Actions } from '../frame/endpoint.ts';
import { bank_desk } from './accounts/desk.ts';
import { bank_setup } from './accounts/setup.ts';
import { atm_desk } from './atm/desk.ts';
import { atm_reports } from './atm/reports.ts';
import { atm_setup } from './atm/setup.ts';

export const banking_admin: Actions = {
  ...bank_desk,
  ...bank_setup,
  ...atm_desk,
  ...atm_reports,
  ...atm_setup,
};
