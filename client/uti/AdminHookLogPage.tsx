/*
 * Lets an admin read the log of webhook calls, filtered by provider, search text or failure.
 * useList loads the rows through the hook_log action, and OfficeList draws them as a table.
 * Opening a call shows its story with the stored request and reply, laid out as JSON where they
 * can be parsed.
 */
import { parsed } from '../frame/storage.ts';
import { Badge } from '../kit/Badge.tsx';
import { dotted } from '../kit/dotted.ts';
import { dateText, formatMoney } from '../kit/format.ts';
import type { Column } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';

/**
 * The fields in this record are all text, the amount too, so it has to go through Number before it
 * is compared.
 */
type Call = Record<
  'hook' | 'amount' | 'message' | 'created_at' | 'agent_id' | 'order_id' | 'ref_id' | 'ip',
  string
> & {
  id: number;
  /** Null for a call that broke off. */
  ok: number | null;
  /**
   * What the provider sent, as stored text. Null shows as a dash.
   */
  request: string | null;
  response: string | null;
};

/**
 * The keys must equal the hook names as they arrive, letter for letter, or the label is not found.
 */
const EVENTS = new Map([
  ['insurance_balance', 'Insurance balance'],
  ['insurance_debit', 'Insurance debit'],
  ['insurance_payout', 'Insurance commission'],
  ['uti_debit', 'UTI debit'],
  ['uti_refund', 'UTI refund'],
  ['uti_revarsal', 'UTI reversal'],
  ['', 'Unknown'],
]);

/**
 * These values are the beginnings of the event names, not whole ones: "uti" is sent as the hook
 * filter for the whole group, and the empty value asks for all.
 */
const TABS = [
  { value: '', label: 'All' },
  { value: 'insurance', label: 'Insurance' },
  { value: 'uti', label: 'UTI' },
];

/**
 * A hook that is not in the map is shown by its raw name, so a new event still appears in the
 * list.
 */
const eventOf = ({ hook }: Call) => EVENTS.get(hook) ?? hook;

function outcomeOf({ ok }: Call) {
  // Null has to be tested first, or a call that broke off would read as failed.
  if (ok === null) return <Badge tone="wait">No reply</Badge>;
  return ok === 1 ? <Badge tone="ok">Success</Badge> : <Badge tone="bad">Failed</Badge>;
}

/**
 * Either id may be empty, and an empty one gets no span.
 */
const idsOf = ({ agent_id, order_id }: Call) => (
  <span className="dotted">
    {agent_id && <span>{agent_id}</span>}
    {order_id && <span>{order_id}</span>}
  </span>
);

const COLUMNS: Column<Call>[] = [
  { head: 'Time', key: 'created_at', phone: 'under' },
  { head: 'Event', phone: 'head', cell: eventOf },
  { head: 'Agent and order', phone: 'under', minor: true, cell: idsOf },
  { head: 'Message', phone: 'under', fills: true, cell: ({ message }) => message },
  {
    head: 'Amount',
    phone: 'end',
    figures: true,
    minor: true,
    // "0.00" is a non-empty string and would count as true, hence the comparison as a number. A
    // call without an amount gives false, which React renders as nothing.
    cell: ({ amount }) => Number(amount) > 0 && formatMoney(amount),
  },
  { head: 'Outcome', phone: 'end', cell: outcomeOf },
];

/** What providers sent to our webhooks, and what we replied. */
export default function AdminHookLog() {
  // The filter keys match those named in the tabs, search and toggle below, and all of them start
  // empty, which means no restriction.
  const log = useList({
    filters: { hook: '', q: '', failed: '' },
    load: (filter) => callAdmin<Call[]>('hook_log', { ...filter, _quiet: true }),
  });
  return (
    <OfficeList
      label="Webhook log"
      of={log}
      tabs={{ key: 'hook', options: TABS }}
      search={{ key: 'q', placeholder: 'Order / Agent ID' }}
      filters={[{ kind: 'toggle', key: 'failed', label: 'Only failed' }]}
      columns={COLUMNS}
      empty="No webhook call yet."
      story={(call) => ({
        title: eventOf(call),
        note: dotted(dateText(call.created_at), call.agent_id, call.order_id),
        badge: outcomeOf(call),
        body: (
          <div className="selectable grid grid-cols-1 gap-3 text-dense">
            <p className="wrap-anywhere text-soft">
              Ref: {call.ref_id || '—'} · IP: {call.ip}
            </p>
            <Stored title="Received" text={call.request} />
            <Stored title="Our reply" text={call.response} />
          </div>
        ),
      })}
    >
      <p className="text-faint text-sm">Latest 100 calls from the provider. The token is never saved.</p>
    </OfficeList>
  );
}

/** A text that was cut off is no JSON any more, and is shown as it is. */
function Stored({ title, text }: { title: string; text: string | null }) {
  // Parsed JSON is printed again with an indent of two, so {"a":1} spreads over three lines.
  // Otherwise the raw text is shown, or a dash when it is null or empty.
  const json = parsed(text);
  return (
    <section>
      <h3 className="mb-1 font-semibold">{title}</h3>
      <pre className="wrap-anywhere whitespace-pre-wrap rounded-field bg-sunk p-3 text-sm">
        {json === null ? text || '—' : JSON.stringify(json, null, 2)}
      </pre>
    </section>
  );
}
