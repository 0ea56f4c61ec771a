import { useState } from 'react';
import { Link } from 'react-router';
import type { DeskOrder } from '../../../contract/order-desk.ts';
import { callApiEnvelope } from '../../frame/api.ts';
import { useAuth, usePermission } from '../../frame/session.tsx';
import { Button, buttonLook } from '../../kit/Button.tsx';
import { ConfirmDialog } from '../../kit/ConfirmDialog.tsx';
import type { useAction } from '../../kit/useAction.ts';
import { ForceStatusDialog } from './ForceStatusDialog.tsx';
import { LogsDialog } from './LogsDialog.tsx';
import { OrderLine } from './OrderLine.tsx';
import { decisionEffects } from './orderWords.ts';
import { ResendDialog } from './ResendDialog.tsx';
import type { Logs } from './useDesk.ts';

type Open = 'resend' | 'success' | 'failed' | 'accept' | 'reject' | 'logs';

const DECISIONS = {
  accept: {
    title: 'Accept dispute',
    text: 'Accept the dispute? The user is refunded and the commissions are taken back.',
  },
  reject: { title: 'Reject', text: 'Reject the dispute? The recharge stays successful.' },
};

interface Props {
  order: DeskOrder;
  logs: Logs;
  busy: boolean;
  /** Runs what a button does and keeps its outcome. */
  run: ReturnType<typeof useAction>['run'];
  reload: () => void;
}

/** What can be done about an order, by whom. */
export function OrderActions({ order, logs, busy, run, reload }: Props) {
  const { user } = useAuth();
  const may = usePermission();
  const [open, setOpen] = useState<Open | null>(null);
  const admin = user?.usertype !== 'staff';
  const { id, status, is_dispute } = order;
  const disputed = status === 'success' && is_dispute === 'Yes';
  const decides = disputed && may('dispute_decide');
  const checks = (status === 'pending' || disputed) && (may('check_status') || may('dispute_decide'));
  const close = () => {
    setOpen(null);
    reload();
  };

  const ask = async (action: string, fields: Record<string, unknown>, usual: string) => {
    try {
      return (await callApiEnvelope('admin', action, { id, ...fields, _quiet: true })).message || usual;
    } finally {
      // A refusal often means that somebody else was faster.
      reload();
    }
  };

  return (
    <div className="flex flex-wrap gap-2 *:grow">
      {checks && (
        <Button full busy={busy} onClick={() => run(() => ask('recharge_check', {}, 'Checked.'))}>
          Check status
        </Button>
      )}
      {decides && (
        <>
          <Button kind="danger" onClick={() => setOpen('accept')}>
            Accept dispute
          </Button>
          <Button kind="plain" onClick={() => setOpen('reject')}>
            Reject
          </Button>
        </>
      )}
      {admin && (
        <>
          {status === 'pending' && (
            <Button kind="plain" full onClick={() => setOpen('resend')}>
              Send to another API
            </Button>
          )}
          {status !== 'success' && (
            <Button kind="plain" onClick={() => setOpen('success')}>
              Make success
            </Button>
          )}
          {status !== 'failed' && (
            <Button kind="danger" onClick={() => setOpen('failed')}>
              Make failed
            </Button>
          )}
          <p className="basis-full text-faint text-sm">{decisionEffects(order)}</p>
          <Button kind="quiet" size="small" onClick={() => setOpen('logs')}>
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
      {(open === 'accept' || open === 'reject') && (
        <ConfirmDialog
          title={DECISIONS[open].title}
          action={DECISIONS[open].title}
          danger={open === 'accept'}
          onClose={() => setOpen(null)}
          onConfirm={async () => {
            const told = await ask('recharge_dispute', { decision: open }, 'Done.');
            run(() => told);
          }}
        >
          <OrderLine order={order}>{order.owner_name}</OrderLine>
          <p className="mt-3">{DECISIONS[open].text}</p>
        </ConfirmDialog>
      )}
    </div>
  );
}
