/*
 * Offers the buttons that fit an order's status, its dispute and the rights of whoever is signed
 * in. Checking and deciding a dispute run through the deeds of the surrounding list, which shows
 * their progress and questions; resending, forcing a status and reading the log open dialogs kept
 * here in `open`. Both ways end by reloading the logs, except for the log dialog, which changes
 * nothing.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import type { DeskOrder } from '../../../contract/order-desk.ts';
import { useAuth, usePermission } from '../../frame/session.tsx';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { personName } from '../../kit/people.ts';
import type { Deeds } from '../../office/useDeeds.tsx';
import { told } from '../../shell/callAdmin.ts';
import { recountWaiting } from '../../shell/useWaitingCounts.ts';
import { ForceStatusDialog } from './ForceStatusDialog.tsx';
import { LogsDialog } from './LogsDialog.tsx';
import { OrderLine } from './OrderLine.tsx';
import type { Logs } from './orders.ts';
import { CODE_STAYS, decisionEffects } from './orderWords.ts';
import { ResendDialog } from './ResendDialog.tsx';

/**
 * 'success' and 'failed' double as the target status of ForceStatusDialog, so one dialog serves
 * both.
 */
type Open = 'resend' | 'success' | 'failed' | 'logs';

/**
 * Spread into the list's question as they are; the keys are also the `decision` sent to the
 * service, so renaming one changes the request.
 */
const DECISIONS = {
  accept: {
    title: 'Accept dispute',
    question: 'Accept the dispute? The user is refunded and the commissions are taken back.',
    danger: true,
  },
  reject: { title: 'Reject', question: 'Reject the dispute? The recharge stays successful.' },
};

export type DeskDeeds = Deeds & { reload: () => unknown };

interface Props {
  order: DeskOrder;
  logs: Logs;
  list: DeskDeeds;
}

/** What can be done about an order, by whom. */
export function OrderActions({ order, logs, list }: Props) {
  const { user } = useAuth();
  const may = usePermission();
  const [open, setOpen] = useState<Open | null>(null);
  // True for whoever is not staff. It opens the forcing and resending buttons, whereas checks and
  // disputes go by single permissions.
  const admin = user?.usertype !== 'staff';
  const { id, status, is_dispute } = order;
  // The dispute mark counts only on a successful order. One that has failed meanwhile may still
  // carry 'Yes' but is offered no decision.
  const disputed = status === 'success' && is_dispute === 'Yes';
  const decides = disputed && may('dispute_decide');
  // A pending order can be checked, and so can a disputed one; a plain successful or failed one
  // can't. Orders of the older portal are left out, but that is known only from the logs, so the
  // button may show until they have loaded.
  const checks =
    (status === 'pending' || disputed) &&
    !logs.data?.of_older_portal &&
    (may('check_status') || may('dispute_decide'));
  /** What the last deed told is over once the next begins. */
  const begin = (dialog: Open) => {
    list.forget();
    setOpen(dialog);
  };
  // For dialogs that may have changed the order: the waiting counts, the list and the logs are all
  // fetched again, even if the dialog was closed without doing anything.
  const close = () => {
    setOpen(null);
    recountWaiting();
    list.reload();
    logs.reload();
  };

  // Sends one action for this order and returns the text to show, or `usual` when the answer is
  // empty. The logs are reloaded on failure too, as the provider may have been asked before it
  // went wrong; the error itself still reaches the caller.
  const ask = async (action: string, fields: Record<string, unknown>, usual: string) => {
    try {
      return (await told(action, { id, ...fields })) || usual;
    } finally {
      logs.reload();
    }
  };
  // Puts the question first and sends nothing until `run` is called. Accepting an order that has a
  // code adds the warning about that code; rejecting leaves the order as it is and needs none.
  const decide = (decision: keyof typeof DECISIONS) =>
    list.ask({
      ...DECISIONS[decision],
      action: DECISIONS[decision].title,
      effect: (
        <div className="grid gap-2">
          <OrderLine order={order}>{personName(order.owner_name)}</OrderLine>
          {decision === 'accept' && order.has_code > 0 && <WarningBox>{CODE_STAYS}</WarningBox>}
        </div>
      ),
      pin: false,
      // The answer goes to the list, not to a dialog here, so `close` is not involved and only the
      // logs are reloaded from this side.
      run: () => ask('recharge_dispute', { decision }, 'Done.'),
    });

  return (
    <div className="flex flex-wrap gap-2 *:grow">
      {checks && (
        <Button full busy={list.busy} onClick={() => list.act(() => ask('recharge_check', {}, 'Checked.'))}>
          Check status
        </Button>
      )}
      {decides && (
        <>
          {checks && (
            <p className="basis-full text-dense text-soft">
              “Check status” ends the dispute by the provider’s answer, either way.
            </p>
          )}
          {order.dispute_untaken > 0 && (
            <p className="basis-full text-dense text-soft">
              Only you look after this dispute: the provider could not be told, or did not take it.
            </p>
          )}
          <Button kind="danger" onClick={() => decide('accept')}>
            Accept dispute
          </Button>
          <Button kind="plain" onClick={() => decide('reject')}>
            Reject
          </Button>
        </>
      )}
      {admin && (
        <>
          {status === 'pending' && (
            <Button kind="plain" full onClick={() => begin('resend')}>
              Send to another API
            </Button>
          )}
          {status !== 'success' && (
            <Button kind="plain" onClick={() => begin('success')}>
              Make success
            </Button>
          )}
          {status !== 'failed' && (
            <Button kind="danger" onClick={() => begin('failed')}>
              Make failed
            </Button>
          )}
          <p className="basis-full text-faint text-sm">{decisionEffects(order)}</p>
          <Button kind="quiet" size="small" onClick={() => begin('logs')}>
            Response
          </Button>
        </>
      )}
      {admin && status !== 'failed' && (
        <Link to={`/user/invoice/${id}`} className={buttonLook({ kind: 'quiet', size: 'small' })}>
          Invoice
        </Link>
      )}

      {open === 'resend' && <ResendDialog order={order} onClose={close} />}
      {(open === 'success' || open === 'failed') && (
        <ForceStatusDialog order={order} to={open} onClose={close} />
      )}
      {open === 'logs' && <LogsDialog orderId={order.order_id} logs={logs} onClose={() => setOpen(null)} />}
    </div>
  );
}
