/*
 * Shows the orders of one service at a time to an admin, with filters, totals and the buttons to
 * act on an order. The service comes from the address, and the tabs change it by navigating. Desk
 * holds everything that belongs to one service: its list, the open sheet and the agents panel. Its
 * list asks svc_history for rows and sums together, and OrderButtons works on that same list and
 * opens sheets through the show function it is handed.
 */
import { useEffect, useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import {
  ORDER_SERVICES,
  type OrderService,
  type ServiceOrder,
  type ServiceTotals,
} from '../../contract/uti.ts';
import { StatusPill } from '../kit/Badge.tsx';
import { Button } from '../kit/Button.tsx';
import { ALWAYS } from '../kit/dates.ts';
import { dotted } from '../kit/dotted.ts';
import { Facts } from '../kit/Facts.tsx';
import { counted, dateText, formatMoney } from '../kit/format.ts';
import { personName } from '../kit/people.ts';
import { Sheet } from '../kit/Sheet.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { type Column, Who } from '../office/columns.tsx';
import { daysOf } from '../office/controls.ts';
import { OfficeList } from '../office/OfficeList.tsx';
import { type Filter, useList } from '../office/useList.ts';
import { callAdminEnvelope } from '../shell/callAdmin.ts';
import { allDays, useDecides } from './desk/asking.ts';
import { stateOf } from './desk/decisions.ts';
import { OrderButtons, type Shown } from './desk/OrderButtons.tsx';
import { ActiveAgents, cardWords } from './desk/sheets.tsx';

/**
 * Built from the contract, so a service added to ORDER_SERVICES gets its tab without a change
 * here.
 */
const TABS = Object.entries(ORDER_SERVICES).map(([value, { label }]) => ({ value, label }));

const STATUSES = [
  { value: 'success', label: 'Success' },
  { value: 'pending', label: 'Pending' },
  { value: 'failed', label: 'Failed / rejected' },
  { value: 'other', label: 'Other (objection...)' },
];

/**
 * The second word is used twice on the sums: "success" reads the money in sum.success and the
 * count in sum.success_n. Both fields must exist for each group.
 */
const GROUPS = [
  ['Success', 'success'],
  ['Pending', 'pending'],
  ['Failed', 'failed'],
  ['Other', 'other'],
] as const;

/**
 * Also gives the type of the filter keys that overruled accepts.
 */
const NO_FILTER = { from: '', to: '', status: '', user: '', q: '' };

/**
 * A search text or a user name replaces the picked days, with the search text going first. When
 * this gives nothing, the picked days stand.
 */
const overruled = ({ q, user }: Filter<keyof typeof NO_FILTER>) => allDays(q || user);

/**
 * Whatever stateOf counts as failed gets the one pill "failed". Any other order shows its own
 * status word.
 */
const Status = ({ order }: { order: ServiceOrder }) => (
  <StatusPill s={stateOf(order) === 'failed' ? 'failed' : order.status} />
);

/**
 * The casts check nothing at run time, so the reply has to carry rows and sums in these shapes.
 */
async function loadOrders(request: object) {
  const { results, sum } = await callAdminEnvelope('svc_history', { ...request, _quiet: true });
  return { rows: results as ServiceOrder[], sum: sum as ServiceTotals };
}

/**
 * The headings for number and reference differ by service. Quantity is a column for tokens only,
 * and for other services the entry is false, which the column type allows.
 */
const columnsOf = (service: OrderService): (Column<ServiceOrder> | false)[] => [
  { head: 'Date', key: 'date_time', phone: 'under' },
  { head: 'Name', phone: 'head', cell: ({ name }) => personName(name) },
  { head: 'User', minor: true, cell: (order) => <Who name={order.owner_name} username={order.username} /> },
  { head: ORDER_SERVICES[service].number, key: 'number', minor: true },
  service === 'token' && { head: 'Quantity', key: 'qty', figures: true, minor: true },
  { head: ORDER_SERVICES[service].ref, key: 'ref', minor: true },
  { head: 'Amount', key: 'amount', phone: 'end' },
  { head: 'Status', phone: 'end', cell: (order) => <Status order={order} /> },
];

/**
 * The kind is put into words only when there is one, so cardWords is not called with an empty
 * value.
 */
const factsOf = (service: OrderService, order: ServiceOrder) =>
  [
    ['User', dotted(order.username, personName(order.owner_name))],
    ['Order', order.order_id],
    ['Date', dateText(order.date_time)],
    [ORDER_SERVICES[service].number, order.number],
    ['Quantity', order.qty],
    ['Type', order.kind && cardWords(order.kind)],
    ['Amount', formatMoney(order.amount)],
    [ORDER_SERVICES[service].ref, order.ref],
    ['Remark', order.remark],
  ] as const;

export default function AdminOrders() {
  const { svc = '' } = useParams();
  const navigate = useNavigate();
  // hasOwn keeps inherited names such as "constructor" in the address from passing as a service.
  // Anything unknown falls back to "nsdl".
  const service = (Object.hasOwn(ORDER_SERVICES, svc) ? svc : 'nsdl') as OrderService;
  return (
    <div className="grid grid-cols-1 gap-2 wide:gap-3">
      {/* On a narrow screen the console's own tabs stand here. */}
      <div className="hidden side:block">
        <Tabs
          chips
          label="Service"
          tabs={TABS}
          value={service}
          onChange={(key) => navigate(`/admin/orders/${key}`)}
        />
      </div>
      <Desk key={service} service={service} />
    </div>
  );
}

/**
 * Keyed by service in the page above, so switching tabs mounts a new Desk: the open sheet and
 * agents panel are dropped, and the effect below runs again.
 */
function Desk({ service }: { service: OrderService }) {
  // Holds the props of the open sheet, and undefined means none is open.
  const [sheet, show] = useState<Shown>();
  const [agents, showAgents] = useState(false);
  // Together with the uti service this decides whether the button for active agents is offered.
  const decides = useDecides();
  const list = useList({
    filters: NO_FILTER,
    limit: 200,
    most: 1000,
    // The filter names are turned into those of the request here: user becomes username and q
    // becomes search_input.
    load(filter, { limit }) {
      const { status, user: username, q: search_input } = filter;
      // The same overruled result is given to the days filter as shown, so the days on screen
      // agree with the days asked for.
      const days = daysOf(overruled(filter) ?? filter);
      return loadOrders({ service, ...days, status, username, search_input, limit });
    },
    // The order id identifies a row, and find looks up a single order by that same id.
    keyOf: ({ order_id }) => order_id,
    // One that was decided among the pending ones has left them.
    async find(wanted) {
      // No status is sent, so the order is found whatever was decided. The search can bring other
      // orders too, so only an exact id counts, and undefined comes back when there is none.
      const { rows } = await loadOrders({ service, ...daysOf(allDays(wanted)!), search_input: wanted });
      return rows.find(({ order_id }) => order_id === wanted);
    },
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the dashboard counts what waits however old it is, and leads here
  useEffect(() => {
    // Widens the days only when the page opens on pending orders without a start date. It runs
    // once per mount, so days picked later are left alone.
    if (list.filter.status === 'pending' && !list.filter.from) list.change({ from: ALWAYS }, { aside: true });
  }, []);
  const { label } = ORDER_SERVICES[service];
  // Undefined until data has arrived, and the count and totals wait for it. Three successful
  // orders read "Success (3)" beside their money, and the group "Other" appears only when its
  // count is above zero.
  const sum = list.data?.sum;
  return (
    <>
      <OfficeList
        label={label}
        of={list}
        empty="No orders for this filter."
        search={{ key: 'q', placeholder: 'Search name / order / number / ref' }}
        filters={[
          {
            kind: 'days',
            label: 'Orders of these days',
            shown: overruled(list.filter),
            also: { q: '', user: '' },
          },
          { kind: 'select', key: 'status', label: 'Status', any: 'All status', options: STATUSES },
          { kind: 'text', key: 'user', label: 'One user (username)', drop: /[\s@]/ },
        ]}
        count={sum && `${counted(sum.orders, 'order')} · ${label}`}
        totals={
          sum &&
          GROUPS.filter(([, group]) => group !== 'other' || sum.other_n > 0).map(([word, group]) => [
            `${word} (${sum[`${group}_n`]})`,
            formatMoney(sum[group]),
          ])
        }
        tools={
          service === 'uti' &&
          decides && (
            <Button kind="plain" size="small" onClick={() => showAgents(!agents)}>
              {agents ? 'Hide active agents' : 'Active agents'}
            </Button>
          )
        }
        columns={columnsOf(service)}
        story={(order) => ({
          title: personName(order.name),
          note: label,
          badge: <Status order={order} />,
          body: <Facts rows={factsOf(service, order)} />,
          foot: (
            <div className="flex flex-wrap gap-2 *:grow">
              <OrderButtons service={service} order={order} deeds={list} show={show} />
            </div>
          ),
        })}
      >
        {agents && <ActiveAgents />}
      </OfficeList>
      {sheet && <Sheet {...sheet} onClose={() => show(undefined)} />}
    </>
  );
}
