/*
 * Puts the office's reports behind tabs and keeps the chosen one in the address, so a link or a
 * reload leads back to it. `TABS` holds both the labels and the pages, and only the chosen page is
 * drawn.
 */
import { Tabs } from '../kit/Tabs.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { Accounts, WalletTotal } from './reports/Holdings.tsx';
import { OfficeIncomeReport } from './reports/OfficeIncomeReport.tsx';
import { Business, Operators, States, TopUsers } from './reports/sales.tsx';

/**
 * These elements are made once, but a report starts its work only when it is drawn.
 */
const TABS = [
  { value: 'business', label: 'Business', page: <Business /> },
  { value: 'income', label: 'Income', page: <OfficeIncomeReport /> },
  { value: 'operator', label: 'Operators', page: <Operators /> },
  { value: 'sellers', label: 'Top sellers', page: <TopUsers by="sales" /> },
  { value: 'wallet', label: 'Top wallet users', page: <TopUsers by="wallet" /> },
  { value: 'state', label: 'State-wise', page: <States /> },
  { value: 'users', label: 'Users', page: <Accounts /> },
  { value: 'lastday', label: 'Wallet balance', page: <WalletTotal /> },
];

const FIRST = { tab: 'business' };

/** The days stand in the address beside the tab, and so stay from one report to the next. */
export default function AdminReportsAll() {
  const [{ tab }, change] = useAddress(FIRST);
  // An unknown tab in the address opens the first one. The key on the page's frame makes each tab
  // start afresh; without it the two `TopUsers` tabs would share one component's state.
  const { value, page } = TABS.find(({ value }) => value === tab) ?? TABS[0]!;
  return (
    <div className="grid grid-cols-1 gap-2 wide:gap-3">
      <Tabs chips label="Reports" tabs={TABS} value={value} onChange={(tab) => change({ tab })}>
        <div key={value}>{page}</div>
      </Tabs>
    </div>
  );
}
