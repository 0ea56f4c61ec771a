/*
 * Reports the office's income for chosen days: totals, sums by service, day and user, and a table
 * of single credits. One request brings it all, and the list keeps the whole answer, so the parts
 * describe the same period. The table may hold fewer rows than were counted; a note then says so.
 * While the list is stale, the sums are dimmed.
 */
import type { OfficeIncome } from '../../../contract/reports.ts';
import { Card } from '../../kit/Card.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { dateText, formatCount, formatMoney } from '../../kit/format.ts';
import { daysOf } from '../../office/controls.ts';
import { OfficeList } from '../../office/OfficeList.tsx';
import { useList } from '../../office/useList.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { DAYS } from './columns.tsx';

/**
 * Works for any kind of sum that has an `amount`; `name` picks the text on its left. This lets the
 * three groupings share one card although their fields differ.
 */
function Sums<Sum extends { amount: string }>(props: {
  title: string;
  of: Sum[];
  name: (sum: Sum) => string;
}) {
  return (
    <Card title={props.title} aria-label={props.title}>
      <Facts rows={props.of.map((sum) => [props.name(sum), formatMoney(sum.amount)])} />
    </Card>
  );
}

export function OfficeIncomeReport() {
  const list = useList({
    filters: { from: '', to: '' },
    async load(filter) {
      // `daysOf` turns the chosen filter into the request's fields.
      const income = await callAdmin<OfficeIncome>('rep_income', { ...daysOf(filter), _quiet: true });
      // The rows get their position as `id`. It identifies a row within this answer only; after
      // another load the same number may mean another credit.
      return { ...income, rows: income.rows.map((row, id) => ({ ...row, id })) };
    },
  });
  // Undefined before the first answer, so totals and sums wait for it. With 40 counted and 3 taken
  // back, the totals say 37 credits and 3 taken back; with none taken back, the last value is
  // false instead of 0.
  const income = list.data;
  return (
    <OfficeList
      label="Income"
      of={list}
      filters={DAYS}
      count={false}
      totals={
        income && [
          ['Income in this period', formatMoney(income.total)],
          ['Credits', formatCount(income.count - income.taken_back)],
          ['Taken back', income.taken_back > 0 && formatCount(income.taken_back)],
        ]
      }
      empty="No income in this period."
      columns={[
        { head: 'Date', key: 'date_time' },
        { head: 'From', key: 'from_user' },
        { head: 'Amount', key: 'amount' },
        { head: 'Reference', key: 'reference' },
        { head: 'Details', key: 'remark' },
      ]}
    >
      {income && income.count > 0 && (
        <div className={`@container grid grid-cols-1 gap-3 ${list.stale ? 'opacity-50' : ''}`}>
          <div className="grid grid-cols-1 items-start gap-3 @xl:grid-cols-2">
            <Sums title="By service" of={income.by_service} name={({ service }) => service} />
            <Sums title="By day" of={income.by_day} name={({ date }) => dateText(date)} />
            <Sums title="Earned from (top users)" of={income.by_user} name={({ user }) => user} />
          </div>
          <header>
            <h2 className="font-semibold text-lg">Every credit (margin history)</h2>
            {income.count > income.rows.length && (
              <p className="text-dense text-soft">
                The newest {income.rows.length} are listed. The sums above cover all of them.
              </p>
            )}
          </header>
        </div>
      )}
    </OfficeList>
  );
}
