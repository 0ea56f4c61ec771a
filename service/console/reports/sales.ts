// Everything that is sold, in one shape, so that each report counts every service.

import { ACCOUNT_REQUESTS } from '../../banking/accounts/requests.ts';
import type { Condition } from '../../database/conditions.ts';
import { key_from } from '../../database/forced-key.ts';
import { exists } from '../../database/sql.ts';
import { GIFT_ORDERS } from '../../gifts/orders/order.ts';
import type { Owner } from '../../money/ledger.ts';
import type { OrderKind } from '../../money/order-kind.ts';
import { SEARCHES } from '../../pan/find/orders.ts';
import { APPLICATIONS } from '../../pan/nsdl/orders.ts';
import { OFFLINE_APPLICATIONS } from '../../pan/offline/applications.ts';
import { RECHARGES } from '../../routing/orders.ts';
import { CONFIRMED, WAITING } from '../../shop/sales.ts';
import { type Days, within } from '../../team/reports/commissions.ts';
import { IS_POLICY } from '../../uti/agents/policies.ts';
import { CHARGE } from '../../uti/agents/uti-wallet.ts';
import { PAN2 } from '../../uti/pan2/orders.ts';
import { COUPONS } from '../../uti/tokens/orders.ts';

/** Every field is SQL. An order that is neither sold nor pending has failed. Orders that agree in `alike` are of one service. */
type Source = Pick<OrderKind, 'table' | 'owner'> &
  Record<'service' | 'day' | 'amount' | 'sold' | 'pending', string> & { only?: string; alike?: string };

export const status_in = (words: readonly string[]) => `status IN ('${words.join("', '")}')`;

const orders = ({ table, owner, price, words }: OrderKind, service: string, day = 'date_time'): Source => ({
  service: `'${service}'`,
  table,
  owner,
  day,
  amount: price,
  sold: status_in(words.success),
  pending: status_in(words.pending),
});

/** Sales on other companies' portals are known only by their debits. */
const debits = (service: string, only: string, sold = 'TRUE'): Source => ({
  service: `'${service}'`,
  table: 'paymentreq p',
  owner: 'user',
  day: 'date_time',
  amount: 'amount',
  only: `${only} AND status = 'success'`,
  sold,
  pending: 'FALSE',
});

const SOURCES: readonly Source[] = [
  {
    ...orders(RECHARGES, '', 'date'),
    amount: 'amount',
    alike: 'operator_id',
    service: `CASE WHEN COALESCE(operator_type, '') IN ('', 'MOBILE') THEN 'Mobile recharge'
      WHEN operator_type = 'DTH' THEN 'DTH recharge' WHEN operator_type = 'GOOGLEPLAY' THEN 'Google Play'
      ELSE 'Bill payments' END`,
  },
  { ...orders(GIFT_ORDERS, 'Gift cards', 'created_at'), amount: 'face' },
  orders(APPLICATIONS, 'NSDL PAN'),
  orders(OFFLINE_APPLICATIONS, 'NSDL Offline'),
  orders(PAN2, 'PAN 2.0', 'created_at'),
  orders(SEARCHES, 'Find PAN'),
  orders(COUPONS, 'UTI tokens'),
  debits('UTI E-Wallet PAN', CHARGE.is, `NOT ${CHARGE.refunded}`),
  debits('Insurance', IS_POLICY),
  orders(ACCOUNT_REQUESTS, 'Bank accounts'),
  {
    service: "'UPI ATM'",
    table: 'p2n_withdrawals',
    owner: 'user_id',
    day: 'created_at',
    amount: 'amount',
    sold: "status = 'Success'",
    // An unpaid QR stays so for ever, and is dead long before.
    pending: "(status = 'Pending' AND created_at > NOW() - INTERVAL 1 DAY)",
  },
  {
    service: "'Shop or Sell & Earn'",
    table: 'cl_txn t',
    owner: 'user_id',
    day: 'txn_date',
    amount: 'COALESCE(sale_amount, 0)',
    sold: `(credited = 1 OR ${CONFIRMED})`,
    pending: `(${WAITING} AND NOT ${CONFIRMED})`,
  },
];

/** One statement for each source about its orders of these days, joined into one. */
export async function of_every_source(
  days: Days,
  select: (source: Source, rows: string) => string,
): Promise<Condition> {
  const selects = SOURCES.map(async (source) => {
    const { table, day, only = 'TRUE' } = source;
    const [name = ''] = table.split(' ');
    const key = await key_from(name, name === 'paymentreq' ? 'mode' : day);
    return select(source, `${table} ${key} WHERE ${within(day, days)[0]} AND ${only}`);
  });
  return [(await Promise.all(selects)).join(' UNION ALL '), ...SOURCES.flatMap(() => [days.from, days.to])];
}

/** What each account sold, as `seller` (its number), `n` and `amt`. An account comes once for each service. */
export const sold_by_accounts = (days: Days): Promise<Condition> =>
  of_every_source(days, ({ owner, amount, sold }, rows) => {
    const seller = owner === 'user' ? '(SELECT id FROM loginusers WHERE username = user)' : owner;
    return `SELECT ${seller} AS seller, n, amt FROM (
      SELECT ${owner}, COUNT(*) AS n, SUM(${amount}) AS amt FROM ${rows} AND ${sold} GROUP BY ${owner}) sold`;
  });

/** Whether an order of the account still waits for its outcome, which may bring money to its wallet. */
export function has_pending_order({ id, username }: Owner): Promise<boolean> {
  const waiting = SOURCES.map(
    ({ table, owner, only = 'TRUE', pending }) =>
      `SELECT 1 FROM ${table} WHERE ${owner} = ? AND ${only} AND ${pending}`,
  );
  const owners = SOURCES.map(({ owner }) => (owner === 'user' ? username : id));
  return exists(`(${waiting.join(' UNION ALL ')}) waiting`, owners);
}
