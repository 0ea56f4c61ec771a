/*
 * Lists UPI ATM withdrawals for a span of days, with filters, totals and three tables over the
 * same data. One filter object in the list state drives it all: the filter bar writes to it, load
 * turns it into the admin request, and the answer holds the totals plus an array of rows for each
 * view. The chosen view lives in that same object, so switching tabs picks another array out of
 * the report already at hand. Table columns, empty texts and the CSV contents come from VIEWS and
 * viewAsCsv, which keeps screen and download tied to one key.
 */
import { daysAgo } from '../../kit/dates.ts';
import { counted, formatMoney } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { WarningBox } from '../../kit/MessageBox.tsx';
import type { Row } from '../../kit/records.ts';
import { Tabs } from '../../kit/Tabs.tsx';
import { CsvButton } from '../../office/CsvButton.tsx';
import { daysOf, NOT_RUPEES } from '../../office/controls.ts';
import { FilterBar } from '../../office/FilterBar.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { Tiles } from '../../office/Tiles.tsx';
import { DeedsShown } from '../../office/useDeeds.tsx';
import { useList } from '../../office/useList.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { CheckWithdrawal } from './CheckWithdrawal.tsx';
import { VIEWS, viewAsCsv } from './columns.tsx';

/**
 * The keys of VIEWS serve as tab values, as names of the report's arrays and as part of the CSV
 * file name, so renaming one also means renaming the field that the service returns.
 */
type View = keyof typeof VIEWS;
type Report = Record<View, Row[]> & { totals: Row; capped: boolean };

/**
 * The empty value stands for no choice of status and gets the label All, since '' || 'All' gives
 * 'All', while 'Pending' labels itself.
 */
const STATES = ['', 'Success', 'Pending', 'Failed'].map((value) => ({ value, label: value || 'All' }));
/**
 * Tabs stand in the order in which VIEWS declares its entries. The cast is needed because
 * Object.keys is typed as string[].
 */
const TABS = (Object.keys(VIEWS) as View[]).map((value) => ({ value, label: VIEWS[value].label }));

/**
 * onChecked is handed on to the check action, which is offered in the rows view alone, because the
 * other two views hold sums and not single withdrawals. Opening a row of by_user sets the search
 * to its username and the view to rows in one change, which leads from a sum to the withdrawals
 * behind it.
 */
export function WithdrawalsTab({ onChecked }: { onChecked: () => unknown }) {
  const list = useList({
    filters: { from: daysAgo(6), to: '', status: '', q: '', min: '', max: '', view: 'rows' },
    local: ['view'],
    // Whatever is not named here, the two dates among it, is gathered in days and goes through
    // daysOf. The names change on the way: q is sent as search_input, min as min_amount and max as
    // max_amount.
    load({ status, q, min, max, ...days }) {
      const asked = { ...daysOf(days), status, search_input: q, min_amount: min, max_amount: max };
      return callAdmin<Report>('upiatm_withdrawals', { ...asked, _quiet: true });
    },
  });
  // The filter holds a plain string, so it is matched against the known tabs before it indexes
  // VIEWS and the report: 'by_day' stays 'by_day', an unknown word falls back to 'rows'. The
  // result is also the key of OfficeList, so a change of view mounts a new list and no state of
  // the former table carries over.
  const view = TABS.find(({ value }) => value === list.filter.view)?.value ?? 'rows';
  return (
    <section aria-label="Withdrawals" className="grid grid-cols-1 gap-3">
      <p className="hidden text-dense text-soft wide:block">
        Pick the dates, then narrow down by status, user, customer mobile or amount. The totals below always
        follow the same filters. Tables can be downloaded.
      </p>
      <FilterBar
        of={list}
        search={{ key: 'q', placeholder: 'User id, name, customer mobile, order no', live: true }}
        filters={[
          { kind: 'days', label: 'Days' },
          { kind: 'chips', key: 'status', label: 'Status', options: STATES },
          { kind: 'text', key: 'min', label: 'Min Rs', drop: NOT_RUPEES },
          { kind: 'text', key: 'max', label: 'Max Rs', drop: NOT_RUPEES },
        ]}
      />
      <Loaded of={list}>
        {({ totals, capped, [view]: rows }) => (
          <>
            <Tiles
              tiles={[
                ['Requests', totals.n, counted(Number(totals.users), 'user')],
                ['Success', totals.ok, formatMoney(totals.amount)],
                ['Pending', totals.pending, 'customer not paid yet'],
                ['Failed', totals.failed, 'no cash given'],
                ['Shop commission', formatMoney(totals.commission), 'paid to users'],
                ['Pay2New pool', formatMoney(totals.pool), 'we earned before sharing'],
              ]}
            />
            <Tabs label="View" tabs={TABS} value={view} onChange={(view) => list.change({ view })} />
            {capped && view === 'rows' && (
              <WarningBox>
                Showing the latest 500. Narrow the dates or filters to see the rest (totals above are
                complete).
              </WarningBox>
            )}
            <OfficeList
              key={view}
              {...VIEWS[view]}
              rows={rows}
              tools={
                <CsvButton
                  name={`withdrawals-${view}.csv`}
                  disabled={rows.length === 0}
                  text={() => viewAsCsv(view, rows)}
                />
              }
              actions={
                view === 'rows'
                  ? (row) => <CheckWithdrawal row={row} of={list} onChecked={onChecked} />
                  : undefined
              }
              onOpen={
                view === 'by_user' ? ({ username }) => list.change({ q: username, view: 'rows' }) : undefined
              }
            />
          </>
        )}
      </Loaded>
      <DeedsShown of={list} />
    </section>
  );
}
