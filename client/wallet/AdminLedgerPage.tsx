/*
 * Shows an administrator the wallet movements of the chosen days as totals and four views, all fed
 * by one loaded report. useList holds the filters, the chosen view among them, and its load turns
 * them into a request. Figures and views can call show, which sets filters and jumps to the
 * transactions. The filter bar in turn takes its modes and gateways from the last report, so
 * filters and data feed each other.
 */
import { useState } from 'react';
import { useSearchParams } from 'react-router';
import { mode_title } from '../../contract/ledger-modes.ts';
import { type LedgerReport, OFFICE_LOAD } from '../../contract/wallet-desk.ts';
import { daysAgo, quickRanges } from '../kit/dates.ts';
import { counted, formatCount, formatMoney } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { type Control, daysOf, NOT_RUPEES } from '../office/controls.ts';
import { daysWords } from '../office/DayChips.tsx';
import { FilterBar } from '../office/FilterBar.tsx';
import { DeedsShown } from '../office/useDeeds.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { gatewayName } from './ledger/entries.ts';
import { Gateways } from './ledger/Gateways.tsx';
import { LedgerEntries } from './ledger/LedgerEntries.tsx';
import { Overview } from './ledger/Overview.tsx';
import { Figure, Lead, type ShowEntries, type ViewProps } from './ledger/pieces.tsx';
import { Users } from './ledger/Users.tsx';

/**
 * An empty text means that a filter is not set. The keys are the ones that the controls and show
 * use; some of them get another name when the request is built.
 */
const NO_FILTER = {
  q: '',
  type: '',
  status: '',
  mode: '',
  gateway: '',
  user: '',
  min: '',
  max: '',
  sort: '',
};

/** The first one filters nothing. */
const choices = (any: string, ...labels: string[]) => [
  { value: '', label: any },
  ...labels.map((label) => ({ value: label.toLowerCase(), label })),
];

/**
 * Each value is its label in lower case, so 'Transactions' has the value 'transactions', which
 * show and the switch in view rely on. Rewording a label changes its value too. The overview has
 * the empty value and so is where the page starts.
 */
const VIEWS = choices('Overview', 'Gateways', 'Transactions', 'Users');

/** A chosen name stays in its list on days that have none of it. */
const offered = (...names: string[]) => [...new Set(names)].filter(Boolean);

/** Who comes by a link to one mode wants more than today's. */
function useFirstDays() {
  const [query] = useSearchParams();
  // Kept as state so that the answer from the first render stands, whatever the address says
  // later. A link with a mode but no start day counts; one that names its own start day does not.
  const [week] = useState(query.has('mode') && !query.has('from'));
  // Only the second and third members of the range are taken. If no week is wanted, or no range
  // has that label, the empty array lets both days default to ''.
  const [, from = '', to = ''] = (week && quickRanges().find(([label]) => label === '7 days')) || [];
  return { from, to };
}

