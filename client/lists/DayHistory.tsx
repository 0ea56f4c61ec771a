import { type ComponentProps, type ReactNode, useState } from 'react';
import { useSearchParams } from 'react-router';
import { movement_title } from '../../contract/ledger-modes.ts';
import { callApi } from '../frame/api.ts';
import { StatusPill } from '../kit/Badge.tsx';
import { BalanceStrip } from '../kit/BalanceStrip.tsx';
import { DateRangeFilter } from '../kit/DateRangeFilter.tsx';
import { todayIso } from '../kit/dates.ts';
import { formatMoney } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { WarningBox } from '../kit/MessageBox.tsx';
import { isBlank, type RecordColumn, type Row } from '../kit/records.ts';
import { SearchField } from '../kit/SearchField.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { RecordList } from './RecordList.tsx';
import { useKept } from './useKept.ts';
import { useOrdersAnew } from './useOrdersAnew.ts';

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

/** Of a movement. How the sale that was paid for stands is told by its own history. */
export const MOVED: RecordColumn = {
  k: 'status',
  h: 'Status',
  r: ({ status, sale_page }) => !sale_page && !isBlank(status) && <StatusPill s={status} />,
};

/** A ledger's rows with what each was for, which their cards, receipts and the search then read. */
export const MODE: RecordColumn = { k: 'label', h: 'Mode' };
export const withModes = (rows: Row[]) => rows.map((row) => ({ ...row, label: movement_title(row) }));

interface Source<Order> {
  module: string;
  action: string;
  /** Gives it a search box, with this placeholder. */
  search?: string;
  /** More that the service is asked with, and the controls that choose it. */
  asked?: Record<string, string>;
  filters?: ReactNode;
  /** Figures about all rows that came. */
  summary?: (rows: Order[]) => ReactNode;
}

interface Props extends Source<Row>, Pick<ComponentProps<typeof RecordList>, 'cols' | 'look' | 'cards'> {
  empty?: string | ((searched: boolean) => string);
  /** More controls for a row, which may load the list anew. */
  actions?: (row: Row, reload: () => Promise<unknown>) => ReactNode;
  /** Which of the rows are listed, and as what. */
  shown?: (rows: Row[]) => Row[];
}

/** The most that the service gives at once. */
const LIMIT = 500;

/** A member's orders of one service, for the days that he chooses. */
export const DayHistory = ({ cols, look, cards = true, empty, actions, shown, ...source }: Props) => (
  <OrdersOfDays {...source}>
    {(rows, reload, searched) => (
      <RecordList
        cols={cols}
        look={look}
        cards={cards}
        rows={shown?.(rows) ?? rows}
        empty={typeof empty === 'function' ? empty(searched) : empty}
        actions={actions && ((row) => actions(row, reload))}
      />
    )}
  </OrdersOfDays>
);

type Draw<Order> = (rows: Order[], reload: () => Promise<unknown>, searched: boolean) => ReactNode;

/** The same for a service that draws its orders itself. */
export function OrdersOfDays<Order extends Row = Row>(props: Source<Order> & { children: Draw<Order> }) {
  const { module, action, search, asked, filters, summary, children } = props;
  // Who is led to an order of another day finds it.
  const day = useSearchParams()[0].get('day') ?? todayIso();
  const [{ searched, from, to }, change] = useKept(() => ({ searched: '', from: day, to: day }));
  const [typed, setTyped] = useState(searched);
  const orders = useLoad(
    async () =>
      (await callApi<Order[] | null>(module, action, {
        from_date: from,
        to_date: to,
        ...asked,
        ...(searched && { search_input: searched }),
        limit: LIMIT,
        _quiet: true,
      })) ?? [],
    [module, action, from, to, searched, JSON.stringify(asked)],
  );
  useOrdersAnew(orders.reload);
  const sifted = searched !== '' || Object.values(asked ?? {}).some(Boolean);
  const go = () => (typed.trim() === searched ? orders.reload() : change({ searched: typed.trim() }));
  return (
    <div className="grid grid-cols-1 gap-3">
      {search && (
        <form
          onSubmit={(event) => {
            event.preventDefault();
            void go();
          }}
        >
          <SearchField placeholder={search} value={typed} onChange={setTyped} />
        </form>
      )}
      <DateRangeFilter
        from={from}
        to={to}
        setFrom={(from) => change({ from })}
        setTo={(to) => change({ to })}
        onGo={go}
      />
      {filters}
      <Loaded of={orders}>
        {(rows) => (
          <div className="grid grid-cols-1 gap-3">
            {summary?.(rows)}
            {/* Between some orders of a day others have moved the wallet. */}
            {!sifted && <BalanceStrip rows={rows} />}
            {rows.length >= LIMIT && (
              <WarningBox>Only the newest {LIMIT} are shown. Choose fewer days to see the others.</WarningBox>
            )}
            {children(rows, orders.reload, searched !== '')}
          </div>
        )}
      </Loaded>
    </div>
  );
}
