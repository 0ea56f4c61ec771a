import { banking_admin } from './banking/admin.ts';
import { bills_admin } from './bills/admin.ts';
import { console_admin } from './console/admin.ts';
import { joined } from './frame/endpoint.ts';
import { gifts_admin } from './gifts/admin.ts';
import { messaging_admin } from './messaging/desk/admin.ts';
import { money_admin } from './money/admin.ts';
import { pan_offline_admin } from './pan/offline/desk/admin.ts';
import { partners_admin } from './partners/admin.ts';
import { rpay_after_credit } from './recharge/after-credit.ts';
import { routing_admin } from './routing/desk/admin.ts';
import { shop_admin } from './shop/desk/admin.ts';
import { uti_admin } from './uti/admin.ts';
import { wallet_admin } from './wallet/admin.ts';
import { promo_admin } from './wallet/promo-desk/admin.ts';

/** Every action of the console: one table for each room. */
export const admin_actions = joined({
  banking_admin,
  bills_admin,
  console_admin,
  gifts_admin,
  messaging_admin,
  money_admin,
  pan_offline_admin,
  partners_admin,
  promo_admin,
  routing_admin,
  shop_admin,
  wallet_admin: wallet_admin(rpay_after_credit),
  uti_admin,
});
