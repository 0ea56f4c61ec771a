/*
 * Gathers what is recorded about one order from the ledger, the provider exchanges and the admin
 * log, and brings it into one list of events that share a time. The ledger is read before the
 * provider calls are worked out, because the time of its first row is handed to them as their
 * starting point. The answer adds the raw request and response logs, and flags from which the
 * office can tell whether the order will still be asked about.
 */
import type { OrderEvent, OrderLogs } from '../../../contract/order-desk.ts';
import { fetch_all } from '../../database/sql.ts';
import { out } from '../../frame/answer.ts';
import { read_record } from '../../frame/json.ts';
import { scheduler_is_silent } from '../../frame/scheduler-watch.ts';
import { can_be_asked } from '../adapters.ts';
import { is_theirs, type Order } from '../orders.ts';
import { provider_calls, provider_reports } from '../provider-events.ts';
import type { Provider } from '../providers.ts';
import { may_be_forgotten } from '../status.ts';
import { named_order } from './decisions.ts';

type Movement = {
  date_time: string;
  user: string;
  type: 'debit' | 'credit';
  mode: string;
  amount: string;
  balance: string;
};

async function movements({ order_id }: Order): Promise<OrderEvent[]> {
  // Ledger rows refer to an order in two ways: for order 77 as TXN77 or as plain 77. Ordering by
  // id puts the earliest movement first, which recharge_logs relies on when it takes the time of
  // the first one.
  const rows = await fetch_all<Movement>(
    `SELECT date_time, user, type, mode, amount, balance FROM paymentreq
     WHERE reference IN (?, ?) AND status = 'success' ORDER BY id`,
    [`TXN${order_id}`, order_id],
  );
  return rows.map(({ date_time, user, type, mode, amount, balance }) => ({
    at: date_time,
    kind: 'money',
    side: type,
    username: user,
    commission: mode === 'COMMISSION',
    amount,
    balance,
  }));
}

async function decisions({ order_id }: Order): Promise<OrderEvent[]> {
  const rows = await fetch_all<Record<'created_at' | 'username' | 'action' | 'data', string>>(
    `SELECT created_at, username, action, data FROM api_admin_log
     WHERE detail = ? AND action IN ('recharge_force', 'recharge_dispute') ORDER BY id`,
    [order_id],
  );
  return rows.map(({ created_at, username, action, data }) => {
    // An entry holds its outcome under "to" or under "decision". With "failed" and the note "wrong
    // number" the words are "failed: wrong number"; without a note just "failed", since empty
    // parts are dropped before joining.
    const { to, note, decision } = read_record(data);
    const words = [to ?? decision, note].filter(Boolean).join(': ');
    return { at: created_at, kind: 'decision', action, by: username, words };
  });
}

/** Everything that happened to an order: the wallets, the providers and the people, in order of time. */
export async function recharge_logs() {
  const order = await named_order();
  const providers = await fetch_all<Provider>('SELECT * FROM apis');
  const moves = await movements(order);
  const { order_id, request_log: request, response_log: response } = order;
  // An order without any movement lends its own time to the provider calls. Sorting is stable, so
  // events of equal time and rank stay in the order in which they are put together here.
  const events = [
    ...moves,
    ...provider_calls(order, moves[0]?.at ?? order.time, providers),
    ...provider_reports(order, providers),
    ...(await decisions(order)),
  ].sort(in_time);
  const holder = providers.find(({ api_id }) => api_id === order.api_id);
  // An order that no known provider holds still counts as asked again, as long as it may not be
  // forgotten.
  const asked_again = !may_be_forgotten(order) && (!holder || can_be_asked(holder));
  const scheduler_silent = await scheduler_is_silent();
  const logs: OrderLogs = {
    order_id,
    request,
    response,
    events,
    asked_again,
    scheduler_silent,
    of_older_portal: is_theirs(order),
  };
  return out(true, 'Successfully', logs);
}

/** Within one second the order was paid for, then sent; what it brought came after that. */
const in_time = (one: OrderEvent, other: OrderEvent): number =>
  one.at.localeCompare(other.at) || place(one) - place(other);

function place(event: OrderEvent): number {
  // Only a debit that is not commission is the payment and comes first. A debit of commission
  // ranks with the credits, so payment, provider call, decision and commission of one second sort
  // as 0, 1, 2, 3.
  if (event.kind === 'money') return event.side === 'debit' && !event.commission ? 0 : 3;
  return event.kind === 'decision' ? 2 : 1;
}
