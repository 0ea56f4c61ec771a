/*
 * Shows what promo codes gave over a period, with filters for days, code, service and customer or
 * order. One `filter` object drives it all: the controls go through `change` or `pickDays`, the
 * new object makes `useLoad` ask again, and the answer fills the totals, charts, groups and single
 * uses. Picking a split or a top customer feeds back into that same filter. The two CSV files are
 * made from rows already loaded, without another request.
 */
import { useState } from 'react';
import { promo_rupees as rs } from '../../../contract/promo.ts';
import {
  PROMO_GROUPS,
  type PromoGroup,
  type PromoReportAnswer,
  USES_A_PAGE,
} from '../../../contract/promo-desk.ts';
import { Button } from '../../kit/Button.tsx';
import { Card } from '../../kit/Card.tsx';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { DateField } from '../../kit/DateField.tsx';
import { formatCount } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { SelectField } from '../../kit/SelectField.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { CsvButton } from '../../office/CsvButton.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import { SearchBox } from '../../office/SearchBox.tsx';
import { callAdmin } from '../../shell/callAdmin.ts';
import { codeChoices, type TabProps } from './PromoTest.tsx';
import { groupsCsv, groupsOf, promoRangeDates, usesCsv } from './report.ts';
import { DayChart, Funnel, groupColumns, TopCustomers, Totals } from './reportCards.tsx';
import { choicesOf, nameIn } from './words.ts';

const PAIR = 'grid grid-cols-1 gap-3 wide:grid-cols-2';

/**
 * `chosen` only sets the first filter; an empty one stands for all codes. A later change of this
 * prop does not move the filter.
 */
