/*
 * Lists today's recharges and loads them again every 30 seconds while auto refresh is on. Choosing
 * a figure sets `state`, which starts a new load for the orders of that status, while the figures
 * themselves go on counting the whole day. The timer and the button both go through `refresh`,
 * which does nothing while a load is running. Opening a row leads to the recharge desk with that
 * order open.
 */
import { Pause, Play, RotateCw } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Link, useNavigate } from 'react-router';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { todayIso } from '../../kit/dates.ts';
import { formatCount, formatMoney } from '../../kit/format.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { OfficeList } from '../../office/OfficeList.tsx';
import { Figures } from '../Figures.tsx';
import { orderColumns } from './orderColumns.tsx';
import { loadOrders } from './orders.ts';

const EVERY = 30_000;

/**
 * Applies while no state is chosen; older orders of the day are then counted but not listed.
 */
const NEWEST = 200;
/** Of one state all are listed, up to what the service gives at once. */
const MOST = 1000;

const STATES = ['success', 'pending', 'failed'] as const;

/** What is sold right now. */
export function LiveRecharges() {
  const [running, setRunning] = useState(true);
  const [state, setState] = useState<(typeof STATES)[number] | ''>('');
  const navigate = useNavigate();
  const { data, error, loading, reload } = useLoad(async () => {
    // Taken anew on each load, so a page left open past midnight moves on to the new day with its
    // next refresh.
    const day = todayIso();
    const today = { from_date: day, to_date: day };
    // The first request always covers the whole day, for the figures. Once a state is chosen its
    // rows are not used, so a limit of 1 is enough and the second request brings the list.
    const [all, chosen] = await Promise.all([
      loadOrders({ ...today, limit: state ? 1 : NEWEST }),
      state ? loadOrders({ ...today, status: state, limit: MOST }) : undefined,
    ]);
    const { rows } = chosen ?? all;
    return { ...all, rows, at: new Date().toLocaleTimeString('en-GB') };
  }, [state]);

  // Refs carry the latest render's values into the timer. A plain closure would keep the `loading`
  // and `reload` of the render in which the timer was started.
  const waiting = useRef(loading);
  waiting.current = loading;
  const refresh = () => waiting.current || reload();
  const newest = useRef(refresh);
  newest.current = refresh;
  // Depends on `running` alone, so choosing another state does not restart the 30 seconds. Pausing
  // clears the timer, and resuming begins a full interval before the next load.
  useEffect(() => {
    if (!running) return;
    const timer = setInterval(() => newest.current(), EVERY);
    return () => clearInterval(timer);
  }, [running]);

  // The empty array serves the counts and texts here. The list itself gets null until there is
  // data or an error, and it filters by status once more, so rows of another state are not shown
  // under the chosen one.
  const rows = data?.rows ?? [];
  // What the listed rows are measured against: with 340 orders today and 200 rows, the note says
  // that the newest 200 of 340 are shown. With a state chosen, that state's own count is used.
  const counted = state ? data?.counts[state] : data?.total_txns;
  return (
    <div className="grid grid-cols-1 gap-4">
      <header className="flex flex-wrap items-center gap-2">
        <div className="min-w-60 flex-1">
          <h2 className="font-semibold text-lg">Live recharge — today</h2>
          <p className="text-dense text-soft tabular-nums">
            Refreshes every 30 seconds{data && ` · last at ${data.at}`}.
          </p>
        </div>
        <Button kind="plain" size="small" icon={running ? Pause : Play} onClick={() => setRunning(!running)}>
          {running ? 'Pause auto refresh' : 'Resume auto refresh'}
        </Button>
        <Button kind="plain" size="small" icon={RotateCw} busy={loading} onClick={refresh}>
          Refresh now
        </Button>
        <Link to="/admin/recharges" className={buttonLook({ kind: 'plain', size: 'small' })}>
          Search older / resolve pending
        </Link>
      </header>
      <ErrorBox msg={error} />
      <Figures
        label="Today"
        chosen={state}
        onChoose={(key) => setState(key === 'profit' ? '' : key)}
        figures={[
          ...STATES.map((key) => ({ key, label: key, value: data?.counts[key] ?? '–' })),
          {
            key: 'profit',
            label: "Sellers' margin",
            value: data ? formatMoney(data.sum.profit ?? 0) : '–',
            still: true,
          },
        ]}
      />
      {counted !== undefined && !loading && counted > rows.length && (
        <p className="text-dense text-soft">
          The newest {rows.length} of {formatCount(counted)} are shown.
        </p>
      )}
      <OfficeList
        count={false}
        label="Recharges of today"
        columns={orderColumns(true)}
        rows={data ? rows.filter(({ status }) => !state || status === state) : error ? [] : null}
        onOpen={({ order_id }) => navigate(`/admin/recharges?open=${order_id}`)}
        empty={rows.length ? 'No transactions for this filter.' : 'No recharges yet today.'}
      />
    </div>
  );
}
