import type { OrderEvent, OrderLogs } from '../../contract/order-desk.ts';
import { fetch_all } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { read_record } from '../frame/json.ts';
import { named_order } from './admin-decisions.ts';
import { parse_provider_body, text_at } from './answers.ts';
import type { Order } from './orders.ts';
import type { Provider } from './providers.ts';
import { rsd_never_sent } from './resend.ts';

type Movement = { date_time: string; user: string; type: 'debit' | 'credit'; mode: string } & Record<
  'amount' | 'balance',
  string
>;

async function movements({ order_id }: Order): Promise<OrderEvent[]> {
  const rows = await fetch_all<Movement>(
    `SELECT date_time, user, type, mode, amount, balance FROM paymentreq
     WHERE reference IN (?, ?) AND status = 'success' ORDER BY id`,
    [`TXN${order_id}`, order_id],
  );
  return rows.map(({ date_time, user, type, mode, amount, balance }) => ({
    ...{ at: date_time, kind: 'money', side: type, username: user, amount, balance },
    commission: mode === 'COMMISSION',
  }));
}

async function decisions({ order_id }: Order): Promise<OrderEvent[]> {
  const rows = await fetch_all<Record<'created_at' | 'username' | 'action' | 'data', string>>(
    `SELECT created_at, username, action, data FROM api_admin_log
     WHERE detail = ? AND action IN ('recharge_force', 'recharge_dispute') ORDER BY id`,
    [order_id],
  );
  return rows.map(({ created_at, username, action, data }) => {
    const { to, note, decision } = read_record(data);
    const words = [to ?? decision, note].filter(Boolean).join(': ');
    return { at: created_at, kind: 'decision', action, by: username, words };
  });
}

/** The pieces of a log, each with the time that stands above it; only what an older system wrote has none. */
function pieces(log: string): Array<{ at: string; text: string }> {
  const parts = ['', ...log.split(/^\[(\d{4}-\d\d-\d\d \d\d:\d\d:\d\d)\]\n/m)];
  return parts.flatMap((at, index) => (index % 2 ? [] : [{ at, text: parts[index + 1]! }]));
}

const CALL = /^(.+?) (Recharge|Status|Dispute) Request - /;
const CALLBACK = /^\[([^\]]+)\]\[([^\]]*)\] callback received: (.*)$/gm;
/** Written when the first provider refused the order, or when an administrator sent it elsewhere. */
const MOVED = /^\[(?:resend )?api \d*\] -> \[(backup|resend) api (\d+)\] ?(.*)$/gm;

function provider_calls(order: Order, providers: Provider[]): OrderEvent[] {
  const answers = pieces(order.response_log);
  return pieces(order.request_log).flatMap(({ at, text }, index): OrderEvent[] => {
    const moves = [...text.matchAll(MOVED)].map(
      ([, why, to, when]): OrderEvent => ({
        ...{ at: when || at || order.time, kind: 'moved', by_hand: why === 'resend' },
        provider: providers.find(({ api_id }) => api_id === Number(to))?.api_name ?? `#${to}`,
      }),
    );
    const [, provider = '', what] = CALL.exec(text) ?? [];
    if (!what) return moves;
    const known = providers.find(({ api_name }) => api_name === provider);
    const came = (answers[index]?.text ?? '').replace(CALLBACK, '').trim();
    const data = parse_provider_body(known?.api_format ?? '', came.slice(came.indexOf(' - ') + 3));
    return [
      {
        ...{ at: at || order.time, kind: 'call', what: what as 'Recharge', provider, came },
        word: text_at(data, (what === 'Dispute' ? known?.dispute_status_key : known?.status_value) ?? ''),
        message: text_at(data, known?.remark_value ?? ''),
        sent: text.replace(MOVED, '').trim(),
      },
      ...moves,
    ];
  });
}

/** An attempt without a readable answer leaves nothing in the logs. */
function silent_attempt(order: Order, providers: Provider[], calls: OrderEvent[]): OrderEvent[] {
  const holder = providers.find(({ api_id }) => api_id === order.api_id);
  if (!holder || rsd_never_sent(holder)) return [];
  const provider = holder.api_name;
  if (calls.some((call) => call.kind === 'call' && call.what === 'Recharge' && call.provider === provider))
    return [];
  const nothing = { word: '', message: '', sent: '', came: '' };
  return [{ at: order.time, kind: 'call', what: 'Recharge', provider, ...nothing }];
}

/** Everything that happened to an order: the wallets, the providers and the people, in order of time. */
export async function recharge_logs() {
  const order = await named_order();
  const providers = await fetch_all<Provider>('SELECT * FROM apis');
  const calls = provider_calls(order, providers);
  const { order_id, request_log: request, response_log: response } = order;
  const events = [
    ...(await movements(order)),
    ...silent_attempt(order, providers, calls),
    ...calls,
    ...[...response.matchAll(CALLBACK)].map(
      ([, at, provider, came]): OrderEvent => ({
        at: at!,
        kind: 'callback',
        provider: provider!,
        came: came!,
      }),
    ),
    ...(await decisions(order)),
  ].sort(in_time);
  return out(true, 'Successfully', { order_id, request, response, events } satisfies OrderLogs);
}

/** Within one second the order was paid for, then sent; what it brought came after that. */
const in_time = (one: OrderEvent, other: OrderEvent): number =>
  one.at.localeCompare(other.at) || place(one) - place(other);

function place(event: OrderEvent): number {
  if (event.kind === 'money') return event.side === 'debit' && !event.commission ? 0 : 3;
  return event.kind === 'decision' ? 2 : 1;
}
