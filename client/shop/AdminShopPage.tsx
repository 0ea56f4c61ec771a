/*
 * Loads the state of the shop desk once and hands it to a head with figures and to the tabs below.
 * Tabs that edit also get `change`, which sends an action and then loads the state again, so the
 * head and the tabs keep showing the same figures. Which tab is open stands in the address under
 * `tab`: the head reads it there, and its alerts are links that set it.
 */
import { ChevronRight } from 'lucide-react';
import { Link, useSearchParams } from 'react-router';
import type { ShopState } from '../../contract/shop-desk.ts';
import { Badge } from '../kit/Badge.tsx';
import { Card } from '../kit/Card.tsx';
import { Counts } from '../kit/Counts.tsx';
import { formatCount, formatMoney } from '../kit/format.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { useLoad } from '../kit/useLoad.ts';
import { PageTabs } from '../office/PageTabs.tsx';
import { told } from '../shell/callAdmin.ts';
import { ClicksTab } from './desk/ClicksTab.tsx';
import { DealsTab } from './desk/DealsTab.tsx';
import { type Desk, read } from './desk/desk.ts';
import { GuideTab } from './desk/GuideTab.tsx';
import { OverviewTab } from './desk/OverviewTab.tsx';
import { SalesTab } from './desk/SalesTab.tsx';
import { SendersTab } from './desk/SendersTab.tsx';
import { SetupTab } from './desk/SetupTab.tsx';
import { ShopsTab } from './desk/ShopsTab.tsx';

/** The office chooses stores and shares, and answers "where is my cashback?". */
export default function AdminShop() {
  const loaded = useLoad(() => read<ShopState>('shop_state'));
  // The new state is awaited before the message goes back to the tab that asked. If the action is
  // refused, `told` throws, the reload is skipped and the tab gets the error.
  const change: Desk['change'] = async (action, params) => {
    const message = await told(action, params);
    await loaded.reload();
    return message;
  };
  return (
    <Loaded of={loaded}>
      {(state) => {
        // Spread into the tabs that edit. Overview gets the state alone, the guide just the
        // settings, and Clicks nothing from here.
        const desk = { state, change };
        return (
          <div className="grid grid-cols-1 gap-2 wide:gap-3">
            <Head state={state} />
            <PageTabs
              label="Shop or Sell & Earn"
              tabs={[
                { value: 'overview', label: 'Overview', page: <OverviewTab state={state} /> },
                { value: 'shops', label: 'Shops', page: <ShopsTab {...desk} /> },
                { value: 'deals', label: 'Deals', page: <DealsTab {...desk} /> },
                { value: 'guide', label: 'Commission guide', page: <GuideTab rules={state.settings} /> },
                { value: 'sales', label: 'Sales', page: <SalesTab {...desk} /> },
                { value: 'clicks', label: 'Clicks', page: <ClicksTab /> },
                { value: 'senders', label: 'Senders', page: <SendersTab {...desk} /> },
                { value: 'setup', label: 'Setup', page: <SetupTab {...desk} /> },
              ]}
            />
          </div>
        );
      }}
    </Loaded>
  );
}

/**
 * Shows the figures and up to two alerts. The final full stop of an error is cut, since the
 * sentence adds its own: "Timeout." reads "Last background error: Timeout. Tap to open Setup".
 */
function Head({ state: { settings, counts, errors } }: { state: ShopState }) {
  // An address without `tab` counts as the overview, the first of the tabs. On narrow screens the
  // figures show there alone, and the alert about unmatched sales is left out on the sales tab,
  // where it would lead to the page already open.
  const tab = useSearchParams()[0].get('tab') ?? 'overview';
  // One error is shown at a time: `vc` goes before `cl`, and an empty text counts as no error.
  const error = errors.vc || errors.cl;
  return (
    <>
      <Card className="grid gap-3 py-3">
        <header className="flex flex-wrap items-center justify-between gap-2">
          <h2 className="font-semibold text-lg">Cashback shops</h2>
          <Badge tone={settings.on ? 'ok' : 'bad'}>
            {settings.on ? 'Live for customers' : 'Switched OFF'}
          </Badge>
        </header>
        {/* On a phone the other tabs need the room for their first rows. */}
        <Counts
          className={`grid-cols-2 wide:grid-cols-4 ${tab === 'overview' ? '' : 'max-wide:hidden'}`}
          counts={[
            ['Shops ON', formatCount(counts.active), `of ${formatCount(counts.usable)} usable`],
            ['Sales seen', formatCount(counts.sales), `${formatCount(counts.waiting)} waiting`],
            ['Paid to customers', formatMoney(counts.paid), 'all time'],
            ['Our confirmed commission', formatMoney(counts.earned), 'all time'],
          ]}
        />
      </Card>
      {error && (
        <Alert to="?tab=setup" look="bg-bad-tint text-bad">
          {`Last background error: ${error.replace(/\.$/, '')}. Tap to open Setup`}
        </Alert>
      )}
      {counts.unmatched > 0 && tab !== 'sales' && (
        <Alert to="?tab=sales&only=unmatched" look="bg-wait-tint text-wait">
          {`${formatCount(counts.unmatched)} sale(s) are not matched to a customer. Tap to fix`}
        </Alert>
      )}
    </>
  );
}

/**
 * `to` is a query without a path, so the link stays on this page and replaces the whole query,
 * including filters left there by another tab.
 */
const Alert = ({ to, look, children }: { to: string; look: string; children: string }) => (
  <Link
    to={to}
    className={`flex items-center gap-2 rounded-field px-3.5 py-3 font-medium text-dense ${look}`}
  >
    <span className="min-w-0 flex-1">{children}</span>
    <ChevronRight aria-hidden className="size-5 shrink-0" />
  </Link>
);
