/*
 * Shows what an opened order went through and what can still be done with it. For an administrator
 * the logs are loaded first; orderSteps turns them into timeline steps, and each step's wire text
 * waits behind a button. The actions and the facts appear below only once that load has settled,
 * while staff, for whom no logs are requested, see them at once. The order comes from the parent
 * and the same logs go to both the timeline and the actions, so the two speak of one state.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import type { DeskOrder, OrderLogs } from '../../../contract/order-desk.ts';
import { useAuth } from '../../frame/session.tsx';
import { ErrorState } from '../../kit/ErrorState.tsx';
import { Facts } from '../../kit/Facts.tsx';
import { formatMoney } from '../../kit/format.ts';
import { isAwaited } from '../../kit/loads.ts';
import { Skeleton } from '../../kit/Skeleton.tsx';
import { Timeline } from '../../kit/Timeline.tsx';
import { useLoad } from '../../kit/useLoad.ts';
import { mayOpen } from '../../shell/adminNav.ts';
import { callAdmin } from '../../shell/callAdmin.ts';
import { type DeskDeeds, OrderActions } from './OrderActions.tsx';
import { orderSteps, type Step } from './orderSteps.ts';
import type { Logs } from './orders.ts';

interface Props {
  order: DeskOrder;
  /** Staff see neither money nor providers. */
  admin: boolean;
  /**
   * Handed on to OrderActions untouched; nothing else here uses it.
   */
  list: DeskDeeds;
}

/** What was sent, what came back and what moved in the wallets; below it what the order says of itself. */
export function OrderStory({ order, admin, list }: Props) {
  // The story depends on the status, the provider and the dispute as well as on the id, because a
  // decision or a resend changes those and adds steps while the id stays the same. For staff the
  // loader gives null without a request.
  const logs = useLoad(
    async () => (admin ? callAdmin<OrderLogs>('recharge_logs', { id: order.id, _quiet: true }) : null),
    [order.id, order.status, order.api_id, order.is_dispute],
  );
  // Steps that came later would put another decision under the finger.
  const [told, setTold] = useState(!admin);
  // State is set during the render, and the test of told keeps this from looping. Nothing sets
  // told back to false, so a later reload of the logs does not take the buttons away again.
  if (!told && !isAwaited(logs)) setTold(true);
  // Matches the word anywhere in the status and in any case. A failed order shows no margin, and
  // staff are told that its money is back.
  const failed = /failed/i.test(order.status);
  return (
    <div className="grid gap-4">
      {admin && <Steps order={order} logs={logs} />}
      {told && (
        <>
          <OrderActions order={order} logs={logs} list={list} />
          <div className="border-line border-t text-dense">
            <Facts
              rows={[
                ['Order', order.order_id],
                ['Customer', order.customername],
                ['User', <User key="user" {...order} />],
                ['Provider', order.api_name],
                ['Debit', order.debit_amt && formatMoney(order.debit_amt)],
                ["Seller's margin", !failed && order.profit && formatMoney(order.profit)],
                ['Balance', order.balance && formatMoney(order.balance)],
                ['Txn', order.txn_id === order.order_id ? '' : order.txn_id],
                ['Ref', order.ref_id === order.order_id ? '' : order.ref_id],
                ['Remark', order.remark],
                // The first thing that a shop asks on the phone. The administrator reads it among the steps.
                ['Money', !admin && failed && 'Back in the wallet'],
              ]}
            />
          </div>
        </>
      )}
    </div>
  );
}

/** Leads to the account where that may be seen. */
function User({ username, mobile_no }: DeskOrder) {
  const { user } = useAuth();
  if (!username) return '?';
  // URLSearchParams escapes the name. It goes in twice: once to search for the account and once to
  // open it.
  const found = new URLSearchParams({ search_input: username, open: username });
  return (
    <>
      {user && mayOpen(user, '/admin/users') ? (
        <Link to={`/admin/users?${found}`} className="reach text-brand hover:underline">
          {username}
        </Link>
      ) : (
        username
      )}
      {mobile_no && ` · ${mobile_no}`}
    </>
  );
}

function Steps({ order, logs }: { order: DeskOrder; logs: Logs }) {
  // Logs are drawn only if they carry this order's own order_id. Data is tested before the error,
  // so where both are present the story stays on screen.
  if (logs.data?.order_id === order.order_id)
    return (
      <Timeline
        steps={orderSteps(logs.data, order).map(({ note, raw, ...step }) => ({
          ...step,
          note: <Note note={note} raw={raw} />,
        }))}
      />
    );
  if (logs.error) return <ErrorState msg={logs.error} onRetry={logs.reload} />;
  return (
    <div role="status" aria-label="Loading" className="grid gap-5 py-1">
      {Array.from({ length: 10 }, (_, line) => (
        <Skeleton key={line} className="h-9" />
      ))}
    </div>
  );
}

/** A step's time and words; where something went over the wire, they open it. */
function Note({ note, raw }: Pick<Step, 'note' | 'raw'>) {
  const [open, setOpen] = useState(false);
  // A step with no wire text, be it undefined or empty, is plain words without a button.
  if (!raw) return note;
  return (
    <>
      <button
        type="button"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        className="reach text-left underline decoration-line decoration-2 underline-offset-3 hover:decoration-edge"
      >
        {note}
      </button>
      {open && (
        <span className="wrap-anywhere mt-1.5 block whitespace-pre-wrap rounded-small bg-sunk p-2.5 font-mono text-soft text-xs">
          {raw}
        </span>
      )}
    </>
  );
}
