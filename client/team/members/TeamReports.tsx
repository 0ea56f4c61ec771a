/*
 * Shows what the users below the viewer did, as one of two reports for a range of days and, if
 * wanted, a single username. The chosen report names the service call and picks the columns and
 * the way its rows are prepared. A change of report or dates loads at once, while a typed name
 * waits for Show. The loaded result carries rows, columns and the answer on team membership
 * together, and the list is drawn from that alone.
 */
import { useState } from 'react';
import { operator_words } from '../../../contract/recharge.ts';
import { order_type_words } from '../../../contract/routing-desk.ts';
import { callApiEnvelope } from '../../frame/api.ts';
import { Badge, StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { DateRangeFilter } from '../../kit/DateRangeFilter.tsx';
import { todayIso } from '../../kit/dates.ts';
import { formatMoney } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { ErrorBox, WarningBox } from '../../kit/MessageBox.tsx';
import type { RecordColumn, Row } from '../../kit/records.ts';
import { SearchField } from '../../kit/SearchField.tsx';
import { Tabs } from '../../kit/Tabs.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { MODE, withModes } from '../../lists/DayHistory.tsx';
import { RecordList } from '../../lists/RecordList.tsx';
import { soldRow } from '../history/columns.tsx';
import { LISTED } from './useTeam.ts';

/**
 * Each value does three jobs: it marks the tab, is the method called on the reports service, and
 * is the key into COLUMNS.
 */
const REPORTS = [
  { value: 'downline_recharges', label: 'Recharges & bills' },
  { value: 'downline_wallet', label: 'Wallet ledger' },
] as const;

/**
 * Derived from the tabs, so a report added there doesn't compile until COLUMNS has an entry for
 * it.
 */
type Report = (typeof REPORTS)[number]['value'];

/**
 * k is the field of the row and h its heading; r is given where the bare value needs other words
 * or a drawing of its own.
 */
const COLUMNS: Record<Report, RecordColumn[]> = {
  downline_recharges: [
    { k: 'date_time', h: 'Date' },
    { k: 'username', h: 'User' },
    { k: 'agent_name', h: 'Name' },
    { k: 'operator_type', h: 'Type', r: ({ operator_type }) => order_type_words(operator_type) },
    { k: 'number', h: 'Number' },
    { k: 'operator', h: 'Operator' },
    { k: 'amount', h: 'Amount' },
    { k: 'debit_amt', h: 'Debited', r: ({ debit_amt }) => formatMoney(debit_amt) },
    { k: 'debit_returned', h: 'Returned' },
    { k: 'status', h: 'Status', r: ({ status }) => <StatusPill s={status} /> },
  ],
  downline_wallet: [
    { k: 'date_time', h: 'Date' },
    { k: 'user', h: 'User' },
    MODE,
    { k: 'type', h: 'Type', r: ({ type }) => <Badge tone={type === 'credit' ? 'ok' : 'bad'}>{type}</Badge> },
    { k: 'amount', h: 'Amount' },
    { k: 'balance', h: 'Balance' },
    { k: 'remark', h: 'Remark' },
  ],
};

/** For cards and receipts alike. A card would call the seller's margin "Your commission". */
const asShown = ({ margin, operator, ...row }: Row): Row => ({
  ...row,
  operator: operator_words(operator ?? ''),
});

/**
 * Only the filters are state here; the rows belong to useLoad and follow from them.
 */
export function TeamReports() {
  const [report, setReport] = useState<Report>('downline_recharges');
  // The function itself is passed, so React calls it for the first render only. Both ends start at
  // today, which makes the first load a single day.
  const [from_date, setFrom] = useState(todayIso);
  const [to_date, setTo] = useState(todayIso);
  const [username, setUsername] = useState('');
  // A name counts when it is asked for, not while it is typed.
  const records = useLoad(async () => {
    // The name is read when a load runs, but it is not among the dependencies at the end. So a
    // name typed and not yet asked for does go along if the dates or the report change. Spaces
    // around it are dropped, and an empty name is sent as ''.
    const asked = { from_date, to_date, username: username.trim(), _quiet: true };
    const answer = await callApiEnvelope('reports', report, asked);
    const rows = answer.results as Row[];
    // Only a plain true counts as outside; a missing field means that the user is in the team.
    // When it is true, an error takes the place of the list, so an empty result isn't mistaken for
    // a day without sales. The columns travel with their rows, which keeps one report's rows from
    // meeting the other's headings after a change of tab. Ledger rows get their modes, while
    // recharge rows pass soldRow first and then lose the margin and get readable operator words.
    return {
      outside: answer.outside === true,
      cols: COLUMNS[report],
      rows: report === 'downline_wallet' ? withModes(rows) : rows.map(soldRow).map(asShown),
    };
  }, [report, from_date, to_date]);

  return (
    <>
      <header className="px-1">
        <h3 className="font-semibold">Team reports</h3>
        <p className="text-sm text-soft">
          See what your whole team did: every recharge, bill and wallet entry of the users under you.
        </p>
      </header>
      <div className="grid grid-cols-1 gap-2">
        <Tabs label="Report" tabs={REPORTS} value={report} onChange={setReport} />
        <DateRangeFilter
          from={from_date}
          to={to_date}
          setFrom={setFrom}
          setTo={setTo}
          onGo={records.reload}
        />
        <form
          className="flex gap-2"
          onSubmit={(event) => {
            event.preventDefault();
            // Needed for the name, which starts no load by itself. With nothing changed it simply
            // asks again.
            void records.reload();
          }}
        >
          <SearchField
            placeholder="Only this username (optional)"
            value={username}
            onChange={setUsername}
            className="min-w-0 flex-1"
          />
          <Button type="submit" kind="plain" busy={records.loading}>
            Show
          </Button>
        </form>
      </div>
      <Loaded of={records}>
        {({ cols, rows, outside }) => (
          <>
            {/* A list's own words for nothing stand too low on a phone. */}
            <ErrorBox msg={outside ? 'Not in your team' : ''} />
            {rows.length === LISTED && (
              <WarningBox>
                Only the newest {LISTED} records are shown. Choose fewer days or one user to see the others.
              </WarningBox>
            )}
            {/* As a table, nine columns push the status out of sight. */}
            {!outside && <RecordList cards cols={cols} rows={rows} />}
          </>
        )}
      </Loaded>
    </>
  );
}