export function PromoReport({ codes, options, chosen }: TabProps) {
  const ranges = promoRangeDates();
  // Name of the selected chip of days, and the key of the first range below, so '30 days' has to
  // exist in what `promoRangeDates` returns.
  const [range, setRange] = useState('30 days');
  // Sent to the server as it is, so a field added here also becomes part of the request. The split
  // is included, which is why choosing another one loads again instead of regrouping the rows at
  // hand.
  const [filter, setFilter] = useState({
    ...ranges[range]!,
    id: chosen,
    service: '',
    q: '',
    group: 'day' as PromoGroup,
    page: 0,
  });
  // `page` counts from 0, while the screen and the file name show one more. Older is disabled once
  // a page holds fewer than `USES_A_PAGE` rows. If the last page happens to be exactly full, one
  // further, empty page can still be opened.
  const { from, to, q, page } = filter;
  // Any change goes back to the first page, since an old page number may not exist under new
  // filters. `changes` is spread last so that the pager can still set its own: on page 3, a new
  // service leads to page 0, while `change({ page: 4 })` leads to 4.
  const change = (changes: Partial<typeof filter>) => setFilter({ ...filter, page: 0, ...changes });
  // The chips pass their name along with both dates. The date fields pass a single date and no
  // name, so the other date stays and no chip is marked as selected.
  function pickDays(days: Partial<typeof filter>, name = '') {
    setRange(name);
    change(days);
  }
  // `change` makes a new object each time, so the load runs again even when the values end up the
  // same.
  const report = useLoad(async () => {
    const answer = await callAdmin<PromoReportAnswer>('promo_report', { ...filter, _quiet: true });
    // Keeps the split that was asked for next to its rows. While a new answer is on its way,
    // `filter.group` is already the new one, and the table's heading, row keys and CSV would
    // otherwise describe the old rows wrongly.
    return { ...answer, group: filter.group, groups: groupsOf(answer.rows, filter.group, options) };
  }, [filter]);
  // Null while the data on hand belongs to an earlier filter. The grouped download is disabled
  // then, because its file name is made from the current filter. That also makes the `fresh!` in
  // its callback sound, as it runs only from an enabled button.
  const fresh = report.stale ? null : report.data;

  return (
    <div className="grid grid-cols-1 gap-3">
      <Card
        title="Filters"
        action={
          <CsvButton
            name={`promo-${filter.group}-${from}-${to}.csv`}
            disabled={!fresh}
            text={() => groupsCsv(fresh!.groups, fresh!.group)}
          >
            Download grouped
          </CsvButton>
        }
      >
        <Chips many label="Days">
          {Object.entries(ranges).map(([name, days]) => (
            <Chip key={name} selected={name === range} onClick={() => pickDays(days, name)}>
              {name}
            </Chip>
          ))}
        </Chips>
        <div className="mt-1 mb-3 grid grid-cols-[repeat(auto-fit,minmax(9rem,1fr))] gap-3">
          <DateField label="From" value={from} max={to} onChange={(day) => pickDays({ from: day })} />
          <DateField label="To" value={to} min={from} onChange={(day) => pickDays({ to: day })} />
          <SelectField
            label="Code"
            placeholder="All codes"
            options={codeChoices(codes)}
            value={filter.id}
            onChange={(id) => change({ id })}
          />
          <SelectField
            label="Service"
            placeholder="All services"
            options={choicesOf(options.services)}
            value={filter.service}
            onChange={(service) => change({ service })}
          />
        </div>
        <SearchBox
          search={{ key: 'q', placeholder: 'Username or order id' }}
          filter={{ q }}
          change={change}
          reload={report.reload}
          local={[]}
        />
      </Card>
      <Loaded of={report}>
        {({ summary, series, group, groups, funnel, top_users, last }) => (
          <>
            <Totals {...summary} />
            <div className={PAIR}>
              <DayChart title="Bonus given by day" series={series} of="given" />
              <DayChart title="Times used by day" series={series} of="n" />
            </div>
            <h2 className="mt-2 -mb-2 font-semibold text-lg">Split by</h2>
            <Chips many label="Split by">
              {(Object.keys(PROMO_GROUPS) as PromoGroup[]).map((key) => (
                <Chip key={key} selected={key === filter.group} onClick={() => change({ group: key })}>
                  {PROMO_GROUPS[key]}
                </Chip>
              ))}
            </Chips>
            <OfficeList
              label="Groups"
              rows={groups}
              keyOf={({ k }) => `${group} ${k}`}
              step={50}
              columns={groupColumns(PROMO_GROUPS[group])}
              empty="No data for these filters."
              count="Total"
              totals={[
                ['Times', formatCount(summary.n)],
                ['Customers', formatCount(summary.users)],
                ['Order value', rs(summary.volume)],
                ['Bonus given', rs(summary.given)],
              ]}
            />
            <div className={PAIR}>
              <Funnel {...funnel} />
              <TopCustomers of={top_users} onPick={(username) => change({ q: username })} />
            </div>
            <OfficeList
              label="Every use"
              rows={last}
              step={USES_A_PAGE}
              count={<b className="font-semibold text-ink text-lg">Every use</b>}
              empty="No uses in this period."
              tools={
                <CsvButton
                  name={`promo-uses-${from}-${to}-p${page + 1}.csv`}
                  text={() => usesCsv(last, options)}
                >
                  Download this page
                </CsvButton>
              }
              columns={[
                { head: 'Time', key: 'created_at', phone: 'under' },
                { head: 'Code', key: 'code', phone: 'under' },
                { head: 'User', key: 'username', phone: 'head' },
                {
                  head: 'Service',
                  // The brackets matter: `+` binds tighter than `&&`, so without them the
                  // service's name would be lost and just the method shown. An empty method adds
                  // nothing after the name.
                  cell: ({ service, method }) =>
                    nameIn(options.services, service) + (method && ` · ${method}`),
                },
                { head: 'Order', key: 'order_id' },
                { head: 'Amount', figures: true, cell: ({ amount }) => rs(amount) },
                { head: 'Bonus', figures: true, phone: 'end', cell: ({ bonus }) => rs(bonus) },
              ]}
            />
            <nav aria-label="Pages" className="flex items-center justify-center gap-3 text-dense text-soft">
              <Button
                kind="plain"
                size="small"
                disabled={page === 0}
                onClick={() => change({ page: page - 1 })}
              >
                Newer
              </Button>
              Page {page + 1}
              <Button
                kind="plain"
                size="small"
                disabled={last.length < USES_A_PAGE}
                onClick={() => change({ page: page + 1 })}
              >
                Older
              </Button>
            </nav>
          </>
        )}
      </Loaded>
    </div>
  );
}
