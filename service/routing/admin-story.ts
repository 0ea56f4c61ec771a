import type { OrderEvent, OrderLogs } from '../../contract/order-desk.ts';
import { fetch_all } from '../database/sql.ts';
import { out } from '../frame/answer.ts';
import { read_record } from '../frame/json.ts';
import { can_be_asked } from './adapters.ts';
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
const MOVED = /^\[(?:resend )?api (\d*)\] -> \[(backup|resend) api (\d+)\] ?(.*)$/gm;

/** What passed between us and the providers, in the order of the logs. `begun` is when the order was paid for. */
function provider_calls(order: Order, begun: string, providers: Provider[]): OrderEvent[] {
  const provider_at = (id: string | number | null | undefined) =>
    providers.find(({ api_id }) => api_id === Number(id));
  const [first] = order.request_log.matchAll(MOVED);
  const story: OrderEvent[] = [];
  let holder = { provider: provider_at(first ? first[1] : order.api_id), since: begun, place: 0 };

  // An attempt without a readable answer leaves nothing in the logs.
  const add_silent_attempt = () => {
    const { provider, since, place } = holder;
    const bought = story.slice(place).some((event) => event.kind === 'call' && event.what === 'Recharge');
    if (bought || !provider || rsd_never_sent(provider)) return;
    const nothing = { word: '', message: '', sent: '', came: '' };
    story.splice(place, 0, {
      ...{ at: since, kind: 'call', what: 'Recharge', provider: provider.api_name, ...nothing },
    });
  };

  const answers = pieces(order.response_log);
  for (const [index, { at, text }] of pieces(order.request_log).entries()) {
    const [, name = '', what] = CALL.exec(text) ?? [];
    if (what) {
      const known = providers.find(({ api_name }) => api_name === name);
      const came = (answers[index]?.text ?? '').replace(CALLBACK, '').trim();
      const data = parse_provider_body(known?.api_format ?? '', came.slice(came.indexOf(' - ') + 3));
      story.push({
        ...{ at: at || begun, kind: 'call', what: what as 'Recharge', provider: name, came },
        word: text_at(data, (what === 'Dispute' ? known?.dispute_status_key : known?.status_value) ?? ''),
        message: text_at(data, known?.remark_value ?? ''),
        sent: text.replace(MOVED, '').trim(),
      });
    }
    for (const [, , why, to, when] of text.matchAll(MOVED)) {
      add_silent_attempt();
      const [since, provider] = [when || at || begun, provider_at(to)];
      const name = provider?.api_name ?? `#${to}`;
      story.push({ at: since, kind: 'moved', by_hand: why === 'resend', provider: name });
      holder = { provider, since, place: story.length };
    }
  }
  add_silent_attempt();
  return story;
}

/** What came in the providers' names. Only those that cannot be asked prove it, with a key. */
const reports = ({ response_log }: Order, providers: Provider[]): OrderEvent[] =>
  [...response_log.matchAll(CALLBACK)].map(([, at = '', provider = '', came = '']) => {
    const known = providers.find(({ api_name }) => api_name === provider);
    return { at, kind: 'callback', provider, came, proven: known !== undefined && !can_be_asked(known) };
  });

/** Everything that happened to an order: the wallets, the providers and the people, in order of time. */
export async function recharge_logs() {
  const order = await named_order();
  const providers = await fetch_all<Provider>('SELECT * FROM apis');
  const moves = await movements(order);
  const { order_id, request_log: request, response_log: response } = order;
  const events = [
    ...moves,
    ...provider_calls(order, moves[0]?.at ?? order.time, providers),
    ...reports(order, providers),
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
