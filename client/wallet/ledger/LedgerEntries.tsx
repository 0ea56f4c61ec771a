/*
 * Lists the ledger entries that the report holds, with their order, a CSV download and the deeds
 * open to each entry. The parent owns the filters and the sort: pressing a name calls show, and a
 * new order goes up through onSort. LedgerEntries builds the buttons of a row and hands them to
 * Entry, which only draws. An invoice is fetched here and kept in local state while its sheet is
 * open, whereas a gateway check runs through the parent's act, whose busy flag is shared by all
 * rows.
 */
import { ArrowDownLeft, ArrowUpRight } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { movement_title } from '../../../contract/ledger-modes.ts';
import type { AddMoneyInvoice as Invoice, LedgerEntry } from '../../../contract/wallet-desk.ts';
import { Badge, StatusPill } from '../../kit/Badge.tsx';
import { Button } from '../../kit/Button.tsx';
import { todayIso } from '../../kit/dates.ts';
import { counted, dateText, formatMoney } from '../../kit/format.ts';
import { WarningBox } from '../../kit/MessageBox.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { Outcome } from '../../kit/Outcome.tsx';
import { personName } from '../../kit/people.ts';
import { SelectChip } from '../../kit/SelectChip.tsx';
import { useAction } from '../../kit/useAction.ts';
import { CsvButton } from '../../office/CsvButton.tsx';
import { OfficeList } from '../../office/OfficeList.tsx';
import type { Deeds } from '../../office/useDeeds.tsx';
import { callAdmin, told } from '../../shell/callAdmin.ts';
import { AddMoneyInvoice } from './AddMoneyInvoice.tsx';
import { awaitsGateway, hasInvoice, ledgerCsvText, ledgerOpenClose, statusWord } from './entries.ts';
import { Gateway, Lead, Note, type ShowEntries, type ViewProps } from './pieces.tsx';

/**
 * Newest first is missing here because the chip offers it as its "any" choice.
 */
const ORDERS = [
  { value: 'oldest', label: 'Oldest first' },
  { value: 'amount', label: 'Biggest amount' },
];

/** Which of them an answer that is cut holds. */
const FIRST: Record<string, string> = { oldest: 'oldest', amount: 'biggest' };

type Props = ViewProps & { sort: string; onSort: (sort: string) => void; of: Pick<Deeds, 'act' | 'busy'> };

export function LedgerEntries({ report: { rows, totals, capped }, show, sort, onSort, of }: Props) {
  // A sort without a word in FIRST, such as that of the newest-first choice, falls to "latest",
  // and a cut list then reads "(latest 500 shown)".
  const first = FIRST[sort] ?? 'latest';
  // Undefined means that no invoice sheet is open.
  const [invoice, setInvoice] = useState<Invoice>();
  const { err, run } = useAction();
  // The sheet opens only once the answer is there. If the call fails, setInvoice is not reached
  // and no sheet opens. The error is drawn by Outcome below the list.
  const openInvoice = ({ id }: LedgerEntry) =>
    run(async () => setInvoice(await callAdmin<Invoice>('addmoney_invoice', { id })));
  // An entry gets one of these buttons at most: hasInvoice asks for a success, awaitsGateway for a
  // pending or failed status. Check is disabled in every row while any deed of the parent runs, so
  // a second one cannot be started from here.
  const actions = (entry: LedgerEntry) => (
    <>
      {hasInvoice(entry) && (
        <Button kind="plain" size="small" onClick={() => openInvoice(entry)}>
          Invoice
        </Button>
      )}
      {awaitsGateway(entry) && (
        <Button
          kind="plain"
          size="small"
          disabled={of.busy}
          onClick={() => of.act(() => told('wallet_check', { id: entry.id }))}
        >
          Check
        </Button>
      )}
    </>
  );
  // Three sizes differ here. totals.n counts every match, rows holds what the server sent, and
  // drawn is the part on screen. With 1200 matches and a capped answer of 500, the heading says
  // 1200 and the CSV has 500 lines of entries, however few are drawn. The closing line needs both
  // conditions: all rows drawn, and none held back by the cap.
  return (
    <OfficeList
      label="Entries"
      rows={rows}
      step={40}
      count={`${counted(totals.n, 'entry', 'entries')}${capped ? ` (${first} 500 shown)` : ''}`}
      empty="No entries for these filters."
      tools={
        <>
          <SelectChip label="Order" value={sort} onChange={onSort} any="Newest first" options={ORDERS} />
          <CsvButton
            name={`wallet-ledger-${todayIso()}.csv`}
            text={() => ledgerCsvText(rows)}
            disabled={!rows.length}
          >
            Download CSV ({rows.length})
          </CsvButton>
        </>
      }
      draw={(drawn) => (
        <>
          <ul
            aria-label="Entries"
            className="divide-y divide-line rounded-card bg-card text-dense shadow-card"
          >
            {drawn.map((entry) => (
              <Entry key={entry.id} entry={entry} show={show} actions={actions(entry)} />
            ))}
          </ul>
          {drawn.length === rows.length && !capped && (
            <p className="mt-3 text-center text-faint text-sm">That is everything in this view.</p>
          )}
        </>
      )}
    >
      {capped && (
        <WarningBox>
          Only the {first} 500 are listed. Narrow the dates or filters to see the rest. All totals are
          complete.
        </WarningBox>
      )}
      <Outcome err={err} />
      {invoice && <AddMoneyInvoice invoice={invoice} onClose={() => setInvoice(undefined)} />}
    </OfficeList>
  );
}

