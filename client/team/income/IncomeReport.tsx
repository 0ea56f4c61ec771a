/*
 * Shows what the user earned in a range of days, today at first. The two dates are the only state
 * here: they go into the request, and the answer is handed down to the total and the cards, which
 * load nothing in this code. The amounts and the dates in the heading of the total are those of
 * the answer, not of the filter.
 */
import { TrendingUp } from 'lucide-react';
import { useState } from 'react';
import type { Income } from '../../../contract/reports.ts';
import { callApi } from '../../frame/api.ts';
import { Card } from '../../kit/Card.tsx';
import { DateRangeFilter } from '../../kit/DateRangeFilter.tsx';
import { todayIso } from '../../kit/dates.ts';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { dateText, formatMoney } from '../../kit/format.ts';
import { Loaded } from '../../kit/Loaded.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { Heading } from '../history/Heading.tsx';
import { Days, Offers, Services, TopEarners, useTeamWords } from './cards.tsx';

export function IncomeReport() {
  // The function itself is handed over, not its result, so today is worked out only when the page
  // is first drawn.
  const [from, setFrom] = useState(todayIso);
  const [to, setTo] = useState(todayIso);
  const report = useLoad(
    () => callApi<Income>('reports', 'income_report', { from_date: from, to_date: to, _quiet: true }),
    [from, to],
  );
  return (
    <div className="@container grid grid-cols-1 gap-3">
      <Heading icon={TrendingUp} title="Income report" text="What you earned, from which service" />
      <DateRangeFilter from={from} to={to} setFrom={setFrom} setTo={setTo} onGo={report.reload} />
      <Loaded of={report}>{(income) => income && <Earnings income={income} />}</Loaded>
    </div>
  );
}

/**
 * Without services the hint is added to the page and takes no card away: offers or a bonus can
 * still make up a total. The service charges are a note only and change no sum; Number is there
 * for an amount that comes as text, and 0 hides the note.
 */
function Earnings({ income }: { income: Income }) {
  const { services } = income;
  return (
    <>
      <Total income={income} />
      {services.length === 0 && (
        <EmptyState icon="🪙" title="No income in this period. Try a longer date range." />
      )}
      <div className="grid grid-cols-1 items-start gap-3 @2xl:grid-cols-2">
        <Services services={services} />
        {Number(income.extra_charges) > 0 && (
          <p className="col-span-full px-1 text-dense text-soft">
            Service charges paid on some orders:{' '}
            <b className="figures font-semibold text-ink">{formatMoney(income.extra_charges)}</b> (not
            deducted from the income above).
          </p>
        )}
        <Offers offers={income.offers} />
        <TopEarners users={income.top_users} />
        <Days days={income.days} />
      </div>
    </>
  );
}

const Total = ({ income }: { income: Income }) => {
  // Each first word is a field of Income, which `as const` keeps exact so that `income[part]`
  // compiles. useTeamWords is a hook, so this list has to be built on every drawing, with no
  // condition before it.
  const parts = [
    ['own_total', 'Own orders', '#0d9488'],
    ['team_total', useTeamWords().part, '#d97706'],
    ['other_total', 'Offers & bonus', '#db2777'],
  ] as const;
  // A range of one day shows its date once, a longer one both ends.
  return (
    <Card aria-label="Total income" className="flex flex-wrap items-end justify-between gap-x-8 gap-y-3">
      <p>
        <span className="block text-dense text-soft">
          Total income · {dateText(income.from)}
          {income.to !== income.from && ` – ${dateText(income.to)}`}
        </span>
        <MoneyText value={income.total} size="hero" />
      </p>
      <dl className="grid grow gap-x-8 gap-y-1 wide:flex wide:grow-0">
        {parts.map(([part, label, background]) => (
          <div key={part} className="flex items-center justify-between gap-3 wide:block">
            <dt className="flex items-center gap-2 text-dense text-soft">
              <span aria-hidden className="size-2.5 rounded-full" style={{ background }} />
              {label}
            </dt>
            <dd>
              <MoneyText value={income[part]} className="wide:text-lg" />
            </dd>
          </div>
        ))}
      </dl>
    </Card>
  );
};
