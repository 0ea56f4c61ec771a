/*
 * Sets the banking fees and brings the first retailer past both onboardings: an approved outlet is
 * linked to him, and his agent row is written directly as a success. His account must exist before
 * `fill` runs, because the link and the row both hang on it.
 */
import { IMB_KEYS } from '../../../simulators/imb/company.ts';
import { APPROVED_OUTLET } from '../../../simulators/pay2new/outlets.ts';
import { imb_settings_save } from '../../banking/accounts/settings.ts';
import { link_outlet } from '../../banking/atm/agents.ts';
import { execute } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { p2n_settings_save } from '../../wallet/pay2new/settings.ts';
import type { DemoPart } from '../part.ts';

export const banking_demo: DemoPart = {
  services: ['upiatm', 'bankacc'],
  settings: IMB_KEYS,
  // The second retailer has both onboardings still before him.
  async fill() {
    await p2n_settings_save({ activation_fee: 100 });
    await imb_settings_save({ agent_fee: 50 });
    // The `!` checks nothing at run time; it rests on RT1000001 having been created earlier.
    const shop = (await account_by_username('RT1000001'))!;
    await link_outlet(shop, APPROVED_OUTLET, true);
    await execute(
      `INSERT INTO imb_agents (user_id, username, agent_id, status, remark, created_at, updated_at)
       VALUES (?, ?, 'BC10000001', 'success', 'Onboarded', NOW(), NOW())`,
      [shop.id, shop.username],
    );
  },
};