export default function AdminLedger() {
  const list = useList({
    filters: { ...NO_FILTER, ...useFirstDays(), view: '' },
    local: ['view'],
    // Taking out the named keys leaves type, status, mode and gateway, which are sent under their
    // own names. The view is dropped, since it changes only what is drawn from the report. The
    // rest is renamed: min '100' goes out as min_amount '100', and an empty sort becomes 'newest'.
    load: ({ q, user, min, max, sort, from, to, view: _, ...filter }) =>
      callAdmin<LedgerReport>('ledger_report', {
        ...daysOf({ from, to }),
        ...filter,
        username: user,
        search_input: q,
        min_amount: min,
        max_amount: max,
        sort: sort || 'newest',
        _quiet: true,
      }),
  });
  const { data, filter, change } = list;
  // The view stands last, so no filter handed in can keep the user from landing on the
  // transactions.
  const show: ShowEntries = (filters) => change({ ...filters, view: 'transactions' });
  // OFFICE_LOAD is offered even before a report is there. With gateways a and b loaded and c
  // chosen, the list is OFFICE_LOAD, a, b, c; choosing b adds nothing twice, and an unset gateway
  // is filtered out as empty.
  const gateways = offered(OFFICE_LOAD, ...(data?.gateways ?? []), filter.gateway).map((value) => ({
    value,
    label: gatewayName(value),
  }));
  const controls: Control<keyof typeof filter>[] = [
    { kind: 'days', label: 'Days' },
    { kind: 'chips', label: 'Type', key: 'type', options: choices('Credit & debit', 'Credit', 'Debit') },
    {
      kind: 'chips',
      label: 'Status',
      key: 'status',
      options: choices('Any status', 'Success', 'Pending', 'Failed'),
    },
    {
      kind: 'select',
      label: 'Mode',
      key: 'mode',
      any: 'All modes',
      options: offered(...(data?.modes ?? []), filter.mode).map((value) => ({
        value,
        label: mode_title(value),
      })),
    },
    { kind: 'select', label: 'Gateway', key: 'gateway', any: 'All gateways', options: gateways },
    {
      kind: 'text',
      label: 'User id',
      key: 'user',
      drop: /[\s@]/g,
      // Who is looked for seldom asks about today.
      also: filter.user || filter.from ? {} : { from: daysAgo(29) },
    },
    { kind: 'text', label: 'Min Rs', key: 'min', drop: NOT_RUPEES },
    { kind: 'text', label: 'Max Rs', key: 'max', drop: NOT_RUPEES },
  ];

  // The empty value and any unknown one fall to the overview, so a stray view never leaves the tab
  // blank. Sorting goes through change like a filter, because the order is part of the request.
  function view(report: LedgerReport) {
    switch (filter.view) {
      case 'gateways':
        return <Gateways {...{ report, show }} />;
      case 'transactions':
        return (
          <LedgerEntries
            {...{ report, show }}
            sort={filter.sort}
            onSort={(sort) => change({ sort })}
            of={list}
          />
        );
      case 'users':
        return <Users {...{ report, show }} />;
      default:
        return <Overview {...{ report, show }} onGateways={() => change({ view: 'gateways' })} />;
    }
  }
  return (
    <div className="grid grid-cols-1 gap-3">
      <p className="text-dense text-soft max-wide:hidden">
        Every rupee that moved in the wallets: what came in, what went out, through which gateway, and for
        which user.
      </p>
      <FilterBar
        of={list}
        search={{ key: 'q', placeholder: 'Search reference, order no, remark', live: true }}
        filters={controls}
      />
      <p className="font-semibold text-sm wide:hidden">{daysWords(filter)}</p>
      <Loaded of={list}>
        {(report) => (
          <>
            <Totals {...{ report, show }} />
            <Tabs
              chips
              label="Ledger views"
              tabs={VIEWS}
              value={filter.view}
              onChange={(view) => change({ view })}
            >
              {view(report)}
            </Tabs>
          </>
        )}
      </Loaded>
      <DeedsShown of={list} />
    </div>
  );
}

/**
 * The sums go through Number before they are subtracted: credit '500.00' and debit '120.00' give a
 * net change of 380. An alert with a count of 0 yields false, and with both absent the row is
 * empty and hidden by its class. Tapping one calls show with 'pending' or 'failed', the same words
 * as the values of the status chips.
 */
function Totals({ report: { totals }, show }: ViewProps) {
  const { credit, credit_n, debit, debit_n, users } = totals;
  const alert = (status: string, count: number, amount: string, look: string) =>
    count > 0 && (
      <Lead
        className={`min-h-11 rounded-field px-3.5 font-medium text-dense ${look}`}
        onClick={() => show({ status })}
      >
        {formatCount(count)} {status} · {formatMoney(amount)} — tap to see
      </Lead>
    );
  return (
    <>
      <dl className="grid grid-cols-2 gap-2 wide:grid-cols-3 wide:gap-3 max-wide:*:last:col-span-2">
        <Figure label="Money in" value={formatMoney(credit)} note={counted(credit_n, 'credit')} />
        <Figure label="Money out" value={formatMoney(debit)} note={counted(debit_n, 'debit')} />
        <Figure
          label="Net change"
          value={formatMoney(Number(credit) - Number(debit))}
          note={counted(users, 'user')}
        />
      </dl>
      <div className="flex gap-2 empty:hidden max-wide:flex-col">
        {alert('pending', totals.pending_n, totals.pending_amt, 'bg-wait-tint text-wait')}
        {alert('failed', totals.failed_n, totals.failed_amt, 'bg-bad-tint text-bad')}
      </div>
    </>
  );
}
