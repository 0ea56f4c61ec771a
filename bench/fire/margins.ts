// The books allow a sale on which nobody earns. In the demo's plans everybody above a shop does, so here it is a loss.

import { MKBILL_TYPE } from '../../contract/bills.ts';
import { ACCOUNT_REQUESTS } from '../../service/banking/accounts/requests.ts';
import type { Rule } from '../../service/money/books.ts';
import type { OrderKind } from '../../service/money/order-kind.ts';
import { SEARCHES } from '../../service/pan/find/orders.ts';
import { APPLICATIONS } from '../../service/pan/nsdl/orders.ts';
import { OFFLINE_APPLICATIONS } from '../../service/pan/offline/applications.ts';
import { RECHARGES } from '../../service/routing/orders.ts';
import { PAN2 } from '../../service/uti/pan2/orders.ts';
import { COUPONS } from '../../service/uti/tokens/orders.ts';

/**
 * Builds books rules whose query lists the offending orders: successful ones of a retailer without
 * a COMMISSION row for the account in his createby. Each kind supplies its table, success word,
 * reference prefix and way to join the shop. Only the row's existence counts, not its amount.
 */
const earns = ({ table, owner, words, prefix }: OrderKind, which = 'TRUE'): Rule => ({
  says: `The distributor earns on a shop's successful order of ${table}`,
  broken_by: `
    SELECT o.order_id FROM ${table} o JOIN loginusers u ON ${owner === 'user' ? 'u.username = o.user' : 'u.id = o.user_id'}
    WHERE o.status = '${words.success[0]}' AND u.usertype = 'retailer' AND ${which} AND NOT EXISTS(
      SELECT 1 FROM paymentreq l
      WHERE l.reference = CONCAT('${prefix.shares}', o.order_id) AND l.mode = 'COMMISSION' AND l.user = u.createby)`,
});

/**
 * The arrow keeps map from passing its index as `which`: the first kind would get "AND 0", and its
 * rule could never be broken.
 */
export const MARGIN_RULES: Rule[] = [
  earns(RECHARGES, `o.operator_type <> '${MKBILL_TYPE}'`),
  ...[APPLICATIONS, SEARCHES, OFFLINE_APPLICATIONS, PAN2, COUPONS, ACCOUNT_REQUESTS].map((kind) =>
    earns(kind),
  ),
];
