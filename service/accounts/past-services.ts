import type { ServiceKey } from '../../contract/services.ts';
import { exists } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { service_on } from '../frame/switches.ts';

/** Where a member's orders stand, of the services whose histories only those see who used them, once they are off. */
const ORDERS: Partial<Record<ServiceKey, string>> = {
  giftcards: 'gift_orders WHERE user_id = ?',
  upiatm: 'p2n_withdrawals WHERE user_id = ?',
  bankacc: 'imb_accounts WHERE user_id = ?',
  utipan: 'pancard WHERE user_id = ?',
  panapi: 'paam_apps WHERE user_id = ?',
  // Its charges stand in the ledger alone. Only an agent has some, and nobody else's ledger is looked through.
  utiagent: `loginusers u WHERE id = ? AND insurance_active = 'YES'
    AND EXISTS(SELECT 1 FROM paymentreq WHERE user = u.username AND mode = 'UTIAGENT')`,
};

/** The services that are switched off and of which the member has orders. */
export async function past_services({ id }: Account): Promise<ServiceKey[]> {
  const off = (Object.keys(ORDERS) as ServiceKey[]).filter((key) => !service_on(key));
  const used = await Promise.all(off.map((key) => exists(ORDERS[key]!, [id])));
  return off.filter((_, at) => used[at]);
}
