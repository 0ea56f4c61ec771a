/*
 * Draws one history: its filters, then a strip of balances and sums, and the list of rows. The
 * days and the chosen member go to the server and are what a load depends on, whereas the status
 * and the search only sift rows that are already there. The tab decides which action is called,
 * how its answer is reshaped and which columns and buttons the rows get. The date filter, the
 * buttons of a row and useOrdersAnew are all handed the same reload, so there is one list to keep
 * fresh.
 */
import { ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { callApi } from '../../frame/api.ts';
import { BalanceStrip } from '../../kit/BalanceStrip.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { cx } from '../../kit/cx.ts';
import { DateRangeFilter } from '../../kit/DateRangeFilter.tsx';
import { todayIso } from '../../kit/dates.ts';
import { counted, formatMoney } from '../../kit/format.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { Loaded } from '../../kit/Loaded.tsx';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { isBlank, ledgerSide, type Row, sumOfAmounts } from '../../kit/records.ts';
import { SearchField } from '../../kit/SearchField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { RecordList } from '../../lists/RecordList.tsx';
import { useKept } from '../../lists/useKept.ts';
import { useOrdersAnew } from '../../lists/useOrdersAnew.ts';
import { column, sellersButtons, soldRow } from './columns.tsx';
import { type HistoryId, historyLook } from './histories.ts';
import { MemberChoice } from './MemberChoice.tsx';
import { STATUS_CLASSES, sift } from './sifting.ts';
import type { HistoryTab } from './tabs.tsx';

/**
 * Asked of each action, and also the size to which two merged answers are cut. An answer that
 * reaches it is taken to have older rows left behind, unless the tab names a smaller `most`.
 */
const LIMIT = 500;
const BALANCE_NOTE = 'Wallet balance before the oldest and after the newest record shown.';

/**
 * The id gives only the name, colour, icon and link of the history. What is loaded and how it is
 * treated comes from the tab, so the two have to belong together.
 */
export function HistoryView({ id, tab }: { id: HistoryId; tab: HistoryTab }) {
  const [query] = useSearchParams();
  const day = query.get('day') ?? todayIso();
  // The address fills the filters only when useKept holds nothing of the same visit: `day` becomes
  // both ends of the range and `find` the search. Whoever comes back from an invoice finds the
  // filters as they were left. A change names just the fields that differ, and the others stay.
  const [{ from, to, status, search, member }, change] = useKept(() => ({
    from: day,
    to: day,
    status: '',
    search: query.get('find') ?? '',
    member: '',
  }));
  // Starts open when a text was kept or came with the address, as the narrow lens could not show
  // it. Nothing closes it again while the page stands.
  const [searching, setSearching] = useState(search !== '');
  const history = useLoad(async () => {
    // An empty member spreads to nothing, so the request then has no such field. These fields are
    // spread after the tab's own args and win over any of the same name.
    const asked = { from_date: from, to_date: to, limit: LIMIT, ...(member && { member }), _quiet: true };
    const read = async (call: HistoryTab['call']): Promise<Row[]> => {
      const results = await callApi(...call, { ...tab.args, ...asked });
      return Array.isArray(results) ? results : [];
    };
    // Both actions are asked for the full limit, because the newest rows may all come from one of
    // them. Of 400 and 300 rows the 500 with the highest ids stay. Should one call fail, the whole
    // load fails, and no half list passes for a full one.
    const answer = tab.also
      ? (await Promise.all([tab.call, tab.also].map(read)))
          .flat()
          .sort((one, other) => other.id - one.id)
          .slice(0, LIMIT)
      : await read(tab.call);
    // The tab's own reshaping comes first, so soldRow sees the rows as this history shows them.
    const kept = tab.rows?.(answer) ?? answer;
    const rows = tab.sales ? kept.map(soldRow) : kept;
    // A card would call the member's margin "Your commission".
    if (member) for (const row of rows) delete row.margin;
    // The length of the raw answer counts, not that of the kept rows: 500 recharges of which 120
    // are DTH still leave older ones unread. The member travels with the rows, so that the columns
    // fit the rows they were loaded with.
    return { rows, cut: answer.length >= (tab.most ?? LIMIT), member };
  }, [from, to, member]);
  useOrdersAnew(history.reload);
  const look = historyLook(id);

  function records({ rows, cut, member }: NonNullable<typeof history.data>) {
    const shown = sift(rows, status, search);
    // A search of spaces alone is no filter: the balances stay, and an empty list speaks of the
    // period.
    const sifted = status !== '' || search.trim() !== '';
    // Rows of a member start with whose they are and get no invoice or dispute button, as these
    // are the seller's.
    const cols = member
      ? [column('member', 'User'), ...tab.cols]
      : [...tab.cols, ...(tab.sales ? sellersButtons(history.reload) : [])];
    return (
      <>
        {shown.length > 0 && (
          <BalanceStrip
            // Between some records of a day others have moved the wallet. The ledger tells of the day.
            rows={member || (sifted && !tab.ledger) ? [] : rows}
            note={!tab.ledger && <span className="max-wide:sr-only">{BALANCE_NOTE}</span>}
          >
            <Sums rows={shown} status={status} ledger={tab.ledger} />
          </BalanceStrip>
        )}
        {cut && (
          <WarningBox>
            Only the newest records are shown.
            {!tab.timeless &&
              (from === to ? ' Income counts all that you earned.' : ' Choose fewer days to see the rest.')}
          </WarningBox>
        )}
        <RecordList
          cards
          counted={false}
          cols={cols}
          rows={shown}
          actions={(row) => tab.deed?.(row, history.reload)}
          look={{ ...look, logo: tab.logo }}
          empty={sifted ? 'Nothing matches your filter.' : 'No records for this period.'}
        />
      </>
    );
  }

  // The choice of a member appears for the tabs whose action is in the `recharge` module, which
  // are mobile, Google Play and DTH. A timeless tab hides the days, though they are still sent.
  return (
    <div className="grid grid-cols-1 gap-1.5 wide:gap-3">
      <Link
        to="/user/reports"
        className="flex items-center gap-3 rounded-card bg-card px-3 py-1.5 shadow-card wide:px-4 wide:py-2.5"
      >
        <IconTile icon={look.icon} color={look.color} size={36} />
        <span className="min-w-0 flex-1 leading-tight">
          <span className="block text-faint text-sm">Showing history of</span>
          <b className="font-semibold">{look.name}</b>
        </span>
        <span className="flex items-center font-medium text-brand text-sm">
          All histories <ChevronRight aria-hidden className="-mr-1 size-4" />
        </span>
      </Link>
      {!tab.timeless && (
        <DateRangeFilter
          from={from}
          to={to}
          setFrom={(from) => change({ from })}
          setTo={(to) => change({ to })}
          onGo={history.reload}
        />
      )}
      {tab.call[0] === 'recharge' && (
        <MemberChoice value={member} onChange={(member) => change({ member })} />
      )}
      {/* On a phone the search is a lens beside the states until somebody taps it. */}
      <div className={cx('flex items-center gap-x-1 wide:gap-3', searching && 'flex-wrap')}>
        <SearchField
          className={cx(
            'wide:flex-1 wide:basis-64',
            searching
              ? 'flex-1 basis-64'
              : 'max-wide:w-11 max-wide:shrink-0 max-wide:*:[input]:px-0! max-wide:*:[input]:placeholder:text-transparent',
          )}
          onFocus={() => setSearching(true)}
          placeholder="Search in this history…"
          value={search}
          onChange={(search) => change({ search })}
        />
        {/* A chosen chip stays in sight on a day without rows, or nobody could take it back. */}
        {(status || history.data?.rows.some((row) => row.status)) && (
          <Chips label="Filter by status">
            {Object.entries({ '': 'All', ...STATUS_CLASSES }).map(([value, label]) => (
              <Chip key={value} selected={value === status} onClick={() => change({ status: value })}>
                {label}
              </Chip>
            ))}
          </Chips>
        )}
      </div>
      <Loaded of={history}>{records}</Loaded>
    </div>
  );
}

/** A commission that was taken back is a debit among the others. */
const netOf = (rows: Row[]) =>
  sumOfAmounts(rows.map((row) => (ledgerSide(row) === 'debit' ? { amount: `-${row.amount}` } : row)));

/**
 * What failed or waits was not sold, so only what succeeded is summed, or whatever was chosen. Money in and money out
 * of a ledger are no sum.
 */
function Sums({ rows, status, ledger }: { rows: Row[]; status: string; ledger?: boolean }) {
  // Uses the same sifting as the chips, so "process" counts as Pending and "Rejected" as Failed.
  // The rows come in sifted already: with Failed chosen, the other two classes count 0.
  const classes = Object.entries(STATUS_CLASSES).map(([key, label]) => ({ key, label, of: sift(rows, key) }));
  const total = (of: Row[]) => !ledger && of.some(({ amount }) => !isBlank(amount)) && formatMoney(netOf(of));
  // Such as what was refunded later.
  const others = classes.reduce((left, { of }) => left - of.length, rows.length);
  // Of 10 rows with 6 sold, 1 pending, 2 failed and 1 refunded, the sum stands beside the 6, and
  // Others is 1. Where no row fits a class, the sum stands beside the number of records and Others
  // is left out.
  const sums = [
    [counted(rows.length, 'record'), others === rows.length && total(rows)] as const,
    ...classes.map(({ key, label, of }) => {
      // One class at most has a sum: the chosen one, or success when none is chosen. A ledger, or
      // rows without amounts, leave the bare count.
      const sum = key === (status || 'success') && of.length > 0 && total(of);
      return [label, sum ? `${of.length} ${sum}` : of.length] as const;
    }),
    ...(others > 0 && others < rows.length ? [['Others', others] as const] : []),
  ] as const;
  return (
    <dl className="flex flex-wrap items-center justify-between gap-x-1.5 text-xs wide:justify-start wide:gap-x-6 wide:text-sm">
      {sums.map(([label, value]) => (
        <div key={label} className="flex items-center gap-1">
          <dt className="text-faint">{label}</dt>
          {value !== false && <dd className="figures font-semibold">{value}</dd>}
        </div>
      ))}
    </dl>
  );
}
