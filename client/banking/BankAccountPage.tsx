/*
 * Lets a shop open bank accounts for its customers and follow a request that is under way. The
 * order being watched lives in the address, so it is still known after a reload or a return from
 * the bank's page. Applying and resuming both end in `leave`, which starts the watching and shows
 * the way to the bank. The page's address, by contrast, is kept only in memory.
 */
import { useState } from 'react';
import type { BankStatus } from '../../contract/banking.ts';
import { callApi } from '../frame/api.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { DayHistory } from '../lists/DayHistory.tsx';
import { ServiceHead } from '../paying/ServiceHead.tsx';
import { usePrices } from '../paying/usePrices.ts';
import { ServiceGuard } from '../shell/ServiceGuard.tsx';
import { AccountForm } from './accounts/AccountForm.tsx';
import { AgentWay, isAgent } from './accounts/AgentWay.tsx';
import { BankRequestWatcher } from './accounts/BankRequestWatcher.tsx';
import { BankMark, ToBank } from './accounts/bank.tsx';
import { BankRowActions, bankAccountColumns, type OnOpen } from './accounts/bankHistory.tsx';

/**
 * `as const` keeps the values as the literals 'open' and 'history', which are the type of the tab
 * state in `Counter`.
 */
const TABS = [
  { value: 'open', label: 'Open account' },
  { value: 'history', label: 'History' },
] as const;

/** `o` is the order with which the bank's page sends the shop back. */
const NO_ORDER = { o: '' };

export default function BankAccount() {
  // An empty order means that nothing is watched. The order is also the watcher's key: another
  // order mounts a new watcher, with its own clock and without the old answer.
  const [{ o: order }, changeAddress] = useAddress(NO_ORDER);
  const [page, setPage] = useState('');
  const watch = (o: string) => changeAddress({ o }, { aside: true });

  // Whoever comes back by closing the bank's page, as in the phone app, finds the request watched too.
  function leave(orderId: string, address: string) {
    watch(orderId);
    // An empty address comes from a request that has already ended. `ToBank` is then not drawn,
    // and the watcher alone tells the outcome.
    setPage(address);
  }
  // The watcher stands outside the guard, so a request already paid for can be followed whatever
  // the guard shows in place of the counter.
  return (
    <div className="grid max-w-[720px] grid-cols-1 gap-3">
      {/* First, for it is what the shop has come back for. */}
      {order && <BankRequestWatcher key={order} orderId={order} onOpen={leave} onDone={() => watch('')} />}
      <ServiceGuard svc="bankacc" kept={<Requests onOpen={leave} />}>
        <Counter onOpen={leave} />
      </ServiceGuard>
      {page && <ToBank address={page} onClose={() => setPage('')} />}
    </div>
  );
}

type Opening = { onOpen: OnOpen };

/**
 * Serves two places: the History tab, and what the guard keeps. A check from a row gets the list's
 * own reload, while opening a row goes up to `leave`.
 */
const Requests = ({ onOpen }: Opening) => (
  <DayHistory
    module="bankacc"
    action="history"
    cols={bankAccountColumns}
    empty="No bank account requests for this period."
    actions={(row, reload) => <BankRowActions row={row} onChecked={reload} onOpen={onOpen} />}
  />
);

function Counter({ onOpen }: Opening) {
  const [tab, setTab] = useState<'open' | 'history'>('open');
  const status = usePrices(() => callApi<BankStatus>('bankacc', 'status', { _quiet: true }));
  // The form's tab is merely hidden, so a half-typed customer survives a look at the history. The
  // history is mounted only when chosen, and so loads afresh each time. The price is shown in the
  // head only to a member whose agent registration has succeeded.
  return (
    <Loaded of={status}>
      {(known) => (
        <>
          <ServiceHead
            mark={<BankMark />}
            title="Open a bank account"
            text="Open a savings or current account for your customer with NSDL Payments Bank, with Aadhaar e-KYC on the bank's page."
            per="Per account"
            price={known.agent?.status === 'success' ? known.price : undefined}
            badges={['Authorised BC agent', 'e-KYC in minutes', 'PIN protected']}
          />
          <Tabs label="Bank account" tabs={TABS} value={tab} onChange={setTab}>
            <div hidden={tab !== 'open'} className="[&_section]:max-w-none">
              <AgentWay status={known} reload={status.reload} />
              {isAgent(known) && <AccountForm status={known} onApplied={onOpen} />}
            </div>
            {tab === 'history' && <Requests onOpen={onOpen} />}
          </Tabs>
        </>
      )}
    </Loaded>
  );
}
