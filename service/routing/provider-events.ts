import type { OrderEvent } from '../../contract/order-desk.ts';
import { first_capital } from '../frame/text.ts';
import { adapter_of, can_be_asked, type Reading, reading_of } from './adapters.ts';
import { parse_provider_body, text_at } from './answers.ts';
import { NO_REPLY, NOT_SENT, NOT_TAKEN } from './order-log.ts';
import type { Order } from './orders.ts';
import type { Provider } from './providers.ts';
import { rsd_never_sent } from './resend-choices.ts';
import { COMPLAINT_LINE } from './tez/orders.ts';

const CALL = /^(.+?) (Recharge|Order|Status|Dispute) Request - /;
const CALLBACK = /^\[([^\]]+)\](?:\[([^\]]*)\]| (\w+)) callback received: (.*)$/gm;
/** Written when the first provider refused the order, or an administrator sent it elsewhere. */
const MOVED = /^\[(?:resend )?api (\d*)\] -> \[(backup|resend) api (\d+)\] ?(.*)$/gm;

/** An order that never left, or brought nothing back. */
const UNANSWERED = new RegExp(` Request - (${NOT_SENT}|${NO_REPLY})\\b`);

/** The pieces of a log, each with the time that stands above it; only what an older system wrote has none. */
function pieces(log: string): Array<{ at: string; text: string }> {
  const parts = ['', ...log.split(/^\[(\d{4}-\d\d-\d\d \d\d:\d\d:\d\d)\]\n/m)];
  return parts.flatMap((at, index) => (index % 2 ? [] : [{ at, text: parts[index + 1]! }]));
}

/** The time during which one provider held the order. */
type Attempt = { provider: Provider | undefined; since: string; events: OrderEvent[] };

/** An attempt without a readable answer leaves nothing in the logs. */
function silent_call({ provider, since, events }: Attempt): OrderEvent[] {
  const has_bought = events.some((event) => event.kind === 'call' && event.what === 'Recharge');
  if (has_bought || !provider || rsd_never_sent(provider)) return [];
  return [
    {
      at: since,
      since,
      kind: 'call',
      what: 'Recharge',
      provider: provider.api_name,
      word: '',
      message: '',
      sent: '',
      came: '',
    },
  ];
}

/** An answer's own word for the state and its message, as that provider writes them. */
function answered(reading: Reading = {}, what: string, sent: string, said: string) {
  if (sent.endsWith(` - ${NOT_TAKEN}`)) return { word: NOT_TAKEN, message: said };
  const [, mark] = UNANSWERED.exec(sent) ?? [];
  if (mark) return { word: first_capital(mark), message: said.replace(/^Failed: /, '') };
  if (typeof reading === 'function') return reading(said);
  const { api_format = '', status_value = '', remark_value = '', dispute_status_key = '' } = reading;
  const data = parse_provider_body(api_format, said);
  return {
    word: text_at(data, what === 'Dispute' ? dispute_status_key : status_value),
    message: text_at(data, remark_value),
  };
}

/** What passed between us and the providers, in the order of the logs. `begun` is when the order was paid for. */
export function provider_calls(order: Order, begun: string, providers: Provider[]): OrderEvent[] {
  const provider_at = (id: string | number | null | undefined) =>
    providers.find(({ api_id }) => api_id === Number(id));
  const [first_move] = order.request_log.matchAll(MOVED);
  const first = provider_at(first_move ? first_move[1] : order.api_id);
  let attempt: Attempt = { provider: first, since: begun, events: [] };
  const attempts = [attempt];

  const answers = pieces(order.response_log);
  for (const [index, { at, text }] of pieces(order.request_log).entries()) {
    const [, name = '', what] = CALL.exec(text) ?? [];
    if (what) {
      const came = (answers[index]?.text ?? '').replace(CALLBACK, '').replace(COMPLAINT_LINE, '').trim();
      const said = came.slice(came.indexOf(' - ') + 3);
      const sent = text.replace(MOVED, '').trim();
      attempt.events.push({
        at: at || begun,
        since: attempt.since,
        kind: 'call',
        what: what === 'Order' ? 'Recharge' : (what as 'Recharge'),
        provider: name,
        ...answered(reading_of(name, providers), what, sent, said),
        sent,
        came,
      });
    }
    for (const [, , why, to, when] of text.matchAll(MOVED)) {
      const [since, provider] = [when || at || begun, provider_at(to)];
      attempt.events.push({
        at: since,
        kind: 'moved',
        why: why as 'backup',
        provider: provider?.api_name ?? `#${to}`,
      });
      attempt = { provider, since, events: [] };
      attempts.push(attempt);
    }
  }
  return attempts.flatMap((one) => [...silent_call(one), ...one.events]);
}

/** Those that cannot be asked prove their reports with a key, and some others sign them. */
function is_proven(row_name: string | undefined, own_name: string | undefined, providers: Provider[]) {
  const signs_so = (provider: Provider) => {
    const { logged, signs } = adapter_of(provider);
    return logged.as === own_name && signs(provider);
  };
  if (own_name) return providers.some(signs_so);
  const known = providers.find(({ api_name }) => api_name === row_name);
  return known !== undefined && !can_be_asked(known);
}

/** What came in the providers' names. */
export const provider_reports = ({ response_log }: Order, providers: Provider[]): OrderEvent[] =>
  [...response_log.matchAll(CALLBACK)].map(([, at = '', row_name, own_name, came = '']) => ({
    at,
    kind: 'callback',
    provider: own_name ?? row_name ?? '',
    came,
    proven: is_proven(row_name, own_name, providers),
  }));
