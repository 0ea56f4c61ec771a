/*
 * Holds together the member's side of the shop: it loads the home page, cashback history, shared
 * links and deals, and shows one of them by the tab in the address. One visit to a store is shared
 * by the whole page through `Counter`, so a card deep in a list can open a store or start a sale
 * without being handed callbacks. The sheets for visiting and selling hang here, outside the tabs,
 * and show whenever `visit.asking` or `selling` is set.
 */
import { useState } from 'react';
import type { Deal, Earnings, LinkTotals, MemberSale, SharedLink, ShopHome } from '../../contract/shop.ts';
import { callApi, callApiEnvelope } from '../frame/api.ts';
import { Loaded } from '../kit/Loaded.tsx';
import { isAwaited } from '../kit/loads.ts';
import { ErrorBox } from '../kit/MessageBox.tsx';
import { Tabs } from '../kit/Tabs.tsx';
import { useAddress } from '../kit/useAddress.ts';
import { useLoad } from '../kit/useLoad.ts';
import { Counter, type Offered, useVisit } from './browse/counter.ts';
import { Deals } from './browse/Deals.tsx';
import { ProductSheet } from './browse/ProductSheet.tsx';
import { Stores } from './browse/Stores.tsx';
import { MyCashback } from './earnings/MyCashback.tsx';
import { MyLinks } from './earnings/MyLinks.tsx';
import { SellSheet } from './earnings/SellSheet.tsx';
import { ShopHead } from './earnings/ShopHead.tsx';

/**
 * An empty `svc` means that no service group was asked for.
 */
const USUAL = { tab: 'stores', svc: '' };

const TABS = [
  { value: 'stores', label: 'Stores' },
  { value: 'deals', label: 'Deals' },
  { value: 'links', label: 'My links' },
  { value: 'history', label: 'My cashback' },
];

/**
 * Gives the whole envelope, because the lists come with totals beside `results`. The cast checks
 * nothing, so the type named by the caller must match what the action sends.
 */
const quietly = async <Answer,>(action: string) =>
  (await callApiEnvelope('shop', action, { _quiet: true })) as Answer;

/** A member buys at a store through our link, or sends the link to a customer, and follows his cashback. */
export default function Shop() {
  const [{ tab: asked, svc }, changeAddress] = useAddress(USUAL);
  const home = useLoad(() => callApi<ShopHome>('shop', 'home'));
  // Loaded here and not inside its tab, because the head shows the earnings on every tab.
  const history = useLoad(() => quietly<Earnings & { results: MemberSale[] }>('history'));
  const links = useLoad(() => quietly<{ results: SharedLink[]; totals: LinkTotals }>('shares'));
  const deals = useLoad(() => quietly<{ results: Deal[] }>('deals'));
  const visit = useVisit();
  const [selling, setSelling] = useState<Offered | null>(null);

  // Most days have deals: a tab that came later would push the others away from under the finger.
  const hasDeals = isAwaited(deals) || Boolean(deals.data?.results.length);
  const tabs = TABS.filter(({ value }) => value !== 'deals' || hasDeals);
  // A service group is a list of stores, so it overrules the tab. An unknown tab, or "deals" on a
  // day without any, also falls back to the stores and not to an empty page.
  const tab = !svc && tabs.some(({ value }) => value === asked) ? asked : 'stores';
  // Also called from the head while a service group is shown. `svc` must be emptied along with the
  // change of tab, or the rule above would keep the stores on screen. Links and cashback may have
  // changed since they were loaded, so they are asked for again on opening.
  function show(next: string) {
    visit.close();
    changeAddress({ tab: next, svc: '' }, { aside: true });
    if (next === 'links') links.reload();
    if (next === 'history') history.reload();
  }
  // Null while the home page is not there yet or sharing is switched off. The cards then leave out
  // their Sell button.
  const sell = home.data?.share_on ? setSelling : null;

  return (
    <Counter value={{ opening: visit.opening, open: visit.open, sell }}>
      <div className="grid grid-cols-1 gap-3 wide:gap-4 [&_[role=tab]]:px-2">
        <ShopHead earnings={history.data} onView={() => show('history')} />
        {!svc && <Tabs label="Shop or Sell & Earn" tabs={tabs} value={tab} onChange={show} />}
        {/* The store that was tapped may stand far down the page. */}
        {visit.error && !visit.asking && (
          <div className="sticky top-18 z-bar rounded-field shadow-lift">
            <ErrorBox msg={visit.error} />
          </div>
        )}
        {tab === 'stores' && (
          <Stores
            home={home}
            svc={svc}
            onAllStores={() => changeAddress({ svc: '' })}
            onOtherList={visit.close}
          />
        )}
        {tab === 'deals' && <Loaded of={deals}>{({ results }) => <Deals deals={results} />}</Loaded>}
        {tab === 'links' && (
          <Loaded of={links}>{({ results, totals }) => <MyLinks links={results} totals={totals} />}</Loaded>
        )}
        {tab === 'history' && (
          <Loaded of={history}>
            {({ results, ...earnings }) => <MyCashback sales={results} {...earnings} />}
          </Loaded>
        )}
      </div>
      {visit.asking && <ProductSheet store={visit.asking} visit={visit} />}
      {selling && (
        <SellSheet
          store={selling}
          onClose={() => {
            // The links are loaded again however the sheet was closed, since a new one may have
            // been made in it.
            setSelling(null);
            links.reload();
          }}
        />
      )}
    </Counter>
  );
}
