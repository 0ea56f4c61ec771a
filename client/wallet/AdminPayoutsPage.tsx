/*
 * Lists requests to move wallet money to a bank and records what the office decided on each.
 * useList loads the rows for the chosen status tab and also runs the dialogs. A row still in
 * 'process' offers two buttons; each opens a dialog, and its confirmation sends the decision
 * through one shared function. No bank transfer is started from here: marking a request as paid
 * only reports one made elsewhere.
 */
import type { Payout } from '../../contract/wallet-desk.ts';
import { StatusPill } from '../kit/Badge.tsx';
import { Button } from '../kit/Button.tsx';
import { dotted } from '../kit/dotted.ts';
import { formatMoney } from '../kit/format.ts';
import { type Column, Who } from '../office/columns.tsx';
import { OfficeList } from '../office/OfficeList.tsx';
import { useList } from '../office/useList.ts';
import { callAdmin } from '../shell/callAdmin.ts';
import { callSurely } from '../shell/callSurely.ts';
import { statusWord } from './ledger/entries.ts';
import { Intro } from './ledger/pieces.tsx';

const TABS = [
  { value: 'process', label: 'Waiting' },
  { value: 'success', label: 'Paid' },
  { value: 'failed', label: 'Rejected' },
  { value: 'all', label: 'All' },
];

/**
 * Either part may be null, and React then draws nothing in its place.
 */
const Two = ({ first, second }: { first: string | null; second: string | null }) => (
  <span className="selectable wrap-anywhere block wide:min-w-32">
    <span className="tabular-nums">{first}</span>{' '}
    <span className="block font-normal text-faint text-sm">{second}</span>
  </span>
);

const holder = ({ beneficiary_name, ifsc }: Payout) => dotted(beneficiary_name, ifsc);

/** The wallet has paid the charge too. */
const toBank = ({ payout_amt, amount }: Payout) => formatMoney(payout_amt ?? amount);

/**
 * Decides both whether a row shows its UTR and whether the UTR column is there at all.
 */
const isPaid = ({ status }: Payout) => status === 'success';

/**
 * The page finds the UTR column by its head text in order to leave it out, so rewording that head
 * means changing the filter on the columns as well.
 */
const COLUMNS: Column<Payout>[] = [
  { head: 'Date', key: 'date_time', phone: 'under' },
  {
    head: 'User',
    phone: 'head',
    cell: (row) => <Who name={row.owner_name} username={row.user} />,
  },
  { head: 'Amount', key: 'amount', phone: 'end' },
  {
    head: 'Bank account',
    // The sum to send appears only while the request is open. It is payout_amt, or amount if that
    // is null: with amount 1010 and payout_amt 1000 the cell says to send 1000, while the Amount
    // column keeps 1010.
    cell: (row) => (
      <>
        <Two first={row.bank} second={holder(row)} />
        {row.status === 'process' && <b className="font-semibold">Send {toBank(row)}</b>}
      </>
    ),
  },
  { head: 'UTR', cell: (row) => isPaid(row) && row.reference },
  { head: 'Remark', cell: (row) => <Two first={row.remark} second={row.orderid} /> },
  { head: 'Status', phone: 'end', cell: (row) => <StatusPill s={statusWord(row.status)} /> },
];

/** Requests to move wallet money to a bank. The office pays them by hand, and says so here. */
export default function AdminPayouts() {
  const list = useList({
    filters: { status: 'process' },
    load: ({ status }, { limit }) => callAdmin<Payout[]>('payout_list', { status, limit, _quiet: true }),
    limit: 200,
    most: 1000,
    // What a colleague has paid meanwhile must not be sent again.
    every: 30_000,
  });
  // The empty utr comes first so that a typed one replaces it. A rejection has no such field and
  // therefore sends ''.
  const decide = ({ id }: Payout, decision: string, typed: object) =>
    callSurely('payout_decide', { id, decision, utr: '', ...typed, _quiet: true });

  // The dialog names the sum without the charge, because that is what must have left the bank. A
  // UTR of 1 to 60 characters is asked for, and it travels to decide in typed.
  const pay = (row: Payout) =>
    list.ask({
      title: 'Payout paid',
      question: `Mark ${toBank(row)} to @${row.user} as PAID?`,
      effect: `Go on only once you have sent ${toBank(row)} to account ${row.bank}, ${holder(row)}. The wallet stays as it is.`,
      action: 'Paid',
      fields: [{ name: 'utr', label: 'UTR number', least: 1, most: 60 }],
      run: (typed) => decide(row, 'approve', typed).then(() => 'Marked paid.'),
    });
  // Here the full amount is named, not the sum for the bank, since the charge is returned along
  // with it.
  const reject = (row: Payout) =>
    list.ask({
      title: 'Reject payout',
      question: `Reject and return ${formatMoney(row.amount)} to @${row.user}?`,
      effect: 'The transfer and its charge go back to the wallet.',
      action: 'Reject',
      danger: true,
      run: (typed) => decide(row, 'reject', typed).then(() => 'Rejected and returned.'),
    });

  // Only rows in 'process' get buttons, and these are disabled while the list is busy. The UTR
  // column is left out until a loaded row is paid, which also covers the time before the rows
  // arrive.
  return (
    <Intro
      title="Payouts (wallet to bank)"
      text={
        <>
          A user's request to move wallet money to a bank account. Pay it from your bank, then enter the UTR
          and press <b>Paid</b>. <b>Reject</b> gives the amount back to his wallet.
        </>
      }
    >
      <OfficeList
        label="Payouts"
        of={list}
        tabs={{ key: 'status', options: TABS }}
        columns={COLUMNS.filter(({ head }) => head !== 'UTR' || list.rows?.some(isPaid))}
        empty="No payouts here."
        actions={(row) =>
          row.status === 'process' && (
            <>
              <Button size="small" kind="plain" disabled={list.busy} onClick={() => pay(row)}>
                Paid
              </Button>
              <Button size="small" kind="danger" disabled={list.busy} onClick={() => reject(row)}>
                Reject
              </Button>
            </>
          )
        }
      />
    </Intro>
  );
}
