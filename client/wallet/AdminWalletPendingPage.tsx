/*
 * Lists top-ups still waiting for their gateway and lets the office check, credit or close each
 * one. Every action goes through one helper that sends the order id and keeps the answer, which is
 * then shown under its row. Checking runs at once, closing asks for confirmation, and crediting
 * first questions the gateway so that the dialog can quote its reply. The list's busy flag
 * disables the buttons of all rows together.
 */
import { useState } from 'react';
import type { WaitingTopUp } from '../../contract/wallet-desk.ts';
import { failedWith } from '../frame/api.ts';
import { Button } from '../kit/Button.tsx';
import { counted, formatCount, formatMoney } from '../kit/format.ts';
import { type Column, Who } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin, told } from '../shell/callAdmin.ts';
import { Intro } from './ledger/pieces.tsx';

const COLUMNS: Column<WaitingTopUp>[] = [
  { head: 'Started', key: 'date_time', minor: true },
  { head: 'Age', phone: 'under', figures: true, cell: ({ age_min }) => `${formatCount(age_min)} min` },
  {
    head: 'User',
    phone: 'head',
    cell: (row) => <Who name={row.owner_name} username={row.user} />,
  },
  { head: 'Gateway', key: 'gateway', phone: 'under' },
  {
    head: 'Order',
    cell: ({ orderid }) => <span className="wrap-anywhere text-sm wide:block wide:min-w-24">{orderid}</span>,
  },
  { head: 'Amount', key: 'amount', phone: 'end' },
];

/** Top-ups that their gateway has not confirmed. */
export default function AdminWalletPending() {
  const list = useList({
    // The page has no filters, so the first argument is ignored and only the limit counts.
    load: (_, { limit }) => callAdmin<WaitingTopUp[]>('wallet_pending', { limit, _quiet: true }),
    limit: 500,
    most: 2000,
  });
  // The last answer for each order, by its id. It is held apart from the rows, so fresh rows do
  // not wipe it, and a newer answer replaces the older one.
  const [said, setSaid] = useState<Record<number, string>>({});

  // The message is both stored for the row and returned to whoever runs the action. A request that
  // fails stores nothing, so the row keeps its former answer.
  async function ask(action: string, { id }: WaitingTopUp, fields = {}) {
    const message = await told(action, { id, ...fields });
    setSaid((before) => ({ ...before, [id]: message }));
    return message;
  }
  // Two steps: the gateway is asked inside act, and only then does the dialog open. Nothing is
  // credited until that dialog is confirmed.
  const credit = (row: WaitingTopUp) =>
    list.act(async () => {
      // A gateway that cannot be reached does not block the decision; the dialog then says so in
      // place of a reply. The CHANGED failure is thrown on, which skips the dialog.
      const answer = await ask('wallet_why', row).catch((failure) => {
        // A colleague was faster, and there is nothing left to decide.
        if (failedWith(failure, 'CHANGED')) throw failure;
        return '(could not ask the gateway)';
      });
      list.ask({
        title: 'Credit by hand',
        question: `Mark SUCCESS and credit ${formatMoney(row.amount)} to @${row.user}?`,
        effect: (
          <span className="wrap-anywhere whitespace-pre-line">
            {`Order ${row.orderid}\nGateway says: ${answer}\n\nThis adds real money to the wallet. Continue?`}
          </span>
        ),
        action: 'Success',
        // The PIN is handed over by the dialog, although no field for it is listed here.
        run: ({ t_pin }) => ask('wallet_settle', row, { do: 'success', t_pin }),
      });
    });
  // Uses the same action as crediting, with do set to 'failed'. The gateway is not asked
  // beforehand, so the dialog opens right away.
  const close = (row: WaitingTopUp) =>
    list.ask({
      title: 'Close the order',
      question: `Mark ${row.orderid} of @${row.user} as FAILED? The wallet is not credited.`,
      effect: 'A closed order is never credited, even if it is paid later.',
      action: 'Failed',
      danger: true,
      run: ({ t_pin }) => ask('wallet_settle', row, { do: 'failed', t_pin }),
    });

  const button = (label: string, onClick: () => unknown, kind: 'plain' | 'danger' = 'plain') => (
    <Button size="small" kind={kind} disabled={list.busy} onClick={onClick}>
      {label}
    </Button>
  );
  const rows = list.rows ?? [];
  // True only when the list has no more rows to fetch and was not cut. Otherwise the count and the
  // sum are held back, since they would cover just a part: 500 loaded rows out of 800 would give a
  // total that is too low.
  const all = !list.more && !list.cut;
  return (
    <Intro
      title="Add money waiting for the gateway"
      text={`The cron asks every gateway by itself. "Check" asks right now. "Failed" ends an abandoned order (no money). "Success" credits the wallet once with the order amount, only for you as the main admin, and asks the gateway first so you see what it says.`}
    >
      <OfficeList
        label="Open top-ups"
        of={list}
        columns={COLUMNS}
        count={all ? counted(rows.length, 'open order') : undefined}
        totals={[['Sum', all && formatMoney(rows.reduce((sum, { amount }) => sum + Number(amount), 0))]]}
        empty="Nothing is waiting."
        actions={(row) => (
          <div className="grid gap-1 wide:justify-items-end wide:py-2">
            <div className="flex gap-1.5 wide:grid wide:w-44 wide:grid-cols-2">
              {button('Check', () => list.act(() => ask('wallet_check', row)))}
              {/razor/i.test(row.gateway) && button('Why?', () => list.act(() => ask('wallet_why', row)))}
              {button('Success', () => credit(row))}
              {button('Failed', () => close(row), 'danger')}
            </div>
            <p className="wrap-anywhere whitespace-normal wide:max-w-44 text-sm text-soft empty:hidden">
              {said[row.id]}
            </p>
          </div>
        )}
      />
    </Intro>
  );
}