/**
 * The buttons come ready made, so Entry needs neither the calls nor the busy flag.
 */
type EntryProps = { entry: LedgerEntry; show: ShowEntries; actions: ReactNode };

function Entry({ entry, show, actions }: EntryProps) {
  const { user, owner_name, type, mode, bank, reference, orderid, remark } = entry;
  // Any type other than credit is drawn as money going out.
  const Arrow = type === 'credit' ? ArrowDownLeft : ArrowUpRight;
  // Null from ledgerOpenClose, as for an entry that did not succeed, skips the map, and the row
  // shows the unsettled words in place of the two balances.
  const balances = ledgerOpenClose(entry)?.map(formatMoney);
  // A payout leaves the wallet when it is asked for, however it ends.
  const unsettled = mode === 'PAYOUT' && type === 'debit' ? 'Debited when asked for' : 'Wallet not changed';
  // The filter is set by the user id even when the row shows the owner's name. The gateway appears
  // only for ONLINE entries that have a bank, and the last line joins whichever of reference,
  // order and remark are present, so a missing one leaves no stray dot.
  return (
    <li className="grid grid-cols-[auto_1fr_auto] items-start gap-x-3 gap-y-1 px-4 py-3">
      <Arrow aria-hidden className={`mt-0.5 size-5 ${type === 'credit' ? 'text-ok' : 'text-bad'}`} />
      <div className="grid min-w-0 grid-cols-1 items-center gap-x-4 gap-y-1 side:grid-cols-3">
        <div>
          <Lead className="truncate font-semibold hover:underline" onClick={() => show({ user })}>
            {personName(owner_name) || user}
          </Lead>
          <Note>
            {owner_name && `${user} · `}
            {dateText(entry.date_time)}
          </Note>
        </div>
        <div className="flex flex-wrap items-center gap-2">
          <Badge>{movement_title(entry)}</Badge>
          {mode === 'ONLINE' && bank && <Gateway name={bank} />}
        </div>
        <p className="text-sm text-soft tabular-nums">
          {balances ? `Opening ${balances[0]} → Closing ${balances[1]}` : unsettled}
        </p>
      </div>
      <div className="grid content-start justify-items-end gap-1 wide:row-span-2 wide:min-w-44">
        <MoneyText value={entry.amount} side={type} className="text-base" />
        <div className="flex flex-col-reverse items-end gap-2 wide:flex-row wide:items-center">
          {actions}
          <StatusPill s={statusWord(entry.status)} />
        </div>
      </div>
      <p className="selectable wrap-anywhere col-start-2 whitespace-pre-wrap text-faint text-sm max-wide:col-end-4">
        {[reference && `Ref ${reference}`, orderid && `Order ${orderid}`, remark]
          .filter(Boolean)
          .join('  ·  ')}
      </p>
    </li>
  );
}
