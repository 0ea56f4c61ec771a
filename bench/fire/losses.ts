// What the books allow, or do not look at, and what would be a loss here.

import { MKBILL_TYPE } from '../../contract/bills.ts';
import { ORDER_SERVICES } from '../../contract/uti.ts';
import { ACCOUNT_REQUESTS } from '../../service/banking/accounts/requests.ts';
import { GIFT_ORDERS } from '../../service/gifts/orders/order.ts';
import type { Rule } from '../../service/money/books.ts';
import type { OrderKind } from '../../service/money/order-kind.ts';
import { OFFLINE_APPLICATIONS } from '../../service/pan/offline/applications.ts';
import { RECHARGES } from '../../service/routing/orders.ts';
import { service_called } from '../../service/uti/desk/services.ts';

/** In the demo's plans everybody above a shop earns. */
const earns = ({ table, owner, words, prefix }: OrderKind, which = 'TRUE'): Rule => ({
  says: `A distributor earns on a shop's successful order of ${table}`,
  broken_by: `
    SELECT o.order_id FROM ${table} o JOIN loginusers u ON ${owner === 'user' ? 'u.username = o.user' : 'u.id = o.user_id'}
    WHERE o.status = '${words.success[0]}' AND u.usertype = 'retailer' AND ${which} AND NOT EXISTS(
      SELECT 1 FROM paymentreq l
      WHERE l.reference = CONCAT('${prefix.shares}', o.order_id) AND l.mode = 'COMMISSION' AND l.user REGEXP '^XD')`,
});

/**
 * One kind for each service in the contract, so a service added there is checked here too.
 */
const AT_THE_DESK = Object.keys(ORDER_SERVICES).map((service) => service_called(service).kind);

/**
 * The kinds whose successful orders must all bring a distributor his share; recharges stand apart
 * because their rule leaves out one operator type.
 */
const WITH_MARGINS = [...AT_THE_DESK, OFFLINE_APPLICATIONS, ACCOUNT_REQUESTS];

/**
 * Gift orders join only here: no share is demanded for them, but their payments must still lead to
 * an order. A kind in this list gives both its modes and its table to the payment rule.
 */
const ORDERS = [RECHARGES, ...WITH_MARGINS, GIFT_ORDERS];

/** Bills are paid under their category. */
const MODES = [
  'ELECTRICITY',
  MKBILL_TYPE,
  ...ORDERS.flatMap(({ mode, refund_mode = mode }) => [mode, refund_mode]),
];

/**
 * Each query selects the rows that break its rule. The payment rule strips a leading TXN or INS
 * and everything from the first H, so TXN57H2 is looked up as 57. It does not filter by type, so
 * refunds need their order as well. Debits of mode COMMISSION may take a balance below zero.
 */
export const LOSSES: Rule[] = [
  earns(RECHARGES, `o.operator_type <> '${MKBILL_TYPE}'`),
  ...WITH_MARGINS.map((kind) => earns(kind)),
  {
    says: 'Whoever pays for an order has it',
    broken_by: `
      SELECT user, mode, type, amount, reference FROM paymentreq
      WHERE mode IN (${MODES.map((mode) => `'${mode}'`)}) AND REGEXP_REPLACE(reference, '^(TXN|INS)|H.*$', '')
        NOT IN (${ORDERS.map(({ table }) => `SELECT order_id FROM ${table}`).join(' UNION ALL ')})`,
  },
  {
    says: 'Nobody spends more than he has',
    broken_by: `SELECT user, mode, reference, balance FROM paymentreq
      WHERE type = 'debit' AND mode <> 'COMMISSION' AND balance < 0`,
  },
];
