import { useEffect, useState } from 'react';
import { StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { DataTable } from '../../kit/DataTable.tsx';
import { formatMoney } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { ErrorBox, SuccessBox } from '../../kit/MessageBox.tsx';
import { useAction } from '../../kit/useAction.ts';
import { useAddress } from '../../kit/useAddress.ts';
import { useRowKeys } from '../../kit/useRowKeys.ts';
import { WithoutFilters } from '../../kit/WithoutFilters.tsx';
import { useStoryBeside, WithStory } from '../../kit/WithStory.tsx';
import { DeskFilters, DeskSearch } from './DeskFilters.tsx';
import { DeskTotals } from './DeskTotals.tsx';
import { OrderActions } from './OrderActions.tsx';
import { OrderStory } from './OrderStory.tsx';
import { orderColumns } from './orderColumns.tsx';
import { operatorName } from './orderWords.ts';
import { NO_FILTER, useDesk, useOpened } from './useDesk.ts';

const STEP = 200;
const MOST = 1000;

/** Everybody's orders; with `disputes` only those whose members say that nothing came. */
export function RechargeDesk({ disputes = false }: { disputes?: boolean }) {
  const [filter, change] = useAddress(NO_FILTER);
  const [limit, setLimit] = useState(STEP);
  const list = useDesk(filter, disputes, limit);
  const rows = list.data?.rows ?? [];
  const { order, logs, admin, reload: reloadStory } = useOpened(filter.open, rows);
  const beside = useStoryBeside();
  const { err, ok, busy, run } = useAction();

  const open = (order_id: string) => change({ open: order_id }, { aside: true });
  useRowKeys(
    rows.map(({ order_id }) => order_id),
    filter.open,
    open,
  );
  // What was said about one order must not stand beside another.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows the opened order
  useEffect(() => void run(() => ''), [filter.open]);

  const reload = () => {
    list.reload();
    reloadStory();
  };
  const outcome = (err || ok) && (
    <>
      <ErrorBox msg={err} />
      <SuccessBox msg={ok} />
    </>
  );

  return (
    <WithStory
      onClose={() => open('')}
      story={
        order && {
          title: formatMoney(order.amount),
          note: (
            <>
              {operatorName(order)} · <GroupedNumber number={order.number} />
            </>
          ),
          badge: <StatusPill s={order.status} />,
          body: (
            <OrderStory
              order={order}
              logs={admin ? logs : null}
              actions={<OrderActions order={order} logs={logs} busy={busy} run={run} reload={reload} />}
            />
          ),
          foot: outcome,
        }
      }
    >
      <div className="grid grid-cols-1 gap-3">
        {disputes && <HowToDecide />}
        <DeskSearch filter={filter} change={change} reload={reload} />
        {!disputes && <DeskFilters filter={filter} change={change} />}
        <ErrorBox msg={list.error} />
        {list.data && <DeskTotals of={list.data} reload={reload} />}
        {!order && outcome}
        <div className={list.loading && list.data ? 'opacity-60 transition' : 'transition'}>
          <DataTable
            label="Orders"
            columns={orderColumns(admin, beside && order !== null)}
            rows={list.data ? rows : list.error ? [] : null}
            keyOf={(row) => row.order_id}
            onOpen={({ order_id }) => open(order_id === filter.open ? '' : order_id)}
            opened={filter.open}
            empty="No transactions for this filter."
          />
        </div>
        {(filter.q || filter.user) && list.data?.rows.length === 0 && (
          <WithoutFilters filter={filter} change={change} keys={['status', 'api', 'operator', 'dispute']} />
        )}
        {rows.length === limit && limit < MOST && (
          <Button kind="quiet" busy={list.loading} onClick={() => setLimit(limit + STEP)} className="mx-auto">
            Show more
          </Button>
        )}
        {rows.length === MOST && (
          <p className="text-center text-dense text-soft">
            The newest {MOST.toLocaleString('en-IN')} are shown. A filter finds the others.
          </p>
        )}
      </div>
    </WithStory>
  );
}

const HowToDecide = () => (
  <p className="text-dense text-soft">
    Successful recharges the user says did not reach the customer. <b>Accept</b> refunds the user and takes
    the commissions back. <b>Reject</b> keeps the recharge as successful. "Check status" asks the operator
    again before you decide.
  </p>
);
