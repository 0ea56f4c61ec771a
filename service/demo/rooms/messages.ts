/*
 * Stores demo credentials for two message channels, one by SQL and one through the chain settings,
 * whose other values are carried over.
 */
import { execute } from '../../database/sql.ts';
import { smsch_cfg, smsch_store } from '../../messaging/chain-settings.ts';
import type { DemoPart } from '../part.ts';

/** Accounts at the push service and at PNS Chat. */
export const messages_demo: DemoPart = {
  async fill() {
    await execute("UPDATE notification_api SET appid = 'demo', apikey = 'demo-push-key'");
    const settings = smsch_cfg();
    await smsch_store({ ...settings, pns: { ...settings.pns, authkey: 'demo-pns-key-2468' } });
  },
};
