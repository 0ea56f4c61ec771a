/*
 * Shows the wallet balance above a row of tabs, one of which is open at a time. The balance is
 * loaded once here, and its reload goes down to the panels that change it, so the figure at the
 * top follows a payment made below.
 */
import { Lock } from 'lucide-react';
import { formatMoney } from '../kit/format.ts';
import { Tabs } from '../kit/Tabs.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { useBalance } from '../paying/useBalance.ts';
import { AddMoneyPanel } from './add-money/AddMoneyPanel.tsx';
import { PayoutPanel } from './payouts/PayoutPanel.tsx';
import { WalletLedgerTab } from './WalletLedgerTab.tsx';

const USUAL = { tab: 'ledger' };

/** Members are not offered payouts for now. */
const PAYOUTS_ON = false;

const TABS = [
  { value: 'ledger', label: 'Ledger' },
  { value: 'add', label: 'Add money' },
  ...(PAYOUTS_ON ? [{ value: 'payout', label: 'Payout' }] : []),
];

export default function WalletPage() {
  // Until the balance is known an ellipsis stands in its place. An undefined held turns into NaN,
  // which is not above 0, so the hold badge stays away too.
  const { balance, held, reload } = useBalance();
  const [asked, change] = useAddress(USUAL);
  // The address may ask for a tab that is not listed, such as payout while PAYOUTS_ON is false.
  // Then the ledger opens, so one panel is shown in every case.
  const tab = TABS.some(({ value }) => value === asked.tab) ? asked.tab : USUAL.tab;
  return (
    <div className="grid grid-cols-1 gap-3">
      <section className="wallet-surface flex flex-wrap items-center justify-between gap-x-2 gap-y-1 rounded-card px-4 py-2.5 text-white shadow-lift wide:p-5">
        <p className="flex flex-1 flex-wrap items-center justify-between gap-x-3 wide:block">
          <span className="font-medium text-dense wide:block">Wallet balance</span>
          <b className="figures font-semibold text-2xl tracking-tight wide:text-4xl">
            {balance === undefined ? '…' : formatMoney(balance)}
          </b>
        </p>
        {Number(held) > 0 && (
          <p className="flex items-center gap-1.5 rounded-full bg-black/25 px-3 py-1.5 font-medium text-sm">
            <Lock aria-hidden className="size-3.5" />
            {formatMoney(held)} on hold
          </p>
        )}
      </section>
      <Tabs label="Wallet" tabs={TABS} value={tab} onChange={(value) => change({ tab: value })}>
        {tab === 'ledger' && <WalletLedgerTab />}
        {tab === 'add' && <AddMoneyPanel onEnded={reload} />}
        {tab === 'payout' && <PayoutPanel onDebit={reload} />}
      </Tabs>
    </div>
  );
}
