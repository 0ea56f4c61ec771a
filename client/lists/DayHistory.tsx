import { type ComponentProps, type ReactNode, useState } from 'react';
import { callApi } from '../frame/api.ts';
import { BalanceStrip } from '../kit/BalanceStrip.tsx';
import { DateRangeFilter } from '../kit/DateRangeFilter.tsx';
import { todayIso } from '../kit/dates.ts';
import { formatMoney } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { isBlank, type RecordColumn, type Row } from '../kit/records.ts';
import { useLoad } from '../kit/useLoad.ts';
import { RecordList } from './RecordList.tsx';

export const balanceColumn = (k: string, h: string): RecordColumn => ({
  k,
  h,
  r: (row) => (isBlank(row[k]) ? '—' : formatMoney(row[k])),
});

/** The wallet before and after an order. */
export const BALANCE_COLUMNS = [
  balanceColumn('opening_balance', 'Opening'),
  balanceColumn('closing_balance', 'Closing'),
];

interface Props extends Source, Pick<ComponentProps<typeof RecordList>, 'cols' | 'empty' | 'look' | 'cards'> {
  /** More controls for a row, which may load the list anew. */
  actions?: (row: Row, reload: () => Promise<unknown>) => ReactNode;
}

interface Source {
  module: string;
  action: string;
}

/** The most that the service gives at once. */
const LIMIT = 500;

/** A member's orders of one service, for the days that he chooses. */
export const DayHistory = ({ module, action, actions, ...list }: Props) => (
  <OrdersOfDays module={module} action={action}>
    {(rows, reload) => (
      <RecordList cards {...list} rows={rows} actions={actions && ((row) => actions(row, reload))} />
    )}
  </OrdersOfDays>
);

/** The same for a service that draws its orders itself. */
export function OrdersOfDays<Order extends Row = Row>({
  module,
  action,
  children,
}: Source & { children: (rows: Order[], reload: () => Promise<unknown>) => ReactNode }) {
  const [from, setFrom] = useState(todayIso);
  const [to, setTo] = useState(todayIso);
  const orders = useLoad(
    async () =>
      (await callApi<Order[] | null>(module, action, {
        from_date: from,
        to_date: to,
        limit: LIMIT,
        _quiet: true,
      })) ?? [],
    [module, action, from, to],
  );
  return (
    <div className="grid grid-cols-1 gap-3">
      <DateRangeFilter from={from} to={to} setFrom={setFrom} setTo={setTo} onGo={orders.reload} />
      <Loaded of={orders}>
        {(rows) => (
          <div className="grid grid-cols-1 gap-3">
            <BalanceStrip
              rows={rows}
              note={
                rows.length >= LIMIT &&
                `Only the newest ${LIMIT} are shown. Choose fewer days to see the others.`
              }
            />
            {children(rows, orders.reload)}
          </div>
        )}
      </Loaded>
    </div>
  );
}
